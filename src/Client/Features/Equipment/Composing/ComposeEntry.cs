using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Features.Equipment;

/// <summary>Something to compose from: a thing in the bag, bound ones by themselves, or a gem in the equipment.</summary>
/// <param name="Slot">The slot that holds the gem; 0 for the bag.</param>
/// <param name="Place">The gem's place there.</param>
public sealed record ComposeEntry(ItemInfo Item, int Count, bool IsBound, int Slot, int Place)
{
    /// <summary>By level, then by quality; unbound things and those in the bag come first.</summary>
    public static Comparer<ComposeEntry> ByWorth { get; } = Comparer<ComposeEntry>.Create(
        static (one, other) => OrderOf(one).CompareTo(OrderOf(other)));

    public int Kind => Item.iItemType;

    public string Key => $"{Item.strID} {IsBound} {Slot} {Place}";

    /// <summary>What comes out, how much that takes, and what it costs.</summary>
    public ItemCompose Recipe { get; } = RecipeOf(Item);

    /// <summary>How many of the thing one product takes.</summary>
    public int Needed =>
        Item is JewelItemInfo { PointValue: > 0 } gem ? Recipe.ConsumeNum / gem.PointValue : Math.Max(1, Recipe.ConsumeNum);

    public bool HasMaterials => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(Item.strID) >= Needed;

    public bool IsAffordable => HasMaterials && ObjectManager.mRole?.Get<Purse>().moneyData.MCopper >= Recipe.ConsumeCapital;

    /// <summary>All that the player has, each kind of thing once.</summary>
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

    /// <summary>Whether it is the thing that another window shows.</summary>
    public bool IsOf(PackDataViewBaseItem item) => item.itemInfo?.strID == Item.strID
        && (item is PackDataViewJewelItem { partIndex: > 0 } worn
            ? worn.partIndex == Slot && worn.gemIndex == Place
            : Slot == 0 && item.bLock == IsBound);

    private static (int, int, int, bool, int, int) OrderOf(ComposeEntry entry)
        => (entry.Item.iLimitLevel, (entry.Item as JewelItemInfo)?.iLevel ?? 0, entry.Item.iColorLevel,
            entry.IsBound, entry.Slot, entry.Place);

    /// <summary>Gems become the next of their kind; all else has a recipe.</summary>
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
