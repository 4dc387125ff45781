/*
 * Lets the player pick items from the temporary bag and asks the server to move them. The choice
 * is kept in _chosen as unique ids, while _items is a snapshot of the bag that is read again by
 * Choose and Paint. Choose replaces the whole choice by an option, and OnToggled changes a single
 * item; both keep the choice within the main bag's free slots at that moment. RequestTransfer
 * turns the ids into slots and changes nothing locally, so the list follows when the bag itself
 * reports a change.
 */
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>The items in the temporary bag. The player chooses which to take out, up to the bag's free slots.</summary>
public sealed class TempPackagePanel : PanelLogic
{
    private const string List = "TempPop/TweenRoot/BG/BgPanel/ScrollView";

    /// <summary>
    /// The order must match the values of TypeShowScroll, because MarkOption uses the mode as an
    /// index into this array to find the label.
    /// </summary>
    private static readonly (TypeShowScroll Mode, string Toggle, string Label)[] s_modes =
    [
        (TypeShowScroll.All, "OptionAll", "TempKnapsackPanel_SelectOptionAll"),
        (TypeShowScroll.Locked, "OptionBind", "TempKnapsackPanel_SelectOptionBind"),
        (TypeShowScroll.Unlocked, "OptionNoBind", "TempKnapsackPanel_SelectOptionNoBind"),
        (TypeShowScroll.UnAll, "OptionUnAll", "TempKnapsackPanel_SelectOptionUnAll"),
    ];

    /// <summary>Unique ids of the chosen items, in the order of choice. An item's slot may change.</summary>
    private readonly List<string> _chosen = [];
    private List<PackDataViewBaseItem> _items = [];

    /// <summary>Options that choose many items at once, or none.</summary>
    public enum TypeShowScroll
    {
        All = 0,

        /// <summary>Items that are bound to the player.</summary>
        Locked = 1,
        Unlocked = 2,
        UnAll = 3,
    }

    private static int FreeSlots => Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount;

    public int GetNumChoosedList() => _chosen.Count;

    /// <summary>Asks the server to move the chosen items into the bag.</summary>
    public void RequestTransfer()
    {
        // Slots are looked up at the moment of sending, since they may have changed after the
        // choice. Ids that are no longer in the bag are skipped.
        var request = ValueList.Get();
        foreach (string id in _chosen)
            if (Instance.Get<TempPackageDataView>()!.GetPackItemByUID(id) is { } item)
                request.AddInt32(item.index);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX,
            MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, request);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnClose"), HideSelf);
        BindButton(Need<Button>("TakeOutBtn"), RequestTransfer);
        // ShowCount displays this button in place of TakeOutBtn while nothing is chosen, so a
        // press explains why nothing can be moved.
        BindButton(Need<Button>("TakeOutOffBtn"), () => ShowMessage("TempKnapsackPanel_NoChooseMove", 0));
        BindButton(Need<Button>("SelectorBtn"), () => Need("SelectPop").Active = true);
        BindButton(Need<Button>("SelectPop"), () => Need("SelectPop").Active = false);
        BindButton(Need<Button>("HelpBtn"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true,
            TextManager.GetUIString("TempKnapsackPanel_TitleText"), TextManager.GetUIString("TempKnapsackPanel_HelpText")));
        foreach (var (mode, toggle, label) in s_modes)
        {
            BindButton(Node.FindChild(toggle)!.GetComponent<Button>(), () => Choose(mode));
            BindText(Node.FindChild(toggle)!.FindChild("Text")!.GetComponent<Text>(), label);
        }
        Instance.Get<TempPackageDataView>()!.Changed.Add(this, Repaint);
    }

    /// <summary>Keeps the player's choice when new items arrive.</summary>
    public override void Paint()
    {
        ReadItems();
        // Drops ids whose items have left the bag. The option is reset to UnAll only if this
        // empties the choice; a choice that was already empty, such as Locked without any bound
        // items, keeps its mark.
        if (_chosen.RemoveAll(id => !_items.Exists(item => item.uniqueId == id)) > 0 && _chosen.Count == 0)
            MarkOption(TypeShowScroll.UnAll);
        ShowItems();
    }

    protected override void OnOpen(params object?[] showParams)
    {
        UIManager.GetPanelScript<CharacterMainPanel>()?.SetLeftUiVisible(false);
        // Opening starts with an empty choice, whatever was chosen the last time.
        Choose(TypeShowScroll.UnAll);
    }

    protected override void OnClose(bool forceClose)
    {
        LoopScrollManager.Clear(Need<RecyclingList>(List));
        if (UIManager.GetPanelScript<CharacterMainPanel>() is not { } character)
            return;
        character.UpdateTempButtonVisible();
        character.SetLeftUiVisible(true);
    }

    private static void ShowMessage(string key, int number) => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString("TempKnapsackPanel_NoMoveTitleText"),
        UtilTools.FormatWith(TextManager.GetUIString(key), number), PromptType.Style.OK);

    private void Choose(TypeShowScroll mode)
    {
        ReadItems();
        _chosen.Clear();
        // UnAll equals neither Locked nor Unlocked, so it matches no item and just clears the
        // choice.
        foreach (PackDataViewBaseItem item in _items
            .Where(item => mode == TypeShowScroll.All || mode == (item.bLock ? TypeShowScroll.Locked : TypeShowScroll.Unlocked)))
        {
            // Checked before adding, so the message appears only if a further matching item
            // doesn't fit. With 3 free slots and matching items in slots 1 to 5, the items in 5, 4
            // and 3 are chosen and slot 2 triggers the message. With exactly 3 matching items
            // there is none.
            if (_chosen.Count >= FreeSlots)
            {
                ShowMessage("TempKnapsackPanel_NoMoveNotice", FreeSlots);
                break;
            }
            _chosen.Add(item.uniqueId);
        }

        Need("SelectPop").Active = false;
        MarkOption(mode);
        ShowItems();
    }

    private void MarkOption(TypeShowScroll mode)
    {
        foreach (var (option, toggle, _) in s_modes)
            Node.FindChild(toggle)!.FindChild("Mark")!.Active = option == mode;
        // The cast relies on the modes being numbered from 0 without gaps.
        BindText(Need<Text>("SelectorBtn/Label"), s_modes[(int)mode].Label);
    }

    /// <summary>The last slot comes first.</summary>
    private void ReadItems() => _items = [.. Instance.Get<TempPackageDataView>()!.mPackItems.Values.Reverse()];

    private void ShowItems()
    {
        LoopScrollManager.Show<NormalItem>(Need<RecyclingList>(List), _items.Count, PoolManagerUtils.PoolKey.Prefab_NormalItem, ShowItem);
        BindTextFormat(Need<Text>("DescText"), "TempKnapsackPanel_DescText", _items.Count);
        ShowCount();
    }

    private void ShowItem(NormalItem cell, int index)
    {
        // The list may ask for an index beyond the items; such a cell is opened empty.
        if (_items.ElementAtOrDefault(index) is not { } item)
        {
            cell.Open();
            return;
        }

        // The toggle's state is taken from _chosen rather than from the cell, so the choice
        // survives when the list is shown again.
        cell.Open(new NormalItem.NormalItemParam
        {
            itemInfo = item.itemInfo,
            num = item.StackNumber,
            battleAbility = item.battleAbility,
            bTrade = item.bTrade,
            showToggle = true,
            isChoosedToggle = _chosen.Contains(item.uniqueId),
            btnAction = () => ShowTip.ShowItemTip(item.itemInfo, ShowTip.OpenType.TempPackage, item.index, setLeft: false, showBG: true),
        });
        BindToggle(cell.chooseToggle, isOn => OnToggled(cell, item.uniqueId, isOn));
    }

    private void OnToggled(NormalItem cell, string id, bool isOn)
    {
        // Removed first in both cases, so an id can't be in the list twice and an item doesn't
        // count against its own limit. With 3 free slots and 2 other items chosen, the third is
        // added; with 3 others chosen it is refused.
        _chosen.Remove(id);
        if (isOn && _chosen.Count >= FreeSlots)
        {
            // Takes the tick back without raising the toggle's event, which would run this method
            // again.
            cell.chooseToggle.SetSilently(false);
            ShowMessage("TempKnapsackPanel_NoMoveNoticeText", FreeSlots);
        }
        else if (isOn)
        {
            _chosen.Add(id);
        }
        ShowCount();
    }

    private void ShowCount()
    {
        (Need("TakeOutBtn").Active, Need("TakeOutOffBtn").Active) = (_chosen.Count > 0, _chosen.Count == 0);
        BindTextFormat(Need<Text>("TakeOutBtn/Text"), "TempKnapsackPanel_TakeOutBtnText", _chosen.Count);
    }
}
