using System.Numerics;
using Orrin.Engine.Windows;

namespace Orrin.Engine;

/// <summary>What windows need of a node: its rectangle, and a redraw when something changes.</summary>
public sealed partial class Node
{
    /// <summary>The rectangle of a window node; null elsewhere.</summary>
    [LiveResult]
    public Area? Area { get; private set; }

    internal Canvas? Canvas { get; set; }

    /// <summary>The local position without solving the layout first, for the layout itself.</summary>
    internal Vector3 SolvedPosition
    {
        get => _position;
        set
        {
            if (StepMove >= 0)
                World.Steps.BeforeWrite(this);
            _position = value;
            NoteMove();
        }
    }

    internal bool AwaitsLayout { get; set; }

    /// <summary>Whether the node was in a window when that was drawn. From then on, the window must be told of its changes.</summary>
    internal bool IsPainted { get; set; }

    /// <summary>The nearest canvas on the node or above it, or null.</summary>
    [LiveResult]
    internal Canvas? FindCanvas()
    {
        for (var node = this; node is not null; node = node._parent)
            if (node.Canvas is not null)
                return node.Canvas;
        return null;
    }

    /// <summary>The canvas of the whole window that the node is part of, or null.</summary>
    [LiveResult]
    internal Canvas? FindTopCanvas()
    {
        Canvas? top = null;
        for (var node = this; node is not null; node = node._parent)
            top = node.Canvas ?? top;
        return top;
    }

    /// <summary>Lets the window be drawn again.</summary>
    internal void RedrawWindow()
    {
        if (FindTopCanvas() is { } top)
            top.IsChanged = true;
    }

    /// <summary>Lets the layout place the children again.</summary>
    internal void ArrangeWindow()
    {
        World.Layout.Mark(this);
        RedrawWindow();
    }

    /// <summary>The component that decides the natural size of the node: a text, an image, or a layout of children.</summary>
    [LiveResult]
    internal IContent? FindContent()
    {
        foreach (var component in _components)
            if (component is IContent content)
                return content;
        return null;
    }

    /// <summary>Lets the <see cref="Arranger"/>s on the node place its children and set its size.</summary>
    internal void Arrange()
    {
        foreach (var component in _components)
            if (component is Arranger { Enabled: true } arranger)
                arranger.Arrange();
    }

    private void CacheComponent(Component component, bool isAttached)
    {
        if (component is Area area)
            Area = isAttached ? area : null;
        else if (component is Canvas canvas)
            Canvas = isAttached ? canvas : null;
    }

    /// <summary>Solves pending layout before a position is read.</summary>
    private void SettleArea()
    {
        if (Area is not null)
            World.Layout.SolvePending();
    }
}
