/*
 * Shows an item's description and, beside it, the places where it can be got. Both RefreshTipPanel
 * overloads start with Clear; SetItemInfo then fills the description, and OnOpenLink fills the
 * heading of the source list and adds its entries through ShowLinkInfo and AddSource. _tipItem,
 * _linkItem and _sources hold what was created for the current item, and Clear gives it up before
 * the next item and on closing. OnOpenTip and OnOpenLink don't clear anything themselves, so they
 * expect an emptied panel.
 */
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The tip of an ordinary item, with its description and actions, and a list of its sources. Either part can be shown alone.
/// </summary>
public sealed class ItemTipPanel : PanelLogic
{
    private readonly List<Node> _sources = [];
    private NormalItem? _tipItem;
    private NormalItem? _linkItem;
    /// <summary>
    /// Set by OnOpenLink and read when a source's button is clicked, to tell the target window
    /// which item is wanted.
    /// </summary>
    private string _itemId = "";

    /// <summary>Shows an item in the bag, with its buttons.</summary>
    [OpenWith]
    public void RefreshTipPanel(PackDataViewBaseItem item)
    {
        Clear();
        OnOpenTip(item);
        OnOpenLink(item.itemInfo!);
        this.CloseWhenGone(item);
    }

    /// <summary>Shows an item that the player may not own.</summary>
    /// <param name="withTip">Whether the description is shown beside the sources. Null shows only the description.</param>
    [OpenWith]
    public void RefreshTipPanel(ItemInfo item, bool? withTip = null)
    {
        Clear();
        SetItemInfo(item);
        OnOpenLink(item);
        // With null, the parts keep the visibility and position they have; true puts them side by
        // side, and false centres the sources and hides the description.
        if (withTip is not { } hasTip)
            return;
        Need("BG").Active = true;
        Need("TipBG").Active = hasTip;
        MoveTo("BG", hasTip ? "LinkRightMovePoint" : "Middle");
        MoveTo("TipBG", "LinkLeftMovePoint");
    }

    public void OnOpenTip(PackDataViewBaseItem item)
    {
        SetItemInfo(item.itemInfo!);
        Need("TipBG/Tab/Grid").Active = item.itemInfo!.isShowButtonList;
        ShowTip.SetItemBtns(item, Need("TipBG/Tab/SourceBtn"), Need("TipBG/Tab/Grid"));
    }

    /// <summary>Lists the item's sources.</summary>
    public void OnOpenLink(ItemInfo itemInfo)
    {
        _itemId = itemInfo.strID;
        ShowInfoInfo(itemInfo);
        ShowLinkInfo(itemInfo);
    }

    /// <summary>Moves the tip to the left of the middle, beside another window.</summary>
    public void SetLeftHideBG(bool showBG)
    {
        Need("Mask").Active = showBG;
        Area tip = Need("TipBG").Area!;
        // Half the width to the left: a tip 400 wide gets x = -200. Call this after the tip is
        // filled, because SetItemInfo decides anew whether Sell is visible.
        tip.AnchoredPosition = new(-tip.Width / 2, 0);
        Need("TipBG/BG/Sell").Active = false;
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Mask"), HideSelf);
        BindButton(Need<Button>("ClosedBtn"), HideSelf);
    }

    protected override void OnClose(bool forceClose) => Clear();

    protected override Button? FindEscapeButton() => Need<Button>("Mask");

    private void SetItemInfo(ItemInfo itemInfo)
    {
        Need<Text>("TipBG/BG/Head/Names/Title").Content = UtilsProp.GetColorName(itemInfo);
        _tipItem = UIManager.CreateNormalItem(itemInfo);
        Place(_tipItem, "TipBG/BG/Head/ItemPoint");
        // The level, type, description and price text come from the item at quality 0, while the
        // name and the cell above use the item as given. Without a role there is no level to
        // compare, so these texts aren't filled.
        if (UtilsProp.GetItemInfo(itemInfo.strID, 0) is not { } row || ObjectManager.mRole is not { } role)
            return;
        Need("TipBG/BG/Sell").Active = itemInfo.iSellPrice != 0;
        Need<Text>("TipBG/BG/Sell/Text").Content = $"{row.iSellPrice:N0}";
        string level = UtilTools.FormatWith(TextManager.GetUIString("ItemTipPanel_Level"), row.iLimitLevel);
        Need<Text>("TipBG/BG/Head/Names/UseLv").Content = role.mLevel < row.iLimitLevel ? LabelTool.RedString(level) : level;
        // A limit of 0 or 1 excludes nobody, so it isn't shown.
        Need("TipBG/BG/Head/Names/UseLv").Active = row.iLimitLevel > 1;
        Need<Text>("TipBG/BG/Head/Names/Type").Content = UtilsProp.GetItemTypeStr(row);
        Need<Text>("TipBG/BG/Des").Content = UtilsProp.GetDescription(row);
    }

    private void ShowInfoInfo(ItemInfo itemInfo)
    {
        _linkItem = UIManager.CreateNormalItem(itemInfo, 1);
        Place(_linkItem, "BG/ItemPoint");
        Need<Text>("BG/Title").Content =
            $"<color={itemInfo.nameColor}>{UtilsProp.GetName(itemInfo)}</color>\n<size=15>{TextManager.GetString("LinkPanel_Title")}</size>";
    }

    private void ShowLinkInfo(ItemInfo itemInfo)
    {
        foreach (string source in itemInfo.SourceList.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            // A source is an id with an optional level: "12:30" gives link 12 from level 30, and
            // "12" alone gives level 1. More than one part after the id also counts as level 1.
            // Sources without a link row or a function row are left out.
            if (source.Split(':') is [var id, .. var level] && TemplateManager.GetTemplateData<LinkData>()?.Find(id) is { } link
                && TemplateManager.GetTemplateData<FuncRecData>()?.Find(link.UIPanel) is { } function)
                AddSource(link, function, level is [var from] ? UtilTools.IntParse(from) : 1);
        }
        // Counts the entries that were really added, so the notice also appears if the item names
        // sources but none could be resolved.
        Need("BG/None").Active = _sources.Count == 0;
    }

    /// <param name="level">The level from which the player can get the item there.</param>
    private void AddSource(LinkTpl link, FuncRecTpl function, int level)
    {
        Node entry = Need("BG/Item").Copy(Need("BG/Scroll View/Content"));
        bool isLevelTooLow = ObjectManager.mRole?.mLevel < level;
        // Without a role, both the level check and the activity check let the source pass, since
        // comparing null with a level is false and null differs from false. Only HasWindow decides
        // then.
        bool isOpen = !isLevelTooLow && Functions.HasWindow(function)
            && ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(function.ID, false) != false;
        entry.FindChild("Title")!.GetComponent<Text>()!.Content = TextManager.GetString(link.Des);
        // The text is replaced only if the level is the obstacle; a source closed for another
        // reason keeps the text of the copied node.
        if (isLevelTooLow)
            BindTextFormat(entry.FindChild("Closed")!.GetComponent<Text>(), "ItemTipPanel_Level", level);
        entry.FindChild("Closed")!.Active = !isOpen;
        entry.FindChild("Button")!.Active = isOpen;
        BindButton(entry.FindChild("Button")!.GetComponent<Button>(), () =>
        {
            ObjectManager.mRole?.GoToEvent(entry, function.UIPanel, _itemId, link.Params);
            HideSelf();
        }, ButtonAniType.none);
        entry.Active = true;
        _sources.Add(entry);
    }

    private void Place(NormalItem? cell, string point)
    {
        if (cell != null)
            cell.PutInto(Need(point));
    }

    /// <summary>
    /// Copies just the anchored position, so both nodes need matching anchors to end up in the same
    /// place.
    /// </summary>
    private void MoveTo(string part, string point) => Need(part).Area!.AnchoredPosition = Need(point).Area!.AnchoredPosition;

    private void Clear()
    {
        // Recycle also sets the field to null, so clearing twice in a row does no harm.
        NormalItem.Recycle(ref _tipItem);
        NormalItem.Recycle(ref _linkItem);
        _sources.ForEach(static entry => entry.Destroy());
        _sources.Clear();
    }
}
