/*
 * Fills a furnace with up to MaxCount bag pieces and sends them off to be smelted, by hand or
 * round after round. FillFurnace takes the pieces from both the default rule and SmeltChoice, and
 * rebuilds the cells in the slots. Both bottom buttons lead to FuseRequest, which sets _isSmelting
 * and starts a timer. The round ends in OnFuseProcessFinishHandle, either after the animation that
 * OnSucceed plays or when the timer runs out. That handler refills the furnace and, in automatic
 * mode, starts the next round.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Smelts equipment, several pieces at a time. The window selects pieces that the player doesn't need. The player can select others, or let
/// the window go on by itself.
/// </summary>
public sealed class ForgePanel : PanelLogic
{
    /// <summary>
    /// OnInit and FillFurnace look up a slot node for each number below this, so the layout must
    /// have ItemPoint0 up to MaxCount - 1. SmeltChoice applies the same limit to the player's
    /// selection.
    /// </summary>
    public const int MaxCount = Limits.SmeltCount;
    private const int SmeltSound = 127;
    private const float TimeoutSeconds = 4;

    private readonly List<PackDataViewBaseItem> _furnace = [];
    /// <summary>
    /// Can be shorter than _furnace, because a piece whose cell fails to load is still smelted. The
    /// indexes of the two lists therefore needn't match.
    /// </summary>
    private readonly List<NormalItem> _cells = [];
    private QUALITYTYPE _quality;
    private bool _isAutomatic;
    /// <summary>
    /// True from FuseRequest until OnFuseProcessFinishHandle. Meanwhile the furnace must keep its
    /// pieces, so Paint and OpenChoice do nothing.
    /// </summary>
    private bool _isSmelting;

    /// <summary>The highest quality for automatic smelting.</summary>
    public enum QUALITYTYPE
    {
        /// <summary>
        /// The numbers are compared with iColorLevel and saved by Config, so changing one changes
        /// what a stored setting means.
        /// </summary>
        GREEN = 1,
        BLUE = 2,
        PURPLE = 3,
        ORANGE = 4,
        RED = 5,
    }

    /// <summary>The equipment in the bag, lowest quality first.</summary>
    internal static List<PackDataViewBaseItem> AllEquipment =>
    [
        .. Instance.Get<PackageDataView>()!.mPackItems.Values.Where(static item => item.itemInfo is EquipItemInfo)
            .OrderBy(static item => item.itemInfo!.iColorLevel)
            .ThenBy(static item => item.itemInfo!.iLimitLevel)
            .ThenBy(static item => item.index),
    ];

    protected override void OnInit()
    {
        // OnRole and OnClose fetch these two components without creating them, so they must be
        // attached here.
        Need("AllPanel/PropPanel").GetOrAddComponent<SmeltLevel>();
        Need("SelectEquipPanel").GetOrAddComponent<SmeltChoice>().Init();
        for (int i = 0; i < MaxCount; i++)
            BindButton(SlotNode(i).GetComponent<Button>(), OpenChoice);
        BindButton(Need<Button>("BG_Closed/ClosedBtn"), HideSelf);
        BindButton(Need<Button>("AllPanel/Bottom/NormalBtn"), ConfirmFuseHandle);
        BindButton(Need<Button>("AllPanel/Bottom/QuickBtn"), ToggleAutomatic);
        BindButton(Need<Button>("AllPanel/ForgeTop/btnHelp"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true, TextManager.GetUIString("ForgePanel_HelpTitle"), TextManager.GetUIString("ForgePanel_Help")));
        BindButton(Need<Button>("AllPanel/ForgeTop/Image"),
            static () => ShowTip.ShowItemTip(UtilsProp.GetItemInfo("CapitalSmelt", 0),
                ShowTip.OpenType.Others, 0, setLeft: false, showBG: true));
        BindQualities();
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    /// <summary>Removes pieces that have left the bag, for example because they were smelted when it was nearly full.</summary>
    public override void Paint()
    {
        // Smelted pieces can leave the bag while their cells are still flying, so nothing is
        // removed during a round. The copy is needed because FillFurnace clears _furnace before it
        // reads its argument.
        if (!_isSmelting
            && _furnace.RemoveAll(static piece => Instance.Get<PackageDataView>()!.GetPackItemByUID(piece.uniqueId) is null) > 0)
            FillFurnace([.. _furnace]);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        UIManager.HidePanel<FastUsePanel>();
        _isSmelting = false;
        ChooseEquipForDefaultRule();
        SetAutomatic(false, "ForgePanel_Quick");
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Forge>().Smelted.Add(this, OnSucceed);
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_SMELT).Add(this, ShowEmberDust);
        ShowEmberDust(role.Get<Purse>().moneyData.MSmelt);
        // VIP levels beyond the table get its last rate: with 4 rates, level 6 reads index 3. A
        // missing or empty table counts as "0", which hides the tip.
        string bonus = TemplateManager.GetTemplateData<VipRightData>()?.Find("vip_SMELT_INC_RATE")?.valueArray is { Length: > 0 } rates
            ? rates[Math.Min(role.VipLevel, rates.Length - 1)] : "0";
        Need("AllPanel/ForgeTop/ForgeMonthTip").Active = bonus != "0";
        BindTextFormat(Need<Text>("AllPanel/ForgeTop/ForgeMonthTip"), "PayShoppingPanel_ForgeMonthTip", bonus);
        Need("AllPanel/PropPanel").GetComponent<SmeltLevel>()!.Follow(role);
    }

    protected override void OnClose(bool forceClose)
    {
        RemoveCells();
        // The list gives up its rows before Release destroys the pool they come from.
        Need("SelectEquipPanel").GetComponent<SmeltChoice>()!.Hide();
        SmeltChoice.Release();
    }

    private Node SlotNode(int i) => Node.FindChild($"AllPanel/Top/ItemPoint{i}")!;

    private void ShowEmberDust(long amount) => Need<Text>("AllPanel/ForgeTop/Smeltlbl").Content = $"{amount:N0}";

    private void BindQualities()
    {
        _quality = (QUALITYTYPE)Config.GetForgeQuality();
        foreach (var (name, quality) in (ReadOnlySpan<(string, QUALITYTYPE)>)
            [("Green", QUALITYTYPE.GREEN), ("Blue", QUALITYTYPE.BLUE), ("Purple", QUALITYTYPE.PURPLE), ("Orange", QUALITYTYPE.ORANGE)])
        {
            Toggle toggle = Node.FindChild($"AllPanel/AutoParmConfigPanel/Container/{name}")!.GetComponent<Toggle>()!;
            // A stored value without a toggle, such as RED, leaves all four off but still applies
            // to automatic smelting.
            toggle.SetSilently(quality == _quality);
            BindToggle(toggle, isOn =>
            {
                // Switching a toggle off changes nothing; the one that is switched on sets and
                // saves the quality.
                if (!isOn)
                    return;
                _quality = quality;
                Config.SaveForgeQuality((int)quality);
            });
        }
    }

    /// <summary>
    /// Selects pieces that the player doesn't need: those no stronger than the worn ones, and low qualities for other careers.
    /// </summary>
    private void ChooseEquipForDefaultRule() => FillFurnace([.. AllEquipment
        .Where(static piece => RoleEquipmentInfo.GainOf((EquipItemInfo)piece.itemInfo!) <= 0
            || (piece.itemInfo!.iColorLevel < (int)ItemQuality.Purple && !IsBetter(piece)))
        .Take(MaxCount)]);

    /// <summary>
    /// The cast holds because AllEquipment, the source of the furnace's pieces, lets through
    /// nothing but EquipItemInfo.
    /// </summary>
    private static bool IsBetter(PackDataViewBaseItem piece) => RoleEquipmentInfo.IsBetter((EquipItemInfo)piece.itemInfo!);

    private void FillFurnace(List<PackDataViewBaseItem> pieces)
    {
        _furnace.Clear();
        _furnace.AddRange(pieces);
        RemoveCells();
        for (int i = 0; i < MaxCount; i++)
        {
            Node slot = SlotNode(i);
            // With 3 pieces, slots 0 to 2 get cells and the later ones show the add icon.
            slot.FindChild("AddIcon")!.Active = i >= _furnace.Count;
            if (i >= _furnace.Count)
                continue;
            NormalItem? cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                continue;
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = _furnace[i].itemInfo,
                battleAbility = _furnace[i].battleAbility,
                btnAction = OpenChoice
            });
            cell.PutInto(slot);
            _cells.Add(cell);
        }
        // Also enables the button again after FuseRequest has disabled it.
        Need<Button>("AllPanel/Bottom/NormalBtn").Usable = _furnace.Count > 0;
    }

    private void RemoveCells()
    {
        // A tween that kept running would go on moving a cell after its return to the pool.
        _cells.ForEach(static cell => Tween.Stop(cell.Node));
        NormalItem.Recycle(_cells);
    }

    private void OpenChoice()
    {
        if (!_isSmelting)
            Need("SelectEquipPanel").GetComponent<SmeltChoice>()!.Open(_furnace, FillFurnace);
    }

    private void ConfirmFuseHandle()
    {
        // The first match decides, so the player gets one question at most. A high-quality piece
        // that is also better raises the question about quality.
        if (_furnace.Count == 0)
            ShowTipText("ForgePanel_NoEquipSelected");
        else if (_furnace.Exists(static piece => piece.itemInfo!.iColorLevel >= (int)ItemQuality.Orange))
            Ask("ForgePanel_Tip2");
        else if (_furnace.Exists(IsBetter))
            Ask("ForgePanel_Better");
        else
            FuseRequest();

        // FuseRequest checks its conditions again, since the furnace can change while the box is
        // open.
        void Ask(string question)
            => SystemPrompt.ShowMsgBox(TextManager.GetUIString("ForgePanel_Tip1"), TextManager.GetUIString(question),
                PromptType.Style.CANCEL_OK, _ => FuseRequest(), owner: this);
    }

    /// <summary>Smelts the pieces in the furnace. Does nothing while an earlier request is running.</summary>
    private void FuseRequest()
    {
        if (_isSmelting || _furnace.Count == 0)
            return;
        _isSmelting = true;
        Need<Button>("AllPanel/Bottom/NormalBtn").Usable = false;
        Forge.OnLogicSmelt([.. _furnace.Select(static piece => piece.uniqueId)]);
        // The wait is tied to the fire node, so OnSucceed can cancel it there. Without an answer
        // in time, the round ends anyway and the window doesn't stay locked.
        Tween.Wait(TimeoutSeconds, Need("AllPanel/Top/ItemOverPoint")).OnEnd(OnFuseProcessFinishHandle);
    }

    private void OnSucceed(Forge forge)
    {
        // An answer that comes after the timeout is ignored, because the furnace has been refilled
        // by then.
        if (!_isSmelting)
            return;
        Node fire = Need("AllPanel/Top/ItemOverPoint");
        // Cancels the timeout. If the answer came after 3.5 seconds, the timer would otherwise end
        // the round in the middle of the animation, which takes 1 second.
        Tween.Stop(fire);
        foreach (NormalItem cell in _cells)
        {
            cell.Node.TweenPosition(fire.Position, 0.6).WithEase(Ease.CubicIn);
            cell.Node.TweenScale(0.3f, 0.6);
        }
        // The wait equals the flight time of the cells, so the sound and the pulse of the fire
        // start as they arrive.
        new Sequence(fire)
            .Wait(0.6)
            .Then(() => SoundControl.PlayUIAudio(SmeltSound))
            .Then(fire.TweenScale(1.35f, 0.15)).Then(fire.TweenScale(1, 0.25))
            .Then(OnFuseProcessFinishHandle);
    }

    private void OnFuseProcessFinishHandle()
    {
        // The flag must be cleared first, or the FuseRequest of the next automatic round would
        // return at once. The refill must also come before it, so that the round gets new pieces.
        _isSmelting = false;
        ChooseEquipForDefaultRule();
        if (_isAutomatic)
            AutoFuseHandle();
    }

    private void ToggleAutomatic()
    {
        // Pausing doesn't cancel a request that is under way; it stops the next round from
        // starting.
        if (_isAutomatic)
            SetAutomatic(false, "ForgePanel_Quick");
        else
            AutoFuseHandle();
    }

    /// <summary>Smelts the next pieces automatically, or stops and tells the player why.</summary>
    private void AutoFuseHandle()
    {
        // Automatic mode stops where ConfirmFuseHandle would ask about a better piece, but smelts
        // high qualities without a question if the setting allows them. With BLUE (2), a piece of
        // level 3 stops it.
        if (_furnace.Count == 0 || _furnace.Exists(piece => piece.itemInfo!.iColorLevel > (int)_quality))
        {
            SetAutomatic(false, "ForgePanel_Quick");
            ShowTipText(_furnace.Count == 0 ? "ForgePanel_NoEquipSelected" : "ForgePanel_TooGood");
        }
        else if (_furnace.Exists(IsBetter))
        {
            SetAutomatic(false, "ForgePanel_Contine");
            ShowTipText("ForgePanel_Tip6");
        }
        else
        {
            // If a round started by hand is still running, FuseRequest does nothing, but the flag
            // makes OnFuseProcessFinishHandle carry on automatically.
            SetAutomatic(true, "ForgePanel_Pause");
            FuseRequest();
        }
    }

    private void SetAutomatic(bool isRunning, string label)
    {
        _isAutomatic = isRunning;
        BindText(Need<Text>("AllPanel/Bottom/QuickBtn/Text"), label);
    }
}
