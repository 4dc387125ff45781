/*
 * Fits refining into the shared page for upgrades with an unsaved result. Two toggles choose the
 * grade, and the grade decides the price, the limit of each bar and the type sent with the
 * request. Choosing another grade therefore repaints the open page. Locks play no part in the
 * price here, so a changed lock record only refreshes the lock icons.
 */
using Orrin.Client.Features.Character;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Refining changes the amounts of a piece's extra attributes, except for the locked ones.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RefineBottom")]
public sealed class RefinePage : ResultPage<ExtraPropItem>
{
    /// <summary>
    /// Kept when the page closes, so the grade is still chosen at the next opening.
    /// </summary>
    private ChooseRefineType _type = ChooseRefineType.Normal;

    /// <summary>Senior refining costs more and has higher limits.</summary>
    public enum ChooseRefineType
    {
        /// <summary>
        /// These numbers go into the request and into the price lookup, so they can't be renumbered
        /// freely.
        /// </summary>
        Normal = 1,
        Senior = 2,
    }

    protected override (Node Upgrade, Node None) Parts => (Need("RefinePart"), Need("NotRefinePart"));

    protected override (Button Start, Button Save, Button Cancel) Buttons =>
        (Need<Button>("RefinePart/Top/Refine"), Need<Button>("RefinePart/Save"), Need<Button>("RefinePart/Cancel"));

    protected override string Question => "RefinePanel_ConfirmSave";

    protected override UnsavedResult Result => Forge.Refined;

    /// <summary>
    /// Null without a piece or without a row for this grade, level limit and colour.
    /// </summary>
    protected override (CapitalType Currency, int Amount, string Items)? Price => Piece?.itemInfo is { } piece
        && TemplateManager.GetTemplateData<RefineConsumeData>()
            ?.GetRefineCousume((int)_type, piece.iLimitLevel, piece.iColorLevel) is { } row
        ? ((CapitalType)row.CapitalType, row.CapitalNum, row.Items)
        : null;

    protected override void OnInit()
    {
        BindNodes(Need("RefinePart/Top/ItemGrid"), Need("RefinePart/Mid/PropPanel"), Need("RefinePart/Mid/PropItem"));
        // A toggle reports being switched off too, so its state is passed on and Choose can ignore
        // that half of a switch.
        BindToggle(Need<Toggle>("RefinePart/Top/Left/Toggle"), isOn => Choose(isOn, ChooseRefineType.Normal));
        BindToggle(Need<Toggle>("RefinePart/Top/Right/Toggle"), isOn => Choose(isOn, ChooseRefineType.Senior));
    }

    protected override void OnOpen(params object?[] args)
    {
        base.OnOpen(args);
        ObjectManager.mRole?.Get<Forge>().refineApplyRecordData.Changed.Add(this, _ => ShowLocks());
    }

    /// <summary>
    /// A red piece also needs its slot strengthened to the configured level. The check reads the
    /// slot, not the piece, so the same piece can pass in one state of the slot and fail in
    /// another.
    /// </summary>
    protected override bool CanUpgrade(PackDataViewEquipmentItem piece) => piece.itemInfo!.iColorLevel switch
    {
        (int)ItemQuality.Orange => true,
        (int)ItemQuality.Red => RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot) >= GameConfigManager.GetIntVal("RefineStengthLv"),
        _ => false,
    };

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHeader(piece, "RefinePart/Mid/ItemPoint", "RefinePart/Mid/ItemName", "RefinePart/Mid/Lv");
        base.ShowPiece(piece);
    }

    /// <summary>
    /// With limits of 100 and 150, an amount of 90 fills 90 % of the bar in normal refining and 60
    /// % in senior refining.
    /// </summary>
    protected override int MaxOf(EquipAddPackTpl property) => _type == ChooseRefineType.Normal ? property.oriMax : property.seniorMax;

    protected override void Send(int slot) => Forge.OnLogicRefine((int)_type, slot);

    protected override void SendSave(int slot) => Forge.OnLogicRefineSave(slot);

    private void Choose(bool isChosen, ChooseRefineType type)
    {
        if (!isChosen)
            return;
        _type = type;
        // A toggle can report while the page is closed; the grade is then only stored.
        if (IsOpened)
            Paint();
    }
}
