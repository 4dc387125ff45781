namespace Orrin.Client.Features.Character;

// Icons and colours of items.
public static partial class UtilsProp
{
    private const string EquipIcons = "Textures/Photo/Equip/";
    private const string ItemIcons = "Textures/Photo/Item/";
    private const string Frames = "Textures/Photo/ItemFrame/";

    private static readonly string[] s_colors = ["#EEEBE9", "#6BDE44", "#36BAEB", "#C049F2", "#E7851C", "#E40000"];

    /// <summary>The frame of an item's quality.</summary>
    public static string GetIconFramePath(ItemInfo? item)
        => $"{Frames}{(item?.iColorLevel is >= (int)ItemQuality.White and <= (int)ItemQuality.Red and var quality ? quality : 0)}";

    public static string GetIconFramePath(string itemId) => GetIconFramePath(GetItemInfo(itemId, 0));

    /// <summary>The icon of equipment for a man (1) or a woman (2).</summary>
    public static string GetEquipIconPath(int sex, EquipItemInfo info)
    {
        if (sex is 1 or 2)
            return EquipIcons + (sex == 1 ? info.strMalePhoto : info.strFemalePhoto);
        LogSystem.LogError("Get equip icon error, undefined gender ", sex);
        return "";
    }

    /// <summary>The icon of a soul. Those for weapons have one for each career.</summary>
    public static string GetEnchantIconPath(int job, EnchantingInfo info)
        => info.strEquipType == s_equipSlots[0] ? $"{ItemIcons}{info.strPhoto}_{job}" : ItemIcons + info.strPhoto;

    public static string GetItemIconPath(ItemInfo? item) => GetItemIconPath(item, ObjectManager.mRole?.sex ?? 1);

    public static string GetItemIconPath(ItemInfo? item, int sex) => item switch
    {
        null => "",
        EquipItemInfo equip => GetEquipIconPath(sex, equip),
        EnchantingInfo soul => GetEnchantIconPath(ObjectManager.mRole?.job ?? 1, soul),
        _ => ItemIcons + item.strPhoto,
    };

    /// <summary>Souls have the same icon for all careers here.</summary>
    public static string GetItemIconPath(string id) => GetItemInfo(id, 0) switch
    {
        EnchantingInfo soul => ItemIcons + soul.strPhoto,
        var item => GetItemIconPath(item),
    };

    /// <summary>The colour of a quality as "#rrggbbaa".</summary>
    public static string GetItemColor(int iColorLevel) => s_colors[(uint)iColorLevel < s_colors.Length ? iColorLevel : 0] + "FF";

    /// <summary>The same as "#rrggbb". Red keeps its alpha part.</summary>
    public static string GetItemColorNoAlpha(int iColorLevel)
        => iColorLevel == (int)ItemQuality.Red ? GetItemColor(iColorLevel) : GetItemColor(iColorLevel)[..^2];
}
