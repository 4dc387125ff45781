using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Styles;

/// <summary>The occasion on which a style is painted: where, in which tint, and on which node.</summary>
public readonly ref struct Look(Brush brush, Rect area, Color tint, Node node)
{
    private static readonly Texture s_fade = MakeFade();

    private readonly (float Hover, float Press, float On) _state = node.GetComponent<Control>()?.FollowState(brush) ?? default;

    public Rect Area { get; } = area;

    /// <summary>The image's colour; white by default.</summary>
    public Color Tint { get; } = tint;

    private Control? Control { get; } = node.GetComponent<Control>();

    /// <summary>From 0 to 1 while the mouse comes to the control, and back.</summary>
    public float Hover => _state.Hover;

    /// <summary>From 0 to 1 while the control is pressed.</summary>
    public float Press => _state.Press;

    /// <summary>From 0 to 1 while a toggle goes on, or a field gets the keyboard.</summary>
    public float On => _state.On;

    /// <summary>How far a slider is, or how much of an image is filled, 0 to 1.</summary>
    public float Fraction => Control.OrNull() is Slider slider ? slider.Fraction : node.GetComponent<Image>()?.FillAmount ?? 0;

    /// <summary>The part of the whole that a scrollbar shows: where it starts and how long it is, 0 to 1.</summary>
    public (float Start, float Length) Seen => Control.OrNull() is Scrollbar bar ? (bar.Value * (1 - bar.Size), bar.Size) : (0, 1);

    /// <summary>Where the knob of a joystick leans, −1 to 1 on each axis.</summary>
    public Vector2 Lean => Control.OrNull() is Joystick stick ? stick.Axes : Vector2.Zero;

    /// <summary>The handle of a scrollbar; empty when there is nothing to scroll.</summary>
    public Rect Handle => Control.OrNull() is Scrollbar { Size: < 1 } bar ? bar.HandleIn(Area) : default;

    /// <summary>A colour as the control's state changes it.</summary>
    public Color Lit(Color color)
    {
        float gain = 1 + 0.08f * Hover - 0.22f * Press, light = 0.03f * Hover * (1 - Press);
        return new(color.R * gain + light, color.G * gain + light, color.B * gain + light, color.A);
    }

    public void Fill(Rect area, float radius, Color color, Color? bottom = null) =>
        brush.Box(area, radius, color * Tint, bottom: (bottom ?? color) * Tint);

    /// <summary>A filling that the tint leaves alone.</summary>
    public void Ground(Rect area, float radius, Color color) => brush.Box(area, radius, color);

    public void Line(Rect area, float radius, Color color, float thickness = 1) => brush.Box(area, radius, color * Tint, thickness);

    /// <summary>A soft shadow under something that lies on top of the rest.</summary>
    public void Shadow(Rect area, float radius, float reach, float darkness)
    {
        var shadow = area with { Y = area.Y - reach / 4 };
        brush.Box(shadow, radius, Color.Black with { A = darkness * Tint.A }, softness: reach);
    }

    public void Glow(Rect area, float radius, float reach, Color color) => brush.Box(area, radius, color * Tint, softness: reach);

    /// <summary>A band or line that is strongest in its middle and fades towards both sides.</summary>
    public void Band(Rect area, Color color) => brush.Picture(s_fade, brush.Snap(area), Rect.Unit, color * Tint, WidgetEffect.Text);

    /// <summary>A band that fades from left to right.</summary>
    public void Fading(Rect area, Color color) =>
        brush.Picture(s_fade, brush.Snap(area), new(0.5f, 0, 0.5f, 1), color * Tint, WidgetEffect.Text);

    /// <summary>A band that comes from left to right.</summary>
    public void Rising(Rect area, Color color) =>
        brush.Picture(s_fade, brush.Snap(area), new(0, 0, 0.5f, 1), color * Tint, WidgetEffect.Text);

    /// <summary>A sign of the typeface, exactly centred.</summary>
    public void Sign(char sign, Vector2 centre, float size, Color color) => brush.Sign(sign, centre, size, color * Tint);

    private static Texture MakeFade()
    {
        const int width = 128;
        byte[] strength = new byte[width];
        for (int x = 0; x < width; x++)
            strength[x] = (byte)(127.5f - 127.5f * MathF.Cos((x + 0.5f) / width * 2 * MathF.PI));
        var texture = new Texture(width, 1, TextureFormat.Red, "fade") { KeepsPixels = true, Repeats = false };
        texture.SetPixels(strength);
        return texture;
    }
}

public static class RectExtensions
{
    /// <summary>The rectangle with a margin taken off on all sides.</summary>
    public static Rect Inset(this Rect area, float margin) =>
        new(area.X + margin, area.Y + margin, area.Width - 2 * margin, area.Height - 2 * margin);
}
