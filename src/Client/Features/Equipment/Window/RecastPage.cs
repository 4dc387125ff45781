/*
 * Fits recasting into the shared page for upgrades with an unsaved result. The base class gets the
 * buttons, the price, the result and the requests through the overrides. What differs from
 * refining is that the price depends on the number of locked attributes, so a changed lock record
 * refreshes the price as well as the locks.
 */
using Orrin.Client.Features.Character;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Recasting replaces a piece's extra attributes, except for the locked ones. Each lock raises the price.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RecastBottom")]
public sealed class RecastPage : ResultPage<RecastItem>
{
    protected override (Node Upgrade, Node None) Parts => (Need("RecastPart"), Need("NotRecastPart"));

    protected override (Button Start, Button Save, Button Cancel) Buttons =>
        (Need<Button>("RecastPart/Bottom/RecastBtn"), Need<Button>("RecastPart/Bottom/Save"), Need<Button>("RecastPart/Bottom/Cancel"));

    protected override string Question => "RecastPanel_ConfirmSave";

    protected override UnsavedResult Result => Forge.Recasted;

    /// <summary>
    /// Looked up by the piece's level limit, its colour and the number of locks. It is null without
    /// a piece, a role or a matching row.
    /// </summary>
    protected override (CapitalType Currency, int Amount, string Items)? Price =>
        Piece?.itemInfo is { } piece && ObjectManager.mRole is { } role
            && TemplateManager.GetTemplateData<RecastConsumeData>()?.GetRecastCousume(
                piece.iLimitLevel, piece.iColorLevel, role.Get<Forge>().GetRecastItemByEquipIndex(Slot).GetLockNum()) is { } row
            ? ((CapitalType)row.CapitalType, row.CapitalNum, row.Items)
            : null;

    protected override void OnInit() =>
        BindNodes(Need("RecastPart/Bottom/ItemGrid"), Need("RecastPart/Mid/PropPanel"), Need("RecastPart/Mid/PropPanel/RecastItem"));

    protected override void OnOpen(params object?[] args)
    {
        base.OnOpen(args);
        // Subscribed at opening, after the base class has done its part. Both calls are needed,
        // since a new lock selects another row of the price table.
        ObjectManager.mRole?.Get<Forge>().recastRecordData.Changed.Add(this, _ =>
        {
            ShowLocks();
            ShowPrice();
        });
    }

    /// <summary>
    /// The colour alone decides; a red piece needs no strengthening level here, unlike in refining.
    /// </summary>
    protected override bool CanUpgrade(PackDataViewEquipmentItem piece) =>
        piece.itemInfo!.iColorLevel is (int)ItemQuality.Orange or (int)ItemQuality.Red;

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHeader(piece, "RecastPart/Mid/ItemPoint", "RecastPart/Mid/ItemName", "RecastPart/Mid/Lv");
        // Without a result there is no second attribute beside the present one, so this node is
        // hidden.
        Need("RecastPart/Mid/Jiantou").Active = HasResult;
        base.ShowPiece(piece);
    }

    /// <summary>
    /// Recasting has a single grade, so the bar is measured against the senior limit.
    /// </summary>
    protected override int MaxOf(EquipAddPackTpl property) => property.seniorMax;

    protected override void Send(int slot) => Forge.OnLogicRecast(slot);

    protected override void SendSave(int slot) => Forge.OnLogicRecastSave(slot);
}
