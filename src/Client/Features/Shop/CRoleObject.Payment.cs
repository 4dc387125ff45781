using Orrin.Client.MainView;

namespace Orrin.Client.Role;

/// <summary>What the player has paid, and what that earns him.</summary>
public partial class CRoleObject
{
    /// <summary>Whole units of the money that the player has paid so far.</summary>
    public int TotalPay { get; private set; }

    public int curFillCheck => mcurFillCheck;

    /// <summary>The daily gift of the VIP level waits to be taken.</summary>
    public bool vipDayPickItem => vipPickFlag == 0 && VipLevel != 0;

    public void TotalPayChanged(string propName = "")
    {
        TotalPay = (int)Paid;
        OnPlayerTotalPayReal();
    }

    /// <summary>The gift for the first payment shows before it, and once the server says so.</summary>
    public void OnPlayerTotalPayReal(string propName = "")
    {
        long flags = 0;
        Read(ObjPropDefine.PropPlayerGlobalFlag, ref flags);
        UIManager.GetPanelScript<PlayerMainPanel>()?.SetFirstPayBtn(Paid <= 0 || (flags & 1) != 0);
    }

    private float Paid
    {
        get
        {
            float paid = 0;
            Read(ObjPropDefine.PropTotalPay, ref paid);
            return paid;
        }
    }
}
