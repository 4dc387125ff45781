using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Which gems the player could put into his equipment. Each slot of the equipment has places for gems, numbered from 1, that open one by
/// one; a kind of gem fits one place of some slots.
/// </summary>
public sealed class Gems : RoleFeature
{
    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_JEWEL_INLAY, OnMsgGemComposeResult);

    /// <summary>The gems in the bag that fit a slot, by their unique ids.</summary>
    /// <param name="gemIndex">The place; -1 for any.</param>
    public DictionaryEx<string, PackDataViewBaseItem> GetCertainJewel(int JewelPos, int gemIndex)
    {
        var fitting = new DictionaryEx<string, PackDataViewBaseItem>();
        foreach (var (id, gem) in Role.Get<Bag>().GetCertainKindOfItems(ItemInfoType.Jewel))
        {
            int place = PlaceOf(gem.itemInfo!.iItemType, JewelPos);
            if (Role.mLevel >= gem.itemInfo.iLimitLevel && place > 0 && (gemIndex == -1 || gemIndex == place))
                fitting.Add(id, gem);
        }
        return fitting;
    }

    /// <summary>Whether the role's level opens a place for gems.</summary>
    public bool IsGemUnlock(int equipIndex, int gemIndex) => GetUnLockGemIndex(equipIndex).Contains(gemIndex);

    /// <summary>The open places of a slot.</summary>
    public List<int> GetUnLockGemIndex(int equipIndex) =>
    [
        .. (TemplateManager.GetTemplateData<GemLockData>()?.GetAll() ?? [])
            .Where(row => row.EquipIndex == equipIndex && Role.mLevel >= row.UnLockLevel).Select(row => row.GemIndex),
    ];

    /// <summary>Whether the bag has a better gem for a place than the one in it.</summary>
    public bool IsOwnGemByIndex(int JewelPos, int gemIndex) => GetBetterGems(JewelPos, gemIndex).Any();

    /// <summary>Whether the player can put such a gem in now: that costs copper.</summary>
    public bool CanFill(int slot, int place) =>
        GetBetterGems(slot, place).Any(gem => Role.Get<Purse>().moneyData.MCopper >= gem.iMountCost);

    private IEnumerable<JewelItemInfo> GetBetterGems(int slot, int place)
    {
        if (!IsGemUnlock(slot, place))
            return [];
        int mounted = LevelOf(RoleEquipmentInfo.GetBoxGemItemId(slot, place));
        return GetCertainJewel(slot, place).Values.Select(static gem => (JewelItemInfo)gem.itemInfo!).Where(gem => gem.iLevel > mounted);
    }

    /// <summary>
    /// The place of a slot at which there is most to do: one that the bag could fill better, or else the first. -1 when none is open.
    /// </summary>
    public int GetOwnGemIndex(int equipIndex) => GetUnLockGemIndex(equipIndex) is { Count: > 0 } open
        ? GetCertainJewel(equipIndex, -1).Values.Select(gem => PlaceOf(gem.itemInfo!.iItemType, equipIndex))
            .FirstOrDefault(place => IsOwnGemByIndex(equipIndex, place), open[0])
        : -1;

    /// <summary>The lowest gem that fits a place, or null.</summary>
    public JewelItemInfo? GetFirstGemId(int equipIndex, int gemIndex)
    {
        var fitting = TemplateManager.GetTemplateData<JewelUsePosData>()?.GetAll()
            .FirstOrDefault(row => PlaceOf(row.ID, equipIndex) == gemIndex);
        return fitting is null ? null
            : TemplateManager.GetTemplateData<JewelData>()?.GetAll().FirstOrDefault(gem => gem.iItemType == fitting.ID);
    }

    /// <summary>Whether nothing better can be composed of an item.</summary>
    public bool GetRidOfItem(PackDataViewBaseItem packItem) => packItem.itemInfo is JewelItemInfo gem
        ? TemplateManager.GetTemplateData<JewelData>()?.GetAll()
            .Any(next => next.iItemType == gem.iItemType && next.iLevel == gem.iLevel + 1) != true
        : TemplateManager.GetTemplateData<ItemComposeData>()?.Find(packItem.itemInfo!.strID) is not { } recipe
            || UtilsProp.GetItemInfo(recipe.ID, 0) is null;

    private static int LevelOf(string gemId) => TemplateManager.GetTemplateData<JewelData>()?.Find(gemId)?.iLevel ?? -1;

    /// <summary>Where a kind of gem fits into a slot; 0 for nowhere.</summary>
    private static int PlaceOf(int kind, int slot) =>
        TemplateManager.GetTemplateData<JewelUsePosData>()?.Find(kind) is { } row && row.UseEquipPosList.IndexOf(slot) is var index and >= 0
            ? row.UseJewelPosList.ElementAtOrDefault(index)
            : 0;

    /// <summary>Tells the player which gems he has composed.</summary>
    private void OnMsgGemComposeResult(MessageValues read)
    {
        if (read.Int() == 1)
            Role.mItemPickPanel.OrNull()?.AddItem(read.Text(), read.Int(), color: -1);
    }
}
