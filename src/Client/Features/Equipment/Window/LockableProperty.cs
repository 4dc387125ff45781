using System.Globalization;

namespace Orrin.Client.Features.Equipment;

/// <summary>An extra attribute of a piece, how far it is, and a lock that keeps it as it is.</summary>
public abstract class LockableProperty : SubPanelLogic
{
    private int _slot;

    /// <summary>The place among the piece's extra attributes, from 0.</summary>
    protected int Index { get; private set; }

    /// <summary>What says how many may be locked at a VIP level.</summary>
    protected abstract string Right { get; }

    /// <summary>Tells that no more can be locked.</summary>
    protected abstract string LimitTip { get; }

    /// <param name="now">What the piece has.</param>
    /// <param name="result">What it could get; null while there is nothing to choose.</param>
    /// <param name="most">How far the attribute can go.</param>
    public void Show(int slot, int index, RefineData now, RefineData? result, int most)
    {
        (_slot, Index) = (slot, index);
        Node.Active = true;
        int amount = (result ?? now).curNum;
        Need<Text>("PropNowNum").Content = $"{amount}/{most}";
        BindSliderAni(Need<Slider>("ExpSlider"), most == 0 ? 0 : Math.Min(1, (float)amount / most));
        ShowChange(now, result);
        ShowLock();
    }

    /// <summary>Shows whether the server keeps the attribute locked.</summary>
    public void ShowLock() => (Need("Lock").Active, Need("UnLock").Active) = (IsLocked(_slot, Index), !IsLocked(_slot, Index));

    protected static string NameOf(RefineData property) => TextManager.GetUIString(property.refineClient.PropName);

    protected abstract void ShowChange(RefineData now, RefineData? result);

    protected abstract bool IsLocked(int slot, int index);

    protected abstract int CountLocked(int slot);

    /// <param name="state">1 locks.</param>
    protected abstract void Request(int slot, int property, int state);

    protected override void OnInit()
    {
        BindButton(Need<Button>("Lock"), () => Request(_slot, Index + 1, 0));
        BindButton(Need<Button>("UnLock"), Lock);
    }

    private void Lock()
    {
        if (TemplateManager.GetTemplateData<VipRightData>()?.Find(Right) is not { valueArray: { Length: > 0 } limits }
            || ObjectManager.mRole is not { } role)
            return;
        int most = int.Parse(limits[Math.Min(role.VipLevel, limits.Length - 1)], CultureInfo.InvariantCulture);
        if (CountLocked(_slot) >= most)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(LimitTip), most), isSystem: true);
        else
            Request(_slot, Index + 1, 1);
    }
}
