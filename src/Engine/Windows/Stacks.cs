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

/// <summary>
/// Children one after the other. Each keeps its own size unless its <see cref="Sizing"/> says otherwise; shares divide what room is left.
/// </summary>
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

    /// <summary>Children get the whole room across the stack.</summary>
    public bool Stretches
    {
        get => _stretches;
        set => Change(ref _stretches, value);
    }

    /// <summary>The last child comes first.</summary>
    public bool IsReversed
    {
        get => _isReversed;
        set => Change(ref _isReversed, value);
    }

    private protected abstract bool IsColumn { get; }

    internal override bool SizesWidthOf(Area cell) => IsColumn ? _stretches : SizesAlong(cell);

    internal override bool SizesHeightOf(Area cell) => IsColumn ? SizesAlong(cell) : _stretches;

    private protected override Vector2 Place(List<Area> cells, Vector2 room)
    {
        if (_isReversed)
            cells.Reverse();
        var (roomAlong, roomAcross) = Turn(room);
        float along = _spacing * Math.Max(0, cells.Count - 1), across = 0, shares = 0;
        foreach (var cell in cells)
        {
            var (length, width) = Turn(SizeOf(cell));
            float share = ShareOf(cell);
            shares += share;
            along += share > 0 ? 0 : length;
            across = Math.Max(across, width);
        }

        float spare = Math.Max(0, roomAlong - along);
        var (alignAlong, alignAcross) = Turn(Align.ToFraction() with { Y = 1 - Align.ToFraction().Y });
        float place = shares > 0 ? 0 : (roomAlong - along) * alignAlong;
        foreach (var cell in cells)
        {
            var (length, width) = Turn(SizeOf(cell));
            if (ShareOf(cell) is > 0 and var share)
                length = spare * share / shares;
            if (_stretches)
                width = roomAcross;
            Put(cell, Back(place, (roomAcross - width) * alignAcross), Back(length, width));
            place += length + _spacing;
        }

        return Back(along, across);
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

    private (float Along, float Across) Turn(Vector2 size) => IsColumn ? (size.Y, size.X) : (size.X, size.Y);

    private Vector2 Back(float along, float across) => IsColumn ? new(across, along) : new(along, across);
}
