using System.Numerics;
using Orrin.Engine.Windows;

namespace Orrin.Engine;

/// <summary>What a node knows of windows: its rectangle, and whom to tell when it changes.</summary>
public sealed partial class Node
{
    /// <summary>The rectangle of a window node; null elsewhere.</summary>
    [LiveResult]
    public Area? Area { get; private set; }

    internal Canvas? Canvas { get; set; }

    /// <summary>The local position for those who solve the layout: reading it solves nothing.</summary>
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

    /// <summary>Set once a window has shown the node, which must then follow its changes.</summary>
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

    /// <summary>Has the picture of the window made anew.</summary>
    internal void RedrawWindow()
    {
        if (FindTopCanvas() is { } top)
            top.IsChanged = true;
    }

    /// <summary>Has the children placed anew.</summary>
    internal void ArrangeWindow()
    {
        World.Layout.Mark(this);
        RedrawWindow();
    }

    /// <summary>What gives the node its natural size: a text, a picture, or arranged children.</summary>
    [LiveResult]
    internal IContent? FindContent()
    {
        foreach (var component in _components)
            if (component is IContent content)
                return content;
        return null;
    }

    /// <summary>Lets the node's own rules place its children and give it its size.</summary>
    internal void Arrange()
    {
        foreach (var component in _components)
            if (component is Arranger { Enabled: true } arranger)
                arranger.Arrange();
    }

    /// <summary>Remembers the parts that are asked for often.</summary>
    private void NotePart(Component part, bool isThere)
    {
        if (part is Area area)
            Area = isThere ? area : null;
        else if (part is Canvas canvas)
            Canvas = isThere ? canvas : null;
    }

    /// <summary>Pending layout is solved before anybody reads a place.</summary>
    private void SettleArea()
    {
        if (Area is not null)
            World.Layout.Settle();
    }
}
