/*
 * Shows what strengthening the selected slot brings and costs, and sends the request for one step
 * or several. ShowPiece reads the slot's level and the piece's cap, fills both columns and stores
 * the coming steps in _steps. ShowFivePrice totals those steps, and runs again when the package or
 * the copper changes, since either can alter what is affordable. OnStrengthen checks the price
 * before Forge sends anything. The suit bonuses are left to StrengthenSuits, which is told
 * whenever the role's StrenSuitPkg changes.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Strengthens a slot, one step or several at a time.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/StrengthenBottom")]
public sealed class StrengthenPage : EquipPage
{
    /// <summary>The item that strengthening costs, besides copper.</summary>
    public const string StrengthenStone = "Item2010001";

    private const int MaxStepsAtOnce = 5;

    private PriceRow _price = null!;
    private StrengthenSuits _suits = null!;
    /// <summary>
    /// The steps a multiple strengthening can cover, at most MaxStepsAtOnce and none beyond the
    /// cap; empty when the cap is reached. ShowPiece refreshes it, and ShowFivePrice relies on it.
    /// </summary>
    private EquipStrengthen[] _steps = [];

    public enum EQUIP_STRENGTHEN_TYPE
    {
        EQUIP_STRENGTHEN_ONCE = 0,

        /// <summary>Up to five steps.</summary>
        EQUIP_STRENGTHEN_AUTO = 1,
    }

    protected override (Node Upgrade, Node None) Parts => (Need("StrengthenPart"), Need("NoStrengthenPart"));

    /// <summary>
    /// The level belongs to the slot and not to the piece in it, and is read anew at each use.
    /// </summary>
    private int Level => RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot);

    private EquipStrengthen NextStep => StepTo(Level + 1);

    protected override void OnInit()
    {
        _price = Need("StrengthenPart/Step/ItemGrid").GetOrAddComponent<PriceRow>();
        _price.Init();
        _suits = Need("AllBtn").GetOrAddComponent<StrengthenSuits>();
        _suits.Init();
        BindButton(Need<Button>("StrengthenPart/SuitBtn"), () => _suits.Open());
        BindButton(Need<Button>("StrengthenPart/Step/StrengthenOne"),
            () => OnStrengthen(EQUIP_STRENGTHEN_TYPE.EQUIP_STRENGTHEN_ONCE), coolTime: 0.3f);
        BindButton(Need<Button>("StrengthenPart/Step/StrengthenFive"),
            () => OnStrengthen(EQUIP_STRENGTHEN_TYPE.EQUIP_STRENGTHEN_AUTO), coolTime: 0.3f);
        // Bound once here and not on each open, so it also fires while the page is closed.
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowFivePrice());
    }

    protected override void OnOpen(params object?[] args)
    {
        _price.Open();
        ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER).Add(this, _ => ShowFivePrice());
        ObjectManager.mRole?.Changes(ObjPropDefine.StrenSuitPkg).Add(this, OnStrSuitCallBack);
    }

    protected override void OnHide()
    {
        base.OnHide();
        _price.Hide();
        // Also ends an animation of a new bonus, which would otherwise outlast the page.
        _suits.Hide();
    }

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        int maxLevel = Forge.GetEquipStrenMaxLv(piece.itemInfo!.strID, piece.itemInfo.iColorLevel);
        // The cap comes from the piece but the level from the slot, so the level may lie above the
        // cap; that counts as the maximum too.
        bool isMaximum = Level >= maxLevel;
        ShowHeader(piece, "StrengthenPart/ItemPoint", "StrengthenPart/ItemName", "StrengthenPart/Lv");
        BindTextFormat(Need<Text>("StrengthenPart/Cap"), "StrengthenPanel_StrLimitLv", maxLevel);
        (Need("StrengthenPart/Max").Active, Need("StrengthenPart/Step").Active) = (isMaximum, !isMaximum);
        (Need("StrengthenPart/Steps/Arrow").Active, Need("StrengthenPart/Steps/Next").Active) = (!isMaximum, !isMaximum);
        ShowLevel(piece, Level, Need<Text>("StrengthenPart/Steps/Now/Level"), Need<Text>("StrengthenPart/Steps/Now/Prop"));
        ShowLevel(piece, Level + 1, Need<Text>("StrengthenPart/Steps/Next/Level"), Need<Text>("StrengthenPart/Steps/Next/Prop"));
        _price.Show(CapitalType.CAPITAL_COPPER, NextStep.Money, $"{StrengthenStone}:{NextStep.Material}");
        // At level 8 with a cap of 10 this gives steps 9 and 10; at level 3 it gives 4 to 8. The
        // clamp to 0 is needed because Range throws on a negative count, as for level 12 with a
        // cap of 10.
        _steps = [.. Enumerable.Range(Level + 1, Math.Clamp(maxLevel - Level, 0, MaxStepsAtOnce)).Select(StepTo)];
        ShowFivePrice();
    }

    /// <summary>
    /// Leaves the old text when there are no steps; ShowPiece has then hidden the block that holds
    /// it.
    /// </summary>
    private void ShowFivePrice()
    {
        // Listeners also run while the page is hidden.
        if (!IsOpened || _steps.Length == 0)
            return;
        // The key ends in the number of steps, such as StrengthenPanel_Times2 near the cap, so
        // each count from 1 to 5 needs its own text.
        string times = TextManager.GetUIString($"StrengthenPanel_Times{_steps.Length}")!;
        int stones = _steps.Sum(static step => step.Material);
        // Compares the total for all the steps: if they need 2, 2 and 3 stones, 7 are required,
        // and a package with 6 turns the number red.
        bool isEnough = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(StrengthenStone) >= stones;
        BindTextFormat(Need<Text>("StrengthenPart/Step/FivePrice"), "StrengthenPanel_FivePrice",
            isEnough ? $"{stones}" : LabelTool.RedString($"{stones}"),
            PriceRow.TextOf(CapitalType.CAPITAL_COPPER, _steps.Sum(static step => step.Money)), times);
        Need<Text>("StrengthenPart/Step/StrengthenFive/Text").Content = times;
    }

    /// <summary>
    /// Gives an empty step if the table or the row is missing, as can happen above the last level,
    /// so callers need no null check.
    /// </summary>
    private static EquipStrengthen StepTo(int level) =>
        TemplateManager.GetTemplateData<EquipStrengthenData>()?.Find(level) ?? new EquipStrengthen();

    private static void ShowLevel(PackDataViewBaseItem piece, int level, Text number, Text attributes)
    {
        number.Content = $"+{level}";
        attributes.Content = string.Join('\n',
            UtilsProp.GetEquipStrengthenIncrementByLv(piece, level)
                .Select(static raise => $"{TextManager.GetString(raise.ValueName)} +{raise.ValueNum}"));
    }

    private void OnStrengthen(EQUIP_STRENGTHEN_TYPE type)
    {
        // Taken at the click, so the request keeps this slot even if another is selected before
        // the action runs.
        int slot = Slot;
        // Only the next step has to be affordable, also for EQUIP_STRENGTHEN_AUTO, so a player who
        // can pay for one step but not five can still send that request.
        RunIfAffordable(NextStep.Money, StrengthenStone, NextStep.Material,
            () => ObjectManager.mRole?.Get<Forge>().StrengthenRequest(type, slot));
    }

    private void OnStrSuitCallBack(CGameObject role) => _suits.ShowNewSuit();
}
