namespace Orrin.Client.Features.Character;

/// <summary>The player's bag.</summary>
public sealed class PackageDataView() : BagView(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX)
{
    // Offers for immediate use, which FastUse fills.

    /// <summary>Better equipment than the worn one, by slot.</summary>
    public readonly Dictionary<int, PackDataViewBaseItem> fastEquipDic = [];

    /// <summary>Boxes to open.</summary>
    public readonly List<PackDataViewBaseItem> fastPackItems = [];

    /// <summary>Souls for slots without one.</summary>
    public readonly Dictionary<int, PackDataViewBaseItem> fastEnchantDic = [];

    public readonly List<PackDataViewBaseItem> mustUstItems = [];

    private IEnumerable<PackDataViewBaseItem> BianStones =>
        mPackItems.Values.Where(item => item.itemInfo!.IsBianStone && item.BianStone != null);

    public void ClearFastDic()
    {
        fastEquipDic.Clear();
        fastPackItems.Clear();
        fastEnchantDic.Clear();
        mustUstItems.Clear();
    }

    public override void Clear()
    {
        base.Clear();
        ClearFastDic();
    }

    /// <summary>The number of each item of an <see cref="ItemInfo.iItemType"/>.</summary>
    public OrderedDictionary<string, int> GetSubCertainKindOfItems(int type)
    {
        var counts = new OrderedDictionary<string, int>();
        foreach (PackDataViewBaseItem item in mPackItems.Values.Where(item => item.itemInfo!.iItemType == type))
            counts[item.itemInfo!.strID] = counts.GetValueOrDefault(item.itemInfo.strID) + item.stackNumber;
        return counts;
    }

    /// <summary>The gems of the same kind and a lower level, each with its count.</summary>
    public List<PackDataViewJewelItem> GetComposeGemList(string strId)
    {
        if (UtilsProp.GetItemInfo(strId, 0) is not JewelItemInfo target)
            return [];
        return
        [
            .. mPackItems.Values
                .Where(item => item.itemInfo is JewelItemInfo gem && gem.iItemType == target.iItemType && gem.iLevel < target.iLevel)
                .GroupBy(item => item.itemInfo!.strID)
                .Select(gems => new PackDataViewJewelItem
                {
                    uniqueId = gems.First().uniqueId,
                    itemInfo = gems.First().itemInfo,
                    stackNumber = CountOf(gems),
                }),
        ];
    }

    /// <summary>Bian stones up to a quality.</summary>
    /// <param name="isSuit">0 excludes stones with a soul.</param>
    public List<PackDataViewBaseItem> GetBianStoneListByColorAndSuit(int color, int isSuit)
        => [.. BianStones.Where(stone => stone.itemInfo!.iColorLevel <= color && (isSuit != 0 || stone.BianStone!.ExtractionLib < 1))];

    /// <summary>Bian stones with a soul, above purple quality.</summary>
    public DictionaryEx<string, PackDataViewBaseItem> GetBianStoneWithSpecial()
        => ByUniqueId(BianStones
            .Where(stone => stone.BianStone!.ExtractionLib > 0 && stone.itemInfo!.iColorLevel > (int)ItemQuality.Purple));
}
