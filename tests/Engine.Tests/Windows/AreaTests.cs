/*
 * Checks how areas are placed and sized by anchors, rows, columns, grids and their content. Most
 * tests change a property and read a position or size straight away, without a World step, so the
 * layout has to be brought up to date by the reading itself. All but the canvas test build on
 * _window, and Add and AddCell create the children in it. The expected numbers are written as sums
 * of paddings, gaps and sizes, so that each part can be recognized.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tests.Windows;

public class AreaTests : EngineFixture
{
    private readonly Node _window;

    public AreaTests()
    {
        _window = new Node("window");
        // The pivot is in the middle, so the window reaches from -200 to 200 and from -150 to 150
        // around its node.
        _window.AddComponent<Area>().Size = new(400, 300);
    }

    [Theory]
    [InlineData(0, 0, 0, 0, -200 + 10, -150 + 20, 50, 40)]
    [InlineData(1, 1, 1, 1, 200 + 10, 150 + 20, 50, 40)]
    [InlineData(0, 0, 1, 1, 10, 20, 400 + 50, 300 + 40)]
    [InlineData(0, 0.5f, 1, 0.5f, 10, 20, 400 + 50, 40)]
    public void IsPositionedByItsAnchors(float left, float bottom, float right, float top, float x, float y, float width, float height)
    {
        // Where both anchors meet in a point, the size is the offset alone, 50 x 40, and the
        // position counts from that point, such as -200 + 10 at the left. Where they are apart,
        // the distance between them is added: 400 + 50 across the whole window.
        var area = Add<Area>(_window);
        area.SetAnchors(new(left, bottom), new(right, top));
        area.SizeOffset = new(50, 40);
        area.AnchoredPosition = new(10, 20);
        Assert.Equal(new Vector3(x, y, 0), area.Node.LocalPosition);
        Assert.Equal(new Vector2(width, height), area.Size);
    }

    [Fact]
    public void FollowsItsParent()
    {
        var page = Add<Area>(_window);
        // The insets are left, bottom, right and top: at 1000 x 500, the page has 1000 - 10 - 30 =
        // 960 by 500 - 20 - 40 = 440 left.
        page.Stretch(10, 20, 30, 40);
        var corner = Add<Area>(page.Node);
        corner.SetAnchors(Vector2.One, Vector2.One);
        corner.AnchoredPosition = new(-5, -5);

        _window.Area!.Size = new(1000, 500);
        Assert.Equal(new Vector2(960, 440), page.Size);
        Assert.Equal(new Vector3(500 - 30 - 5, 250 - 40 - 5, 0), corner.Node.Position);

        // The window's node now marks its lower left corner instead of its middle, so all that
        // hangs on the right edge moves by half the width, from 500 to 1000.
        _window.Area!.Pivot = Vector2.Zero;
        Assert.Equal(new Vector3(1000 - 30 - 5, 500 - 40 - 5, 0), corner.Node.Position);
    }

    [Fact]
    public void KeepsItsWorldPositionUnderANewParent()
    {
        var first = Add<Area>(_window);
        first.AnchoredPosition = new(100, 0);
        var cell = Add<Area>(first.Node);
        cell.SetAnchors(Vector2.Zero, Vector2.Zero);
        cell.AnchoredPosition = new(7, 7);
        var position = cell.Node.Position;

        cell.Node.Parent = _window;
        Assert.Equal(position, cell.Node.Position);
        // The cell is anchored to its parent's lower left corner, which is at (-200, -150) in the
        // window. Its anchored position has to change for the world position to stay.
        Assert.Equal(new Vector2(position.X + 200, position.Y + 150), cell.AnchoredPosition);
    }

    [Fact]
    public void ACopyHasThePositionAndSizeOfItsTemplate()
    {
        var template = Add<Area>(_window);
        template.SetAnchors(new(0, 1), new(1, 1));
        template.SizeOffset = new(-20, 30);
        template.AnchoredPosition = new(0, -15);
        var copy = template.Node.Copy(_window);
        Assert.Equal(template.Node.LocalPosition, copy.LocalPosition);
        // The anchors span the top edge, so the width is 400 - 20 = 380 and depends on the copy
        // having the same parent.
        Assert.Equal(new Vector2(380, 30), copy.Area!.Size);
    }

    [Fact]
    public void RowsAreArrangedWhenRead()
    {
        var row = Add<Row>(_window);
        row.Spacing = 10;
        row.Padding = new(5);
        var cells = new[] { AddCell(row, 40), AddCell(row, 60), AddCell(row, 20) };
        row.Node.AddComponent<FitContent>();
        Assert.Equal(new Vector2(5 + 40 + 10 + 60 + 10 + 20 + 5, 10 + 20), row.Node.Area!.Size);
        // Positions refer to the middle of a cell, hence half of its width, 30, at the end.
        Assert.Equal(5 + 40 + 10 + 30, cells[1].AnchoredPosition.X);

        // An inactive cell gives up its width and also the gap after it.
        cells[0].Node.Active = false;
        Assert.Equal(5 + 30, cells[1].AnchoredPosition.X);

        // The order of the siblings decides, not that of creation: the cell of 20 now comes before
        // the one of 60.
        cells[2].Node.SiblingIndex = 0;
        Assert.Equal(5 + 20 + 10 + 30, cells[1].AnchoredPosition.X);

        cells[1].Width = 100;
        Assert.Equal(5 + 20 + 10 + 100 + 5, row.Node.Area!.Width);
    }

    [Fact]
    public void AnImageFitsThePictureThatItShows()
    {
        var image = Add<Image>(_window);
        image.Node.AddComponent<FitContent>();
        Assert.Equal(Vector2.Zero, image.Node.Area!.Size);
        image.Material = new(Image.AtlasShader) { MainTexture = new(30, 20) };
        Assert.Equal(new Vector2(30, 20), image.Node.Area!.Size);
        // The override wins over the material's picture, and its size replaces 30 x 20.
        image.OverrideSprite = new(new Texture(50, 40));
        Assert.Equal(new Vector2(50, 40), image.Node.Area!.Size);
    }

    [Fact]
    public void RowsArrangeNewChildren()
    {
        var row = Add<Row>(_window);
        AddCell(row, 40);
        var child = Add<Area>(_window);
        child.Size = new(30, 20);
        child.AnchoredPosition = new(150, 99);
        // Joining the row discards the position set before. The child follows the 40 wide cell,
        // with its middle 15 further on and 10 below the top edge; spacing and padding are zero by
        // default.
        child.Node.Parent = row.Node;
        Assert.Equal(new Vector2(40 + 15, -10), child.AnchoredPosition);
    }

    [Fact]
    public void ColumnsUsePreferredSizesAndDivideTheRemainingSpace()
    {
        var column = Add<Column>(_window);
        column.Node.Area!.Size = new(200, 300);
        column.Stretches = true;
        var head = AddCell(column, 50);
        var body = AddCell(column, 50);
        var marker = AddCell(column, 50);
        // An ignored child keeps its own size and takes no space; otherwise the body would get
        // less than the rest.
        marker.Node.AddComponent<Sizing>().IsIgnored = true;
        var note = Add<Text>(column.Node);
        note.Node.AddComponent<Sizing>().IsIgnored = true;
        note.Node.AddComponent<FitContent>();
        note.Content = "free";
        // The only child with a share, so it receives all the height that the head leaves.
        body.Node.AddComponent<Sizing>().Share = 1;
        var sizing = head.Node.AddComponent<Sizing>();

        // The second round changes a column that is already arranged. With a head of 40, the body
        // gets 260 and its middle is at -40 - 130 = -170; with 100, it gets 200 and lies at -200.
        foreach (float height in new[] { 40f, 100f })
        {
            sizing.PreferredHeight = height;
            Assert.Equal(new Vector2(200, 300 - height), body.Size);
            Assert.Equal(-height - (300 - height) / 2, body.AnchoredPosition.Y);
        }

        Assert.Equal(new Vector2(50, 20), marker.Size);
        Assert.Equal(note.Measure("free"), note.Node.Area!.Size);
    }

    [Theory]
    [InlineData(0, 0, 3, 230, 50)] // as many as fit
    [InlineData(2, 0, 2, 150, 80)]
    [InlineData(0, 2, 3, 230, 50)]
    public void GridsAreFilledByRowsOrColumns(int columns, int rows, int expectedColumns, float width, float height)
    {
        // Three cells of 70 with two gaps of 10 take 230 of the 235, so a fourth doesn't fit. Five
        // cells in two columns need three rows, 3 x 20 + 2 x 10 = 80 high; in two rows they need
        // three columns.
        var grid = Add<Grid>(_window);
        grid.Node.Area!.Size = new(235, 300);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.Rows) = (new(70, 20), new(10, 10), columns, rows);
        var cells = Enumerable.Range(0, 5).Select(_ => Add<Area>(grid.Node)).ToArray();
        Assert.Equal(new Vector2(width, height), grid.ContentSize);
        // A fixed number of rows fills the grid column by column, so the second column starts with
        // cell 2 instead of cell 1.
        int second = rows > 0 ? rows : 1;
        Assert.Equal(new Vector2(80 + 35, -10), cells[second].AnchoredPosition);
        Assert.Equal(expectedColumns, cells.Select(cell => cell.AnchoredPosition.X).Distinct().Count());
    }

    [Fact]
    public void TextsFitTheirContentAndMoveTheirSiblings()
    {
        var column = Add<Column>(_window);
        column.Node.Area!.Width = 200;
        column.Stretches = true;
        // Only the height follows the content. The width stays at 200, which makes the long text
        // break into lines.
        column.Node.AddComponent<FitContent>().Width = false;
        var text = Add<Text>(column.Node);
        text.Node.AddComponent<FitContent>().Width = false;
        var below = AddCell(column, 10);

        text.Content = "one";
        float line = text.Node.Area!.Height;
        Assert.True(line > 18);
        text.Content = "a text that is much too long for a single line of this column";
        Assert.Equal(line * text.LineCount, text.Node.Area!.Height, 0.01f);
        Assert.True(text.LineCount > 1);
        // The cell below is 20 high, so its middle lies 10 under the text's lower edge.
        Assert.Equal(-text.Node.Area!.Height - 10, below.AnchoredPosition.Y, 0.01f);
        Assert.Equal(text.Node.Area!.Height + 20, column.Node.Area!.Height, 0.01f);
    }

    [Fact]
    public void CanvasesScaleWithTheScreen()
    {
        var node = new Node("canvas");
        var canvas = node.AddComponent<Canvas>();
        Platform.Screen.Resize(1600, 1200);
        World.Step(0.01);
        // The smaller of the two scales counts, so the reference size of 1136 x 640 always fits.
        // Here that is 1600 / 1136, and 1200 pixels become 852 units; on the wider screen it is
        // 1200 / 640, and 2400 pixels become 1280 units.
        Assert.Equal(new Vector2(1136, 852), node.Area!.Size);
        Platform.Screen.Resize(2400, 1200);
        World.Step(0.01);
        Assert.Equal(new Vector2(1280, 640), node.Area!.Size);
        Assert.Equal(1200 / 640f, canvas.PixelsPerUnit);
    }

    private static T Add<T>(Node parent) where T : Component, new()
    {
        var node = new Node(typeof(T).Name, parent);
        // T may be Area itself, and a plain AddComponent would then ask for a second one.
        node.GetOrAddComponent<Area>();
        return node.GetOrAddComponent<T>();
    }

    private static Area AddCell(Stack stack, float width)
    {
        var cell = Add<Area>(stack.Node);
        // The expected heights and vertical positions in the tests rest on this 20.
        cell.Size = new(width, 20);
        return cell;
    }
}
