using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Styles;

/// <summary>The context in which a style is drawn: the area, the tint and the node.</summary>
public readonly ref struct Look(Brush brush, Rect area, Color tint, Node node)
{
    private static readonly Texture s_fade = MakeFade();

    private readonly (float Hover, float Press, float On) _state = node.GetComponent<Control>()?.FollowState(brush) ?? default;

    public Rect Area { get; } = area;

    /// <summary>The image's colour; white by default.</summary>
    public Color Tint { get; } = tint;

    private Control? Control { get; } = node.GetComponent<Control>();

    /// <summary>1 while the control is highlighted or pressed, else 0. Changes are animated.</summary>
    public float Hover => _state.Hover;

    /// <summary>1 while the control is pressed, else 0. Changes are animated.</summary>
    public float Press => _state.Press;

    /// <summary>1 while a toggle is on, a button is chosen or a field has the focus, else 0. Changes are animated.</summary>
    public float On => _state.On;

    /// <summary>The position of a slider or the fill amount of an image, 0 to 1.</summary>
    public float Fraction => Control.OrNull() is Slider slider ? slider.Fraction : node.GetComponent<Image>()?.FillAmount ?? 0;

    /// <summary>The position of a joystick's knob, −1 to 1 on each axis.</summary>
    public Vector2 Lean => Control.OrNull() is Joystick stick ? stick.Axes : Vector2.Zero;

    /// <summary>The handle of a scrollbar; empty when there is nothing to scroll.</summary>
    public Rect Handle => Control.OrNull() is Scrollbar { Size: < 1 } bar ? bar.HandleIn(Area) : default;

    /// <summary>A colour, adjusted for the state of the control.</summary>
    public Color Lit(Color color)
    {
        float gain = 1 + 0.08f * Hover - 0.22f * Press, light = 0.03f * Hover * (1 - Press);
        return new(color.R * gain + light, color.G * gain + light, color.B * gain + light, color.A);
    }

    public void Fill(Rect area, float radius, Color color, Color? bottom = null) =>
        brush.Box(area, radius, color * Tint, bottom: (bottom ?? color) * Tint);

    /// <summary>Fills an area without the tint.</summary>
    public void Ground(Rect area, float radius, Color color) => brush.Box(area, radius, color);

    public void Line(Rect area, float radius, Color color, float thickness = 1) => brush.Box(area, radius, color * Tint, thickness);

    /// <summary>Draws a soft shadow under a raised element.</summary>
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

    /// <summary>A band that fades in from left to right.</summary>
    public void Rising(Rect area, Color color) =>
        brush.Picture(s_fade, brush.Snap(area), new(0, 0, 0.5f, 1), color * Tint, WidgetEffect.Text);

    /// <summary>Draws a character with its visible part centred at a point.</summary>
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
    /// <summary>The rectangle without a margin on all sides.</summary>
    public static Rect Inset(this Rect area, float margin) =>
        new(area.X + margin, area.Y + margin, area.Width - 2 * margin, area.Height - 2 * margin);
}
