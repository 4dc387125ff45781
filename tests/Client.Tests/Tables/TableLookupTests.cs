/*
 * Tests look-ups on small tables whose rows are written out in each test, so the expected results
 * can be traced without the game's content. TestRows.Table builds the rows into a table and calls
 * its Init, after which look-ups work. The last tests cover adding attribute packs and the parsing
 * helpers.
 */
using System.Linq;
using Orrin.Data.Tables;
using static Orrin.Client.Tests.Tables.TestRows;

namespace Orrin.Client.Tests.Tables;

public class TableLookupTests
{
    [Fact]
    public void FindsTheFirstRowOfAKey()
    {
        var first = new ItemBtn { ID = 1 };
        var other = new ItemBtn { ID = 2 };
        var table = Table<ItemBtnData>(first, other, new ItemBtn { ID = 1 });
        // Table has already called Init, so this also checks that a second call does no harm to
        // the look-ups.
        table.Init();

        // For the repeated key 1, GetTemplate gives the first row and QueryAll leaves out the
        // later one, while GetAll keeps all three.
        Assert.Same(first, table.GetTemplate(1));
        Assert.Equal([first, other], table.QueryAll(_ => true));
        Assert.Equal(3, table.GetAll().Length);
        Assert.Null(table.GetTemplate(0));
    }

    [Fact]
    public void ReadsRowsFromXml()
    {
        var table = new SceneClientData();

        // The serializer makes the XML that BuildString reads back. GetAll works without Init
        // here.
        table.BuildString(PluginXmlUtil.Serializer(typeof(List<SceneClient>),
            new List<SceneClient> { new() { id = 7, bornPos = new(1, 2, 3) } }));

        Assert.Equal((7, new(1, 2, 3)), (table.GetAll()[0].id, table.GetAll()[0].bornPos));
    }

    /// <summary>
    /// "Equip1101301" has no row of its own and is derived from "Equip1101001": its third digit
    /// from the end, 3, is the quality and also ends the package, 10003 instead of 10009. The digit
    /// wins over the row's iColorLevel even for the row's own id. "Equip" is too short for such a
    /// digit, so it has quality 0 and keeps its package. StarLevel is reset to 0.
    /// </summary>
    [Theory]
    [InlineData("Equip1101301", 3, 10003, "1101")]
    [InlineData("Equip1101001", 0, 10000, "1101")]
    [InlineData("Equip", 0, 1234, "short")]
    public void EquipmentHasTheQualityOfItsId(string id, int quality, int package, string resource)
    {
        var table = Table<EquipClientData>(
            new EquipItemInfo { strID = "Equip1101001", strAddPackage = 10009, resource = "1101", iColorLevel = 1, StarLevel = 5 },
            new EquipItemInfo { strID = "Equip", strAddPackage = 1234, resource = "short" });

        var equip = table.GetEquipItemInfo(id)!;

        Assert.Equal((quality, package, resource, 0), (equip.iColorLevel, equip.strAddPackage, equip.resource, equip.StarLevel));
        // Another call gives another object, so a column set on one result doesn't show in the
        // next.
        Assert.NotSame(equip, table.GetEquipItemInfo(id));
        Assert.Null(table.GetEquipItemInfo("Equip9901001"));
    }

    [Fact]
    public void AuctionsAcceptEquipmentOfAnyQualityWithoutChangingIt()
    {
        // The ids differ in the digit of the quality, 0 in the row and 3 in the equipment. The
        // check has to bridge that without leaving a changed id behind.
        var table = Table<AuctionItemData>(new AuctionItemTpl { ID = "Equip1120001_3" });
        var equip = new EquipItemInfo { strID = "Equip1120301", iItemType = 101, iColorLevel = 3 };

        Assert.True(table.CheckInData(equip));
        Assert.Equal("Equip1120301", equip.strID);
    }

    /// <summary>
    /// The first four digits of a category are matched with a sign: 1100999 has "1100", which is
    /// the second entry (1) of the first row (0). Both results are positions, not IDs.
    /// </summary>
    [Theory]
    [InlineData(1100999, 0, 1)]
    [InlineData(2100001, 1, 0)]
    [InlineData(1200001, -1, -1)] // its category has no choices
    [InlineData(11, -1, -1)]
    public void TradeCategoriesHaveATab(long category, int first, int second)
    {
        var choice = new Child { numCount = 3 };
        var table = Table<AuctionClientData>(
            new AuctionClient
            {
                ID = 1,
                fClassifys = [new() { ID = 1, sign = "1200" }, new() { ID = 2, sign = "1100", childs = [choice] }]
            },
            new AuctionClient { ID = 2, fClassifys = [new() { ID = 1, sign = "2100", childs = [choice] }] });

        var tab = table.GetTabBySign(category);

        // No tab is written as -1, which can't be a position.
        Assert.Equal((first, second), (tab?.first ?? -1, tab?.second ?? -1));
    }

    /// <summary>
    /// The highest LowLevel that the level reaches wins, so 80 finds 1011 and 29 finds nothing,
    /// which is 0. Scene 1001 has no LowLevel and must still not be offered.
    /// </summary>
    [Theory]
    [InlineData(29, 0)]
    [InlineData(30, 1010)]
    [InlineData(80, 1011)]
    public void FindsTheNightCityForALevel(int level, int scene)
    {
        var table = Table<SceneClientData>(
            new SceneClient { id = 1010, resource = "1010", LowLevel = 30 },
            new SceneClient { id = 1011, resource = "1010", LowLevel = 60 },
            new SceneClient { id = 1001, resource = "1001" });

        Assert.Equal(scene, table.GetSuitScene(level));
    }

    /// <summary>
    /// Points 1 to 5 have monsters of level 25, 30, 35, 40 and 45. Level 44 finds point 4, the
    /// strongest that isn't above it. At level 20 they are all too strong, and the first is used.
    /// Point 6 belongs to another scene.
    /// </summary>
    [Theory]
    [InlineData(25, 1)]
    [InlineData(44, 4)]
    [InlineData(20, 1)]
    public void FindsTheStrongestMonstersForALevel(int level, int flag)
    {
        var table = Table<NightCityPointData>(
            [.. Enumerable.Range(1, 5)
                .Select(static i => new TplNightCityPoint { ID = i, SceneID = 1010, MonsterLevel = $"{20 + (5 * i)}" }),
                new TplNightCityPoint { ID = 6, SceneID = 1011, MonsterLevel = "30" }]);

        Assert.Equal(flag, table.GetSuitPoint(1010, level)?.ID);
    }

    [Fact]
    public void RolesMountGemsUpToTheirLevel()
    {
        // The gem of type 202 has level 2 from role level 1 on. If it counted, a role of level 9
        // would get 2 instead of 0.
        var table = Table<JewelData>(
            new JewelItemInfo { strID = "a1", iItemType = 201, iLevel = 1, iLimitLevel = 10 },
            new JewelItemInfo { strID = "b1", iItemType = 202, iLevel = 2, iLimitLevel = 1 },
            new JewelItemInfo { strID = "a2", iItemType = 201, iLevel = 2, iLimitLevel = 20 });

        Assert.Equal([0, 1, 2], new[] { 9, 19, 99 }.Select(table.GetGemMountMaxLv));
    }

    [Fact]
    public void AttributePacksCanBeAddedAndListed()
    {
        var sum = new PropPackNew { ID = 1, Str = 2, RunSpeedAdd = 0.5f }
            .CombinePack(new() { ID = 2, Str = 3, RunSpeedAdd = 0.25f, CritBaseHarm = -7 })!;

        // Amounts are added by attribute, 2 + 3 and 0.5 + 0.25, and one that only the second pack
        // has is kept. Attributes of 0 aren't listed.
        Assert.Equal([("Str", 5f), ("RunSpeedAdd", 0.75f), ("CritBaseHarm", -7f)],
            sum.GetPropsList().Select(amount => (amount.Key, amount.Value)));
        // The ID is no amount: it stays 0 instead of becoming 3.
        Assert.Equal(0, sum.ID);
    }

    [Fact]
    public void ParsesNumbersListsAndVectors()
    {
        Assert.Equal(new(1, -2.5f, 3), TemplateUtilTools.ParseVector3("1,-2.5,3"));
        // A vector needs three numbers; with fewer, the whole result is the default.
        Assert.Equal(default, TemplateUtilTools.ParseVector3("1,2"));
        // Empty entries between numbers are skipped, yet an empty text gives one entry, 0 or "".
        Assert.Equal([5, 6], TemplateUtilTools.FormatIntDot("5,,6"));
        Assert.Equal([0], TemplateUtilTools.FormatIntDot(""));
        Assert.Equal([""], TemplateUtilTools.FormatStringDot(""));
        // Numbers are grouped in pairs, so an odd count gives null.
        Assert.Equal(new int[,] { { 3, 4 }, { 5, 6 } }, TemplateUtilTools.ParseInts([3, 4, 5, 6]));
        Assert.Null(TemplateUtilTools.ParseInts([3, 4, 5]));
        // Spaces around a number are allowed. The second argument is returned if the text is no
        // number or, like 300 for a byte, out of range.
        Assert.Equal((7, 9), (TemplateUtilTools.IntParse(" 7 "), TemplateUtilTools.IntParse("x", 9)));
        Assert.Equal(1, TemplateUtilTools.ByteParse("300", 1));
        // Numbers of a repeated key are added, 1 + 3 for "a", and "c" is dropped for want of a
        // number.
        Assert.Equal(new() { ["a"] = 4, ["b"] = 2 }, TemplateUtilTools.FormatKeyNumberDot3("a:1;b:2;a:3;c"));
    }
}
