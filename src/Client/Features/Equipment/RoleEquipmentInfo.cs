using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// The player's equipment and the upgrades of its slots, which are numbered from 1. Upgrades stay when the piece changes.
/// </summary>
public static class RoleEquipmentInfo
{
    /// <summary>The number of slots without the wing's, which comes after them.</summary>
    private const int Slots = 8;

    private static IEnumerable<PackDataViewEquipmentItem> Worn => Instance.Get<RoleEquipDataView>()!.m_EquipDatas.Values;

    /// <summary>Raised with the slot to which a piece was added.</summary>
    public static Listeners<int> m_OnAddEquipment { get; } = new();

    /// <summary>Raised with the slot from which a piece was removed.</summary>
    public static Listeners<int> m_OnRemoveEquipment { get; } = new();

    /// <summary>Removes all listeners.</summary>
    public static void ClearData()
    {
        m_OnAddEquipment.Clear();
        m_OnRemoveEquipment.Clear();
    }

    public static PackDataViewEquipmentItem? GetEquipDataByIndex(int index) => Worn.FirstOrDefault(piece => piece.index == index);

    public static PackDataViewEquipmentItem? GetFisrtEquipData() => Worn.MinBy(piece => piece.index);

    /// <summary>Whether the player's career allows a piece, and it is stronger than the worn one.</summary>
    public static bool IsBetter(EquipItemInfo piece)
        => GainOf(piece) > 0 && UtilsProp.CheckSuitEquip(ObjectManager.mRole?.job ?? 0, piece.iClasslimit);

    /// <summary>
    /// The difference in power between a piece and the worn one, with the slot's strengthening, which affects each piece differently.
    /// </summary>
    public static float GainOf(EquipItemInfo piece)
    {
        int slot = UtilsProp.GetEquipPosition(piece.strEquipType), strengthened = GetEquipBoxLvByIndex(slot);
        return UtilsProp.GetEquipBattleAbility(piece, strengthened)
            - UtilsProp.GetEquipBattleAbility(GetEquipDataByIndex(slot)?.itemInfo as EquipItemInfo, strengthened);
    }

    public static int GetOrangeEquipCnt() =>
        Worn.Count(piece => piece.index is >= 1 and <= Slots && piece.itemInfo!.iColorLevel == (int)ItemQuality.Orange);

    /// <summary>All upgrades of a slot; empty without any.</summary>
    public static EquipRecordItem GetExtraPropByIndex(int index) =>
        ObjectManager.mRole?.Get<Forge>().equipRecordData.GetValue(index) ?? default;

    /// <summary>The strengthening level of a slot.</summary>
    public static int GetEquipBoxLvByIndex(int index) => GetExtraPropByIndex(index).strengthenLv;

    /// <summary>The id of the soul in a slot, or "".</summary>
    public static string GetEnchantingIdByIndex(int index) => GetExtraPropByIndex(index).enchantingId;

    public static EnchantingInfo? GetEnchantInfo(int index) =>
        TemplateManager.GetTemplateData<EnchantingData>()?.Find(GetEnchantingIdByIndex(index));

    /// <summary>The points towards the next level of a slot's soul; -1 if the slot has no upgrades.</summary>
    public static int GetEnchantingCountByIndex(int index)
        => GetExtraPropByIndex(index) is var slot && slot.Values.IsValid() ? slot.enchantingCount : -1;

    /// <summary>The id of the gem in a socket, or "".</summary>
    /// <param name="boxIndex">The slot of the equipment.</param>
    /// <param name="slotIndex">The socket of that slot, from 1 to 4.</param>
    public static string GetBoxGemItemId(int boxIndex, int slotIndex) => GetBoxGemList(boxIndex).ElementAtOrDefault(slotIndex - 1) ?? "";

    /// <summary>The gems in the four sockets of a slot, "" for an empty one. An empty list if the slot has no upgrades.</summary>
    public static List<string> GetBoxGemList(int index)
        => GetExtraPropByIndex(index) is var slot && slot.Values.IsValid() ? [slot.gemId_1, slot.gemId_2, slot.gemId_3, slot.gemId_4] : [];

    /// <summary>The first gem of each kind in a slot.</summary>
    public static Dictionary<int, JewelItemInfo> GetBoxGemTypeList(int index)
    {
        var gems = new Dictionary<int, JewelItemInfo>();
        foreach (string id in GetBoxGemList(index))
            GetGemType(id, gems);
        return gems;
    }

    /// <summary>Adds a gem if it is the first of its kind.</summary>
    public static void GetGemType(string gemId, Dictionary<int, JewelItemInfo> gemTypeList)
    {
        if (TemplateManager.GetTemplateData<JewelData>()?.Find(gemId) is { } gem)
            gemTypeList.TryAdd(gem.iItemType, gem);
    }

    /// <summary>The sockets with a gem of the same kind, by slot.</summary>
    public static Dictionary<int, int> GetGemInParts(string strId)
    {
        var sockets = new Dictionary<int, int>();
        if (UtilsProp.GetItemInfo(strId, 0) is not { } item)
            return sockets;
        foreach (PackDataViewJewelItem gem in GetAllGemsInParts())
        {
            if (gem.itemInfo?.iItemType == item.iItemType)
                sockets[gem.partIndex] = gem.gemIndex;
        }
        return sockets;
    }

    public static List<PackDataViewJewelItem> GetAllGemsInParts() =>
    [
        .. from slot in ObjectManager.mRole?.Get<Forge>().equipRecordData.GetAllData().Keys ?? Enumerable.Empty<int>()
           from gem in GetBoxGemList(slot).Index()
           where gem.Item != ""
           select new PackDataViewJewelItem
           {
               stackNumber = 1,
               partIndex = slot,
               gemIndex = gem.Index + 1,
               itemInfo = UtilsProp.GetItemInfo(gem.Item, 0),
           },
    ];

    public static int GetGemPower() => GetAllGemsInParts().Where(gem => gem.partIndex <= Slots && gem.itemInfo is JewelItemInfo)
        .Sum(gem => UtilsProp.GetBattleAbility(TemplateManager.GetTemplateData<JewelBasePackData>()?
            .Find(TemplateUtilTools.IntParse(((JewelItemInfo)gem.itemInfo!).strBasePackage)), 1));

    public static int GetTotalEquipEnhanceLv() => Enumerable.Range(1, Slots).Sum(GetEquipBoxLvByIndex);
}
