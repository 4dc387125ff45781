using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows;

public enum ImageKind
{
    /// <summary>Stretched over the node.</summary>
    Simple,

    /// <summary>Drawn in nine slices, so that the corners aren't distorted.</summary>
    Sliced,

    /// <summary>Shown in part, by <see cref="Image.FillAmount"/>.</summary>
    Filled,
}

/// <summary>Where the filled part of an image begins.</summary>
public enum FillFrom
{
    Left,
    Right,
    Bottom,
    Top,

    /// <summary>Around the centre, clockwise from the top.</summary>
    Clockwise,
    CounterClockwise,
}

/// <summary>
/// Draws a sprite, or else the main texture of its material, or else a plain area of its colour. A style of the kit is drawn behind it, or
/// alone if there is no picture.
/// </summary>
public class Image : Widget, IContent
{
    /// <summary>With this shader, alpha 0 doesn't hide a picture but shows it grey.</summary>
    public const string AtlasShader = "Window/Atlas";

    private Sprite? _sprite;
    private Sprite? _overrideSprite;
    private Material? _material;
    private ImageKind _kind;
    private FillFrom _fillFrom;
    private float _fillAmount = 1;
    private string _style = "";
    private float _inset;

    public Sprite? Sprite
    {
        get => _sprite;
        set => ChangePicture(ref _sprite, value);
    }

    /// <summary>Shown in place of <see cref="Sprite"/> while it is set.</summary>
    public Sprite? OverrideSprite
    {
        get => _overrideSprite;
        set => ChangePicture(ref _overrideSprite, value);
    }

    /// <summary>Null is the plain material of all images.</summary>
    public Material? Material
    {
        get => _material;
        set => ChangePicture(ref _material, value);
    }

    public bool HasDefaultMaterial => _material == null;

    public ImageKind Kind
    {
        get => _kind;
        set => Redraw(ref _kind, value);
    }

    public FillFrom FillFrom
    {
        get => _fillFrom;
        set => Redraw(ref _fillFrom, value);
    }

    /// <summary>0 to 1.</summary>
    public float FillAmount
    {
        get => _fillAmount;
        set => Redraw(ref _fillAmount, Math.Clamp(value, 0, 1));
    }

    /// <summary>The name of a style of the <see cref="Kit"/>, or nothing.</summary>
    public string Style
    {
        get => _style;
        set => Redraw(ref _style, value);
    }

    /// <summary>The space between the edge of the node and the picture.</summary>
    public float Inset
    {
        get => _inset;
        set => Redraw(ref _inset, value);
    }

    [LiveResult]
    private Sprite? Shown => _overrideSprite.OrNull() ?? _sprite.OrNull();

    private Vector2 NaturalSize =>
        Shown is { } sprite ? sprite.Size
            : _material.OrNull()?.MainTexture.OrNull() is { } picture ? new(picture.Width, picture.Height)
            : Vector2.Zero;

    /// <summary>Gives the node the size of the picture.</summary>
    public void SetNaturalSize()
    {
        if (Node.Area is { } area && NaturalSize != Vector2.Zero)
            area.Size = NaturalSize;
    }

    Vector2 IContent.MeasureContent(float width) => NaturalSize;

    /// <summary>Another picture may have another natural size.</summary>
    private void ChangePicture<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (Node != null)
            Node.ArrangeWindow();
    }

    protected internal override void Draw(Brush brush, Rect area)
    {
        area = brush.Snap(area);
        var style = _style.Length == 0 ? null : Kit.Find(_style);
        style?.Invoke(new(brush, area, Color, Node));
        area = area.Inset(_inset);
        if (Shown is { } sprite)
            DrawSprite(brush, area, sprite);
        else if (_material.OrNull() is { } material)
            DrawPart(brush, material.MainTexture, area, Rect.Unit);
        else if (style == null)
            DrawPart(brush, null, area, Rect.Unit);
    }

    private void DrawSprite(Brush brush, Rect area, Sprite sprite)
    {
        if (_kind == ImageKind.Sliced && sprite.Border != default)
        {
            DrawSlices(brush, area, sprite);
            return;
        }

        DrawPart(brush, sprite.Texture, area, sprite.Uv);
    }

    /// <summary>Draws nine slices. If the node is smaller than the borders, these shrink.</summary>
    private void DrawSlices(Brush brush, Rect area, Sprite sprite)
    {
        var border = sprite.Border;
        var uv = sprite.Uv;
        var needed = border.Size / sprite.PixelsPerUnit;
        float shrink =
            Math.Min(1, Math.Min(area.Width / Math.Max(1, needed.X), area.Height / Math.Max(1, needed.Y))) / sprite.PixelsPerUnit;
        ReadOnlySpan<float> xs = [area.X, area.X + border.Left * shrink, area.Right - border.Right * shrink, area.Right];
        ReadOnlySpan<float> ys = [area.Y, area.Y + border.Bottom * shrink, area.Top - border.Top * shrink, area.Top];
        float column = uv.Width / sprite.Rect.Width, row = uv.Height / sprite.Rect.Height;
        ReadOnlySpan<float> us = [uv.X, uv.X + border.Left * column, uv.Right - border.Right * column, uv.Right];
        ReadOnlySpan<float> vs = [uv.Y, uv.Y + border.Bottom * row, uv.Top - border.Top * row, uv.Top];
        for (int y = 0; y < 3; y++)
            for (int x = 0; x < 3; x++)
                if (xs[x + 1] > xs[x] && ys[y + 1] > ys[y])
                    Paint(brush, sprite.Texture,
                        Rect.FromEdges(xs[x], ys[y], xs[x + 1], ys[y + 1]), Rect.FromEdges(us[x], vs[y], us[x + 1], vs[y + 1]));
    }

    private void DrawPart(Brush brush, Texture? texture, Rect area, Rect uv)
    {
        if (_kind != ImageKind.Filled || _fillAmount >= 1)
            Paint(brush, texture, area, uv);
        else if (_fillFrom >= FillFrom.Clockwise)
            DrawSector(brush, texture, area, uv);
        else if (_fillAmount > 0)
            Paint(brush, texture, Cut(area), Cut(uv));
    }

    private Rect Cut(Rect whole) => _fillFrom switch
    {
        FillFrom.Left => whole with { Width = whole.Width * _fillAmount },
        FillFrom.Right => whole with { X = whole.Right - whole.Width * _fillAmount, Width = whole.Width * _fillAmount },
        FillFrom.Bottom => whole with { Height = whole.Height * _fillAmount },
        _ => whole with { Y = whole.Top - whole.Height * _fillAmount, Height = whole.Height * _fillAmount },
    };

    /// <summary>Draws up to eight triangles around the centre. The last one ends at the fill amount.</summary>
    private void DrawSector(Brush brush, Texture? texture, Rect area, Rect uv)
    {
        float end = _fillAmount * 8;
        brush.Material = _material.OrNull();
        for (int i = 0; i < end; i++)
        {
            var from = EdgePoint(i);
            var to = EdgePoint(Math.Min(i + 1, end));
            ReadOnlySpan<WidgetPoint> corners = [At(new(0.5f), area, uv), At(from, area, uv), At(to, area, uv), At(to, area, uv)];
            brush.Picture(texture, corners, Color, EffectOf(brush));
        }
    }

    /// <summary>A point of the unit square's edge, in eighths of a turn from the top.</summary>
    private Vector2 EdgePoint(float eighths)
    {
        var (x, y) = MathF.SinCos(eighths * MathF.PI / 4);
        float reach = 0.5f / Math.Max(MathF.Abs(x), MathF.Abs(y));
        return new(0.5f + (_fillFrom == FillFrom.Clockwise ? x : -x) * reach, 0.5f + y * reach);
    }

    private static WidgetPoint At(Vector2 fraction, Rect area, Rect uv) =>
        new(new Vector2(area.X, area.Y) + fraction * area.Size, new Vector2(uv.X, uv.Y) + fraction * uv.Size);

    private void Paint(Brush brush, Texture? texture, Rect area, Rect uv)
    {
        brush.Material = _material.OrNull();
        brush.Picture(texture, area, uv, Color, EffectOf(brush));
    }

    /// <summary>The atlas material needs no shader of its own: it is drawn together with everything else.</summary>
    private static WidgetEffect EffectOf(Brush brush)
    {
        if (brush.Material == null || brush.Material.Shader.Name != AtlasShader)
            return WidgetEffect.Picture;
        brush.Material = null;
        return WidgetEffect.AtlasPicture;
    }
}
