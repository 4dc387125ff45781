/*
 * Checks the table of game constants from the side of the code that uses it. One test searches the
 * client's source for names passed as literals, another compares composed names with the positions
 * of battle objects, and the last reads values through GameConfigManager, which needs the tables
 * to be registered first.
 */
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Tables;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

public partial class GameConstantTests
{
    /// <summary>It is no error if the table lacks a constant, so a misspelt name would go unnoticed.</summary>
    [Fact]
    public void TheTableHasAllConstantsThatTheGameUses()
    {
        var constants = new TableSource(AuthoredTables.Content).Get<GameConfigData>();
        string client = Path.Combine(AuthoredTables.Content, "..", "src", "Client");

        // Only literal names are found. A name used in several places is checked each time.
        var used = Directory.EnumerateFiles(client, "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => AskedConstant().Matches(File.ReadAllText(file)))
            .Select(match => match.Groups[1].Value);

        // The name is also the message, so a failure tells which constant is missing.
        Assert.All(used, name => Assert.True(constants.HasTemplate(name), name));
    }

    /// <summary>A search doesn't find these names, since the game composes them.</summary>
    [Theory]
    [InlineData("Vehicle", "field_{0}_rams")]
    [InlineData("Boom", "field_{0}_kegs")]
    [InlineData("materialL", "asura_{0}_grain")]
    [InlineData("materialH", "asura_{0}_steel")]
    public void BattlesKnowThePositionsOfTheirObjects(string constant, string positionName)
    {
        var tables = new TableSource(AuthoredTables.Content);
        // Prefix and side belong together: "JHVehicle" is compared with "field_south_rams",
        // "CTVehicle" with "field_north_rams".
        foreach (var (nation, side) in new[] { ("JH", "south"), ("CT", "north") })
        {
            // The height is ignored, and the constant must have a 0 in its place: a target at (12,
            // 3, 40) needs "12,0,40".
            var target = tables.Get<TargetPositionData>().Find(string.Format(positionName, side))!.position;
            Assert.Equal($"{target.X},0,{target.Z}", tables.Get<GameConfigData>().GetTemplate(nation + constant)?.Value);
        }
    }

    [Fact]
    public void ReadsConstantsAsTheRequestedType()
    {
        // GameConfigManager is handed no table here, so registration has to come before the first
        // read.
        AuthoredTables.Register();

        // A value that is no whole number reads as 0, not rounded: 0.9 gives 0. An unknown name
        // gives an empty text or 0, and a day without a pet gives null.
        Assert.Equal((0.9f, 0), (GameConfigManager.GetFloatVal("AuctionRate"), GameConfigManager.GetIntVal("AuctionRate")));
        Assert.Equal(("", 0), (GameConfigManager.GetStrVal("none"), GameConfigManager.GetIntVal("none")));
        Assert.Equal(("Item9020002", null), (GameConfigManager.GetSignGetPet(2), GameConfigManager.GetSignGetPet(13)));
        Assert.Equal([11, 12, 13], GameConfigManager.outSideScene);
    }

    /// <summary>
    /// The name must be the whole first argument, as a comma or closing bracket has to follow the
    /// quote. Group 1 holds it.
    /// </summary>
    [GeneratedRegex("""\b(?:GameConfigManager\.\w+|Texts|Numbers|PairsOf)\("(\w+)"[,)]""")]
    private static partial Regex AskedConstant();
}
