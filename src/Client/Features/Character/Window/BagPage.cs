using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The bag: all places, or the things of one kind. A press on a thing opens its tip, one on a locked place offers to unlock it.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Right/CharacterPanel/BagPanelMid")]
public sealed class BagPage : SubPanelLogic
{
    private const string List = "Left/BG_Top/Canvas/BgPanel/ScrollView";
    private const int ArrangeSound = 143;

    private readonly List<PackDataViewBaseItem> _shown = [];
    private List<Action> _filters = [];
    private PackItemTab _tab;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static PackageDataViewItem Size => Items.packageViewProp;

    /// <summary>The temporary bag's button shows while something waits there.</summary>
    public void UpdateTempButtonVisible() =>
        Need("Left/BG_Bottom/tempBag").Active = Instance.Get<TempPackageDataView>()!.mPackItems.Count > 0;

    /// <summary>Asks whether to pay for all locked places up to one.</summary>
    /// <param name="index">The place, from 0.</param>
    /// <param name="agreed">Runs when the player says yes, whether he can pay or not.</param>
    public static void UnLockBag(int index, Action? agreed = null)
    {
        int count = index + 1 - Size.Unlocked;
        int cost = count * GameConfigManager.GetIntVal("BagUnlockCost");
        string question = UtilTools.FormatWith(TextManager.GetString("SystemPrompt_UnlockBag"), cost, count);
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ =>
        {
            agreed?.Invoke();
            if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, cost, jumpTo: true, showTip: true) == true)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_UNLOCK,
                    index + 1, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);
        });
    }

    protected override void OnInit()
    {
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

        // The things in the bag are compared with what is worn.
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
        ShowPause(role.Get<Bag>().clearBagCD);
        role.Get<Bag>().StartClearBagTimer((count, _) => ShowPause(count), 0);
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>(List));

    /// <summary>The list stays where the player has scrolled it to.</summary>
    public override void Paint()
    {
        Collect();
        LoopScrollManager.Show<NormalItem>(Need<RecyclingList>(List), Rows, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
    }

    private int Rows => _tab == PackItemTab.All ? Math.Max(0, Size.mCapactity) : _shown.Count;

    private ToggleTab FilterOf(string button, PackItemTab tab) => new()
    {
        m_TabBtn = Node.FindChild($"Right/TabGrid/{button}")!.GetComponent<Button>(),
        m_ToggleAction = () =>
        {
            _tab = tab;
            Collect();
            Start();
        },
    };

    private void Collect()
    {
        _shown.Clear();
        foreach (PackDataViewBaseItem item in Items.mPackItems.Values)
        {
            if (_tab == PackItemTab.All || ObjectManager.mRole?.Get<Bag>().GetPackItemTab(item.itemInfo!) == (int)_tab)
                _shown.Add(item);
        }
        Need<Text>("Left/BG_Bottom/Capactity").Content = $"{Items.mPackItems.Count} / {Math.Max(0, Size.Unlocked)}";
        Need("Left/None").Active = _shown.Count == 0 && _tab != PackItemTab.All;
    }

    private void Start()
    {
        RecyclingList list = Need<RecyclingList>(List);
        if (list.Cells.Count == 0)
        {
            LoopScrollManager.Start<NormalItem>(list, Rows, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
            return;
        }

        // The cells that are there go on: a filter is chosen without a hitch.
        list.Count = Rows;
        list.Refill();
    }

    private void Fill(NormalItem cell, int index)
    {
        if (_tab != PackItemTab.All)
        {
            ShowThing(cell, _shown.ElementAtOrDefault(index));
        }
        else if (index < Size.Unlocked)
        {
            ShowThing(cell, Items.GetPackItemByIndex(index + 1));
        }
        else
        {
            cell.Open(new NormalItem.NormalItemParam { btnAction = () => UnLockBag(index) });
            cell.imglock.Active = true;
        }
    }

    private static void ShowThing(NormalItem cell, PackDataViewBaseItem? item)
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
        int pause = GameConfigManager.GetIntVal("BagClearCD");
        ShowPause(pause);
        ObjectManager.mRole?.Get<Bag>().StartClearBagTimer((count, _) => ShowPause(count), pause);
    }

    /// <summary>Shows how long the bag can't be arranged again.</summary>
    private void ShowPause(int seconds)
    {
        if (Node == null)
            return;
        Need<Button>("Left/BG_Bottom/ClearUpBtn").Usable = seconds <= 0;
        string label = TextManager.GetString("CharacterPanel_ClearUp");
        Need<Text>("Left/BG_Bottom/ClearUpBtn/Text").Content = seconds > 0 ? $"{label} ({seconds})" : label;
    }
}
