using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>A row for an item to compose from. A gem in the equipment has to be removed first.</summary>
[Layout("ComposePanel/ComposeItem")]
public sealed class ComposeRow : SubPanelLogic
{
    private NormalItem? _cell;

    public void Show(ComposeEntry entry, bool isChosen, Action<ComposeEntry> choose)
    {
        base.Open();
        NormalItem.Show(ref _cell, Need("ItemPoint"), new() { itemInfo = entry.Item, showTip = true });
        Need<Text>("textName").Content = UtilsProp.GetColorName(entry.Item);
        Need<Text>("postion").Content = entry.Slot > 0 ? UtilsProp.GetEquipPositionName(entry.Slot)
            : entry.IsBound ? TextManager.GetUIString("ComposePanel_Bound")
            : "";
        (Need("MountBtn").Active, Need("Num").Active) = (entry.Slot > 0, entry.Slot == 0);
        Need<Button>("Btn").IsChosen = isChosen;
        BindButton(Need<Button>("Btn"), () => choose(entry), ButtonAniType.none);
        BindButton(Need<Button>("MountBtn"), () => GemSocket.ConfirmRemoval((JewelItemInfo)entry.Item, entry.Slot, entry.Socket));
    }

    /// <param name="used">The number of these items that the chosen number of products needs.</param>
    public void ShowUsed(ComposeEntry entry, int used)
    {
        if (used > 0)
            BindTextFormat(Need<Text>("Num"), "ComposePanel_Used", used, entry.Count);
        else
            BindTextFormat(Need<Text>("Num"), "ComposePanel_Own", entry.Count);
    }

    protected override void OnHide() => NormalItem.Recycle(ref _cell);
}
