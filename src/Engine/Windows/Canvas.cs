using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows the widgets below its node through a camera. The top canvas of a window covers what the camera sees and decides about the size of
/// a unit; its origin is its centre. Before a camera of the usual size 64 units are one of the world. A canvas further down only
/// has an order of its own.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>How far in front of the camera windows stand, so that models in them have room on both sides.</summary>
    private const float Distance = 100;

    private int _order;
    private Camera? _shownBy;

    /// <summary>The screen that layouts are written for.</summary>
    public static Vector2 ReferenceSize { get; } = new(1136, 640);

    /// <summary>
    /// Place in the one sequence of canvases, particles and models that the camera shows; of equals the later opened is on top. What has an
    /// order of its own below the node keeps its distance.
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

    /// <summary>Null stands for the camera of the canvas above, else for the one tagged "UICamera".</summary>
    [NotStored]
    public Camera? Camera { get; set; }

    /// <summary>Pixels of the screen in a unit.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Whether no other canvas is above.</summary>
    public bool IsTop => Node.Parent == null || Node.Parent.FindCanvas() == null;

    /// <summary>Set when anything below looks different now.</summary>
    internal bool IsChanged { get; set; } = true;

    internal WidgetBatch Batch { get; } = new();

    /// <summary>What the canvas showed last, the topmost at the end.</summary>
    internal List<ShownWidget> Shown { get; } = [];

    /// <summary>The camera that shows the canvas, or null when there is none yet.</summary>
    [LiveResult]
    public Camera? FindCamera()
    {
        for (var node = Node; node != null; node = node.Parent)
            if (node.Canvas != null && node.Canvas.Camera.OrNull() is { } camera)
                return camera;
        return World.Canvases.CommonCamera;
    }

    /// <summary>Adds the widgets that players see and can press at a point of the screen, the topmost first.</summary>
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

    /// <summary>Takes the size of the screen and the place in front of the camera.</summary>
    internal void FitScreen()
    {
        var camera = FindCamera();
        var pixels = camera.OrNull()?.PixelRect.Size ?? new Vector2(Screen.Width, Screen.Height);
        var ratio = pixels / ReferenceSize;
        // All of the reference stays in view.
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

    /// <summary>Joins the camera's pictures, behind those that are there.</summary>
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

    /// <summary>A point of the top canvas in pixels of the screen.</summary>
    internal Vector2 ToScreen(Vector2 point)
    {
        var corner = FindCamera()?.PixelRect ?? default;
        var top = Node.FindTopCanvas()!;
        return (point + top.Node.Area!.Size / 2) * top.PixelsPerUnit + new Vector2(corner.X, corner.Y);
    }

    /// <summary>A point of the screen, in pixels from the lower left, as the top canvas sees it.</summary>
    internal Vector2 ToCanvas(Vector2 screenPoint)
    {
        var corner = FindCamera()?.PixelRect ?? default;
        var top = Node.FindTopCanvas()!;
        return (screenPoint - new Vector2(corner.X, corner.Y)) / top.PixelsPerUnit - top.Node.Area!.Size / 2;
    }

    /// <summary>An area of the top canvas in pixels of the screen.</summary>
    internal Rect ToScreen(Rect area)
    {
        var low = ToScreen(new Vector2(area.X, area.Y));
        var high = ToScreen(new Vector2(area.Right, area.Top));
        return Rect.FromEdges(low.X, low.Y, high.X, high.Y);
    }

    /// <summary>Below other nodes a place never comes back exactly as it was written.</summary>
    private static bool AreClose(in Placement one, in Placement other) =>
        Vector3.DistanceSquared(one.Position, other.Position) < 1e-6f
        && MathF.Abs(Quaternion.Dot(one.Rotation, other.Rotation)) > 0.99999f
        && Vector3.DistanceSquared(one.Scale, other.Scale) < 1e-10f;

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
