using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>Where a list is dragged beyond its end.</summary>
public enum DragDirection
{
    Left,
    Up,
    Right,
    Down,
    None,
}

/// <summary>
/// A scroll view for any number of rows: only those that can be seen have cells. It asks for a cell when one comes into view and hands it
/// back when it leaves. Rows may have unequal sizes, and change them while they live; in a grid whole rows come and go.
/// </summary>
public class RecyclingList : ScrollView
{
    /// <summary>Cells reach this far beyond the view, in canvas units.</summary>
    private const float Margin = 20;

    /// <summary>Rows without any height would never fill the view.</summary>
    private const int MostRowsAtOnce = 500;

    private readonly List<Node> _cells = [];
    private double _seenLength;
    private int _seenRows;

    /// <summary>How many rows there are in all.</summary>
    [NotStored]
    public int Count { get; set; }

    /// <summary>The data index of the first cell.</summary>
    [NotStored]
    public int FirstIndex { get; private set; }

    /// <summary>The data index after the last cell.</summary>
    public int EndIndex => FirstIndex + _cells.Count;

    /// <summary>Row 0 is the lowest, or the one on the right.</summary>
    public bool IsReversed { get; set; }

    /// <summary>Gives a node for one more cell.</summary>
    [NotStored]
    public Func<Node>? Spawn { get; set; }

    /// <summary>Shows the data of an index in a cell; true when the cell shows that index already and the data may have changed.</summary>
    [NotStored]
    public Action<Node, int, bool>? Fill { get; set; }

    /// <summary>Takes a cell that left out of the content.</summary>
    [NotStored]
    public Action<Node, int>? Despawn { get; set; }

    /// <summary>Called at each step of a drag with the end that it pulls beyond.</summary>
    [NotStored]
    public Action<DragDirection>? Overdragged { get; set; }

    /// <summary>The live cells in the order of their indexes.</summary>
    public IReadOnlyList<Node> Cells => _cells;

    /// <summary>With the room that the rows outside the view take, as far as the seen ones tell.</summary>
    protected override Rect ContentRect
    {
        get
        {
            var live = LiveRect;
            int columns = Columns;
            float row = RowLength, before = RowsIn(FirstIndex, columns) * row, after = RowsIn(Math.Max(0, Count - EndIndex), columns) * row;
            var (low, high) = StartsHigh ? (after, before) : (before, after);
            return IsUpright
                ? live with { Y = live.Y - low, Height = live.Height + low + high }
                : live with { X = live.X - low, Width = live.Width + low + high };
        }
    }

    private bool IsUpright => Vertical || !Horizontal;

    /// <summary>Upright lists begin at the top, others on the left.</summary>
    private bool StartsHigh => IsUpright != IsReversed;

    /// <summary>Cells in a row of the grid.</summary>
    private int Columns => Content.OrNull()?.GetComponent<Grid>() is { } grid ? grid.Lines : 1;

    /// <summary>The usual length of a row with the space to the next.</summary>
    private float RowLength => _seenRows == 0 ? 0 : (float)(_seenLength / _seenRows);

    private float ViewLength => Along(ViewRect.Size);

    /// <summary>Room in the view before the first cell; below 0 the cells begin outside.</summary>
    private float StartGap => StartsHigh ? HighGap : LowGap;

    private float EndGap => StartsHigh ? LowGap : HighGap;

    private float LowGap => Along(new(LiveRect.X - ViewRect.X, LiveRect.Y - ViewRect.Y));

    private float HighGap => Along(new(ViewRect.Right - LiveRect.Right, ViewRect.Top - LiveRect.Top));

    /// <summary>Hands all cells back, the last one first, and forgets the data. Without <see cref="Despawn"/> the cells stay.</summary>
    public void Clear()
    {
        if (_cells.Count > 0 && Despawn == null)
            return;
        while (_cells.Count > 0)
            Drop(_cells.Count - 1);
        (FirstIndex, Count, _seenLength, _seenRows) = (0, 0, 0, 0);
        Halt();
    }

    /// <summary>Has the living cells filled anew; none come or go.</summary>
    public void RefreshCells()
    {
        for (int i = 0; i < _cells.Count; i++)
            Fill?.Invoke(_cells[i], FirstIndex + i, true);
    }

    /// <summary>Shows the list from an index on, with the cells that are there.</summary>
    /// <param name="leastCount">At least as many cells are made, also beyond the view.</param>
    public void Refill(int first = 0, int leastCount = 0)
    {
        Halt();
        FillFrom(first);
        while (_cells.Count < leastCount && TryAddAtEnd())
        {
        }

        Slide(-StartGap);
        Cover();
        Return();
    }

    /// <summary>
    /// Shows other data in the cells that are there. The rows in view stay exactly where they are, as far as the list still reaches, and
    /// a scroll goes on.
    /// </summary>
    public void Renew(int count)
    {
        float gap = StartGap;
        Count = count;
        FillFrom(FirstIndex);
        Slide(gap - StartGap);
        Cover();
        Return();
        Cover();
    }

    /// <summary>Brings a row to the start of the view, or as far as the list reaches.</summary>
    public void JumpTo(int index) => Refill(index);

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (Content == null)
            return;
        if (Content.GetComponent<LayoutGroup>() is null)
            Content.AddComponent(IsUpright ? typeof(Column) : typeof(Row));
        if (Content.GetComponent<Stack>() is { } stack)
            stack.IsReversed = IsReversed;
        if (Content.GetComponent<FitContent>() is not null)
            return;
        var fit = Content.AddComponent<FitContent>();
        (fit.Width, fit.Height) = (!IsUpright, IsUpright);
    }

    protected override void OnMoved()
    {
        if (Content == null || ViewLength <= 0)
            return;
        if (_cells.Count == 0)
            Slide(-StartGap);
        else if (Math.Max(StartGap, EndGap) > ViewLength && RowLength > 0)
            Leap();
        Cover();
    }

    protected override void OnDragged(Vector2 overshoot)
    {
        OnMoved();
        if (!IsElastic || Overdragged == null)
            return;
        if (overshoot.X != 0)
            Overdragged(overshoot.X < 0 ? DragDirection.Right : DragDirection.Left);
        if (overshoot.Y != 0)
            Overdragged(overshoot.Y < 0 ? DragDirection.Down : DragDirection.Up);
        if (overshoot == Vector2.Zero)
            Overdragged(DragDirection.None);
    }

    private static int RowsIn(int cells, int columns) => (cells + columns - 1) / columns;

    private float Along(Vector2 vector) => IsUpright ? vector.Y : vector.X;

    /// <summary>Moves the cells towards the end without a change for the eye.</summary>
    private void Slide(float way)
    {
        if (way != 0)
            Shift((IsUpright ? Vector2.UnitY : Vector2.UnitX) * (StartsHigh ? -way : way));
    }

    /// <summary>A scrollbar went so far that no cell is left in the view: all of them show other rows.</summary>
    private void Leap()
    {
        var position = Position;
        int rows = (int)MathF.Floor(-StartGap / RowLength);
        FillFrom(FirstIndex + rows * Columns);
        Slide(-StartGap);
        Cover();
        Position = position;
    }

    /// <summary>Gives the living cells the indexes from one on; those beyond the last row go.</summary>
    private void FillFrom(int first)
    {
        int columns = Columns;
        FirstIndex = Math.Clamp(first, 0, Math.Max(0, Count - 1)) / columns * columns;
        while (_cells.Count > 0 && EndIndex > Count)
            Drop(_cells.Count - 1);
        for (int i = 0; i < _cells.Count; i++)
            Fill?.Invoke(_cells[i], FirstIndex + i, false);
    }

    /// <summary>Adds rows until the view is covered, and lets those go that are far outside.</summary>
    private void Cover()
    {
        int rest = MostRowsAtOnce, columns = Columns;

        // The last row of a grid may have been shorter until now.
        while (rest-- > 0 && (EndGap > -Margin || _cells.Count % columns != 0) && TryAddAtEnd())
        {
        }

        while (rest-- > 0 && StartGap > -Margin && TryAddAtStart())
        {
        }

        while (_cells.Count > columns && StartGap + LengthOfFirstRow(columns) < -2 * Margin)
            DropFirstRow(columns);
        while (_cells.Count > columns && EndGap + LengthOfLastRow(columns) < -2 * Margin)
            DropLastRow(columns);
    }

    private bool TryAddAtEnd()
    {
        int columns = Columns, begun = _cells.Count % columns, wanted = Math.Min(columns - begun, Count - EndIndex);
        float gap = StartGap, end = EndGap;
        for (int i = 0; i < wanted; i++)
            if (!TryAdd(_cells.Count, EndIndex))
                return false;
        if (wanted <= 0)
            return false;
        Slide(gap - StartGap);

        // What completes a row makes the list no longer.
        if (begun == 0)
            Learn(end - EndGap);
        return true;
    }

    private bool TryAddAtStart()
    {
        int columns = Columns;
        if (FirstIndex < columns)
            return false;
        float gap = EndGap, start = StartGap;
        for (int i = 0; i < columns; i++)
        {
            FirstIndex--;
            if (!TryAdd(0, FirstIndex))
            {
                FirstIndex++;
                return false;
            }
        }

        Slide(EndGap - gap);
        Learn(start - StartGap);
        return true;
    }

    private bool TryAdd(int place, int index)
    {
        if (Spawn?.Invoke().OrNull() is not { } cell)
            return false;
        var content = Content!;
        int sibling = place < _cells.Count ? _cells[place].SiblingIndex : content.ChildCount;
        cell.SetParent(content, keepWorldPlacement: false);
        cell.SiblingIndex = sibling;
        cell.Active = true;
        _cells.Insert(place, cell);
        Fill?.Invoke(cell, index, false);
        return true;
    }

    private void Learn(float length)
    {
        _seenLength += length;
        _seenRows++;
    }

    private float LengthOfFirstRow(int columns) => Distance(_cells[0], _cells[columns], 0);

    private float LengthOfLastRow(int columns)
    {
        int start = (_cells.Count - 1) / columns * columns;
        return Distance(_cells[start - 1], _cells[start], 1);
    }

    /// <summary>Between the edges of two cells: 0 takes those towards the start, 1 those towards the end.</summary>
    private float Distance(Node cell, Node next, int edge) => MathF.Abs(EdgeOf(next, edge) - EdgeOf(cell, edge));

    private float EdgeOf(Node cell, int edge)
    {
        var rect = cell.Area?.Rect ?? default;
        float low = Along(new(cell.LocalPosition.X + rect.X, cell.LocalPosition.Y + rect.Y));
        return edge == 0 == StartsHigh ? low + Along(rect.Size) : low;
    }

    private void DropFirstRow(int columns)
    {
        float gap = EndGap;
        for (int i = 0; i < columns; i++)
        {
            Drop(0);
            FirstIndex++;
        }

        Slide(EndGap - gap);
    }

    private void DropLastRow(int columns)
    {
        float gap = StartGap;
        for (int i = (_cells.Count - 1) % columns; i >= 0; i--)
            Drop(_cells.Count - 1);
        Slide(gap - StartGap);
    }

    private void Drop(int place)
    {
        var cell = _cells[place];
        int index = FirstIndex + place;
        _cells.RemoveAt(place);
        if (cell != null)
            Despawn?.Invoke(cell, index);
    }
}
