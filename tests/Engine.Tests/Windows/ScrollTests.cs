/*
 * Checks scroll views and recycling lists by acting as a player: a hand drags, clicks and turns
 * the wheel, frames are stepped, and then positions, cells and logged events are compared. AddView
 * builds a view 200 units high, which AddRows fills with buttons, while AddList and Start set up a
 * list that spawns and drops its own cells. Log collects clicks, fills and drops in order.
 * Position.Y runs from 1 at the top of the content to 0 at its end, and is also 0 when there is
 * nothing to scroll.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Windows;
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests.Windows;

public class ScrollTests : WindowFixture
{
    [Fact]
    public void DraggingScrollsAndCancelsTheClick()
    {
        var view = AddView<ScrollView>();
        var rows = AddRows(view, 10);
        view.DragEnded.Add(length => Log.Add($"ended {length}"));
        Step(1);
        Assert.Equal(new Vector2(0, 1), view.Position);
        // Ten rows of 40 are 400 high in a view of 200, so 200 can be scrolled. Dragging up by 100
        // is half of that and takes Position.Y from 1 to 0.5.
        Drag(rows[0], 0, 100);
        Assert.Equal(["ended 100"], Log);
        Assert.Equal(0.5f, view.Position.Y, 1);
        Click(rows[4]);
        Assert.Equal("row 4", Log[^1]);
    }

    [Fact]
    public void NestedViewsScrollAlongTheirOwnAxis()
    {
        var outer = AddView<ScrollView>();
        var strip = Add<ScrollView>(outer.Content!, "strip", 0, 0, 200, 100);
        (strip.Horizontal, strip.Vertical) = (true, false);
        // The strip exists before its content does, so the content is assigned by hand here,
        // unlike in AddView.
        strip.Content = Add(strip.Node, "Content", 0, 0, 600, 100);
        AddRows(outer, 5);
        outer.Content!.Area!.Height = 400;
        Step(1);
        // The 5 units of vertical movement must not leak into the outer view, whose position is
        // compared exactly.
        Drag(strip.Node, -150, 5);
        Assert.Equal(1, outer.Position.Y);
        Assert.True(strip.Position.X > 0.5f);
        Drag(strip.Node, 0, 60);
        Assert.True(outer.Position.Y < 1);
    }

    [Fact]
    public void SpringsBackBeyondTheEnds()
    {
        var view = AddView<ScrollView>();
        var rows = AddRows(view, 10);
        Step(1);
        Hand.MoveTo(rows[1]);
        Hand.Press();
        Hand.MoveBy(0, -120);
        Step(1);
        // Positions count from the middle of the view, and the content's pivot is its top edge, so
        // 100 means that both top edges meet.
        float top = view.Content!.LocalPosition.Y;
        // The pull of 120 may move the content by 80 at most, since it resists beyond its end.
        Assert.InRange(top, 100 - 80, 99);
        Hand.Release();
        Step(60);
        Assert.Equal(100, view.Content.LocalPosition.Y, 1);
        // Positions outside 0 to 1 are limited at once, without a step. At 0 the content has moved
        // up by the 200 that do not fit, from 100 to 300.
        view.Position = new(0, -3);
        Assert.Equal(0, view.Position.Y);
        Assert.Equal(300, view.Content.LocalPosition.Y, 1);
    }

    [Fact]
    public void HasPositionZeroWhenEverythingFits()
    {
        var view = AddView<ScrollView>();
        view.VerticalBar = Add<Scrollbar>(Window, "bar", 300, 0, 10, 200);
        view.Moved.Add(position => Log.Add($"{position.X} {position.Y}"));
        AddRows(view, 2);
        Step();
        // Two rows are 80 high and fit, so the position is 0 although the content is at its top,
        // while the bar shows 1.
        Assert.Equal(["0 0"], Log);
        Assert.Equal(1, view.VerticalBar.Value);

        // A longer list raises the event, too.
        AddRows(view, 8);
        Step();
        Assert.Equal(["0 0", "0 1"], Log);
        view.VerticalBar.Value = 0;
        Step(1);
        Assert.Equal(0, view.Position.Y);
    }

    [Fact]
    public void ScrollsSmoothlyWithTheWheelAndConsumesIt()
    {
        var view = AddView<ScrollView>();
        AddRows(view, 10);
        Step(1);
        Hand.MoveTo(view.Node);
        Hand.TurnWheel(-1);
        // The frame is short, so the wheel is read while the scrolling has hardly begun. Reading 0
        // means that the view has used up the turn.
        World.Step(0.001);
        Assert.Equal(0, World.Input.Read(Axis.MouseWheel));
        Step(60);
        Assert.Equal(0.5f, view.Position.Y, 2);
        // Five notches ask for 500 units where only 100 are left, so the view stops at its end.
        Hand.TurnWheel(-5);
        World.Step(0.001);
        Assert.True(World.Input.IsBusy);
        Step(60);
        Assert.Equal(0, view.Position.Y);
        Hand.MoveTo(new Vector2(5, 5));
        Hand.TurnWheel(-1);
        World.Step(0.001);
        Assert.Equal(-1, World.Input.Read(Axis.MouseWheel));
    }

    [Fact]
    public void TheWheelDoesNotMoveContentThatTheFingerHolds()
    {
        var view = AddView<ScrollView>();
        var rows = AddRows(view, 20);
        Step(1);
        Hand.MoveTo(rows[3]);
        Hand.Press();
        Hand.MoveBy(0, 20);
        Step(1);
        // The finger is still down, so this turn must not move the content, neither now nor after
        // the release.
        Hand.TurnWheel(-1);
        Step(1);
        Hand.MoveBy(0, 40);
        Step(60);
        float held = view.Content!.LocalPosition.Y;
        Hand.Release();
        Step(60);
        Assert.Equal(held, view.Content.LocalPosition.Y, 1);
    }

    [Fact]
    public void ARecyclingListOnlyHasVisibleCells()
    {
        var list = AddList(100);
        Step(1);
        Assert.Equal("0 1 2 3 4 5", VisibleRows(list));
        Assert.Equal(1, list.Position.Y);

        // Row 50 goes to the top edge and row 49 is kept above it, so Cells[1] is row 50. Its
        // place plus 20, half its height, is its upper edge, which must be at 100.
        list.JumpTo(50);
        Assert.StartsWith("49 50 51 52 53 54", VisibleRows(list));
        Assert.Equal(0, list.Content!.LocalPosition.Y + list.Cells[1].LocalPosition.Y + 20 - 100, 2);
        Step(1);
        Hand.MoveTo(list.Node);
        Hand.TurnWheel(1);
        Step(60);
        Assert.StartsWith("47 48 49", VisibleRows(list));
        // Cells and the children of Content must keep the same order, even after cells were added
        // at the front.
        for (int i = 0; i < list.Cells.Count; i++)
            Assert.Same(list.Cells[i], list.Content!.GetChild(i));

        list.Position = Vector2.Zero;
        Step(1);
        Assert.EndsWith("98 99", VisibleRows(list));
        Assert.Equal(0, list.Position.Y);
        Assert.Equal(-100, list.Content!.LocalPosition.Y + list.Content.Area!.Rect.Y, 2);

        Log.Clear();
        list.RefreshCells();
        Assert.Equal(list.Cells.Select((_, i) => $"fill {list.FirstIndex + i} again"), Log);
        Log.Clear();
        // Clear resets EndIndex, so it is read before. The last cell is dropped first.
        int end = list.EndIndex;
        list.Clear();
        Assert.Equal($"drop {end - 1}", Log[0]);
        Assert.Equal((0, 0, 0), (list.FirstIndex, list.EndIndex, list.Count));
        Step(1);
        Assert.Empty(list.Cells);
    }

    /// <summary>On a busy server, lists change often while the player looks at them.</summary>
    [Fact]
    public void VisibleRowsStayInPlaceWhenTheListChanges()
    {
        var list = AddList(100, index => 40 + index % 3);
        Step(1);
        Hand.MoveTo(list.Node);
        // About 730 units at 40 to 42 per row put row 17 at the top. Each count in the loop is
        // still above the visible indices, so the same rows must stay at the same places.
        Hand.TurnWheel(-7.3f);
        Step(60);
        var positions = Places();
        foreach (int count in (int[])[101, 140, 60])
        {
            list.Renew(count);
            Step(1);
            Assert.Equal(positions, Places());
        }

        // Scrolling continues meanwhile.
        int first = list.FirstIndex;
        Hand.TurnWheel(-5);
        for (int i = 0; i < 60; i++)
        {
            list.Renew(100 + i);
            Step(1);
        }
        // Five notches are 500 units, about 12 rows of 41, so renewing the list in each frame must
        // neither stop nor prolong the scrolling.
        Assert.InRange(list.FirstIndex, first + 10, first + 14);

        list.Renew(3);
        Assert.Equal("0 1 2", VisibleRows(list));
        list.JumpTo(0);
        list.Renew(100);
        Step(1);
        Assert.StartsWith("0 1 2 3", VisibleRows(list));

        List<(string Row, float Place)> Places() =>
            [.. list.Cells.Select(cell => (cell.Name, MathF.Round(cell.Parent!.LocalPosition.Y + cell.LocalPosition.Y, 1)))];
    }

    [Fact]
    public void RowsOfDifferentHeightsScrollSmoothly()
    {
        var list = AddList(1000, index => 20 + index * 37 % 60);
        Step(1);
        Hand.MoveTo(list.Node);
        var positions = Places();
        for (int i = 0; i < 400; i++)
        {
            // 250 turns down and 150 up leave 100 * 0.3 = 30 notches, so both directions are
            // covered and the list still ends far beyond row 10.
            Hand.TurnWheel(i < 250 ? -0.3f : 0.3f);
            Step(1);
            float? moved = null;
            foreach (var cell in list.Cells)
            {
                // All rows that stay visible move by the same distance.
                float position = cell.Parent!.LocalPosition.Y + cell.LocalPosition.Y;
                if (positions.TryGetValue(cell.Name, out float old))
                    Assert.Equal(moved ??= position - old, position - old, 1);
            }

            // The 999 makes the check fail if no row stayed visible from one frame to the next.
            Assert.InRange(moved ?? 999, -60, 60);
            positions = Places();
        }

        Assert.True(list.FirstIndex > 10);

        Dictionary<string, float> Places() =>
            list.Cells.ToDictionary(cell => cell.Name, cell => cell.Parent!.LocalPosition.Y + cell.LocalPosition.Y);
    }

    [Fact]
    public void GridsAddAndRemoveWholeRows()
    {
        var list = AddView<RecyclingList>(content =>
        {
            var grid = content.AddComponent<Grid>();
            (grid.CellSize, grid.Columns) = (new(60, 40), 3);
        });
        Start(list, 50, _ => 40);
        Step(1);
        // Five rows fill the view and a sixth is kept ready, with three cells each.
        Assert.Equal(18, list.Cells.Count);
        list.Position = Vector2.Zero;
        Step(1);
        Assert.Equal(0, list.FirstIndex % 3);
        Assert.Equal(50, list.EndIndex);

        // The additional cell is in the last row, which is partly visible.
        Hand.MoveTo(list.Node);
        Hand.TurnWheel(0.3f);
        Step(60);
        list.Renew(51);
        Assert.Equal(51, list.EndIndex);

        // The scroll bar also follows a list that grows slowly.
        list.VerticalBar = Add<Scrollbar>(Window, "bar", 300, 0, 10, 200);
        list.Clear();
        for (int count = 1; count <= 60; count++)
        {
            list.Renew(count);
            Step(1);
        }
        Assert.Equal(200 / (20 * 40f), list.VerticalBar.Size, 3);
    }

    [Fact]
    public void ScrollingALongListAllocatesNothing()
    {
        var list = AddList(10_000);
        // Cells are reused and Fill does nothing, because new nodes, names and log texts would
        // count as allocations too.
        var pool = new Stack<Node>();
        list.Spawn = () => pool.TryPop(out var cell) ? cell : Add(Window, "cell", 0, 0, 200, 40);
        list.Fill = (_, _, _) => { };
        list.Despawn = (cell, _) =>
        {
            cell.Parent = null;
            pool.Push(cell);
        };
        Step(5);
        Assert.Equal(0, Allocations.MinPerRound(() => Scroll(100)));

        void Scroll(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                // At 15 units per frame, six rounds of 100 frames cover 9000 of 400,000 units, so
                // the end is not reached.
                list.Content!.LocalPosition += new Vector3(0, 15, 0);
                World.Step(0.01);
            }
        }
    }

    /// <summary>
    /// Moves in ten steps with a frame after each, then rests for 20 frames, so the release does
    /// not directly follow a movement. Positive y drags upwards.
    /// </summary>
    private void Drag(Node node, float x, float y)
    {
        Hand.MoveTo(node);
        Hand.Press();
        Step(1);
        for (int i = 0; i < 10; i++)
        {
            Hand.MoveBy(x / 10, y / 10);
            Step(1);
        }

        Step(20);
        Hand.Release();
        Step(1);
    }

    /// <summary>
    /// The child and whatever prepare adds to it exist before the view does. Content is not
    /// assigned, so the view has to find the child itself. Pivot and anchors are at the top, so the
    /// content grows downwards.
    /// </summary>
    private T AddView<T>(Action<Node>? prepare = null) where T : ScrollView, new()
    {
        var node = Add(Window, "view", 0, 0, 200, 200);
        node.AddComponent<Image>();
        var content = Add(node, "Content", 0, 0, 200, 0);
        content.Area!.Pivot = new(0.5f, 1);
        content.Area.SetAnchors(new(0.5f, 1), new(0.5f, 1));
        content.Area.AnchoredPosition = Vector2.Zero;
        prepare?.Invoke(content);
        return node.AddComponent<T>();
    }

    private List<Node> AddRows(ScrollView view, int count)
    {
        // A second call adds to the same column, but its row names start at "row 0" again.
        if (view.Content!.GetComponent<Column>() is null)
        {
            view.Content!.AddComponent<Column>();
            view.Content!.AddComponent<FitContent>().Width = false;
        }

        var rows = new List<Node>();
        for (int i = 0; i < count; i++)
        {
            var button = Add<Button>(view.Content!, $"row {i}", 0, 0, 200, 40);
            button.Clicked.Add(node => Log.Add(node.Name));
            rows.Add(button.Node);
        }

        return rows;
    }

    private RecyclingList AddList(int count, Func<int, float>? heightOf = null)
    {
        var list = AddView<RecyclingList>();
        Start(list, count, heightOf ?? (_ => 40));
        return list;
    }

    private void Start(RecyclingList list, int count, Func<int, float> heightOf)
    {
        list.Count = count;
        list.Spawn = () => Add(Window, "new", 0, 0, 200, 40);
        list.Fill = (cell, index, isRefresh) =>
        {
            Log.Add($"fill {index}{(isRefresh ? " again" : "")}");
            cell.Name = $"{index}";
            cell.Area!.Height = heightOf(index);
        };
        list.Despawn = (cell, index) =>
        {
            Log.Add($"drop {index}");
            cell.Destroy();
        };
    }

    private static string VisibleRows(RecyclingList list) => string.Join(' ', list.Cells.Select(cell => cell.Name));
}
