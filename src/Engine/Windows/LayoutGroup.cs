using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Places the children of its node in their order. Hidden ones take no room, nor do those that ask to be ignored.</summary>
public abstract class LayoutGroup : Arranger, IContent
{
    private readonly List<Area> _cells = [];
    private Margins _padding;
    private Alignment _align;

    /// <summary>Room between the node's edges and the children.</summary>
    public Margins Padding
    {
        get => _padding;
        set => Change(ref _padding, value);
    }

    /// <summary>Where the children stand when there is more room than they need.</summary>
    public Alignment Align
    {
        get => _align;
        set => Change(ref _align, value);
    }

    /// <summary>The room that the children need, margins included.</summary>
    public Vector2 ContentSize
    {
        get
        {
            World.Layout.Settle();
            return Solved;
        }
    }

    private protected Vector2 Solved { get; private set; }

    Vector2 IContent.MeasureContent(float width) => Solved;

    internal override void Arrange()
    {
        if (Node.Area is not { } area)
            return;
        _cells.Clear();
        foreach (var child in Node.Children)
            if (child.IsOn && child.Area is { } cell && child.GetComponent<Sizing>() is not { IsIgnored: true })
                _cells.Add(cell);
        Solved = Place(_cells, area.SolvedSize - _padding.Size) + _padding.Size;
    }

    /// <summary>Whether the group decides about a cell's width; otherwise it takes the cell's own.</summary>
    internal abstract bool SizesWidthOf(Area cell);

    internal abstract bool SizesHeightOf(Area cell);

    /// <summary>Sizes and places the cells in the room inside the margins; answers the room that they need.</summary>
    private protected abstract Vector2 Place(List<Area> cells, Vector2 room);

    /// <summary>Puts a cell at a place that counts from the upper left corner inside the margins, downwards.</summary>
    private protected void Put(Area cell, Vector2 place, Vector2 size)
    {
        var corner = new Vector2(0, 1);
        if (cell.AnchorMin != corner || cell.AnchorMax != corner)
            cell.SetAnchors(corner, corner);
        cell.SizeOffset = size;
        cell.AnchoredPosition = new(_padding.Left + place.X + cell.Pivot.X * size.X, -_padding.Top - place.Y - (1 - cell.Pivot.Y) * size.Y);
    }
}
