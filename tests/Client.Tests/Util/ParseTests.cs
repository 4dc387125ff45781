/*
 * Checks the functions that read numbers, lists, vectors, shapes, costs and receipts from text.
 * Bad input doesn't throw but gives a default, a zero vector, null or a shorter list, depending on
 * the function. The tests mainly fix which of these applies, since callers see no other sign of a
 * failure. Those that touch static state, such as the log output, put it back.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using Orrin.Client.Features.Shop;
using Orrin.Client.Util;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Util;

public class ParseTests
{
    [Theory]
    [InlineData(" 42 ", 42, 42, 42)]
    [InlineData("-7", -7, -7, -7)]
    [InlineData("1", 1, 1, 1)]
    [InlineData("4x2", 99, 99, 99)]
    [InlineData("1.5e1", 99, 99, 15)]
    [InlineData("5000000000", 99, 5_000_000_000, 5e9f)]
    [InlineData("NaN", 99, 99, 99)]
    [InlineData("1,5", 99, 99, 99)]
    [InlineData("", 99, 99, 99)]
    [InlineData(null, 99, 99, 99)]
    public void InvalidNumbersGiveTheDefault(string? text, int whole, long large, float real)
    {
        // 99 is the default and shows that parsing failed. Five billion is too large for an int
        // but fits a long, and only the float version takes a fraction or an exponent. A decimal
        // comma and NaN are refused.
        Assert.Equal(whole, UtilTools.IntParse(text, 99));
        Assert.Equal(large, UtilTools.LongParse(text, 99));
        Assert.Equal(real, UtilTools.FloatParse(text, 99));
    }

    [Theory]
    [InlineData("TRUE", true)]
    [InlineData(" false ", false)]
    [InlineData("1", true)]
    [InlineData("2", false)]
    [InlineData("yes", null)]
    [InlineData("", null)]
    public void ParsesFlags(string text, bool? expected)
    {
        // A null in the data means unreadable. Both defaults are tried, as one alone could match a
        // parsed result by chance.
        Assert.Equal(expected ?? true, UtilTools.BoolParse(text, true));
        Assert.Equal(expected ?? false, UtilTools.BoolParse(text, false));
    }

    [Theory]
    [InlineData("a:1,b:2,a:3", "a=4 b=2")]
    [InlineData("a,b:x,:5,c:7:8", "b=0 c=7")]
    [InlineData("", "")]
    [InlineData(null, "")]
    public void AddsTheNumbersOfEqualKeys(string? text, string expected)
    {
        // The three methods expect different separators, so the same data is rewritten for each.
        // The bar holds the place of the commas until the colons are replaced, which keeps the two
        // steps apart.
        string? Swap(char entries, char pairs) => text?.Replace(',', '|').Replace(':', pairs).Replace('|', entries);

        // Equal keys are added up: 1 + 3 = 4 for a. In the second row, a has no number and ":5" no
        // key, so both are dropped; b has an unreadable number and counts 0, and the 8 after c:7
        // is ignored.
        Assert.Equal(expected, Text(UtilTools.FormatKeyNumberDot2(text)));
        Assert.Equal(expected, Text(UtilTools.FormatKeyNumberDot3(Swap(';', ':'))));
        Assert.Equal(expected, Text(UtilTools.FormatKeyNumber(Swap(',', ';'))));

        static string Text(Dictionary<string, int> numbers) => string.Join(' ', numbers.Select(pair => $"{pair.Key}={pair.Value}"));
    }

    [Fact]
    public void ListsSkipEmptyParts()
    {
        Assert.Equal([""], UtilTools.FormatStringDot(""));
        Assert.Equal(["a", "b"], UtilTools.FormatStringDot("a,,b"));
        Assert.Equal(["a,", "b"], UtilTools.FormatStringDot1("a,;;b"));
        // Parts with fewer than three numbers are dropped. In "4,x,6,7" the x becomes 0 and the 7
        // is ignored, unlike in TryParseVector3, which refuses both.
        Assert.Equal([new(1, 2, 3), new(4, 0, 6)], UtilTools.FormatStringVector3("1,2,3;4,5;;4,x,6,7"));
    }

    [Theory]
    [InlineData("1,2,3", "<1, 2, 3>", true)]
    [InlineData(" 1, -2.5 ,3e1", "<1, -2.5, 30>", true)]
    [InlineData("1,2", "<0, 0, 0>", false)]
    [InlineData("1,2,3,4", "<0, 0, 0>", false)]
    [InlineData("1,2,", "<0, 0, 0>", false)]
    [InlineData("1,2,x", "<0, 0, 0>", false)]
    [InlineData("", "<0, 0, 0>", false)]
    [InlineData(null, "<0, 0, 0>", false)]
    public void VectorsNeedExactlyThreeNumbers(string? text, string expected, bool found)
    {
        Assert.Equal(found, UtilTools.TryParseVector3(text, out Vector3 vector));
        Assert.Equal(expected, vector.ToString());
        // Gives the same vector but no sign of failure, so a bad text looks like 0,0,0.
        Assert.Equal(vector, UtilTools.ParseVector3(text));
    }

    [Fact]
    public void ParsesVectorsOfOtherSizes()
    {
        Assert.Equal(new Vector2(1, 2), UtilTools.ParseVector2("1,2"));
        Assert.Equal(new Vector4(1, 2, 3, 4), UtilTools.ParseVector4("1,2,3,4"));
        Assert.Equal([new(1, 2, 3), new(4, 5, 6)], UtilTools.Parse2Vector3("1,2,3,4,5,6"));
        // Three numbers fill the first vector only. Five fit neither form, so both stay zero.
        Assert.Equal([new(1, 2, 3), default], UtilTools.Parse2Vector3("1,2,3"));
        Assert.Equal([default, default], UtilTools.Parse2Vector3("1,2,3,4,5"));
    }

    [Fact]
    public void LogsInvalidNumbers()
    {
        var lines = new List<string>();
        // Output and level are static, so they are kept here and put back even if parsing throws.
        var (output, level) = (LogSystem.Output, LogSystem.mDebugLevel);
        LogSystem.Output = (_, line) => lines.Add(line);
        LogSystem.mDebugLevel = EnumLogLevel.Warning;
        try
        {
            UtilTools.ParseVector3("1,2,three");
            UtilTools.ParseVector3("1,2");
        }
        finally
        {
            (LogSystem.Output, LogSystem.mDebugLevel) = (output, level);
        }
        // Only the unreadable number is logged, not the wrong count of "1,2".
        Assert.Equal(["\"1,2,three\" should be numbers"], lines);
    }

    [Fact]
    public void ParsesShapes()
    {
        var east = UtilTools.ParseRect("1,2", 90, "3,4");
        Assert.Equal((new Vector2(1, 2), 3, 4), (east.pos, east.width, east.height));
        // The angle is in degrees, and 90 points along X. The tolerance allows for rounding in the
        // sine.
        Assert.Equal(1, east.orient.X, 0.0001f);
        // A single bad part makes the whole shape empty, even if the position was readable.
        Assert.Equal(default, UtilTools.ParseRect("1,2", 90, "3"));
        Assert.Equal(5, UtilTools.ParseCricle("1,2", "5").radius);
        Assert.Equal(default, UtilTools.ParseCricle("1,2", ""));
    }

    [Fact]
    public void ParsesPairsOfNumbers()
    {
        Assert.Equal(new[,] { { 1, 2 }, { 3, 4 } }, UtilTools.ParseInts("1,2,3,4"));
        // The numbers form rows of two, so an odd count gives null, as does an unreadable one.
        Assert.Null(UtilTools.ParseInts("1,2,3"));
        Assert.Null(UtilTools.ParseInts("1,x"));
        Assert.Null(UtilTools.ParseInts(""));
    }

    [Fact]
    public void ParsesCosts()
    {
        var cost = UtilTools.GetCapital("Item1:5");
        Assert.Equal(("Item1", 5), (cost.name, cost.count));
        Assert.Null(UtilTools.GetCapital("Item1").name);
        // The number before the colon is a kind of money, of which 0 is known here and 1 isn't.
        Assert.Equal("CapitalCopper:50", UtilTools.GetCapitalString("0:50"));
        Assert.Null(UtilTools.GetCapitalString("1:50"));
    }

    [Theory]
    [InlineData("serial=aB3cD==", "aB3cD==")]
    [InlineData("serial=aB3\n\tcD==", "aB3cD==")]
    public void AReceiptCanHaveSeveralLinesAndEndWithEqualsSigns(string lines, string serial)
    {
        string file = Path.GetTempFileName();
        File.WriteAllText(file, $"[bill]\naccount=a\nplayer=Wei\nserver=1\nproduct=p\norder=o\n{lines}\n");
        Assert.True(FillOrderUtils.Init(file));
        File.Delete(file);
        // Init has read everything, so the file can be gone by now. Only the first equals sign
        // separates key and value, and a line without a key continues the serial, without its tab.
        Assert.Equal(new("a", "Wei", "1", "p", "o", serial), FillOrderUtils.GetAppBillInfo());
    }

    [Theory]
    [InlineData("7", true, 30, 40)]
    [InlineData("10", false, 0, 0)]
    [InlineData("8", false, 0, 0)]
    [InlineData("", false, 0, 0)]
    public void FindsThePositionForAScene(string scene, bool found, float x, float z)
    {
        // The list holds groups of scene, x and z. 10 occurs only as a coordinate and the group of
        // 8 is incomplete, so neither is found, and the position is zero.
        Assert.Equal(found, UtilTools.GetWorship(scene, "5,10,20,7,30,40,8,1", out Vector3 position));
        Assert.Equal(new Vector3(x, 0, z), position);
    }
}
