/*
 * Checks the UtilTools helpers that produce text or round numbers for display: joining, short
 * forms, cost colours, link tags and the alpha of colour tags. Each test passes literal values and
 * compares the returned value. The tests share no state and can run in any order.
 */
using Orrin.Client.Ui;
using Orrin.Client.Util;

namespace Orrin.Client.Tests.Util;

public class TextTests
{
    [Fact]
    public void JoinsValues()
    {
        Assert.Equal("", UtilTools.StringBuilder());
        Assert.Equal("a1-0.31.5", UtilTools.StringBuilder("a", 1, null, "-", 0.1f + 0.2f, 1.5));
        Assert.Equal("1,2.5,-3", UtilTools.Vector3String(new(1, 2.5f, -3)));
        // Plain placeholders get thousands separators, while one with its own format, such as
        // {2:0}, keeps it.
        Assert.Equal("5 of 7,000 in 2026", UtilTools.FormatWith("{0} of {1} in {2:0}", 5, 7000, 2026));
    }

    /// <summary>
    /// The remainder is cut off, not rounded: 99,999,999 / 10,000 gives 9999. Negative numbers stay
    /// unshortened.
    /// </summary>
    [Theory]
    [InlineData(-50_000, "-50000")]
    [InlineData(9_999, "9999")]
    [InlineData(10_000, "1Wan")]
    [InlineData(99_999_999, "9999Wan")]
    [InlineData(123_456_789, "1Yi")]
    public void ShortensLargeNumbers(long number, string text) => Assert.Equal(text, UtilTools.ConvertNumber(number));

    /// <summary>
    /// The sign is ignored, so -10 gives 99. Ten digits would need 9,999,999,999, which exceeds an
    /// int, so the result stops at int.MaxValue.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(7, 9)]
    [InlineData(-10, 99)]
    [InlineData(12_345, 99_999)]
    [InlineData(5_000_000_000, int.MaxValue)]
    public void FindsTheLargestNumberWithAsManyDigits(long number, int expected) => Assert.Equal(expected, UtilTools.GetStepMaxNum(number));

    [Theory]
    [InlineData(2.5f, 0, 2)]
    [InlineData(3.5f, 0, 4)]
    [InlineData(0.126f, 2, 0.13f)]
    public void RoundsHalvesToTheEvenNeighbour(float number, int decimals, float expected) =>
        Assert.Equal(expected, UtilTools.KeepFloat(number, decimals));

    /// <summary>
    /// The first helper compares owned with required, the second owned with zero. So 4 of 5 is red,
    /// then green, and 0 of 0 is green, then red.
    /// </summary>
    [Theory]
    [InlineData(4, 5, LabelTool.red, LabelTool.green)]
    [InlineData(5, 5, LabelTool.green, LabelTool.green)]
    [InlineData(0, 0, LabelTool.green, LabelTool.red)]
    public void CostsAreColouredByWhatThePlayerOwns(long owned, long required, string color, string colorAgainstZero)
    {
        string rest = $"{owned}</color>/{LabelTool.whiteGrey}{required}</color>";
        Assert.Equal(color + rest, UtilTools.BuildConsumeString(owned, required));
        Assert.Equal(colorAgainstZero + rest, UtilTools.BuildConsumeStringTwo(owned, required));
    }

    /// <summary>
    /// A link is removed only if nothing stands between its tags. Incomplete or reversed tags give
    /// an empty value and leave the text alone.
    /// </summary>
    [Theory]
    [InlineData("a[url=abc]x[/url]b", "abc", "a[url=abc]x[/url]b")]
    [InlineData("a[url=abc][/url]b", "abc", "ab")]
    [InlineData("a[url=abc]x", "", "a[url=abc]x")]
    [InlineData("a[/url][url=abc]x", "", "a[/url][url=abc]x")]
    [InlineData("a[url=abc", "", "a[url=abc")]
    [InlineData("", "", "")]
    public void ReadsAndRemovesLinks(string text, string value, string expectedText)
    {
        Assert.Equal(value, UtilTools.GetUrlValue(text));
        Assert.Equal(expectedText, UtilTools.RemoveUrl(text));
    }

    /// <summary>
    /// The last two of eight hex digits are replaced. An alpha of one digit changes nothing, and a
    /// colour of six digits ends the work, so the tag after it keeps its ff.
    /// </summary>
    [Theory]
    [InlineData("<color=#ff0000ff>a</color><color=#00ff00ff>b</color>", "80", "<color=#ff000080>a</color><color=#00ff0080>b</color>")]
    [InlineData("<color=#ff0000ff>a</color>", "8", "<color=#ff0000ff>a</color>")]
    [InlineData("<color=#ff0000>a</color><color=#00ff00ff>b</color>", "80", "<color=#ff0000>a</color><color=#00ff00ff>b</color>")]
    [InlineData("<color=#ff0000ff", "80", "<color=#ff0000ff")]
    public void ReplacesTheAlphaUpToATagWithoutOne(string text, string alpha, string expected) =>
        Assert.Equal(expected, UtilTools.ReplaceAlphaString(text, alpha));
}
