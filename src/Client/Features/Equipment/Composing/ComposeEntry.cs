using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Features.Equipment;

/// <summary>An item to compose from: its bound or its unbound copies in the bag, or one gem in the equipment.</summary>
/// <param name="Slot">The equipment slot with the gem; 0 for the bag.</param>
/// <param name="Socket">The gem's socket.</param>
public sealed record ComposeEntry(ItemInfo Item, int Count, bool IsBound, int Slot, int Socket)
{
    /// <summary>By level, then by quality, then the unbound items before the bound ones.</summary>
    public static Comparer<ComposeEntry> ByLevel { get; } = Comparer<ComposeEntry>.Create(
        static (left, right) => SortKey(left).CompareTo(SortKey(right)));

    public int Kind => Item.iItemType;

    public string Key => $"{Item.strID} {IsBound} {Slot} {Socket}";

    /// <summary>The product, what it takes, and the price.</summary>
    public ItemCompose Recipe { get; } = RecipeOf(Item);

    /// <summary>The number of items for one product.</summary>
    public int Needed =>
        Item is JewelItemInfo { PointValue: > 0 } gem ? Recipe.ConsumeNum / gem.PointValue : Math.Max(1, Recipe.ConsumeNum);

    public bool HasMaterials => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(Item.strID) >= Needed;

    public bool IsAffordable => HasMaterials && ObjectManager.mRole?.Get<Purse>().moneyData.MCopper >= Recipe.ConsumeCapital;

    /// <summary>The entries for all items of the player that can be composed.</summary>
    public static List<ComposeEntry> All()
    {
        if (ObjectManager.mRole is not { } role)
            return [];
        bool CanBeComposed(PackDataViewBaseItem item) => item.itemInfo is not null && !role.Get<Gems>().GetRidOfItem(item);
        return
        [
            .. Instance.Get<PackageDataView>()!.mPackItems.Values.Where(CanBeComposed)
                .GroupBy(static item => (item.itemInfo!.strID, item.bLock))
                .Select(static same => new ComposeEntry(same.First().itemInfo!, BagView.CountOf(same), same.Key.bLock, 0, 0)),
            .. RoleEquipmentInfo.GetAllGemsInParts().Where(CanBeComposed)
                .Select(static gem => new ComposeEntry(gem.itemInfo!, 1, false, gem.partIndex, gem.gemIndex)),
        ];
    }

    public bool Matches(PackDataViewBaseItem item) => item.itemInfo?.strID == Item.strID
        && (item is PackDataViewJewelItem { partIndex: > 0 } worn
            ? worn.partIndex == Slot && worn.gemIndex == Socket
            : Slot == 0 && item.bLock == IsBound);

    private static (int, int, int, bool, int, int) SortKey(ComposeEntry entry)
        => (entry.Item.iLimitLevel, (entry.Item as JewelItemInfo)?.iLevel ?? 0, entry.Item.iColorLevel,
            entry.IsBound, entry.Slot, entry.Socket);

    /// <summary>A gem becomes the next level of its kind. The recipes of other items are in a table.</summary>
    private static ItemCompose RecipeOf(ItemInfo item)
    {
        if (item is not JewelItemInfo gem)
            return TemplateManager.GetTemplateData<ItemComposeData>()?.Find(item.strID) ?? new ItemCompose { ConsumeItem = item.strID };
        JewelItemInfo next = TemplateManager.GetTemplateData<JewelData>()?.GetAll()
            .FirstOrDefault(other => other.iItemType == gem.iItemType && other.iLevel == gem.iLevel + 1) ?? gem;
        return new ItemCompose { ID = next.strID, ConsumeItem = gem.strID, ConsumeNum = next.PointValue,
            ConsumeCapital = next.iUpMoney, FastCompose = 1 };
    }
}
