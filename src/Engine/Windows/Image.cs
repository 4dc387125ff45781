using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows;

public enum ImageKind
{
    /// <summary>Stretched over the node.</summary>
    Simple,

    /// <summary>Corners keep their size; edges and centre stretch.</summary>
    Sliced,

    /// <summary>Shown in part, by <see cref="Image.FillAmount"/>.</summary>
    Filled,
}

/// <summary>From where a filled image grows.</summary>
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
/// A picture: a sprite, else the main texture of its material, else a style of the kit, else a plain area of its colour.
/// </summary>
public class Image : Widget, IContent
{
    private Sprite? _sprite;
    private Sprite? _overrideSprite;
    private Material? _material;
    private ImageKind _kind;
    private FillFrom _fillFrom;
    private float _fillAmount = 1;
    private bool _keepsAspect;
    private string _style = "";

    public Sprite? Sprite
    {
        get => _sprite;
        set => Redraw(ref _sprite, value);
    }

    /// <summary>Shown in place of <see cref="Sprite"/> while it is set.</summary>
    public Sprite? OverrideSprite
    {
        get => _overrideSprite;
        set => Redraw(ref _overrideSprite, value);
    }

    /// <summary>Null is the plain material of all images.</summary>
    public Material? Material
    {
        get => _material;
        set => Redraw(ref _material, value);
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

    /// <summary>Shrinks the picture into the node instead of distorting it.</summary>
    public bool KeepsAspect
    {
        get => _keepsAspect;
        set => Redraw(ref _keepsAspect, value);
    }

    /// <summary>Name of a style of the kit, which dresses the node behind the picture.</summary>
    public string Style
    {
        get => _style;
        set => Redraw(ref _style, value);
    }

    [LiveResult]
    private Sprite? Shown => _overrideSprite.OrNull() ?? _sprite.OrNull();

    /// <summary>Gives the node the size of the sprite.</summary>
    public void SetNaturalSize()
    {
        if (Shown is { } sprite && Node.Area is { } area)
            area.Size = sprite.Size;
    }

    Vector2 IContent.MeasureContent(float width) => Shown?.Size ?? Vector2.Zero;

    protected internal override void Draw(WidgetBatch batch, Rect area)
    {
        if (Shown is { } sprite)
            batch.Quad(sprite.Texture, area, sprite.Uv, Color);
    }
}
