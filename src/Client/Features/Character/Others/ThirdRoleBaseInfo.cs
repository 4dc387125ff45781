/*
 * Turns the joined pages of a player's profile into attributes, appearance and worn equipment. The
 * base class collects the pages and calls ToView once, after the last. ToView walks two tables
 * that lie one after the other in fullData: first rows of property name and value, then rows of
 * equipment. Each property row is stored through the setter found in s_properties, and each
 * equipment row goes to ReadEquipment, which fills one slot of mRoleEquipments. What the data
 * doesn't mention keeps its initial value.
 */
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Another player's properties, appearance and equipment.</summary>
public sealed class ThirdRoleBaseInfo : ThirdRoleData
{
    public const int EquipmentSlots = 8;

    /// <summary>
    /// The least width of an equipment row: ReadEquipment reads the offsets 0 to 7.
    /// </summary>
    private const int EquipmentColumns = 8;
    private const int GemSockets = 4;

    /// <summary>
    /// Maps a property name to the setter that stores it. The last argument is the index of the
    /// value, one after the name. The getter must fit the type the server sends for that property:
    /// HP and MaxHP are read as 64-bit, the other numbers as 32-bit. Several names differ from
    /// their fields, so "Miss" fills DODGE and "Toug" fills CRITR. The table is shared by all
    /// instances, which is why each setter receives the object to fill.
    /// </summary>
    private static readonly Dictionary<string, Action<ThirdRoleBaseInfo, ValueList, int>> s_properties = new()
    {
        ["Name"] = static (info, data, at) => info.mRoleInfo.name = data.GetWideStr(at),
        ["GuildName"] = static (info, data, at) => info.mRoleInfo.guildName = data.GetWideStr(at),
        ["PlayerSign"] = static (info, data, at) => info.mRoleInfo.mstrPlayerSign = data.GetString(at),
        ["Resource"] = static (info, data, at) => info.mRoleModel.modelId = data.GetString(at),
        ["Weapon"] = static (info, data, at) => info.mRoleModel.weapenModel = data.GetString(at),
        ["Cloth"] = static (info, data, at) => info.mRoleModel.clothModel = data.GetString(at),
        ["SoulWeapon"] = static (info, data, at) => info.mRoleModel.weapenEff = data.GetString(at),
        ["SoulCloth"] = static (info, data, at) => info.mRoleModel.clothEff = data.GetString(at),
        ["MarkerSkinID"] = static (info, data, at) => info.mRoleModel.markId = data.GetString(at),
        ["HP"] = static (info, data, at) => info.mRoleInfo.HP = data.GetInt64(at),
        ["MaxHP"] = static (info, data, at) => info.mRoleInfo.maxHP = data.GetInt64(at),
        ["Sex"] = static (info, data, at) => info.mRoleModel.gender = data.GetInt32(at),
        ["StrenSuitPkg"] = static (info, data, at) => info.mRoleModel.StrenSuitPkg = data.GetInt32(at),
        ["Job"] = static (info, data, at) => info.mRoleInfo.job = data.GetInt32(at),
        ["Level"] = static (info, data, at) => info.mRoleInfo.level = data.GetInt32(at),
        ["Nation"] = static (info, data, at) => info.mRoleInfo.nation = data.GetInt32(at),
        ["VipLevel"] = static (info, data, at) => info.mRoleInfo.vip = data.GetInt32(at),
        ["BattleAbility"] = static (info, data, at) => info.mRoleInfo.power = data.GetInt32(at),
        ["Str"] = static (info, data, at) => info.mRoleInfo.STR = data.GetInt32(at),
        ["Ing"] = static (info, data, at) => info.mRoleInfo.INT = data.GetInt32(at),
        ["Dex"] = static (info, data, at) => info.mRoleInfo.AGL = data.GetInt32(at),
        ["Sta"] = static (info, data, at) => info.mRoleInfo.STA = data.GetInt32(at),
        ["MinAttack"] = static (info, data, at) => info.mRoleInfo.minATK = data.GetInt32(at),
        ["MaxAttack"] = static (info, data, at) => info.mRoleInfo.maxATK = data.GetInt32(at),
        ["Defend"] = static (info, data, at) => info.mRoleInfo.DEF = data.GetInt32(at),
        ["Hit"] = static (info, data, at) => info.mRoleInfo.HIT = data.GetInt32(at),
        ["Miss"] = static (info, data, at) => info.mRoleInfo.DODGE = data.GetInt32(at),
        ["Crit"] = static (info, data, at) => info.mRoleInfo.CRIT = data.GetInt32(at),
        ["Toug"] = static (info, data, at) => info.mRoleInfo.CRITR = data.GetInt32(at),
        ["MaxGaintVal"] = static (info, data, at) => info.mRoleInfo.gaint = data.GetInt32(at),
        ["GaintDecHurtRate"] = static (info, data, at) => info.mRoleInfo.GaintDecHurtRate = data.GetInt32(at),
        ["SuckBlood"] = static (info, data, at) => info.mRoleInfo.SuckBlood = data.GetInt32(at),
        ["VersoInjure"] = static (info, data, at) => info.mRoleInfo.VersoInjure = data.GetInt32(at),
        ["IncreaseInjure"] = static (info, data, at) => info.mRoleInfo.IncreaseInjure = data.GetInt32(at),
        ["ReduceInjure"] = static (info, data, at) => info.mRoleInfo.ReduceInjure = data.GetInt32(at),
        ["IncreaseBlood"] = static (info, data, at) => info.mRoleInfo.IncreaseBlood = data.GetInt32(at),
        ["ReduceCold"] = static (info, data, at) => info.mRoleInfo.ReduceCold = data.GetInt32(at),
        ["CritBaseHarm"] = static (info, data, at) => info.mRoleInfo.CritBaseHarm = data.GetInt32(at),
        ["IncreaseSkillLevel"] = static (info, data, at) => info.mRoleInfo.IncreaseSkillLevel = data.GetInt32(at),
    };

    public RoleInfo mRoleInfo { get; } = new();

    public RoleModel mRoleModel { get; } = new();

    /// <summary>The worn pieces by slot, from 0. A piece without an item is an empty slot.</summary>
    public PackDataViewEquipmentItem[] mRoleEquipments { get; } =
        [.. Enumerable.Range(0, EquipmentSlots).Select(static _ => new PackDataViewEquipmentItem())];

    /// <summary>If the counts exceed the data, reading stops at its end.</summary>
    protected override void ToView()
    {
        // The row count is at index 6 and the column count at 7, so the rows begin at 8.
        int at = Counts + 2;
        // The step is at least 1, so a column count of 0 or less can't hold the position still or
        // move it backwards. Columns after the value are stepped over.
        for (int row = fullData.GetInt32(Counts),
            columns = Math.Max(1, fullData.GetInt32(Counts + 1)); row > 0 && at < fullData.GetCount(); row--, at += columns)
        {
            // A name without a setter is skipped, so new properties from the server do no harm to
            // the rest.
            if (s_properties.TryGetValue(fullData.GetString(at), out Action<ThirdRoleBaseInfo, ValueList, int>? read))
                read(this, fullData, at + 1);
        }

        // After the property rows, one value is passed over, then come the piece count and the
        // column count. With 2 rows of 2 columns, the first loop ends at 12, the counts are at 13
        // and 14, and the first piece starts at 15. A wider row, say of 10 columns, is stepped
        // over whole, though only its first 8 values are read.
        int pieceCount = fullData.GetInt32(at + 1), columnCount = Math.Max(EquipmentColumns, fullData.GetInt32(at + 2));
        for (at += 3; pieceCount > 0 && at < fullData.GetCount(); pieceCount--, at += columnCount)
            ReadEquipment(at);
    }

    /// <summary>
    /// Reads the row that starts at the given index. Of two pieces for the same slot, the later one
    /// stays.
    /// </summary>
    private void ReadEquipment(int at)
    {
        // Skips a row whose item is unknown or no equipment, or whose position is outside 1 to 8.
        // Its slot then keeps the piece without an item.
        if (UtilsProp.GetItemInfo(fullData.GetString(at), fullData.GetInt32(at + 1)) is not EquipItemInfo piece
            || UtilsProp.GetEquipPosition(piece.strEquipType) is not (>= 1 and <= EquipmentSlots and var slot))
            return;
        // The id is rebuilt from the item's own quality, so iColorLevel must be set by this point.
        piece.strID = EquipClientData.WithQuality(piece.strID, piece.iColorLevel);
        (piece.AddPackageModify, piece.SpecialPackage, piece.StarLevel) =
            (fullData.GetString(at + 2), fullData.GetString(at + 3), fullData.GetInt32(at + 4));
        // The gem ids are one text with commas. For "a,b" sockets 0 and 1 look up a and b, while 2
        // and 3 look up "", so mountInfos has four entries however many gems there are.
        string[] gems = fullData.GetString(at + 6).Split(',');
        // Positions count from 1 but the array from 0: position 1 goes to element 0, while index
        // keeps the 1.
        mRoleEquipments[slot - 1] = new PackDataViewEquipmentItem
        {
            itemInfo = piece,
            index = slot,
            stackNumber = 1,
            strLevel = fullData.GetInt32(at + 5),
            mountInfos = [.. Enumerable.Range(0, GemSockets).Select(i => UtilsProp.GetItemInfo(gems.ElementAtOrDefault(i) ?? "", 0)!)],
            enchantId = fullData.GetString(at + 7),
        };
    }
}
