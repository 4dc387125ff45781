using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Children of one size in rows, filled from the left, or in columns, filled from the top.</summary>
public sealed class Grid : LayoutGroup
{
    private Vector2 _cellSize = new(100);
    private Vector2 _spacing;
    private int _columns;
    private int _rows;

    public Vector2 CellSize
    {
        get => _cellSize;
        set => Change(ref _cellSize, value);
    }

    public Vector2 Spacing
    {
        get => _spacing;
        set => Change(ref _spacing, value);
    }

    /// <summary>0 takes as many as fit.</summary>
    public int Columns
    {
        get => _columns;
        set => Change(ref _columns, value);
    }

    /// <summary>0 fills row by row. Another number fills column by column, with as many columns as needed.</summary>
    public int Rows
    {
        get => _rows;
        set => Change(ref _rows, value);
    }

    /// <summary>The number of cells in a row or, if the number of rows is fixed, in a column.</summary>
    internal int CellsPerLine => _rows > 0 ? _rows : ColumnsIn((Node.Area?.Width ?? 0) - Padding.Size.X);

    internal override bool SizesWidthOf(Area cell) => true;

    internal override bool SizesHeightOf(Area cell) => true;

    private protected override Vector2 Place(List<Area> cells, Vector2 room)
    {
        int perLine = _rows > 0 ? _rows : ColumnsIn(room.X);
        int count = cells.Count, longest = Math.Min(perLine, count), lines = (count + perLine - 1) / perLine;
        var (columns, rows) = _rows > 0 ? (lines, longest) : (longest, lines);
        var step = _cellSize + _spacing;
        var needed = count == 0 ? Vector2.Zero : new Vector2(columns, rows) * step - _spacing;
        var align = Align.ToFraction();
        var start = (room - needed) * new Vector2(align.X, 1 - align.Y);
        for (int i = 0; i < count; i++)
        {
            var (column, row) = _rows > 0 ? (i / perLine, i % perLine) : (i % perLine, i / perLine);
            Put(cells[i], start + new Vector2(column, row) * step, _cellSize);
        }

        return needed;
    }

    private int ColumnsIn(float width)
    {
        if (_columns > 0)
            return _columns;
        float step = _cellSize.X + _spacing.X;
        return step <= 0 ? 1 : Math.Max(1, (int)((width + _spacing.X + 0.01f) / step));
    }
}
