/*
 * Checks how windows are built from XML layouts. WindowLayout.Read takes a file name and a
 * function that returns the text for a name, so the tests supply texts from memory. Reading
 * collects mistakes in Faults instead of throwing, and Open then creates the nodes. The tests look
 * these up by their paths and compare positions, sizes and components, after a few frames where a
 * list has to fill itself.
 */
using System.Numerics;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Engine.Tests.Windows;

public class LayoutFileTests : EngineFixture
{
    [Fact]
    public void BuildsTheNodes()
    {
        var window = Read("""
            <Window>
              <Column name="Tabs" at="top-left" x="20" y="-30" width="132" spacing="4" stretches="true">
                <Toggle name="One" style="tab" on="true" text="First"/>
                <Toggle name="Two" style="tab" group="../../Group" active="false"/>
                <Toggle name="Three" size="10 30"/>
              </Column>
              <ToggleGroup name="Group" size="1"/>
            </Window>
            """).Open();
        var tabs = window.Find("Tabs")!.Area!;
        // The inactive toggle takes no space and no spacing. What remains is 40 for the first, 4
        // between them and 30 for the third.
        Assert.Equal(new Vector2(132, 40 + 4 + 30), tabs.Size);
        Assert.Equal(new Vector2(20, -30), tabs.AnchoredPosition);
        // The column stretches its children, so the toggle takes the width of 132 and keeps the
        // height of 40.
        Assert.Equal(new Vector2(132, 40), window.Find("Tabs/One")!.Area!.Size);
        Assert.True(window.Find("Tabs/One")!.GetComponent<Toggle>()!.IsOn);
        Assert.Equal("First", window.Find("Tabs/One/Text")!.GetComponent<Text>()!.Content);
        // The path starts at the toggle: one step up is "Tabs", two are the window. The group
        // comes later in the text, so such references have to be resolved after its node exists.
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
    [InlineData("<Window>\n<Table columns='Name *, Guild *'/></Window>", 2, "only one column")]
    [InlineData("<Window>\n<Table columns='Name 90'><Row><Text/><Image/></Row></Table></Window>", 2,
        "more cells than the table has columns")]
    [InlineData("<Window>\n<Image>text</Image></Window>", 2, "shows no text")]
    [InlineData("<Window>\n</Widow>", 2, "does not match")]
    public void ReportsErrorsAndContinues(string text, int line, string message)
    {
        // Read returns this same text for whatever file is asked for, which is how the case with
        // Include comes to include itself.
        var layout = Read(text);
        // Lines count from 1. Other faults may be reported beside the expected one, since a
        // mistake can have consequences.
        Assert.Contains(layout.Faults, fault => fault.File == "Test.xml" && fault.Line == line && fault.Message.Contains(message));
        // A window named after the file can be opened despite the fault, even if the XML itself is
        // malformed.
        Assert.Equal("Test", layout.Open().Name);
    }

    [Fact]
    public void IncludedFilesGetAttributesAndChildren()
    {
        // Cell.xml lies in Windows/Common and still writes "Common/Count.xml", so paths are not
        // relative to the including file's own folder.
        var files = new Dictionary<string, string?>
        {
            ["Windows/Shop.xml"] = "<Window><Include file='Common/Cell.xml' name='First' x='5'/><Include file='Common/Cell.xml'><Text name='More'/></Include></Window>",
            ["Windows/Common/Cell.xml"] = "<Image style='cell'><Include file='Common/Count.xml'/></Image>",
            ["Windows/Common/Count.xml"] = "<Text>7</Text>",
        };
        // An unknown name gives null, so a wrongly resolved path can't find a text by accident.
        var layout = WindowLayout.Read("Windows/Shop.xml", file => files.GetValueOrDefault(file));
        Assert.Empty(layout.Faults);
        var window = layout.Open();
        // The attributes of Include are applied to the root of the included file. Without a name
        // the node is called after the file, as "Cell" and "Count" are, and children of Include
        // are added to those the file has.
        Assert.Equal(5, window.Find("First")!.Area!.AnchoredPosition.X);
        Assert.NotNull(window.Find("Cell/More"));
        Assert.Equal("7", window.Find("Cell/Count")!.GetComponent<Text>()!.Content);
    }

    [Fact]
    public void AlignsTheCellsOfATableWithTheirTitles()
    {
        // A column consists of a title, which may contain spaces, a width and optionally an
        // alignment. The star takes the width that the others leave. The row has five children for
        // four columns, which is no fault because "Me" fills the row and isn't a cell.
        var layout = Read("""
            <Window>
              <Table name="Members" size="500 300" columns="Place 40 centre, Name *, Guild war 90, Power 60 right">
                <List spacing="2">
                  <Button name="Row" style="row">
                    <Image name="Medal" size="30"/><Text name="Name"/><Text name="Guild"/><Text name="Power"/>
                    <Image name="Me" style="chosen" at="fill"/>
                  </Button>
                </List>
              </Table>
            </Window>
            """);
        Assert.Empty(layout.Faults);
        var members = layout.Open().Find("Members")!;
        var list = members.Find("List")!.GetComponent<RecyclingList>()!;
        var template = list.Node.Find("Row")!;
        // The row in the layout is just a template. It stays inactive, and the list shows copies
        // of it.
        Assert.False(template.Active);
        (list.Count, list.Spawn) = (100, () => template.Copy());
        World.Step(1 / 60.0);
        World.Step(1 / 60.0);
        var row = list.Cells[0];
        // Starts at 1 because the medal, 30 wide in a column of 40, is centred and doesn't share
        // its title's edges. Titles are numbered from 1 and children from 0, hence the i + 1.
        for (int i = 1; i < 4; i++)
        {
            var (title, cell) = (members.Find($"Titles/Title{i + 1}")!.Area!, row.Children[i].Area!);
            Assert.Equal(LeftOf(title, members), LeftOf(cell, members));
            Assert.Equal(title.Width, cell.Width);
        }

        Assert.Equal("Guild war", members.Find("Titles/Title3")!.GetComponent<Text>()!.Content);
        // The first column starts 12 from the edge of the row, and its centre is half of 40
        // further.
        Assert.Equal(12 + 20, row.Find("Medal")!.Area!.AnchoredPosition.X);
        Assert.Equal(Alignment.Right, row.Find("Power")!.GetComponent<Text>()!.Align);
        Assert.Equal(row.Area!.Width, row.Find("Me")!.Area!.Width);
        // A hundred rows don't fit into a height of 300, so the bar shows less than the whole.
        Assert.True(list.VerticalBar!.Size < 1);
    }

    /// <summary>
    /// Titles and cells have different parents, so their left edges can be compared only after
    /// converting both to the coordinates of one common node.
    /// </summary>
    private static float LeftOf(Area area, Node above) => above.ToLocalPoint(area.Node.ToWorldPoint(new(area.Rect.X, 0, 0))).X;

    private static WindowLayout Read(string text) => WindowLayout.Read("Test.xml", _ => text);
}
