/*
 * Checks how texts are wrapped, measured, shrunk and searched for links and carets. Write creates
 * a text in a font of square sprites, where a character is 10 units wide at size 10, so expected
 * widths are character counts times ten. Tests then narrow the area and read the layout back
 * through the text's own queries, without stepping frames except where the text is put into a
 * window. Positions are relative to the middle of the area.
 */
using System.Linq;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Tests.Windows;

public class TextTests : EngineFixture
{
    /// <summary>
    /// Each character may occur only once, because ToDictionary throws on duplicate keys. The tilde
    /// has to stay out, as a test below needs a missing character.
    /// </summary>
    private const string Characters = "abcdefghijklmnopqrstuvwxyz <>/=#[]0123456789-江湖夜雨十年灯，。（）“”";

    private static readonly Font s_font = new("squares",
        Characters.ToDictionary(character => character, _ => new Sprite(new Texture(10, 10))));

    /// <summary>
    /// The bars mark the expected line breaks. A width of 30 holds three characters, but in the
    /// case with the comma the third one moves down too, so that the comma does not come first.
    /// Spaces at the end may stick out, and an empty text still has one line.
    /// </summary>
    [Theory]
    [InlineData("one two three", 80, "one two |three")]
    [InlineData("one\u00A0two\u00A0three", 80, "one\u00A0two\u00A0|three")]
    [InlineData("abcdefghij", 40, "abcd|efgh|ij")]
    [InlineData("a\nb\n\nc", 400, "a|b||c")]
    [InlineData("江湖夜雨十年灯", 30, "江湖夜|雨十年|灯")]
    [InlineData("江湖夜，雨", 30, "江湖|夜，雨")] // no line begins with a comma
    [InlineData("江湖（夜）", 30, "江湖|（夜）")] // nor ends with an opening bracket
    [InlineData("江湖abc夜", 40, "江湖|abc夜")]
    [InlineData("abc   ", 30, "abc   ")]
    [InlineData("", 30, "")]
    public void Wraps(string content, float width, string lines)
    {
        var text = Write(content);
        text.Node.Area!.Width = width;
        Assert.Equal(lines.Split('|').Length, text.LineCount);
        Assert.Equal(lines, string.Join('|', Lines(text)));
    }

    /// <summary>
    /// Tags that are understood add no width, others count with all their characters. In the last
    /// case, two characters at size 20 and one at size 10 make 50 units, hence 5.
    /// </summary>
    [Theory]
    [InlineData("<color=#FF0000>ab</color>c", 3)]
    [InlineData("<COLOR=red>ab</Color>c", 3)]
    [InlineData("<color=#FF000080>a<color=blue>b</color></color>", 2)]
    [InlineData("<color=#FF0000>ab", 2)]
    [InlineData("ab</color></size>", 2)]
    [InlineData("<color=nothing>a", 16)] // unknown: shown as written
    [InlineData("a<b", 3)]
    [InlineData("<>", 2)]
    [InlineData("[i]a[/i] <s>b</s> [FF0010]c[-]", 5)]
    [InlineData("[s] [facade] [b]", 16)] // without end tags: shown as written
    [InlineData("[url=npc 5]ab[/url]", 2)]
    [InlineData("<url=npc 5>ab</url>", 2)]
    [InlineData("<quad name=smile sizex=20 sizey=20 width=1.5 />", 3)]
    [InlineData("<size=20>ab</size>c", 5)]
    public void ReadsTags(string content, int characters) => Assert.Equal(characters * 10, Write(content).PreferredWidth, 0.01f);

    [Fact]
    public void ShowsEscapedTextsLiterally()
    {
        const string name = "<color=red>[url=x]a[/url]";
        Assert.Equal(name.Length * 10, Write(Text.Escape(name)).PreferredWidth, 0.01f);
    }

    [Fact]
    public void FindsLinksOnEveryLine()
    {
        var text = Write("ab <url=first>cd ef</url> gh <url=second>ij</url>");
        // At 60 units the lines are "ab cd ", "ef gh " and "ij", so the first link spans two
        // lines. At turns a distance from the left edge and a line number into a point in the
        // middle of that line.
        text.Node.Area!.Size = new(60, 40);
        string? At(float x, int line) => text.LinkAt(new(x - 30, 20 - line * 10 - 5));
        Assert.Null(At(5, 0));
        Assert.Equal("first", At(35, 0));
        Assert.Equal("first", At(5, 1));
        Assert.Equal("second", At(5, 2));
        Assert.Null(At(35, 2));
    }

    [Theory]
    [InlineData(1.5f, 1)]
    [InlineData(0.6f, 0.6f)]
    public void ShrinksNumbersToOneLine(float availableShare, float expectedShare)
    {
        var text = Write("100,019,999");
        (text.Font, text.FontSize, text.Shrinks) = (null, 20, true);
        // Has to be read before the area is narrowed, because both shares refer to the width at
        // full size.
        float fullWidth = text.PreferredWidth;
        text.Node.Area!.Width = fullWidth * availableShare;
        Assert.Equal(1, text.LineCount);
        Assert.InRange(text.CaretAt(text.Content.Length).X - text.CaretAt(0).X, fullWidth * expectedShare * 0.9f,
            fullWidth * expectedShare + 0.1f);
    }

    [Fact]
    public void ShrinkingNeverEnlarges()
    {
        var text = Write("abcd");
        (text.FontSize, text.Shrinks) = (5, true);
        // Four characters at size 5 need 20 units and do not fit into 15. A height of 5 still
        // means one line, no larger than the given size.
        text.Node.Area!.Width = 15;
        Assert.Equal(5, text.PreferredHeight, 0.01f);
    }

    [Fact]
    public void ReturnsCaretPositionsBetweenCharacters()
    {
        var text = Write("ab cd");
        text.IsPlain = true;
        text.Node.Area!.Size = new(30, 20);
        for (int index = 0; index <= 5; index++)
        {
            var caret = text.CaretAt(index);
            // The text wraps after "ab ", so index 3 is at the left edge of the second line, not
            // at the end of the first.
            Assert.Equal(index < 3 ? -15 + index * 10 : -15 + (index - 3) * 10, caret.X, 0.01f);
            Assert.Equal(index, text.IndexAt(new(caret.X + 1, caret.Y + 5)));
        }
    }

    [Fact]
    public void EveryCharacterHasAWidth()
    {
        foreach (char character in "aé江검")
            Assert.InRange(Font.Regular.AdvanceOf(character, 100), 30, 110);
    }

    [Fact]
    public void MissingCharactersLeaveAGap()
    {
        var window = new Node("window");
        window.AddComponent<Canvas>();
        Write("a~b").Node.SetParent(window);
        World.Step(0.1);
        Assert.Empty(Faulted);
    }

    private static IEnumerable<string> Lines(Text text)
    {
        // Caret positions with the same height form a line, and the first index of each group is
        // where it starts. The index after the last character is included, so an empty text yields
        // one line. For "a\nb\n\nc" the starts are 0, 2, 4 and 5.
        var lineStarts = Enumerable.Range(0, text.Content.Length + 1)
            .GroupBy(index => text.CaretAt(index).Y)
            .Select(line => line.First()).ToList();
        for (int i = 0; i < lineStarts.Count; i++)
            yield return text.Content[lineStarts[i]..(i + 1 < lineStarts.Count ? lineStarts[i + 1] : text.Content.Length)].TrimEnd('\n');
    }

    /// <summary>Adds a text in a font whose characters are all ten units wide. Its lines are ten units high.</summary>
    private static Text Write(string content)
    {
        var node = new Node("text");
        node.AddComponent<Area>().Size = new(1000, 100);
        var text = node.AddComponent<Text>();
        text.Font = s_font;
        text.FontSize = 10;
        text.Content = content;
        return text;
    }
}
