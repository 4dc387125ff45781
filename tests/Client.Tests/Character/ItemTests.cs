/*
 * Checks the calculations and parsers behind items, awards and attributes by direct calls, without
 * a window or a server. The constructor registers the tables and sets a role in ObjectManager,
 * which the called code shares, and Dispose removes that role again. Lists are mostly turned into
 * one line of text by a Describe function, so that a single comparison covers content, amounts and
 * order.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Character;

/// <summary>Items, awards and attributes, with the game's own tables.</summary>
public sealed class ItemTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each case, so every case starts with registered tables and
    /// this role of level 1.
    /// </summary>
    public ItemTests()
    {
        AuthoredTables.Register();
        ObjectManager.mRole = new CRoleObject { job = 1, mLevel = 1, sex = 2 };
    }

    /// <summary>
    /// The role is static and would otherwise stay for tests of other classes.
    /// </summary>
    public void Dispose() => ObjectManager.mRole = null;

    /// <summary>
    /// The kind follows from the id alone. GuildExp counts as a currency although it lacks the
    /// prefix Capital, and an id that fits nothing gives None instead of failing.
    /// </summary>
    [Theory]
    [InlineData("CapitalExploit", ItemInfoType.Capital)]
    [InlineData("GuildExp", ItemInfoType.Capital)]
    [InlineData("Equip1101001", ItemInfoType.Equip)]
    [InlineData("Jewel20101", ItemInfoType.Jewel)]
    [InlineData("Soul1101", ItemInfoType.Enchanting)]
    [InlineData("Mark001", ItemInfoType.Item)]
    [InlineData("BianStone01", ItemInfoType.BianStone)]
    [InlineData("Herb", ItemInfoType.None)]
    public void FindsTheKindOfAnId(string id, ItemInfoType kind) => Assert.Equal(kind, UtilsProp.GetTypeByItemId(id));

    [Fact]
    public void FindsEveryItemOfTheTables()
    {
        string[] ids = [.. Ids<ItemClientData>(), .. Ids<JewelData>(), .. Ids<EnchantingData>(), .. Ids<EquipClientData>()];
        // An id counts as missing when the lookup returns null or an item with another id, since
        // null differs from the id as well.
        Assert.DoesNotContain(ids, id => UtilsProp.GetItemInfo(id, 0)?.strID != id);

        static IEnumerable<string> Ids<T>() where T : TemplateData
            => Client.Tables.TemplateManager.GetTemplateData<T>()!.GetAll().Select(row => ((ItemInfo)row).strID);
    }

    [Theory]
    [InlineData(99999, "99999")]
    [InlineData(-500000, "-500000")]
    public void SmallNumbersAreNotAbbreviated(long number, string text) => Assert.Equal(text, UtilsProp.GetBigNum(number));

    /// <summary>
    /// The digits of the limit are the careers allowed: 123 admits 2 but not 4. Career 0 with limit
    /// 0 must not fit, although the digits match.
    /// </summary>
    [Theory]
    [InlineData(2, 123, true)]
    [InlineData(4, 123, false)]
    [InlineData(0, 0, false)]
    public void EquipmentIsLimitedToCareers(int career, int limit, bool fits) =>
        Assert.Equal(fits, UtilsProp.CheckSuitEquip(career, limit));

    /// <summary>
    /// One Str is worth 5 and one HPAdd 0.1, so 3 give 15 and 100 give 10. An unknown name is worth
    /// 0.
    /// </summary>
    [Theory]
    [InlineData("Str", 3, 15)]
    [InlineData("HPAdd", 100, 10)]
    [InlineData("Unheard", 100, 0)]
    [InlineData("Str", 0, 0)]
    public void AttributesHaveAPower(string name, float amount, float power) =>
        Assert.Equal(power, UtilsProp.BaseCalcPower(name, amount));

    [Fact]
    public void OnlyTheTotalPowerIsRounded()
    {
        var pack = new PropPackNew { HPAdd = 101, Str = 1 };
        // 101 * 0.1 + 1 * 5 = 15.1, which is rounded up to 16. Half of it is 7.55 and gives 8,
        // while rounding each attribute first would give 6 + 3 = 9. Without a pack the power is 0.
        Assert.Equal((0, 16, 8),
            (UtilsProp.GetBattleAbility(null, 1), UtilsProp.GetBattleAbility(pack, 1), UtilsProp.GetBattleAbility(pack, 0.5f)));
    }

    [Fact]
    public void PowerIncreasesWithQuality()
    {
        int[] powers =
            [.. Enumerable.Range(0, 6)
                .Select(quality => UtilsProp.GetSelfEquipBattleAbility((EquipItemInfo)UtilsProp.GetItemInfo("Equip1101001", quality)!))];
        Assert.Equal(27, powers[0]);
        // Sorting and removing duplicates leaves the list as it is only if each quality has more
        // power than the one before.
        Assert.Equal(powers.Order().Distinct(), powers);
    }

    /// <summary>
    /// The 7 is used both for #Level and for P1, so #Level*10+P1 is 77 although the role has level
    /// 1. Powers and differences go from left to right: 2^3^2 is 8^2. Fractions are cut off,
    /// unknown names and an empty formula give 0, and a surplus bracket is tolerated. The
    /// difference of the large numbers would be lost in single precision.
    /// </summary>
    [Theory]
    [InlineData("2*(3+4)", 14)]
    [InlineData("2*3^2", 18)]
    [InlineData("2^3^2", 64)]
    [InlineData("8-2-1", 5)]
    [InlineData("#Level*10+P1", 77)]
    [InlineData("Role#Level*(2+1))", 21)]
    [InlineData("(100000001-100000000)*P1", 7)]
    [InlineData("12.99", 12)]
    [InlineData("P2*3", 0)]
    [InlineData("", 0)]
    public void EvaluatesFormulasOfExperience(string formula, int value) => Assert.Equal(value, UtilsProp.GetRewardExpFormula(formula, 7));

    /// <summary>
    /// The number is an amount for items but a quality for equipment. An unknown id and an entry
    /// without a number are left out, and Equip2101001 is too. Items come first, then equipment,
    /// then currencies, whatever the order in the text.
    /// </summary>
    [Theory]
    [InlineData("Item1010001:5,Equip1101001:3,Equip2101001:3,Nothing:2,Item1010002", "Item1010001 x5,Equip1101001 q3")]
    [InlineData("CapitalCopper:100,Equip1101001:0,Item1010001:2", "Item1010001 x2,Equip1101001 q0,CapitalCopper x100")]
    public void ReadsAndSortsAwards(string text, string list) => Assert.Equal(list, Describe(AwardManager.ConvertToList(text)));

    [Fact]
    public void AwardsOfTablesIncludeCurrencies()
    {
        // Capitals and CapitalGuildGongxian hold pairs of a currency's number and an amount: 1
        // becomes CapitalSilver and 6 becomes GuildExp, while 9 yields no entry.
        var award = new Award { CapitalCopper = 500, Capitals = "1:20,9:7", CapitalGuildGongxian = "6:30", ItemList = "Item1010001:2" };
        Assert.Equal("Item1010001 x2", Describe(AwardManager.ConvertToList(award, false)));
        Assert.Equal("Item1010001 x2,CapitalCopper x500,GuildExp x30,CapitalSilver x20", Describe(AwardManager.ConvertToList(award, true)));
        // The factor applies to items and currencies alike: 2 becomes 3, 500 becomes 750, 30
        // becomes 45 and 20 becomes 30.
        Assert.Equal("Item1010001 x3,CapitalCopper x750,GuildExp x45,CapitalSilver x30",
            Describe(AwardManager.SetPercentToList(award, 1.5f)));
        // With this text empty, the list has no silver either, although Capitals still holds 1:20.
        award.CapitalGuildGongxian = "";
        Assert.Equal("Item1010001 x2,CapitalCopper x500", Describe(AwardManager.ConvertToList(award, true)));
    }

    [Fact]
    public void ReadsPacksWithMoneyItemsAndEquipment()
    {
        // Currencies stand before the semicolon, items after it, separated by &. The fields of
        // equipment are id, quality, added attributes, special package and star level. Entries
        // whose number can't be read, here many and x, are dropped without losing the others.
        const string Pack = "CapitalCopper:1000,CapitalSilver:many;Item1010001|2&Equip1101001|3|101:5|7|2&Equip1101001|3|x";
        List<PackDataViewBaseItem> list = AwardManager.GetPackList(Pack, haveCapital: true, containCapital: true, containItem: true);
        Assert.Equal("CapitalCopper x1000,Item1010001 x2,Equip1101001 q3", Describe(list));
        Assert.True(list[2].itemInfo is EquipItemInfo { StarLevel: 2, AddPackageModify: "101:5", SpecialPackage: "7" });
    }

    [Fact]
    public void AttributeListsContainAllSetAttributes()
    {
        var pack = new PropPackNew { HPAdd = 20, MinAttackAdd = 10, MaxAttackAdd = 15, BreakDefendRate = 250, CritRate = 150 };
        var list = new List<BasePackInfo>();
        UtilsProp.FilterPropPackNew(pack, list, translate: false);
        // This list joins the two attack values into a range and shows 250 as a whole 2%. The list
        // below keeps them apart and gives 2.5.
        Assert.Equal("HPAdd 20,Attack 10~15,BreakDefendRate 2%", Describe(list));
        Assert.Equal("HPAdd 20,CritRate 1.5,BreakDefendRate 2.5,MinAttackAdd 10,MaxAttackAdd 15", Describe(UtilsProp.GetPropList(pack)));

        static string Describe(List<BasePackInfo> list) =>
            string.Join(',', list.Select(attribute => $"{attribute.ValueName} {attribute.ValueNum}"));
    }

    /// <summary>Windows show attributes by fixed lists. An attribute that isn't listed would be granted without being shown.</summary>
    [Fact]
    public void AllGrantedAttributesAreListed()
    {
        // The strengthening pack of a single piece has this ID plus the number in the piece's id.
        const int FirstPiece = 20_000_000;
        // Each table is paired with the function that lists its attributes, so a new attribute in
        // a table shows up here by table, pack and name.
        string[] missing =
        [
            .. Unlisted<EquipBasePackData>(OfEquipment), .. Unlisted<EquipSpecialPackData>(OfEquipment),
            .. Unlisted<JewelBasePackData>(static pack => UtilsProp.GetJewelBaseProperty($"{pack.ID}")),
            .. Unlisted<EnchantBasePackData>(UtilsProp.GetPropList), .. Unlisted<BianstoneAttributePackData>(UtilsProp.GetPropList),
            .. Unlisted<MarkLevelExtraData>(UtilsProp.GetPropPack), .. Unlisted<FashionBasePackData>(UtilsProp.GetPropPack),
            .. Unlisted<PeeragePropData>(UtilsProp.GetPropPack), .. Unlisted<PartnerAddPackageData>(UtilsProp.GetPropPack),
            .. Unlisted<SmeltLevelPropData>(static pack =>
                [.. UtilsProp.GetSmeltLevelProperty(pack.ID).Select(static granted => new BasePackInfo(granted.Key, $"{granted.Value}"))]),
            .. Unlisted<EquipStrengthenPackData>(OfStrengthening),
        ];
        Assert.Empty(missing);

        static List<BasePackInfo> OfEquipment(PropPackNew pack)
        {
            var list = new List<BasePackInfo>();
            UtilsProp.FilterPropPackNew(pack, list, translate: false);
            return list;
        }

        // A pack below the limit is listed directly. Above it the id is rebuilt from the rest:
        // 21120201 - 20000000 gives Equip1120201, whose gain at level 1 is listed.
        static List<BasePackInfo> OfStrengthening(PropPackNew pack) => pack.ID < FirstPiece ? UtilsProp.GetPropList(pack)
            : UtilsProp.GetEquipStrengthenIncrementByLv(
                new() { itemInfo = new EquipItemInfo { strID = $"Equip{pack.ID - FirstPiece}" } }, strengthenLv: 1);

        // The two attack values count as listed when their joined form Attack is there, because
        // some lists only show the range.
        static IEnumerable<string> Unlisted<T>(Func<PropPackNew, List<BasePackInfo>> list) where T : TemplateData =>
            from PropPackNew pack in Client.Tables.TemplateManager.GetTemplateData<T>()!.GetAll()
            let listed = list(pack).Select(static attribute => attribute.ValueName)
            from name in pack.GetPropsList().Keys
            where !listed.Contains(name) && !(name is "MinAttackAdd" or "MaxAttackAdd" && listed.Contains("Attack"))
            select $"{typeof(T).Name} {pack.ID}: {name}";
    }

    [Fact]
    public void RefiningAddsOnlyKnownAttributes()
    {
        // Only id 101 exists in this table. So 102:7 is left out for its id, and 101 and 101:1:2
        // for not having exactly two parts.
        using var rows = new TestTable<EquipAddPackData>(new EquipAddPackTpl { ID = "101", PropName = "CritAdd" });
        var equipment = new EquipItemInfo { AddPackageModify = "101:5,102:7,101,101:1:2" };
        Assert.Equal([new BasePackInfo("CritAdd", "5")], UtilsProp.GetEquipExtraProp(equipment));
    }

    /// <summary>
    /// The one amount goes to Dex, 10 + 1 = 11. None is left for HPAdd, which becomes 0 and doesn't
    /// keep its 20.
    /// </summary>
    [Fact]
    public void RefinedAttributesWithoutAnAmountAreLeftOut()
        => Assert.True(UtilsProp.CombineRefinePropPkg(new PropPackNew { Dex = 10, HPAdd = 20 }, [1]) is { Dex: 11, HPAdd: 0 });

    [Fact]
    public void CombiningPacksAddsNumbersAndReplacesTexts()
    {
        // C is a number in both packs and is added up, 2 + 3 = 5, while the text of A is replaced.
        // C was set first, so the expected order also depends on Sort.
        PropPack pack = new(), other = new(new SkillDescPack { strA = "new", strB = "b" });
        pack.SetPropValue("C", 2);
        pack.SetPropValue("A", "old");
        other.SetPropValue("C", 3);
        pack.CombinePack(other);
        pack.Sort();
        Assert.Equal(["new", "b", 5], pack.mProps.Values);
    }

    /// <summary>
    /// Equipment is described by its quality and everything else by its stack, as in the awards'
    /// own text.
    /// </summary>
    private static string Describe(List<PackDataViewBaseItem> list) => string.Join(',', list.Select(item =>
        item.itemInfo!.IsEquip ? $"{item.itemInfo.strID} q{item.itemInfo.iColorLevel}" : $"{item.itemInfo.strID} x{item.StackNumber}"));
}
