/*
 * Draws the bag as a recycled list of cells, with either a cell for each slot or only the items of
 * the chosen tab. A tab's action sets _tab, lets FilterItems rebuild _shown and then has
 * RestartList start or refill the list. Changes to the bag or the worn equipment call Repaint, and
 * Paint filters again before it shows the list. The list asks Fill for its cells by row, so _tab,
 * _shown and Rows have to agree before the list is touched. Unlocking and arranging are sent to
 * the server as commands.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The bag: all slots, or the items of one kind. A click on an item opens its tip, a click on a locked slot offers to unlock it.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Right/CharacterPanel/BagPanelMid")]
public sealed class BagPage : SubPanelLogic
{
    private const string List = "Left/BG_Top/Canvas/BgPanel/ScrollView";
    private const int ArrangeSound = 143;

    /// <summary>
    /// FilterItems rebuilds this from the bag's items. It is filled under the All tab too, but Fill
    /// then looks items up by slot, because empty and locked slots need cells as well.
    /// </summary>
    private readonly List<PackDataViewBaseItem> _shown = [];
    private List<Action> _filters = [];
    private PackItemTab _tab;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static PackageDataViewItem Size => Items.packageViewProp;

    public void UpdateTempButtonVisible() =>
        Need("Left/BG_Bottom/tempBag").Active = Instance.Get<TempPackageDataView>()!.mPackItems.Count > 0;

    /// <summary>Asks the player to pay for a locked slot, and for all locked ones before it.</summary>
    /// <param name="index">The slot, from 0.</param>
    /// <param name="agreed">Runs when the player agrees, even without enough money.</param>
    public static void UnLockBag(int index, Action? agreed = null)
    {
        // Slots are paid for in sequence up to the clicked one. With 30 unlocked, index 32 gives
        // 32 + 1 - 30 = 3 slots, and the cost is three times the configured price.
        int count = index + 1 - Size.Unlocked;
        int cost = count * GameConfigManager.GetIntVal("BagUnlockCost");
        string question = UtilTools.FormatWith(TextManager.GetString("SystemPrompt_UnlockBag"), cost, count);
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ =>
        {
            agreed?.Invoke();
            // Without a role the result is null, which does not equal true, so nothing is sent.
            // The command takes the slot counted from 1, hence index + 1.
            if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, cost, jumpTo: true, showTip: true) == true)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_UNLOCK,
                    index + 1, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);
        });
    }

    protected override void OnInit()
    {
        // All has to stay first, because OnOpen runs the first action to choose the starting tab.
        _filters = BindTab(
        [
            FilterOf("All", PackItemTab.All), FilterOf("Equip", PackItemTab.Equipment), FilterOf("Material", PackItemTab.Material),
            FilterOf("Other", PackItemTab.Other),
        ]);
        BindButton(Need<Button>("Left/BG_Bottom/ClearUpBtn"), Arrange, soundIndex: ArrangeSound);
        BindButton(Need<Button>("Left/BG_Bottom/fastForge"), static () => UIManager.CreatePanel<ForgePanel>());
        BindButton(Need<Button>("Left/BG_Bottom/forgeBianStone"), static () => UIManager.CreatePanel<BianStoneForgePanel>());
        BindButton(Need<Button>("Left/BG_Bottom/tempBag"), static () => UIManager.CreatePanel<TempPackagePanel>());
        Items.Changed.Add(this, Repaint);

        // Items in the bag are compared with the worn ones.
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, Repaint);
        Instance.Get<TempPackageDataView>()!.Changed.Add(this, _ => UpdateTempButtonVisible());
    }

    protected override void OnOpen(params object?[] args)
    {
        _filters[0]();
        UpdateTempButtonVisible();
        if (ObjectManager.mRole is not { } role)
            return;
        Need("Left/BG_Bottom/fastForge").Active = role.Get<Functions>().CheckFuncActivity(FuncType.Forge, false);
        Need("Left/BG_Bottom/forgeBianStone").Active = role.Get<Functions>().CheckFuncActivity(FuncType.Meridian, false);
        // The stored count is shown first, so the button is right even before the timer's callback
        // runs.
        ShowCooldown(role.Get<Bag>().clearBagCD);
        role.Get<Bag>().StartClearBagTimer((count, _) => ShowCooldown(count), 0);
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>(List));

    /// <summary>Keeps the scroll position.</summary>
    public override void Paint()
    {
        // Filtering comes first, because Rows depends on _shown for the tabs other than All.
        FilterItems();
        LoopScrollManager.Show<NormalItem>(Need<RecyclingList>(List), Rows, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
    }

    /// <summary>
    /// With a capacity of 100 and 40 unlocked slots, All has 100 rows, the last 60 of them locked.
    /// Other tabs have a row for each match. A negative capacity counts as 0.
    /// </summary>
    private int Rows => _tab == PackItemTab.All ? Math.Max(0, Size.mCapactity) : _shown.Count;

    private ToggleTab FilterOf(string button, PackItemTab tab) => new()
    {
        m_TabBtn = Node.FindChild($"Right/TabGrid/{button}")!.GetComponent<Button>(),
        m_ToggleAction = () =>
        {
            // Both calls below read _tab, so it has to be set before them.
            _tab = tab;
            FilterItems();
            RestartList();
        },
    };

    private void FilterItems()
    {
        _shown.Clear();
        foreach (PackDataViewBaseItem item in Items.mPackItems.Values)
        {
            if (_tab == PackItemTab.All || ObjectManager.mRole?.Get<Bag>().GetPackItemTab(item.itemInfo!) == (int)_tab)
                _shown.Add(item);
        }
        // The counter covers the whole bag whatever the tab: 12 items in 40 unlocked slots give
        // "12 / 40".
        Need<Text>("Left/BG_Bottom/Capactity").Content = $"{Items.mPackItems.Count} / {Math.Max(0, Size.Unlocked)}";
        // The notice is for filtered tabs without a match; All still has its slots to show.
        Need("Left/None").Active = _shown.Count == 0 && _tab != PackItemTab.All;
    }

    private void RestartList()
    {
        RecyclingList list = Need<RecyclingList>(List);
        // An empty list has to be started with its pool and Fill, while one with cells only needs
        // a new count.
        if (list.Cells.Count == 0)
        {
            LoopScrollManager.Start<NormalItem>(list, Rows, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
            return;
        }

        // Reusing the cells avoids a stutter when the filter changes.
        list.Count = Rows;
        // The count is set before the refill, so that the refill works with the rows of the new
        // filter.
        list.Refill();
    }

    /// <summary>
    /// With a filter, the row is a position in _shown, and a row past its end gives an empty cell.
    /// With All, the row is a slot: with 40 unlocked, row 39 looks up slot 40 and row 40 is the
    /// first locked one.
    /// </summary>
    private void Fill(NormalItem cell, int index)
    {
        if (_tab != PackItemTab.All)
        {
            ShowItem(cell, _shown.ElementAtOrDefault(index));
        }
        else if (index < Size.Unlocked)
        {
            ShowItem(cell, Items.GetPackItemByIndex(index + 1));
        }
        else
        {
            cell.Open(new NormalItem.NormalItemParam { btnAction = () => UnLockBag(index) });
            cell.imglock.Active = true;
        }
    }

    private static void ShowItem(NormalItem cell, PackDataViewBaseItem? item)
    {
        if (item is null)
            cell.Open();
        else
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = item.itemInfo,
                num = item.StackNumber,
                battleAbility = item.battleAbility,
                bTrade = item.bTrade,
                btnAction = () => ShowTip.ShowItemTip(item.itemInfo, ShowTip.OpenType.Package, item.index, setLeft: false, showBG: true),
            });
    }

    private void Arrange()
    {
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE,
            DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);
        // The cooldown starts at once from the configured length, without waiting for an answer
        // from the server.
        int cooldown = GameConfigManager.GetIntVal("BagClearCD");
        ShowCooldown(cooldown);
        ObjectManager.mRole?.Get<Bag>().StartClearBagTimer((count, _) => ShowCooldown(count), cooldown);
    }

    /// <summary>Shows the remaining cooldown of the button that arranges the bag.</summary>
    private void ShowCooldown(int seconds)
    {
        // The timer belongs to the role's Bag and not to this page, so its callback can come when
        // the node is gone.
        if (Node == null)
            return;
        Need<Button>("Left/BG_Bottom/ClearUpBtn").Usable = seconds <= 0;
        string label = TextManager.GetString("CharacterPanel_ClearUp");
        Need<Text>("Left/BG_Bottom/ClearUpBtn/Text").Content = seconds > 0 ? $"{label} ({seconds})" : label;
    }
}
