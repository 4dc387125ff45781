using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// What the player wears, and what was done to the slots of the equipment, which are numbered from 1. What was done to a slot
/// stays when the piece changes.
/// </summary>
public static class RoleEquipmentInfo
{
    /// <summary>Slots that can be strengthened, enchanted and filled with gems. The wing has a slot behind them.</summary>
    private const int Slots = 8;

    private static IEnumerable<PackDataViewEquipmentItem> Worn => Instance.Get<RoleEquipDataView>()!.m_EquipDatas.Values;

    /// <summary>Hears of the slot in which the player has put on a piece.</summary>
    public static Listeners<int> m_OnAddEquipment { get; } = new();

    /// <summary>Hears of the slot whose piece the player has taken off.</summary>
    public static Listeners<int> m_OnRemoveEquipment { get; } = new();

    /// <summary>Forgets who listens.</summary>
    public static void ClearData()
    {
        m_OnAddEquipment.Clear();
        m_OnRemoveEquipment.Clear();
    }

    public static PackDataViewEquipmentItem? GetEquipDataByIndex(int index) => Worn.FirstOrDefault(piece => piece.index == index);

    /// <summary>The piece in the first slot that isn't empty.</summary>
    public static PackDataViewEquipmentItem? GetFisrtEquipData() => Worn.MinBy(piece => piece.index);

    /// <summary>Whether the player can wear a piece, by his career, and is stronger with it than with what he wears in its place.</summary>
    public static bool IsBetter(EquipItemInfo piece)
        => GainOf(piece) > 0 && UtilsProp.CheckSuitEquip(ObjectManager.mRole?.job ?? 0, piece.iClasslimit);

    /// <summary>
    /// How much more power a piece would have in its slot than the worn one. The same strengthening raises one more than another.
    /// </summary>
    public static float GainOf(EquipItemInfo piece)
    {
        int slot = UtilsProp.GetEquipPosition(piece.strEquipType), strengthened = GetEquipBoxLvByIndex(slot);
        return UtilsProp.GetEquipBattleAbility(piece, strengthened)
            - UtilsProp.GetEquipBattleAbility(GetEquipDataByIndex(slot)?.itemInfo as EquipItemInfo, strengthened);
    }

    public static int GetOrangeEquipCnt() =>
        Worn.Count(piece => piece.index is >= 1 and <= Slots && piece.itemInfo!.iColorLevel == (int)ItemQuality.Orange);

    /// <summary>All that was done to a slot. Nothing of it is there where nothing was done.</summary>
    public static EquipRecordItem GetExtraPropByIndex(int index) =>
        ObjectManager.mRole?.Get<Forge>().equipRecordData.GetValue(index) ?? default;

    /// <summary>How far a slot is strengthened.</summary>
    public static int GetEquipBoxLvByIndex(int index) => GetExtraPropByIndex(index).strengthenLv;

    /// <summary>The soul in a slot, or "".</summary>
    public static string GetEnchantingIdByIndex(int index) => GetExtraPropByIndex(index).enchantingId;

    public static EnchantingInfo? GetEnchantInfo(int index) =>
        TemplateManager.GetTemplateData<EnchantingData>()?.Find(GetEnchantingIdByIndex(index));

    /// <summary>-1 where nothing was done.</summary>
    public static int GetEnchantingCountByIndex(int index)
        => GetExtraPropByIndex(index) is var slot && slot.Values.IsValid() ? slot.enchantingCount : -1;

    /// <summary>The gem at a place from 1 to 4 of a slot, or "".</summary>
    public static string GetBoxGemItemId(int boxIndex, int slotIndex) => GetBoxGemList(boxIndex).ElementAtOrDefault(slotIndex - 1) ?? "";

    /// <summary>The gems at the four places of a slot, "" where there is none; an empty list where nothing was done.</summary>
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

    /// <summary>Adds a gem unless there is one of its kind.</summary>
    public static void GetGemType(string gemId, Dictionary<int, JewelItemInfo> gemTypeList)
    {
        if (TemplateManager.GetTemplateData<JewelData>()?.Find(gemId) is { } gem)
            gemTypeList.TryAdd(gem.iItemType, gem);
    }

    /// <summary>In which place each slot holds a gem of the same kind.</summary>
    public static Dictionary<int, int> GetGemInParts(string strId)
    {
        var places = new Dictionary<int, int>();
        if (UtilsProp.GetItemInfo(strId, 0) is not { } wanted)
            return places;
        foreach (PackDataViewJewelItem gem in GetAllGemsInParts())
        {
            if (gem.itemInfo?.iItemType == wanted.iItemType)
                places[gem.partIndex] = gem.gemIndex;
        }
        return places;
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
