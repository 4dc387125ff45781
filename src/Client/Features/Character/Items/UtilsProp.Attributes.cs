/*
 * Turns attribute packs into lists of names and amounts for display. Both FilterPropPackNew and
 * List read a pack through GetPropsList and then walk one of the arrays below, so the array
 * decides the order as well as which attributes appear at all. Amounts that are missing or not
 * above zero are left out, and a null pack gives no entries, which lets callers pass on the result
 * of a failed table lookup unchecked. The equipment code shares FilterPropPackNew and the order
 * for strengthening.
 */
using System.Globalization;

namespace Orrin.Client.Features.Character;

// Attributes in the orders in which windows list them.
public static partial class UtilsProp
{
    /// <summary>
    /// Not read from a pack under this name: FilterPropPackNew builds it from the lowest and
    /// highest attack, and GetEquipStrengthenIncrementByLv puts it into the amounts itself.
    /// </summary>
    private const string Attack = "Attack";
    private const string BreakDefend = nameof(PropPackNew.BreakDefendRate);

    /// <summary>
    /// The order for FilterPropPackNew. A new attribute must be added here too, or equipment won't
    /// show it.
    /// </summary>
    private static readonly string[] s_equipOrder =
    [
        "HPAdd", Attack, "DefendAdd", "HitAdd", "MissAdd", "CritAdd", "TougAdd", BreakDefend, "Str", "Sta", "Dex", "SuckBlood",
        "VersoInjure", "IncreaseInjure", "ReduceInjure", "IncreaseBlood", "ReduceCold", "CritBaseHarm", "IncreaseSkillLevel",
    ];

    private static readonly string[] s_strengthenOrder = ["HPAdd", Attack,
        "DefendAdd", "HitAdd", "MissAdd", "CritAdd", "TougAdd", "Str", "Sta", "Dex"];

    private static readonly string[] s_jewelOrder =
        ["Str", "Sta", "Ing", "Dex", "AttackAdd", "DefendAdd", "HPAdd", "HitAdd", "MissAdd", "CritAdd", "TougAdd"];

    /// <summary>
    /// Here the lowest and highest attack are separate entries, not a range as in the order for
    /// equipment.
    /// </summary>
    private static readonly string[] s_packOrder =
    [
        "HPAdd", "AttackAdd", "DefendAdd", "HitAdd", "MissAdd", "CritAdd", "TougAdd", "HPRate", "TougRate", "MissRate", "HitRate",
        "HealRate",
        "DefendRate", "CritRate", "AttackRate", BreakDefend, "MinAttackAdd", "MaxAttackAdd", "Str", "Sta", "Ing", "Dex",
    ];

    private static readonly string[] s_smeltOrder = ["Str", "Sta", "Ing", "Dex", "AttackAdd", "DefendAdd", "HPAdd", "GaintValAdd"];

    /// <summary>
    /// The order for TranlateBasePack, which renames "RunSpeedAdd" to "RunSpeed" after the lookup,
    /// so this array needs the longer name.
    /// </summary>
    private static readonly string[] s_plainOrder =
    [
        "Str", "Ing", "Dex", "Sta", "HPAdd", "HPRate", "AttackAdd", "AttackRate", "DefendAdd", "DefendRate", "HitAdd", "HitRate", "MissAdd",
        "MissRate", "CritAdd", "CritRate", "TougAdd", "TougRate", "HealRate", "RunSpeedAdd",
    ];

    /// <summary>The attributes of a pack by name, with rates as they are stored.</summary>
    public static OrderedDictionary<string, string> TranlateBasePack(PropPackNew? equipPack) => new(List(equipPack, s_plainOrder)
        .Select(attribute => KeyValuePair.Create(attribute.ValueName.Replace("RunSpeedAdd", "RunSpeed"), attribute.ValueNum)));

    /// <summary>Appends the attributes of a pack, with the attack as a range.</summary>
    /// <param name="translate">Uses the names that players see.</param>
    public static void FilterPropPackNew(PropPackNew? prop, List<BasePackInfo> propList, bool translate)
    {
        if (prop == null)
            return;
        OrderedDictionary<string, float> amounts = prop.GetPropsList();
        foreach (string name in s_equipOrder)
        {
            // The attack needs both ends above zero, or it is left out. Armour penetration is
            // stored in hundredths of a percent, so 500 becomes "5%". Other amounts are rounded to
            // whole numbers after the test, so 0.3 passes it and shows as "0".
            string? amount = name switch
            {
                Attack => prop is { MinAttackAdd: > 0, MaxAttackAdd: > 0 } ? $"{prop.MinAttackAdd}~{prop.MaxAttackAdd}" : null,
                BreakDefend => prop.BreakDefendRate > 0 ? $"{prop.BreakDefendRate / 100}%" : null,
                _ => amounts.GetValueOrDefault(name) is > 0 and var value ? $"{value:0}" : null,
            };
            if (amount != null)
                propList.Add(new BasePackInfo(translate ? TextManager.GetString(name) : name, amount));
        }
    }

    /// <summary>The attributes of a pack, with rates in percent.</summary>
    public static List<BasePackInfo> GetPropList(PropPackNew? basePack)
        => List(basePack, s_packOrder, static (name, amount) => name.EndsWith("Rate", StringComparison.Ordinal) ? amount / 100 : amount);

    /// <summary><see cref="GetPropList"/> without armour penetration.</summary>
    public static List<BasePackInfo> GetPropPack(PropPackNew? markBasePack)
        => [.. GetPropList(markBasePack).Where(attribute => attribute.ValueName != BreakDefend)];

    /// <summary>
    /// The row is found by the number in the item's id, not by the whole id.
    /// </summary>
    public static List<BasePackInfo> GetJewelBaseProperty(string itemId)
        => List(TemplateManager.GetTemplateData<JewelBasePackData>()?.Find(TemplateUtilTools.NumberIn(itemId)), s_jewelOrder);

    public static List<BasePackInfo> GetEnchantBaseProperty(EnchantingInfo info)
        => GetPropList(TemplateManager.GetTemplateData<EnchantBasePackData>()?.Find(TemplateUtilTools.IntParse(info.strBasePackage)));

    /// <summary>The bonus for a set of strengthened equipment.</summary>
    public static List<BasePackInfo> GetEquipSuitBaseProperty(int basePackage)
        => GetPropList(TemplateManager.GetTemplateData<EquipStrengthenPackData>()?.Find(basePackage));

    public static OrderedDictionary<string, int> GetSmeltLevelProperty(int level)
    {
        // At level 0 the list starts with a "GaintValAdd" of 0, which List would leave out. Add
        // throws on a duplicate name, so a row for level 0 must not have a positive amount of it.
        var attributes = new OrderedDictionary<string, int>();
        if (level == 0)
            attributes.Add("GaintValAdd", 0);
        // The amounts must be whole numbers, as int.Parse throws on a fraction.
        foreach (BasePackInfo attribute in List(TemplateManager.GetTemplateData<SmeltLevelPropData>()?.Find(level), s_smeltOrder))
            attributes.Add(attribute.ValueName, int.Parse(attribute.ValueNum, CultureInfo.InvariantCulture));
        return attributes;
    }

    /// <summary>An attribute as a line of text, such as "Health +120".</summary>
    public static string GetPropNameAndValue(BasePackInfo info)
        => $"{TextManager.GetUIString(info.ValueName)} +{info.ValueNum}{(info.ValueName.Contains("Rate", StringComparison.Ordinal) ? "%" : "")}";

    /// <summary>The highest value of an attribute in a library of random attributes.</summary>
    /// <param name="level">0 for the attribute's highest row there, 1 for the next one, and so on.</param>
    public static int GetMaxAttrValue(string attrName, int lib, int level)
    {
        if (TemplateManager.GetTemplateData<PropMappingData>()?.Find(attrName) is not { } mapping)
            return 0;
        // Picks from the library's rows whose id starts with the attribute's prefix, sorted as
        // numbers from the highest. With 1201, 1203 and 1202, level 0 gives 1203 and level 1 gives
        // 1202. A negative level counts as 0, and one past the last row gives package 0. Equal ids
        // aren't merged, so each takes up a level.
        int package = (TemplateManager.GetTemplateData<BianstoneRandomPakLibData>()?.GetAll() ?? [])
            .Where(row => row.Libid == lib && row.MaxPakId.StartsWith(mapping.Val, StringComparison.Ordinal))
            .Select(row => TemplateUtilTools.IntParse(row.MaxPakId))
            .OrderDescending()
            .ElementAtOrDefault(Math.Max(level, 0));
        return TemplateUtilTools.IntParse(PropManager.GetBaseInfo(package).ValueNum);
    }

    /// <summary>
    /// Without convert, amounts are shown as stored. GetPropList passes one that divides names
    /// ending in "Rate" by 100, so 250 becomes 2.5. The test for above zero comes first and also
    /// makes sure that the name exists when its amount is read.
    /// </summary>
    private static List<BasePackInfo> List(PropPackNew? pack, string[] order, Func<string, float, float>? convert = null)
    {
        if (pack == null)
            return [];
        OrderedDictionary<string, float> amounts = pack.GetPropsList();
        return
        [
            .. order.Where(name => amounts.GetValueOrDefault(name) > 0)
                .Select(name => new BasePackInfo(name, $"{convert?.Invoke(name, amounts[name]) ?? amounts[name]}")),
        ];
    }
}
