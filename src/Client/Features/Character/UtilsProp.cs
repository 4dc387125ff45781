namespace Orrin.Client.Features.Character;

/// <summary>
/// Converts item ids and attributes into what windows show. This file finds items; the others find names, icons, attributes and power.
/// </summary>
public static partial class UtilsProp
{
    private static readonly string[] s_equipSlots = ["Weapon", "Necklace", "Ring", "Glove", "Helmet", "Cloth", "Pants", "Shoes", "Wing"];

    // An id belongs to the first of these kinds of which it contains a word.
    private static readonly (ItemInfoType Kind, string[] Words)[] s_kinds =
    [
        (ItemInfoType.Capital,
        [
            "CapitalCopper", "CapitalSilver", "CapitalBindGold", "CapitalSmelt", "CapitalGuild", "CapitalHonor", "CapitalBattleSoul", "Exp",
            "FrontierScore", "CapitalChivalry", "FriendShip", "CapitalBattleHonor", "CapitalTradeSilver", "CapitalCampvalue",
            "CapitalWishScore", "GuildCapital", "GuildProsperity",
        ]),
        (ItemInfoType.Equip, ["Equip"]),
        (ItemInfoType.Item, ["Item"]),
        (ItemInfoType.Jewel, ["Jewel"]),
        (ItemInfoType.Enchanting, ["Soul"]),
        (ItemInfoType.Item, ["Mark"]),
        (ItemInfoType.BianStone, ["BianStone"]),
    ];

    public static ItemInfoType GetTypeByItemId(string strItemId)
        => s_kinds.FirstOrDefault(kind => Array.Exists(kind.Words, word => strItemId.Contains(word, StringComparison.Ordinal))).Kind;

    /// <summary>The item of an id, or null. Equipment and bian stones come as copies, others are shared.</summary>
    /// <param name="quality">For equipment and bian stones. With 0, the id determines the quality of equipment.</param>
    public static ItemInfo? GetItemInfo(string strItemId, int quality) => GetTypeByItemId(strItemId) switch
    {
        ItemInfoType.Equip => TemplateManager.GetTemplateData<EquipClientData>()?.GetEquipItemInfo(
            quality == 0 ? strItemId : EquipClientData.WithQuality(strItemId, quality)),
        ItemInfoType.Jewel => TemplateManager.GetTemplateData<JewelData>()?.Find(strItemId),
        ItemInfoType.Capital or ItemInfoType.Item => TemplateManager.GetTemplateData<ItemClientData>()?.Find(strItemId),
        ItemInfoType.Enchanting => TemplateManager.GetTemplateData<EnchantingData>()?.Find(strItemId),
        ItemInfoType.BianStone => TemplateManager.GetTemplateData<BianstoneData>()?.GetItemInfo(strItemId, quality),
        _ => null,
    };

    /// <summary>The first auction row within a range of trade categories.</summary>
    public static AuctionItemTpl? GetItemInfoByTradeCate(long up, long down)
        => TemplateManager.GetTemplateData<AuctionItemData>()?.GetAll().FirstOrDefault(row => up <= row.TradeCate && row.TradeCate <= down);

    public static AuctionItemTpl? GetItemInfoByTradeCate(long tradeCate) => GetItemInfoByTradeCate(tradeCate, tradeCate);

    /// <summary>The slot of a kind of equipment, from 1; 0 for an unknown kind.</summary>
    public static int GetEquipPosition(string Type) => Array.IndexOf(s_equipSlots, Type) + 1;

    public static string GetEquipPositionName(int index) => TextManager.GetUIString($"ComposePanel_Position{index}");

    /// <summary>Whether a career is one of the digits of a limit.</summary>
    public static bool CheckSuitEquip(int job, int limit) => limit != 0 && $"{limit}".Contains($"{job}", StringComparison.Ordinal);

    /// <summary>The number; from 100,000 on, in units of 10,000.</summary>
    public static string GetBigNum(long num) =>
        num < 100_000 ? num.ToString() : string.Format(TextManager.GetString("NormalItem_Wang"), num / 10_000);
}
