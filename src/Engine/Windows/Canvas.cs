using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows the widgets below its node through a camera. The top canvas of a window covers the whole picture and decides the size of a unit.
/// Its origin is in the centre. A canvas inside another one has its own drawing order, and may have another camera.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>The distance of windows from the camera. Models inside a window need room in front of it and behind.</summary>
    private const float Distance = 100;

    private int _order;
    private Camera? _shownBy;

    /// <summary>The screen size for which layouts are written.</summary>
    public static Vector2 ReferenceSize { get; } = new(1136, 640);

    /// <summary>
    /// The position in the drawing order, which canvases, particles and models share. Of canvases with equal orders, the one that was
    /// opened later is in front. A change is also added to the orders of everything below the node.
    /// </summary>
    public int Order
    {
        get => _order;
        set
        {
            int change = value - _order;
            _order = value;
            if (change != 0 && Node != null)
                foreach (var child in Node.Children)
                    MoveOrders(child, change);
        }
    }

    /// <summary>Null uses the camera of the parent canvas or, without one, the camera with the tag "UICamera".</summary>
    [NotStored]
    public Camera? Camera { get; set; }

    /// <summary>Pixels of the screen in a unit, for a top canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Whether there is no other canvas above it in the tree.</summary>
    public bool IsTop => Node.Parent == null || Node.Parent.FindCanvas() == null;

    /// <summary>Whether the window has to be drawn again. Only used in its top canvas.</summary>
    internal bool IsChanged { get; set; } = true;

    internal WidgetBatch Batch { get; } = new();

    /// <summary>The widgets of the latest drawing, except those in untouchable groups. The uppermost is at the end.</summary>
    internal List<ShownWidget> Shown { get; } = [];

    /// <summary>The camera that shows the canvas; null if there is none yet.</summary>
    [LiveResult]
    public Camera? FindCamera()
    {
        for (var node = Node; node != null; node = node.Parent)
            if (node.Canvas != null && node.Canvas.Camera.OrNull() is { } camera)
                return camera;
        return World.Canvases.CommonCamera;
    }

    /// <summary>Adds the widgets that a press at a point of the screen could hit, even covered ones, the uppermost first.</summary>
    public static void FindAt(Vector2 screenPoint, List<Widget> found) => World.Current.Canvases.FindAt(screenPoint, found);

    protected internal override void OnEnabled()
    {
        World.Canvases.Add(this);
        IsChanged = true;
        if (IsTop)
            FitScreen();
        Node.RedrawWindow();
    }

    protected internal override void OnDisabled()
    {
        World.Canvases.Remove(this);
        ShowBy(null);
        Node.RedrawWindow();
    }

    /// <summary>Adapts the canvas to the size of the screen and to the camera.</summary>
    internal void FitScreen()
    {
        var camera = FindCamera();
        var pixels = camera.OrNull()?.PixelRect.Size ?? new Vector2(Screen.Width, Screen.Height);
        var ratio = pixels / ReferenceSize;
        // The whole reference size must stay visible.
        float scale = Math.Min(ratio.X, ratio.Y);
        if (scale != PixelsPerUnit)
            IsChanged = true;
        PixelsPerUnit = scale;
        Node.GetOrAddComponent<Area>().Size = pixels / scale;
        if (camera == null)
            return;

        var view = camera.Node;
        float size = camera.OrthographicSize * 2 / (pixels.Y / scale);
        var placement = new Placement(view.Position + view.Forward * Distance, view.Rotation, new(size));
        if (!AreClose(Node.WorldPlacement, placement))
            Node.WorldPlacement = placement;
    }

    /// <summary>Moves the canvas to the end of another camera's list. Null only removes it.</summary>
    internal void ShowBy(Camera? camera)
    {
        if (ReferenceEquals(camera, _shownBy))
            return;
        _shownBy.OrNull()?.Widgets.Remove(Batch);
        _shownBy = camera;
        _shownBy.OrNull()?.Widgets.Add(Batch);
    }

    internal void AddFound(Vector2 screenPoint, List<Widget> found)
    {
        var point = ToCanvas(screenPoint);
        for (int i = Shown.Count - 1; i >= 0; i--)
        {
            var (widget, toCanvas, clip) = Shown[i];
            if (widget.IsLive && clip?.Contains(point) != false && Matrix3x2.Invert(toCanvas, out var toNode)
                && widget.Covers(Vector2.Transform(point, toNode)))
                found.Add(widget);
        }
    }

    /// <summary>Converts a point of the top canvas to pixels of the screen.</summary>
    internal Vector2 ToScreen(Vector2 point)
    {
        var corner = FindCamera()?.PixelRect ?? default;
        var top = Node.FindTopCanvas()!;
        return (point + top.Node.Area!.Size / 2) * top.PixelsPerUnit + new Vector2(corner.X, corner.Y);
    }

    /// <summary>Converts a point of the screen, in pixels from the lower left, to the top canvas.</summary>
    internal Vector2 ToCanvas(Vector2 screenPoint)
    {
        var corner = FindCamera()?.PixelRect ?? default;
        var top = Node.FindTopCanvas()!;
        return (screenPoint - new Vector2(corner.X, corner.Y)) / top.PixelsPerUnit - top.Node.Area!.Size / 2;
    }

    /// <summary>Converts an area of the top canvas to pixels of the screen.</summary>
    internal Rect ToScreen(Rect area)
    {
        var low = ToScreen(new Vector2(area.X, area.Y));
        var high = ToScreen(new Vector2(area.Right, area.Top));
        return Rect.FromEdges(low.X, low.Y, high.X, high.Y);
    }

    /// <summary>Compares with some tolerance, since positions are rounded when they are converted.</summary>
    private static bool AreClose(in Placement a, in Placement b) =>
        Vector3.DistanceSquared(a.Position, b.Position) < 1e-6f
        && MathF.Abs(Quaternion.Dot(a.Rotation, b.Rotation)) > 0.99999f
        && Vector3.DistanceSquared(a.Scale, b.Scale) < 1e-10f;

    private static void MoveOrders(Node node, int change)
    {
        if (node.Canvas != null)
            node.Canvas._order += change;
        if (node.GetComponent<Renderer>() is { } renderer)
            renderer.Order += change;
        foreach (var child in node.Children)
            MoveOrders(child, change);
    }
}
