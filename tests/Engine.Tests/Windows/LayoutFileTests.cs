using System.Numerics;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Engine.Tests.Windows;

public class LayoutFileTests : EngineFixture
{
    [Fact]
    public void BuildsTheTree()
    {
        var window = Read("""
            <Window>
              <Column name="Tabs" at="top-left" x="20" y="-30" width="132" spacing="4" stretches="true">
                <Toggle name="One" style="tab" on="true"/>
                <Toggle name="Two" style="tab" group="../../Group" active="false"/>
                <Toggle name="Three" size="10 30"/>
              </Column>
              <ToggleGroup name="Group" size="1"/>
            </Window>
            """).Open();
        var tabs = window.Find("Tabs")!.Area!;
        Assert.Equal(new Vector2(132, 40 + 4 + 30), tabs.Size);
        Assert.Equal(new Vector2(20, -30), tabs.AnchoredPosition);
        Assert.Equal(new Vector2(132, 40), window.Find("Tabs/One")!.Area!.Size);
        Assert.True(window.Find("Tabs/One")!.GetComponent<Toggle>()!.IsOn);
        Assert.Same(window.Find("Group")!.GetComponent<ToggleGroup>(), window.Find("Tabs/Two")!.GetComponent<Toggle>()!.Group);
    }

    [Theory]
    [InlineData("<Window>\n<Wndow/></Window>", 2, "unknown element <Wndow>")]
    [InlineData("<Window>\n<Image colour='red'/></Window>", 2, "<Image> has no \"colour\"")]
    [InlineData("<Window>\n<Image color='rot'/></Window>", 2, "must be #RRGGBB")]
    [InlineData("<Window>\n<Image width='wide'/></Window>", 2, "must be a number")]
    [InlineData("<Window>\n<Image style='frme'/></Window>", 2, "must be one of none")]
    [InlineData("<Window>\n<Image at='middle'/></Window>", 2, "must be one of top-left")]
    [InlineData("<Window>\n<Image name='a'/>\n<Text name='a'/></Window>", 3, "\"a\" is the name of a node beside it")]
    [InlineData("<Window>\n<Toggle group='../Tabs'/></Window>", 2, "there is no ToggleGroup at \"../Tabs\"")]
    [InlineData("<Window>\n<Include file='Test.xml'/></Window>", 2, "includes itself")]
    [InlineData("<Window>\n<With class='Nobody'/></Window>", 2, "there is no component class \"Nobody\"")]
    [InlineData("<Window>\n<Image>text</Image></Window>", 2, "shows no text")]
    [InlineData("<Window>\n</Widow>", 2, "does not match")]
    public void TellsWhatIsWrongAndGoesOn(string text, int line, string message)
    {
        var layout = Read(text);
        Assert.Contains(layout.Faults, fault => fault.File == "Test.xml" && fault.Line == line && fault.Message.Contains(message));
        Assert.Equal("Test", layout.Open().Name);
    }

    [Fact]
    public void IncludedFilesTakeOverAttributesAndChildren()
    {
        var files = new Dictionary<string, string?>
        {
            ["Windows/Shop.xml"] = "<Window><Include file='Common/Cell.xml' name='First' x='5'/><Include file='Common/Cell.xml'><Text name='More'/></Include></Window>",
            ["Windows/Common/Cell.xml"] = "<Image style='cell'><Include file='Common/Count.xml'/></Image>",
            ["Windows/Common/Count.xml"] = "<Text>7</Text>",
        };
        var layout = WindowLayout.Read("Windows/Shop.xml", file => files.GetValueOrDefault(file));
        Assert.Empty(layout.Faults);
        var window = layout.Open();
        Assert.Equal(5, window.Find("First")!.Area!.AnchoredPosition.X);
        Assert.NotNull(window.Find("Cell/More"));
        Assert.Equal("7", window.Find("Cell/Count")!.GetComponent<Text>()!.Content);
    }

    private static WindowLayout Read(string text) => WindowLayout.Read("Test.xml", _ => text);
}
