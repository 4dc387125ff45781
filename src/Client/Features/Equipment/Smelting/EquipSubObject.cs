/*
 * Fills one selectable row with a piece's cell, name, career, level, power and attributes. Show
 * writes all of it and binds the click, Selected can then switch the highlight alone, and OnClose
 * gives the cell to Recycle.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>A row for a piece that can be smelted, with all its attributes.</summary>
[Layout("ForgePanel/SelectEquipPanel/Panel/SelectItem")]
public sealed class EquipSubObject : SubPanelLogic
{
    private NormalItem? _cell;

    /// <summary>
    /// Sets the marker and the button's chosen state together, so that the two agree.
    /// </summary>
    public bool Selected
    {
        set
        {
            Need("Selected").Active = value;
            Need<Button>("Button").IsChosen = value;
        }
    }

    public void Show(PackDataViewBaseItem piece, bool isSelected, Action onClick)
    {
        // The item must be an EquipItemInfo: another kind throws here, before the row is changed.
        var equip = (EquipItemInfo)piece.itemInfo!;
        // The cell goes by reference, so that the field holds what OnClose later recycles.
        NormalItem.Show(ref _cell, Need("ItemPoint"), new() { itemInfo = equip, battleAbility = piece.battleAbility, showStar = true });
        Need<Text>("Title").Content = UtilsProp.GetColorName(equip);
        Need<Text>("lblJob").Content = TipPanelObject.DescribeCareer(equip);
        BindTextFormat(Need<Text>("lblLv"), "EquipTipPanel_Lv", equip.iLimitLevel);
        BindTextFormat(Need<Text>("lblFighting"), "EquipTipPanel_Fighting", piece.battleAbility);
        Need<Text>("Props/Base/lblProp").Content =
            string.Join('\n', UtilsProp.GetEquipStarProperty(equip, 0, translate: false).Select(Describe));
        // Extra attributes come first, then the special ones, which need their own description;
        // each takes one line.
        Need<Text>("Props/Other/lblProp").Content = string.Join('\n', UtilsProp.GetEquipExtraProp(equip).Select(Describe)
            .Concat(UtilsProp.GetEquipSpecialProp(equip).Select(TipPanelObject.DescribeSpecial)));
        BindButton(Need<Button>("Button"), onClick, ButtonAniType.none);
        Selected = isSelected;
    }

    protected override void OnClose() => NormalItem.Recycle(ref _cell);

    private static string Describe(BasePackInfo property) => $"{TextManager.GetString(property.ValueName)} {property.ValueNum}";
}
