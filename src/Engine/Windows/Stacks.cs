/*
 * Lays out children in a line, side by side or one below the other. Stack.Place serves both
 * directions: it calculates along and across the stack, and IsColumn, which Row and Column
 * override, decides which axis is which. It measures the cells first and puts them in a second
 * pass, because shares can be divided only once the fixed lengths are known. A child's Sizing can
 * replace its solved size or give it a share.
 */
using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Children side by side.</summary>
public sealed class Row : Stack
{
    private protected override bool IsColumn => false;
}

/// <summary>Children one below the other.</summary>
public sealed class Column : Stack
{
    private protected override bool IsColumn => true;
}

/// <summary>Children one after the other. Those with a <see cref="Sizing.Share"/> divide the remaining space.</summary>
public abstract class Stack : LayoutGroup
{
    private float _spacing;
    private bool _stretches;
    private bool _isReversed;

    public float Spacing
    {
        get => _spacing;
        set => Change(ref _spacing, value);
    }

    /// <summary>Whether the children fill the space across the stack.</summary>
    public bool Stretches
    {
        get => _stretches;
        set => Change(ref _stretches, value);
    }

    /// <summary>Whether the last child comes first.</summary>
    public bool IsReversed
    {
        get => _isReversed;
        set => Change(ref _isReversed, value);
    }

    private protected abstract bool IsColumn { get; }

    /// <summary>
    /// Along the stack, a child's size is the stack's to decide only if its Sizing has a share or a
    /// preferred size. Across it, Stretches decides for all children.
    /// </summary>
    internal override bool SizesWidthOf(Area cell) => IsColumn ? _stretches : SizesAlong(cell);

    internal override bool SizesHeightOf(Area cell) => IsColumn ? SizesAlong(cell) : _stretches;

    private protected override Vector2 Place(List<Area> cells, Vector2 room)
    {
        // This turns round the caller's own list, not a copy.
        if (_isReversed)
            cells.Reverse();
        var (roomAlong, roomAcross) = ToStackAxes(room);
        // Gaps lie only between cells: three cells with a spacing of 10 need 20. Math.Max keeps an
        // empty stack at 0.
        float along = _spacing * Math.Max(0, cells.Count - 1), across = 0, shares = 0;
        foreach (var cell in cells)
        {
            var (length, width) = ToStackAxes(SizeOf(cell));
            float share = ShareOf(cell);
            shares += share;
            along += share > 0 ? 0 : length;
            across = Math.Max(across, width);
        }

        // With a room of 320, a spacing of 10, a fixed cell of 60 and shares of 1 and 2, along is
        // 80 and spare 240. The shares get 80 and 160, and the positions are 0, 70 and 160.
        float spare = Math.Max(0, roomAlong - along);
        var (alignAlong, alignAcross) = ToStackAxes(Align.ToFraction() with { Y = 1 - Align.ToFraction().Y });
        // Alignment matters only without shares. Cells that are too long can start before the
        // room: 140 in 100 with a fraction of 0.5 starts at -20.
        float position = shares > 0 ? 0 : (roomAlong - along) * alignAlong;
        foreach (var cell in cells)
        {
            var (length, width) = ToStackAxes(SizeOf(cell));
            if (ShareOf(cell) is > 0 and var share)
                length = spare * share / shares;
            if (_stretches)
                width = roomAcross;
            Put(cell, FromStackAxes(position, (roomAcross - width) * alignAcross), FromStackAxes(length, width));
            position += length + _spacing;
        }

        return FromStackAxes(along, across);
    }

    private bool SizesAlong(Area cell) =>
        cell.Node.GetComponent<Sizing>() is { } sizing
        && (sizing.Share > 0 || (IsColumn ? sizing.PreferredHeight : sizing.PreferredWidth) >= 0);

    private static Vector2 SizeOf(Area cell)
    {
        var size = cell.SolvedSize;
        if (cell.Node.GetComponent<Sizing>() is { } sizing)
            size = new(sizing.PreferredWidth >= 0 ? sizing.PreferredWidth : size.X,
                sizing.PreferredHeight >= 0 ? sizing.PreferredHeight : size.Y);
        return size;
    }

    private static float ShareOf(Area cell) => cell.Node.GetComponent<Sizing>()?.Share ?? 0;

    private (float Along, float Across) ToStackAxes(Vector2 size) => IsColumn ? (size.Y, size.X) : (size.X, size.Y);

    private Vector2 FromStackAxes(float along, float across) => IsColumn ? new(across, along) : new(along, across);
}
