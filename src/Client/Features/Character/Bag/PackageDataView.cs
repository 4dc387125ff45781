namespace Orrin.Client.Features.Character;

/// <summary>The player's bag.</summary>
public sealed class PackageDataView() : BagView(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX)
{
    // What the game offers to use at once; the role fills these.

    /// <summary>Better equipment than that worn, by its slot.</summary>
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

    /// <summary>How many there are of each item whose <see cref="ItemInfo.iItemType"/> it is.</summary>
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
        if (UtilsProp.GetItemInfo(strId, 0) is not JewelItemInfo aim)
            return [];
        return
        [
            .. mPackItems.Values
                .Where(item => item.itemInfo is JewelItemInfo gem && gem.iItemType == aim.iItemType && gem.iLevel < aim.iLevel)
                .GroupBy(item => item.itemInfo!.strID)
                .Select(gems => new PackDataViewJewelItem
                {
                    uniqueId = gems.First().uniqueId,
                    itemInfo = gems.First().itemInfo,
                    stackNumber = CountOf(gems),
                }),
        ];
    }

    /// <summary>The bian stones up to a quality.</summary>
    /// <param name="isSuit">0 leaves out those of suits.</param>
    public List<PackDataViewBaseItem> GetBianStoneListByColorAndSuit(int color, int isSuit)
        => [.. BianStones.Where(stone => stone.itemInfo!.iColorLevel <= color && (isSuit != 0 || stone.BianStone!.ExtractionLib < 1))];

    /// <summary>The better bian stones of suits.</summary>
    public DictionaryEx<string, PackDataViewBaseItem> GetBianStoneWithSpecial()
        => ByUniqueId(BianStones
            .Where(stone => stone.BianStone!.ExtractionLib > 0 && stone.itemInfo!.iColorLevel > (int)ItemQuality.Purple));
}
