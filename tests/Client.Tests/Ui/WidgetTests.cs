/*
 * Drives the widgets of the gallery panel with simulated clicks and drags and checks what they
 * show afterwards. A gallery test starts with Open, which creates the panel and finishes loading,
 * as Find searches below the panel's node. Drag queues input in the world and lets time pass, so
 * its effects are there when it returns. The grid, count-down and text measuring tests build their
 * own nodes and need no panel.
 */
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Gallery;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Ui;

public sealed class WidgetTests : PanelFixture
{
    private const string Gallery = nameof(GalleryPanel);

    [Fact]
    public void AWindowLooksTheSameWhenOpenedAgain()
    {
        // The second round meets whatever the first one left behind, such as pooled cells or a
        // released texture.
        for (int i = 0; i < 2; i++)
        {
            Open();
            var list = Find<RecyclingList>("List");
            // The list makes cells for the rows in view, so the count stays in a small range.
            Assert.InRange(list.Cells.Count, 5, 20);
            Assert.Equal("Row 1", list.Cells[0].Find("Name")!.GetComponent<Text>()!.Content);
            Assert.False(Find<RawImage>("Foil").Texture == null);
            Click(Gallery, "CloseBtn");
            Wait(0.2);
            Assert.False(UIManager.HasPanel(Gallery));
        }
    }

    [Fact]
    public void ScratchingClearsOnlyWhatTheFingerTouches()
    {
        Open();
        var foil = Find<UIEraserTexture>("Foil");
        var area = foil.Node.Area!;
        // This stroke begins 300 units left of the foil's origin and ends on it, yet clears
        // nothing: a press must begin on the foil to scratch it.
        Drag(area.ToScreen(new(-300, 0)), area.ToScreen(Vector2.Zero));
        Assert.Equal(0, foil.GetTransparentPercent());
        // Starting 2 units inside the left edge makes the same kind of stroke count. It reaches
        // only the middle, so a small share of the foil goes.
        Drag(area.ToScreen(new(-area.Width / 2 + 2, 0)), area.ToScreen(new(0, 0)));
        Assert.InRange(foil.GetTransparentPercent(), 0.05f, 0.2f);
    }

    [Fact]
    public void ADraggedPieceOnlyStaysAtItsTarget()
    {
        Open();
        var piece = Find<DragUIObj>("Piece");
        var area = piece.Node.Area!;
        var start = area.AnchoredPosition;
        // Both points are taken before the first drag. They still hold for the second one because
        // the piece has returned to its start by then.
        Vector2 from = area.ToScreen(Vector2.Zero), to = Find<Image>("Place").Node.Area!.ToScreen(Vector2.Zero);
        Drag(from, (from + to) / 2);
        Assert.Equal(start, area.AnchoredPosition);
        // Letting go 2 units off in both directions is near enough, and the piece then moves
        // exactly onto its target.
        Drag(from, to + new Vector2(2, 2));
        Assert.True(piece.reachTarget);
        Assert.Equal(new(piece.target.X, piece.target.Y), area.AnchoredPosition);
    }

    [Fact]
    public void AWheelStopsAtTheNearestCell()
    {
        Open();
        Click(Gallery, "Wheel");
        Wait(1);
        var wheel = Find<CenterOnChild>("Numbers");
        string chosen = "";
        // Names are appended, so centring on a second cell on the way would give a longer string
        // than "7" and fail.
        wheel.onCenter += child => chosen += child.Name;
        var middle = wheel.Node.Area!.ToScreen(Vector2.Zero);
        Drag(middle, middle + new Vector2(0, 70));
        Wait(2);
        Assert.Equal("7", chosen);
        var cell = Find<Text>("7").Node.Area!;
        // The last argument is a tolerance: the cell's centre may be half a unit away from the
        // wheel's middle.
        Assert.Equal(middle.Y, cell.ToScreen(cell.Rect.Centre).Y, 0.5f);
    }

    /// <summary>Clicks between its points have no effect.</summary>
    [Theory]
    [InlineData(0.5f, 0.5f, "Right in the star.")]
    [InlineData(0.5f, 0.15f, "Press a link.")]
    public void AStarOnlyReactsToClicksWithinItsShape(float x, float y, string expected)
    {
        Open();
        Click(Gallery, "Wheel");
        Wait(0.5);
        var star = Find<ImagePlus>("Star").Node.Area!;
        // x and y are fractions of the star's rectangle, counted from its corner. (0.5, 0.5) is
        // the centre, while (0.5, 0.15) is inside the rectangle but outside the shape, so the text
        // stays as it was.
        ClickAt(star.ToScreen(new Vector2(star.Rect.X, star.Rect.Y) + (star.Rect.Size * new Vector2(x, y))));
        Assert.Equal(expected, Find<Text>("Said").Content);
    }

    [Theory]
    [InlineData(500, 3)]
    [InlineData(60, 1)]
    public void AGridHasAsManyColumnsAsFit(float width, int columns)
    {
        // The fitter takes the width from this area and not from the list's own. Four cells of 120
        // with three gaps of 10 need 510, so 500 holds three columns. A width of 60 holds none,
        // but one column is the minimum.
        var reference = new Node("reference").AddComponent<Area>();
        reference.Size = new(width, 100);
        var node = new Node("list");
        node.AddComponent<Area>();
        var grid = new Node("grid", node).AddComponent<Grid>();
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(120, 50), new(10), 5);
        var fitter = node.AddComponent<GridSizeFitter>();
        (fitter.m_reference, fitter.m_content) = (reference, grid);
        fitter.StartFit();
        Assert.Equal(columns, grid.Columns);
    }

    /// <summary>Its end event may restart it.</summary>
    [Fact]
    public void ACountDownEndsAtZeroAndCanStartAgain()
    {
        var counters = Instance.Get<Game>()!.PerTimerCounter;
        var node = new Node("count");
        var text = node.AddComponent<Text>();
        var timer = node.AddComponent<UITextSurplusTimerCompontent>();
        int endCount = 0;
        timer.EndEvent = () =>
        {
            // Only the first end restarts the timer; without the condition it would go on for
            // ever.
            if (++endCount == 1)
                timer.ResetValue(1);
        };
        timer.ResetValue(2);
        string shown = "";
        for (int i = 0; i < 6; i++)
        {
            World.Step(0.02);
            // The count goes down by these ticks and not by the 0.02 seconds of the frame. From 2
            // it shows 1, then 0 and restarts at 1, and the third tick brings it to 0 again. The
            // other three ticks change nothing, which gives "100000" and two ends.
            counters.Tick(1000);
            shown += text.Content;
        }

        Assert.Equal(("100000", 2), (shown, endCount));
    }

    [Theory]
    [InlineData("<quad name=E01 sizex=30 sizey=30 width=1 /><quad name=E02 sizex=30 sizey=30 width=1 />", true, 60, 100)]
    [InlineData("<quad name=E01 sizex=30 sizey=30 width=1 />", false, 50, 102)]
    public void MeasuredLinesIncludePictures(string content, bool isChat, float width, float height)
    {
        var text = new Node("line").AddComponent<TextPic>();
        float fWidth = 0, fHeight = 0;
        // The two ref arguments receive the measured size. In the chat case two pictures of 30
        // give a width of 60.
        TextPic.GetPicTextContent(text, content, 711, 100, 30, ref fWidth, ref fHeight, isChat);
        Assert.Equal((width, height), (fWidth, fHeight));
    }

    /// <summary>
    /// The panel must be open. A wrong name or a missing component shows up as a null reference in
    /// the test.
    /// </summary>
    private static T Find<T>(string name) where T : Component => NodeOf(Gallery)!.FindChild(name)!.GetComponent<T>()!;

    private void Open()
    {
        UIManager.CreatePanel<GalleryPanel>();
        FinishLoading();
    }

    private void Drag(Vector2 from, Vector2 to)
    {
        // The press, the ten moves and the release are spread over several frames, as a widget
        // would otherwise see a jump instead of a movement. The pause before the release leaves
        // the pointer at rest.
        World.Input.Add(new(InputKind.ButtonDown) { Position = from, Clicks = 1 });
        Wait(0.1);
        for (int i = 1; i <= 10; i++)
        {
            World.Input.Add(new(InputKind.MouseMove) { Position = Vector2.Lerp(from, to, i / 10f) });
            Wait(0.02);
        }

        Wait(0.5);
        World.Input.Add(new(InputKind.ButtonUp) { Position = to, Clicks = 1 });
        Wait(0.1);
    }
}
