/*
 * Offers the drawings for one equipment slot and compares the product of the selected one with the
 * worn piece. ShowPiece rebuilds the drawing list, shows the worn piece and selects a drawing;
 * RefreshCastInfo then shows its product, level limit and price. The selection lives in _drawing,
 * which the list buttons or SelectDrawing set and OnClickCast reads. Changes to the bag or to the
 * smelting currency refresh the red points, which tell whether a drawing's cost is covered.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Forges new pieces for a slot from drawings. The product is shown beside the worn piece.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/CastBottom")]
public sealed class CastPage : EquipPage
{
    private const string EmberDust = "CapitalSmelt";

    /// <summary>
    /// Pairs each drawing with its button node, so that red points and the selection can be updated
    /// without rebuilding the list.
    /// </summary>
    private readonly List<(EquipForging Drawing, Node Entry)> _entries = [];
    private PriceRow _price = null!;
    /// <summary>
    /// Null until something is selected; ShowPiece then falls back to a default drawing.
    /// </summary>
    private EquipForging? _drawing;

    protected override (Node Upgrade, Node None) Parts => (Need("CastPart"), Need("NoCastPart"));

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>The product for the player's career. The text has one id for all careers, or one for each.</summary>
    public static string GetOutputEquipByJob(string outputId) =>
        outputId.Split(',') is { Length: > 2 } each ? each[Math.Clamp((Role?.job ?? 1) - 1, 0, each.Length - 1)] : outputId.Split(',')[0];

    /// <summary>The last drawing whose product the level allows, or else the first; null if there is none.</summary>
    public static EquipForging? GetOutputEquipForging(int roleLv, int equipIndex)
        => DrawingsFor(equipIndex).LastOrDefault(drawing => OutputOf(drawing)?.iLimitLevel <= roleLv)
            ?? DrawingsFor(equipIndex).FirstOrDefault();

    /// <summary>Whether a drawing's product is better than the worn piece.</summary>
    public static bool IsBetter(EquipForging drawing) => OutputOf(drawing) is { } output && RoleEquipmentInfo.IsBetter(output);

    /// <summary>Selects a drawing, also before the page opens.</summary>
    public void SelectDrawing(EquipForging drawing)
    {
        // While the page is closed, the drawing is just remembered, and ShowPiece picks it up on
        // opening.
        _drawing = drawing;
        if (IsOpened)
            Paint();
    }

    protected override void OnInit()
    {
        _price = Need("CastPart/ItemGrid").GetOrAddComponent<PriceRow>();
        _price.Init();
        BindButton(Need<Button>("CastPart/CastBtn"), OnClickCast, coolTime: 0.5f);
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowRedPoints());
    }

    protected override void OnOpen(params object?[] args)
    {
        _price.Open();
        Role?.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_SMELT).Add(this, _ => ShowRedPoints());
    }

    protected override void OnHide()
    {
        base.OnHide();
        // Forgets the selection, so the next opening starts from the default unless SelectDrawing
        // is called before it.
        _drawing = null;
        _price.Hide();
    }

    /// <summary>
    /// A slot without drawings for the player's career can't be upgraded here.
    /// </summary>
    protected override bool CanUpgrade(PackDataViewEquipmentItem piece) => DrawingsFor(Slot).Count > 0;

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        RefreshDrawingList();
        ShowEquipment(piece.itemInfo, "CastPart/Pieces/Worn/ItemPoint", "CastPart/Pieces/Worn/Name", "CastPart/Pieces/Worn/Power",
            "CastPart/Pieces/Worn/Props", "CastPanel_Power");
        // The remembered drawing counts only if it belongs to this slot. Otherwise the default is
        // used: with products of level 10, 30 and 50 in that order, a role of level 42 gets the
        // one for 30, and a role of level 5 the first. Without drawings, no product is shown.
        if ((DrawingsFor(Slot).Find(drawing => drawing == _drawing) ?? GetOutputEquipForging(Role?.mLevel ?? 1, Slot)) is { } shown)
            RefreshCastInfo(shown);
    }

    /// <summary>
    /// Without a role the career is 0; without template data or a match the list is empty, never
    /// null.
    /// </summary>
    private static List<EquipForging> DrawingsFor(int slot) =>
        TemplateManager.GetTemplateData<EquipForgingData>()?.GetDateByPos(Role?.job ?? 0, slot) ?? [];

    /// <summary>The product, with the quality of its drawing.</summary>
    private static EquipItemInfo? OutputOf(EquipForging drawing)
        => UtilsProp.GetItemInfo(GetOutputEquipByJob(drawing.OutputEquip),
            UtilsProp.GetItemInfo(drawing.Drawing, 0)?.iColorLevel ?? 0) as EquipItemInfo;

    private void RefreshDrawingList()
    {
        // The old entries must go before the new ones are added, since each call copies the
        // template again.
        _entries.ForEach(static entry => entry.Entry.DestroyNow());
        _entries.Clear();
        foreach (EquipForging drawing in DrawingsFor(Slot))
        {
            Node entry = Need("CastPart/CastItem").Copy(Need("CastPart/Drawings"));
            entry.Active = true;
            entry.FindChild("Text")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
                TextManager.GetUIString($"CastPanel_Position{Slot}"),
                OutputOf(drawing)?.iLimitLevel);
            BindButton(entry.GetComponent<Button>(), () => RefreshCastInfo(drawing));
            _entries.Add((drawing, entry));
        }
        // The new entries carry the template's state until this sets their red points.
        ShowRedPoints();
    }

    /// <summary>Listeners also run while the page is hidden.</summary>
    private void ShowRedPoints()
    {
        if (!IsOpened)
            return;
        // The comparison with true also turns the red point off when there is no role.
        foreach (var (drawing, entry) in _entries)
            entry.FindChild("RedPoint")!.Active = Role?.Get<Forge>().CheckCastCost(drawing) == true;
    }

    private void RefreshCastInfo(EquipForging drawing)
    {
        _drawing = drawing;
        // Marks the button of the shown drawing and clears the mark on the others.
        foreach (var (other, entry) in _entries)
            entry.GetComponent<Button>()!.IsChosen = other == drawing;
        if (OutputOf(drawing) is not { } output)
            return;
        ShowEquipment(output, "CastPart/Pieces/Output/ItemPoint", "CastPart/Pieces/Output/Name", "CastPart/Pieces/Output/Power",
            "CastPart/Pieces/Output/Props", "CastPanel_LeastPower");
        Need("CastPart/Pieces/Output/Better").Active = RoleEquipmentInfo.IsBetter(output);
        // Without a role the comparison is false, so the limit stays hidden.
        Need("CastPart/LevelLimit").Active = Role?.mLevel < output.iLimitLevel;
        BindTextFormat(Need<Text>("CastPart/LevelLimit"), "CastPanel_LevelLimit", output.iLimitLevel);
        // The smelting currency is passed separately from the items, as 0 if the drawing doesn't
        // cost any.
        _price.Show(CapitalType.CAPITAL_SMELT, drawing.castCostDic.GetValueOrDefault(EmberDust), drawing.Items);
    }

    /// <summary>
    /// Serves the worn piece and the product alike; the node names say which side is filled.
    /// Anything but equipment leaves that side unchanged.
    /// </summary>
    private void ShowEquipment(ItemInfo? piece, [NodeName] string cellNode, [NodeName(typeof(Text))] string name,
        [NodeName(typeof(Text))] string power, [NodeName(typeof(Text))] string attributes, string powerText)
    {
        if (piece is not EquipItemInfo equip)
            return;
        ShowCell(Need(cellNode), new() { itemInfo = equip, showTip = true });
        Need<Text>(name).Content = UtilsProp.GetColorName(equip);
        BindTextFormat(Need<Text>(power), powerText, UtilsProp.GetSelfEquipBattleAbility(equip));
        Need<Text>(attributes).Content = string.Join('\n',
            UtilsProp.GetEquipStarProperty(equip, 0, translate: true)
                .Select(static property => $"{property.ValueName} {property.ValueNum}"));
    }

    private void OnClickCast()
    {
        if (_drawing is not { } drawing || Role is not { } role)
            return;
        // A local function, because it is both called below and handed to HaveEnoughItem.
        void Send() => Forge.OnLogicCast(drawing.Drawing);
        // Stops at the first cost that isn't covered, so the player is told about one shortage at
        // a time.
        foreach (var (id, count) in drawing.castCostDic)
        {
            // The smelting currency is counted by Forge and has its own message. Other costs are
            // checked by Purse, which also gets Send.
            if (id == EmberDust && role.Get<Forge>().OwnedOf(id) < count)
            {
                ShowTipText("Equip_Tip5");
                return;
            }
            if (id != EmberDust && !role.Get<Purse>().HaveEnoughItem(id, count, jumpTo: true, Send))
                return;
        }
        // Reached only when no cost in the loop was found short.
        Send();
    }
}
