namespace Orrin.Client.Features.Character;

// Names and descriptions of items.
public static partial class UtilsProp
{
    /// <summary>The text in the colour of the item's quality.</summary>
    public static string GetColor(ItemInfo itemInfo, string str) => $"<color={itemInfo.nameColor}>{str}</color>";

    /// <summary>The item's name, the same for all qualities of equipment.</summary>
    public static string GetName(ItemInfo? itemInfo) => itemInfo is null ? ""
        : TextManager.GetNameString(itemInfo.IsEquip ? EquipClientData.WithoutQuality(itemInfo.strID) : itemInfo.strID);

    /// <summary>The item's name in the colour of its quality.</summary>
    public static string GetColorName(ItemInfo itemInfo) => GetColor(itemInfo, GetName(itemInfo));

    /// <summary>The item's description. For gems, and for souls of a certain slot, it lists their attributes.</summary>
    public static string GetDescription(ItemInfo itemInfo) => itemInfo switch
    {
        JewelItemInfo gem => Describe(GetJewelBaseProperty(gem.strID)),
        EnchantingInfo { strEquipType.Length: > 0 } soul => Describe(GetEnchantBaseProperty(soul)) + "\n"
            + UtilTools.FormatWith(TextManager.GetUIString("ItemTipPanel_Place"),
                TextManager.GetUIString($"ItemTipPanel_Position{GetEquipPosition(soul.strEquipType)}")),
        _ => TextManager.GetItemDesc(itemInfo.strID + "_desc") ?? "",
    };

    private static string Describe(List<BasePackInfo> attributes) => string.Join('\n', attributes.Select(GetPropNameAndValue));

    /// <summary>The name of the item's kind.</summary>
    public static string GetItemTypeStr(ItemInfo itemInfo) => TextManager.GetUIString("ItemTipPanel_" + itemInfo switch
    {
        { strID: "Exp" } => "Exp",
        EquipItemInfo equip => $"Position{GetEquipPosition(equip.strEquipType)}",
        {
            strScript: "Jewel" or "StrengthenStone" or "PolishedStone" or "Material" or "ToolItem" or "BoxItem"
                or "Key" or "TaskItem" or "MoneyItem",
        } => itemInfo.strScript,
        { strScript: "Soul" } => "Enchant",
        { strScript: "Bianstone" } => "BianStone",
        _ => "Other",
    });
}
