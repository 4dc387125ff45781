using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Something visible in the rectangle of a window node. A disabled widget isn't drawn and can't be clicked.</summary>
public abstract class Widget : Component
{
    private Color _color = Color.White;

    public Color Color
    {
        get => _color;
        set => Redraw(ref _color, value);
    }

    /// <summary>False lets presses through to the widgets behind, except those on links.</summary>
    public bool Touchable { get; set; } = true;

    /// <summary>Whether a press could hit the widget at a point of the node's own space.</summary>
    public virtual bool Covers(Vector2 point) => Touchable && Node.Area is { } area && area.Rect.Contains(point);

    /// <summary>The area is the node's rectangle, in its own space.</summary>
    protected internal abstract void Draw(Brush brush, Rect area);

    protected internal override void OnEnabled() => Redraw();

    protected internal override void OnDisabled() => Redraw();

    protected void Redraw()
    {
        // In a constructor, there is no node yet.
        if (Node != null)
            Node.RedrawWindow();
    }

    protected void Redraw<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Redraw();
    }
}
