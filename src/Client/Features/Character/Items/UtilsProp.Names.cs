namespace Orrin.Client.Features.Character;

// What items are called.
public static partial class UtilsProp
{
    /// <summary>The text in the colour of the item's quality.</summary>
    public static string GetColor(ItemInfo itemInfo, string str) => $"<color={itemInfo.nameColor}>{str}</color>";

    /// <summary>The item's name, the same for all qualities of equipment.</summary>
    public static string GetName(ItemInfo? itemInfo) => itemInfo is null ? ""
        : TextManager.GetNameString(itemInfo.IsEquip ? EquipClientData.WithoutQuality(itemInfo.strID) : itemInfo.strID);

    /// <summary>The item's name in the colour of its quality.</summary>
    public static string GetColorName(ItemInfo itemInfo) => GetColor(itemInfo, GetName(itemInfo));

    /// <summary>The name of the item's kind.</summary>
    public static string GetItemTypeStr(ItemInfo itemInfo) => TextManager.GetUIString("ItemTipPanel_" + itemInfo switch
    {
        { strID: "Exp" } => "Exp",
        EquipItemInfo equip => $"Position{GetEquipPosition(equip.strEquipType)}",
        {
            strScript: "Jewel" or "StrengthenStone" or "PolishedStone" or "Material" or "ToolItem" or "BoxItem" or "Key" or "TaskItem" or "MoneyItem",
        } => itemInfo.strScript,
        { strScript: "Soul" } => "Enchant",
        { strScript: "Bianstone" } => "BianStone",
        _ => "Other",
    });
}
