/*
 * Redraws a window by walking its node tree from the top, and records which widgets a press may
 * reach. Each node adjusts a copy of the inherited state (canvas, transform, clip, opacity) and
 * hands it to its children, so changes affect its own branch but not its siblings. A node's
 * widgets are drawn before those of its children. Nested canvases collect their own widgets, but
 * positions stay in the space of the top canvas. The brush is shared, so it has to be begun anew
 * for each widget.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows;

/// <summary>A widget as it was last drawn, with its transform to the top canvas and its clip area.</summary>
internal readonly record struct ShownWidget(Widget Widget, Matrix3x2 ToCanvas, Rect? Clip);

/// <summary>Draws the widgets of a window into their canvases.</summary>
internal sealed class WindowPainter
{
    private readonly Brush _brush = new();
    private Canvas _window = null!;
    /// <summary>
    /// Bit n stands for layer n.
    /// </summary>
    private int _layerMask;

    public void Paint(Canvas window)
    {
        _window = window;
        _layerMask = window.FindCamera()?.Mask ?? Camera.AllLayers;

        // A widget that needs another frame sets it again.
        window.IsChanged = false;
        Paint(window.Node, new(window, Matrix3x2.Identity, null, 1, true));
    }

    private static Matrix3x2 LocalTransform(Node node)
    {
        var position = node.LocalPosition;
        var scale = node.LocalScale;
        var rotation = node.LocalRotation;
        if (rotation.IsIdentity)
            return new(scale.X, 0, 0, scale.Y, position.X, position.Y);
        // Only the x and y of the turned axes are kept, so a turn of 60° about the vertical axis
        // halves the width.
        var right = Vector3.Transform(Vector3.UnitX, rotation) * scale.X;
        var up = Vector3.Transform(Vector3.UnitY, rotation) * scale.Y;
        return new(right.X, right.Y, up.X, up.Y, position.X, position.Y);
    }

    /// <summary>
    /// The upright box around a transformed area. A 4 by 2 area at the origin, turned by 90°, gives
    /// across (0, 4) and up (−2, 0), hence a box at (−2, 0) of 2 by 4.
    /// </summary>
    internal static Rect BoundsOf(Rect area, in Matrix3x2 transform)
    {
        var corner = Vector2.Transform(new(area.X, area.Y), transform);
        var across = Vector2.TransformNormal(new(area.Width, 0), transform);
        var up = Vector2.TransformNormal(new(0, area.Height), transform);
        var min = corner + Vector2.Min(across, Vector2.Zero) + Vector2.Min(up, Vector2.Zero);
        return new(min.X, min.Y, MathF.Abs(across.X) + MathF.Abs(up.X), MathF.Abs(across.Y) + MathF.Abs(up.Y));
    }

    private void Paint(Node node, InheritedState inherited)
    {
        node.IsPainted = true;
        // Below a disabled canvas, widgets go to the enclosing one.
        if (node.Canvas != null && node.Canvas.Enabled)
        {
            inherited = inherited with { Canvas = node.Canvas };
            Begin(node.Canvas);
        }

        var area = node.Area?.SolvedRect ?? default;
        // Nested groups multiply: 0.5 within 0.5 gives 0.25. One untouchable group makes its whole
        // branch untouchable.
        if (node.GetComponent<OpacityGroup>() is { Enabled: true } group)
            inherited = inherited with { Opacity = inherited.Opacity * group.Opacity, Touchable = inherited.Touchable && group.Touchable };
        var clipArea = node.GetComponent<ClipArea>() is { Enabled: true } own ? own : null;
        if (clipArea != null)
        {
            Rect cut = ClipOf(area, inherited);
            // A nested clip area can only narrow the outer one.
            inherited = inherited with { Clip = inherited.Clip?.Intersect(cut) ?? cut };
        }
        if (node.GetComponent<Control>() is { State: ControlState.Disabled } && node.GetComponent<Image>() is { Style.Length: > 0 })
            inherited = inherited with { Opacity = inherited.Opacity * Kit.UnusableOpacity, IsUnusable = true };
        // This skips only the node's own widgets. Its children are still visited, since they may
        // be on a visible layer.
        if (inherited.Opacity > 0 && (_layerMask >> node.Layer & 1) != 0)
            PaintWidgets(node, area, inherited);
        // Set after the node's own widgets, so that only its children fade at the clip's edge.
        if (clipArea != null)
            inherited = inherited with { Fade = clipArea.Fade };
        // Null removes a clip left from an earlier paint.
        if (node.GetComponent<Renderer>() is { } renderer)
            renderer.Clip = inherited.Clip is { } clip ? _window.ToScreen(clip) : null;
        // The child's transform comes first in the product, as points are multiplied from the
        // left.
        foreach (var child in node.Children)
            if (child.IsOn)
                Paint(child, inherited with { ToCanvas = LocalTransform(child) * inherited.ToCanvas });
    }

    /// <summary>Moves the clip area to whole pixels, as drawn boxes are. Otherwise the border of such a box could be clipped.</summary>
    private Rect ClipOf(Rect area, in InheritedState inherited)
    {
        // Snap needs the brush set to this node's transform. PaintWidgets begins it again with the
        // new clip.
        _brush.Begin(_window, inherited.Canvas.Batch, inherited.ToCanvas, inherited.Clip, inherited.Fade, inherited.Opacity);
        return BoundsOf(_brush.Snap(area), inherited.ToCanvas);
    }

    private void Begin(Canvas canvas)
    {
        canvas.Batch.Clear();
        // The window's matrix serves nested canvases too, because ToCanvas already leads to the
        // window's space.
        canvas.Batch.World = _window.Node.WorldMatrix;
        canvas.Shown.Clear();
    }

    private void PaintWidgets(Node node, Rect area, in InheritedState inherited)
    {
        foreach (var component in node.Components)
        {
            if (component.OrNull() is not Widget { Enabled: true } widget)
                continue;
            // Dark texts and texts with an outline keep their opacity, because they would be unreadable on a faded button.
            float opacity = inherited.IsUnusable && widget.OrNull() is Text { IsDark: true } or Text { Outline.A: > 0 }
                ? inherited.Opacity / Kit.UnusableOpacity
                : inherited.Opacity;
            _brush.Begin(_window, inherited.Canvas.Batch, inherited.ToCanvas, inherited.Clip, inherited.Fade, opacity);
            Paint(widget, area);
            // Entries follow the drawing order. A widget whose Draw failed is listed too.
            if (inherited.Touchable)
                inherited.Canvas.Shown.Add(new(widget, inherited.ToCanvas, inherited.Clip));
        }
    }

    /// <summary>An exception in one widget must not stop the others.</summary>
    private void Paint(Widget widget, Rect area)
    {
        try
        {
            widget.Draw(_brush, area);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"{widget.GetType().Name}.Draw on {widget.Node.Path}");
        }
    }

    /// <summary>
    /// What a node passes on to its branch. Clip is in the top canvas's space, and null means
    /// unclipped.
    /// </summary>
    private readonly record struct InheritedState(
        Canvas Canvas, Matrix3x2 ToCanvas, Rect? Clip, float Opacity, bool Touchable, float Fade = 0, bool IsUnusable = false);
}
