using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>
/// Base class for layouts that place the children of a node in order. Hidden children and those with
/// <see cref="Sizing.IsIgnored"/> are left out.
/// </summary>
public abstract class LayoutGroup : Arranger, IContent
{
    private readonly List<Area> _cells = [];
    private Margins _padding;
    private Alignment _align;
    private Vector2 _solvedSize;

    /// <summary>The room between the edges of the node and the children.</summary>
    public Margins Padding
    {
        get => _padding;
        set => Change(ref _padding, value);
    }

    /// <summary>Where the children stand if they need more or less room than there is.</summary>
    public Alignment Align
    {
        get => _align;
        set => Change(ref _align, value);
    }

    /// <summary>The size that the children need, including the padding.</summary>
    public Vector2 ContentSize
    {
        get
        {
            World.Layout.SolvePending();
            return _solvedSize;
        }
    }

    Vector2 IContent.MeasureContent(float width) => _solvedSize;

    internal override void Arrange()
    {
        if (Node.Area is not { } area)
            return;
        _cells.Clear();
        foreach (var child in Node.Children)
            if (child.IsOn && child.Area is { } cell && child.GetComponent<Sizing>() is not { IsIgnored: true })
                _cells.Add(cell);
        _solvedSize = Place(_cells, area.SolvedSize - _padding.Size) + _padding.Size;
    }

    /// <summary>Whether the layout decides the width of a cell. Otherwise the cell keeps its own.</summary>
    internal abstract bool SizesWidthOf(Area cell);

    internal abstract bool SizesHeightOf(Area cell);

    /// <summary>Sets the size and position of all cells. Returns the size that they need.</summary>
    private protected abstract Vector2 Place(List<Area> cells, Vector2 room);

    /// <summary>Sets a cell's size and its position, measured downwards from the upper left corner inside the padding.</summary>
    private protected void Put(Area cell, Vector2 place, Vector2 size)
    {
        var corner = new Vector2(0, 1);
        if (cell.AnchorMin != corner || cell.AnchorMax != corner)
            cell.SetAnchors(corner, corner);
        cell.SizeOffset = size;
        cell.AnchoredPosition = new(_padding.Left + place.X + cell.Pivot.X * size.X, -_padding.Top - place.Y - (1 - cell.Pivot.Y) * size.Y);
    }
}
