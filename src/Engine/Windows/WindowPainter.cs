using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows;

/// <summary>A widget as it was shown last: its way to the canvas, and what could be seen of it.</summary>
internal readonly record struct ShownWidget(Widget Widget, Matrix3x2 ToCanvas, Rect? Clip);

/// <summary>
/// Walks through a window depth first, so that later siblings lie on top, and has every widget paint itself into its canvas.
/// </summary>
internal sealed class WindowPainter
{
    private readonly Brush _brush = new();
    private Canvas _window = null!;
    private int _mask;

    public void Paint(Canvas window)
    {
        _window = window;
        _mask = window.FindCamera()?.Mask ?? Camera.AllLayers;

        // A widget that can't show everything yet sets it again.
        window.IsChanged = false;
        Paint(window.Node, new(window, Matrix3x2.Identity, null, 1, true));
    }

    private static Matrix3x2 LocalTransform(Node node)
    {
        var place = node.LocalPosition;
        var scale = node.LocalScale;
        var turn = node.LocalRotation;
        if (turn.IsIdentity)
            return new(scale.X, 0, 0, scale.Y, place.X, place.Y);
        var right = Vector3.Transform(Vector3.UnitX, turn) * scale.X;
        var up = Vector3.Transform(Vector3.UnitY, turn) * scale.Y;
        return new(right.X, right.Y, up.X, up.Y, place.X, place.Y);
    }

    /// <summary>The upright rectangle around a turned one.</summary>
    internal static Rect BoundsOf(Rect area, in Matrix3x2 transform)
    {
        var corner = Vector2.Transform(new(area.X, area.Y), transform);
        var across = Vector2.TransformNormal(new(area.Width, 0), transform);
        var up = Vector2.TransformNormal(new(0, area.Height), transform);
        var least = corner + Vector2.Min(across, Vector2.Zero) + Vector2.Min(up, Vector2.Zero);
        return new(least.X, least.Y, MathF.Abs(across.X) + MathF.Abs(up.X), MathF.Abs(across.Y) + MathF.Abs(up.Y));
    }

    private void Paint(Node node, Surroundings around)
    {
        node.IsPainted = true;
        if (node.Canvas != null && node.Canvas.Enabled)
        {
            around = around with { Canvas = node.Canvas };
            Begin(node.Canvas);
        }

        var area = node.Area?.SolvedRect ?? default;
        if (node.GetComponent<OpacityGroup>() is { Enabled: true } group)
            around = around with { Opacity = around.Opacity * group.Opacity, Touchable = around.Touchable && group.Touchable };
        var clipArea = node.GetComponent<ClipArea>() is { Enabled: true } own ? own : null;
        if (clipArea != null)
        {
            Rect cut = EdgesOf(area, around);
            around = around with { Clip = around.Clip?.Intersect(cut) ?? cut };
        }
        if (node.GetComponent<Control>() is { State: ControlState.Disabled } && node.GetComponent<Image>() is { Style.Length: > 0 })
            around = around with { Opacity = around.Opacity * Kit.UnusableOpacity, IsUnusable = true };
        if (around.Opacity > 0 && (_mask >> node.Layer & 1) != 0)
            PaintWidgets(node, area, around);
        if (clipArea != null)
            around = around with { Fade = clipArea.Fade };
        if (node.GetComponent<Renderer>() is { } renderer)
            renderer.Clip = around.Clip is { } clip ? _window.ToScreen(clip) : null;
        foreach (var child in node.Children)
            if (child.IsOn)
                Paint(child, around with { ToCanvas = LocalTransform(child) * around.ToCanvas });
    }

    /// <summary>On the same pixels as a box that fills the area, or its border could lie just outside.</summary>
    private Rect EdgesOf(Rect area, in Surroundings around)
    {
        _brush.Begin(_window, around.Canvas.Batch, around.ToCanvas, around.Clip, around.Fade, around.Opacity);
        return BoundsOf(_brush.Snap(area), around.ToCanvas);
    }

    private void Begin(Canvas canvas)
    {
        canvas.Batch.Clear();
        canvas.Batch.World = _window.Node.WorldMatrix;
        canvas.Shown.Clear();
    }

    private void PaintWidgets(Node node, Rect area, in Surroundings around)
    {
        foreach (var component in node.Components)
        {
            if (component.OrNull() is not Widget { Enabled: true } widget)
                continue;
            // Dark letters would drown in the gold that has faded around them, and the seconds for which a button rests in the world
            // behind it.
            float opacity = around.IsUnusable && widget.OrNull() is Text { IsDark: true } or Text { Outline.A: > 0 }
                ? around.Opacity / Kit.UnusableOpacity
                : around.Opacity;
            _brush.Begin(_window, around.Canvas.Batch, around.ToCanvas, around.Clip, around.Fade, opacity);
            Paint(widget, area);
            if (around.Touchable)
                around.Canvas.Shown.Add(new(widget, around.ToCanvas, around.Clip));
        }
    }

    /// <summary>One broken widget must not take the window with it.</summary>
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

    /// <summary>What a node takes over from above.</summary>
    private readonly record struct Surroundings(
        Canvas Canvas, Matrix3x2 ToCanvas, Rect? Clip, float Opacity, bool Touchable, float Fade = 0, bool IsUnusable = false);
}
