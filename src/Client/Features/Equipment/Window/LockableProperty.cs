using System.Globalization;

namespace Orrin.Client.Features.Equipment;

/// <summary>An extra attribute of a piece, which the player can lock against refining or recasting.</summary>
public abstract class LockableProperty : SubPanelLogic
{
    private int _slot;

    /// <summary>The index among the piece's extra attributes.</summary>
    protected int Index { get; private set; }

    /// <summary>The VIP right that limits the number of locks.</summary>
    protected abstract string VipRight { get; }

    /// <summary>The text key of the message for too many locks.</summary>
    protected abstract string LimitTip { get; }

    /// <param name="result">The unsaved result, or null.</param>
    /// <param name="max">The amount at which the bar is full.</param>
    public void Show(int slot, int index, RefineData current, RefineData? result, int max)
    {
        (_slot, Index) = (slot, index);
        Node.Active = true;
        int amount = (result ?? current).curNum;
        Need<Text>("PropNowNum").Content = $"{amount}/{max}";
        BindSliderAni(Need<Slider>("ExpSlider"), max == 0 ? 0 : Math.Min(1, (float)amount / max));
        ShowChange(current, result);
        ShowLock();
    }

    public void ShowLock() => (Need("Lock").Active, Need("UnLock").Active) = (IsLocked(_slot, Index), !IsLocked(_slot, Index));

    protected static string NameOf(RefineData property) => TextManager.GetUIString(property.refineClient.PropName);

    protected abstract void ShowChange(RefineData current, RefineData? result);

    protected abstract bool IsLocked(int slot, int index);

    protected abstract int CountLocked(int slot);

    /// <param name="state">1 locks, 0 unlocks.</param>
    protected abstract void SendLock(int slot, int property, int state);

    protected override void OnInit()
    {
        BindButton(Need<Button>("Lock"), () => SendLock(_slot, Index + 1, 0));
        BindButton(Need<Button>("UnLock"), Lock);
    }

    private void Lock()
    {
        if (TemplateManager.GetTemplateData<VipRightData>()?.Find(VipRight) is not { valueArray: { Length: > 0 } limits }
            || ObjectManager.mRole is not { } role)
            return;
        int max = int.Parse(limits[Math.Min(role.VipLevel, limits.Length - 1)], CultureInfo.InvariantCulture);
        if (CountLocked(_slot) >= max)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(LimitTip), max), isSystem: true);
        else
            SendLock(_slot, Index + 1, 1);
    }
}
