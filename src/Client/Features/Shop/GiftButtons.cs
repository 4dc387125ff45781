using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>What the player can buy or fetch.</summary>
public sealed class GiftButtons : MainBlock
{
    protected internal override void OnReady(CRoleObject role)
    {
        Follow(role, ObjPropDefine.OpenCharge, ShowChargeGos);
        role.Get<Gifts>().receiveGiftHistory.onRecordAdd.Add(this, _ => SetGiftReceiveBtnState());
    }

    public void SetFirstPayBtn(bool show) => Unbuilt.Here();

    /// <summary>Shows for how many seconds the gift after a defeat is on sale; hides it at 0.</summary>
    public void SetDeathGiftBtnState(int time) => Unbuilt.Here();

    /// <summary>How long gifts are still sold.</summary>
    public void SetLimitGiftBtnState(int time) => Unbuilt.Here();

    private void ShowChargeGos() => Unbuilt.Here();

    private void SetGiftReceiveBtnState() => Unbuilt.Here();
}
