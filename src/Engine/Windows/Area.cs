using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// The rectangle of a window's node. Its position and size depend on two anchors in the parent's rectangle. Reading a size or position
/// solves pending layout first, except while the layout is held or being solved. The units are those of the canvas, before any scaling, and
/// y points up.
/// </summary>
public sealed class Area : Component
{
    private static readonly Vector2 s_half = new(0.5f);

    private Vector2 _anchorMin = s_half;
    private Vector2 _anchorMax = s_half;
    private Vector2 _pivot = s_half;
    private Vector2 _sizeOffset;
    private Vector2 _size;

    /// <summary>The point from which the anchored position is measured, in the parent's coordinates.</summary>
    private Vector2 _origin;

    /// <summary>The lower left anchor, as a fraction of the parent's rectangle.</summary>
    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => SetAnchors(value, _anchorMax);
    }

    /// <summary>The upper right anchor. If it differs from the lower left one, the rectangle is stretched with its parent.</summary>
    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => SetAnchors(_anchorMin, value);
    }

    /// <summary>
    /// The point of the rectangle that is at the node's position, and around which it is rotated and scaled. 0 is lower left, 1 is upper
    /// right.
    /// </summary>
    public Vector2 Pivot
    {
        get => _pivot;
        set
        {
            if (_pivot == value)
                return;
            var position = NodePosition - _origin;
            _pivot = value;
            Solve(position);
            PlaceChildren();
        }
    }

    /// <summary>The difference between the size and the distance of the anchors.</summary>
    public Vector2 SizeOffset
    {
        get
        {
            SolvePending();
            return _sizeOffset;
        }
        set
        {
            if (_sizeOffset == value)
                return;
            _sizeOffset = value;
            Solve();
        }
    }

    /// <summary>The position of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get
        {
            SolvePending();
            return NodePosition - _origin;
        }
        set => NodePosition = _origin + value;
    }

    /// <summary>Setting it keeps the anchors.</summary>
    [NotStored]
    public Vector2 Size
    {
        get
        {
            SolvePending();
            return _size;
        }
        set
        {
            if (_anchorMin != _anchorMax)
                SolvePending();
            SizeOffset = value - (_anchorMax - _anchorMin) * ParentRect.Size;
        }
    }

    [NotStored]
    public float Width
    {
        get => Size.X;
        set => Size = new(value, Size.Y);
    }

    [NotStored]
    public float Height
    {
        get => Size.Y;
        set => Size = new(Size.X, value);
    }

    /// <summary>The rectangle in the node's own coordinates, where the pivot is at 0.</summary>
    public Rect Rect
    {
        get
        {
            SolvePending();
            return SolvedRect;
        }
    }

    /// <summary>The size without solving pending layout.</summary>
    internal Vector2 SolvedSize => _size;

    internal Rect SolvedRect => new(-_pivot.X * _size.X, -_pivot.Y * _size.Y, _size.X, _size.Y);

    private Vector2 NodePosition
    {
        get => Node == null ? Vector2.Zero : new(Node.SolvedPosition.X, Node.SolvedPosition.Y);
        set
        {
            var old = Node.SolvedPosition;
            if (old.X != value.X || old.Y != value.Y)
                Node.SolvedPosition = new(value, old.Z);
        }
    }

    private Rect ParentRect => Node.Parent.OrNull()?.Area?.SolvedRect ?? default;

    public void SetAnchors(Vector2 min, Vector2 max)
    {
        var position = NodePosition - _origin;
        (_anchorMin, _anchorMax) = (min, max);
        Solve(position);
    }

    /// <summary>Covers the parent's rectangle except for margins.</summary>
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        (_anchorMin, _anchorMax) = (Vector2.Zero, Vector2.One);
        _sizeOffset = new(-left - right, -bottom - top);
        Solve(new Vector2(left, bottom) * (Vector2.One - _pivot) - new Vector2(right, top) * _pivot);
    }

    /// <summary>Converts a point of the screen, in pixels from the lower left, to the node's coordinates.</summary>
    public Vector2 ToLocal(Vector2 screenPoint)
    {
        if (Node.FindTopCanvas() is not { } window)
            return screenPoint;
        var point = Node.ToLocalPoint(window.Node.ToWorldPoint(new(window.ToCanvas(screenPoint), 0)));
        return new(point.X, point.Y);
    }

    /// <summary>Converts a point of the node to pixels of the screen.</summary>
    public Vector2 ToScreen(Vector2 point)
    {
        if (Node.FindTopCanvas() is not { } window)
            return point;
        var local = window.Node.ToLocalPoint(Node.ToWorldPoint(new(point, 0)));
        return window.ToScreen(new Vector2(local.X, local.Y));
    }

    /// <summary>Updates the rectangle. The anchored position stays the same.</summary>
    internal void Solve() => Solve(NodePosition - _origin);

    /// <summary>Updates the rectangle for another parent. The local position stays the same.</summary>
    internal void UpdateOrigin()
    {
        var parent = ParentRect;
        _origin = FindOrigin(parent);
        Resize(SizeIn(parent));
    }

    /// <summary>Does nothing for a new area without a node, whose values can already be read.</summary>
    private void SolvePending()
    {
        if (Node != null)
            World.Layout.SolvePending();
    }

    private void Solve(Vector2 position)
    {
        var parent = ParentRect;
        _origin = FindOrigin(parent);
        NodePosition = _origin + position;
        Resize(SizeIn(parent));
    }

    private Vector2 FindOrigin(Rect parent) => new Vector2(parent.X, parent.Y) + Vector2.Lerp(_anchorMin, _anchorMax, _pivot) * parent.Size;

    private Vector2 SizeIn(Rect parent) => (_anchorMax - _anchorMin) * parent.Size + _sizeOffset;

    private void Resize(Vector2 size)
    {
        if (size == _size)
            return;
        _size = size;
        PlaceChildren();
        World.Layout.MarkResized(Node);
        Node.RedrawWindow();
    }

    private void PlaceChildren()
    {
        foreach (var child in Node.Children)
            child.Area?.Solve();
    }
}
