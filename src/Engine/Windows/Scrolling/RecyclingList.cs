using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>How a list is dragged beyond an end. Left and Right name the way of the drag, but Up and Down name the end.</summary>
public enum DragDirection
{
    /// <summary>To the left, beyond the right end.</summary>
    Left,

    /// <summary>Downwards, beyond the upper end.</summary>
    Up,

    /// <summary>To the right, beyond the left end.</summary>
    Right,

    /// <summary>Upwards, beyond the lower end.</summary>
    Down,
    None,
}

/// <summary>
/// A scroll view for any number of rows, of which only those in or near the view need cells. Rows may differ in size and change it.
/// </summary>
public class RecyclingList : ScrollView
{
    /// <summary>Cells are added until they reach this far beyond the view, in canvas units.</summary>
    private const float Margin = 20;

    /// <summary>Limits the loop, because rows without length would never fill the view.</summary>
    private const int MaxRowsPerUpdate = 500;

    private readonly List<Node> _cells = [];
    private double _measuredLength;
    private int _measuredRows;

    /// <summary>The number of cells that the whole list would need.</summary>
    [NotStored]
    public int Count { get; set; }

    /// <summary>The data index of the first cell.</summary>
    [NotStored]
    public int FirstIndex { get; private set; }

    /// <summary>The data index after the last cell.</summary>
    public int EndIndex => FirstIndex + _cells.Count;

    /// <summary>Row 0 is the lowest, or the one on the right.</summary>
    public bool IsReversed { get; set; }

    /// <summary>Provides a node for another cell.</summary>
    [NotStored]
    public Func<Node>? Spawn { get; set; }

    /// <summary>
    /// Shows the data of an index in a cell. The last argument is true in <see cref="RefreshCells"/>: the cell already shows that index,
    /// but the data may have changed.
    /// </summary>
    [NotStored]
    public Action<Node, int, bool>? Fill { get; set; }

    /// <summary>Removes a cell from the content when the list no longer needs it.</summary>
    [NotStored]
    public Action<Node, int>? Despawn { get; set; }

    /// <summary>Called at each step of a drag in an elastic list, with the way in which it goes beyond an end, or None.</summary>
    [NotStored]
    public Action<DragDirection>? Overdragged { get; set; }

    /// <summary>The current cells, in the order of their indexes.</summary>
    public IReadOnlyList<Node> Cells => _cells;

    /// <summary>Includes the estimated space of the rows without cells.</summary>
    protected override Rect ContentRect
    {
        get
        {
            var live = ContentNodeRect;
            int columns = Columns;
            float row = RowLength, before = RowsIn(FirstIndex, columns) * row, after = RowsIn(Math.Max(0, Count - EndIndex), columns) * row;
            var (low, high) = StartsHigh ? (after, before) : (before, after);
            return ScrollsVertically
                ? live with { Y = live.Y - low, Height = live.Height + low + high }
                : live with { X = live.X - low, Width = live.Width + low + high };
        }
    }

    private bool ScrollsVertically => Vertical || !Horizontal;

    /// <summary>Whether row 0 is at the top or on the right.</summary>
    private bool StartsHigh => ScrollsVertically != IsReversed;

    /// <summary>The number of cells in a row; 1 without a grid.</summary>
    private int Columns => Content.OrNull()?.GetComponent<Grid>() is { } grid ? grid.CellsPerLine : 1;

    /// <summary>The estimated length of a row in the direction of scrolling, including the spacing.</summary>
    private float RowLength => _measuredRows == 0 ? 0 : (float)(_measuredLength / _measuredRows);

    private float ViewLength => Along(ViewRect.Size);

    /// <summary>The space in the view before the content node. Negative if the node begins outside.</summary>
    private float StartGap => StartsHigh ? HighGap : LowGap;

    private float EndGap => StartsHigh ? LowGap : HighGap;

    private float LowGap => Along(new(ContentNodeRect.X - ViewRect.X, ContentNodeRect.Y - ViewRect.Y));

    private float HighGap => Along(new(ViewRect.Right - ContentNodeRect.Right, ViewRect.Top - ContentNodeRect.Top));

    /// <summary>Removes all cells and rows. Without <see cref="Despawn"/>, a list with cells stays as it is.</summary>
    public void Clear()
    {
        if (_cells.Count > 0 && Despawn == null)
            return;
        while (_cells.Count > 0)
            Drop(_cells.Count - 1);
        (FirstIndex, Count, _measuredLength, _measuredRows) = (0, 0, 0, 0);
        Halt();
    }

    /// <summary>Fills the current cells again, without adding or removing any.</summary>
    public void RefreshCells()
    {
        for (int i = 0; i < _cells.Count; i++)
            Fill?.Invoke(_cells[i], FirstIndex + i, true);
    }

    /// <summary>Fills all cells again, and scrolls the row of an index to the start of the view if the list is long enough.</summary>
    /// <param name="minCount">The minimum number of cells at first. Those far outside the view are removed again.</param>
    public void Refill(int first = 0, int minCount = 0)
    {
        Halt();
        FillFrom(first);
        while (_cells.Count < minCount && TryAddAtEnd())
        {
        }

        Slide(-StartGap);
        CoverView();
        MoveIntoLimits();
    }

    /// <summary>Shows changed data at the same place in the list, if it is still long enough. A running scroll continues.</summary>
    public void Renew(int count)
    {
        float gap = StartGap;
        Count = count;
        FillFrom(FirstIndex);
        Slide(gap - StartGap);
        CoverView();
        MoveIntoLimits();
        CoverView();
    }

    /// <summary>Scrolls a row to the start of the view, if the list is long enough.</summary>
    public void JumpTo(int index) => Refill(index);

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (Content == null)
            return;
        if (Content.GetComponent<LayoutGroup>() is null)
            Content.AddComponent(ScrollsVertically ? typeof(Column) : typeof(Row));
        if (Content.GetComponent<Stack>() is { } stack)
            stack.IsReversed = IsReversed;
        if (Content.GetComponent<FitContent>() is not null)
            return;
        var fit = Content.AddComponent<FitContent>();
        (fit.Width, fit.Height) = (!ScrollsVertically, ScrollsVertically);
    }

    protected override void OnMoved()
    {
        if (Content == null || ViewLength <= 0)
            return;
        if (_cells.Count == 0)
            Slide(-StartGap);
        else if (Math.Max(StartGap, EndGap) > ViewLength && RowLength > 0)
            JumpToPosition();
        CoverView();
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

    private float Along(Vector2 vector) => ScrollsVertically ? vector.Y : vector.X;

    /// <summary>As <see cref="ScrollView.Shift"/>, in the direction in which the rows follow one another.</summary>
    private void Slide(float distance)
    {
        if (distance != 0)
            Shift((ScrollsVertically ? Vector2.UnitY : Vector2.UnitX) * (StartsHigh ? -distance : distance));
    }

    /// <summary>Called after a movement that has left no cell in the view.</summary>
    private void JumpToPosition()
    {
        var position = Position;
        int rows = (int)MathF.Floor(-StartGap / RowLength);
        FillFrom(FirstIndex + rows * Columns);
        Slide(-StartGap);
        CoverView();
        Position = position;
    }

    /// <summary>Fills the current cells from an index on, and drops those beyond the last row.</summary>
    private void FillFrom(int first)
    {
        int columns = Columns;
        FirstIndex = Math.Clamp(first, 0, Math.Max(0, Count - 1)) / columns * columns;
        while (_cells.Count > 0 && EndIndex > Count)
            Drop(_cells.Count - 1);
        for (int i = 0; i < _cells.Count; i++)
            Fill?.Invoke(_cells[i], FirstIndex + i, false);
    }

    /// <summary>Adds rows until the view is covered, and drops rows that are far outside.</summary>
    private void CoverView()
    {
        int remaining = MaxRowsPerUpdate, columns = Columns;

        // The last row of a grid may have been incomplete.
        while (remaining-- > 0 && (EndGap > -Margin || _cells.Count % columns != 0) && TryAddAtEnd())
        {
        }

        while (remaining-- > 0 && StartGap > -Margin && TryAddAtStart())
        {
        }

        while (_cells.Count > columns && StartGap + LengthOfFirstRow(columns) < -2 * Margin)
            DropFirstRow(columns);
        while (_cells.Count > columns && EndGap + LengthOfLastRow(columns) < -2 * Margin)
            DropLastRow(columns);
    }

    private bool TryAddAtEnd()
    {
        int columns = Columns, started = _cells.Count % columns, missing = Math.Min(columns - started, Count - EndIndex);
        float gap = StartGap, end = EndGap;
        for (int i = 0; i < missing; i++)
            if (!TryAdd(_cells.Count, EndIndex))
                return false;
        if (missing <= 0)
            return false;
        Slide(gap - StartGap);

        // Completing a row doesn't make the list longer.
        if (started == 0)
            AddMeasurement(end - EndGap);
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
        AddMeasurement(start - StartGap);
        return true;
    }

    private bool TryAdd(int cellIndex, int index)
    {
        if (Spawn?.Invoke().OrNull() is not { } cell)
            return false;
        var content = Content!;
        int sibling = cellIndex < _cells.Count ? _cells[cellIndex].SiblingIndex : content.ChildCount;
        cell.SetParent(content, keepWorldPlacement: false);
        cell.SiblingIndex = sibling;
        cell.Active = true;
        _cells.Insert(cellIndex, cell);
        Fill?.Invoke(cell, index, false);
        return true;
    }

    private void AddMeasurement(float length)
    {
        _measuredLength += length;
        _measuredRows++;
    }

    private float LengthOfFirstRow(int columns) => Distance(_cells[0], _cells[columns], 0);

    private float LengthOfLastRow(int columns)
    {
        int start = (_cells.Count - 1) / columns * columns;
        return Distance(_cells[start - 1], _cells[start], 1);
    }

    /// <summary>The distance between the starts of two cells or, if the edge is 1, between their ends.</summary>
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

    private void Drop(int cellIndex)
    {
        var cell = _cells[cellIndex];
        int index = FirstIndex + cellIndex;
        _cells.RemoveAt(cellIndex);
        if (cell != null)
            Despawn?.Invoke(cell, index);
    }
}
