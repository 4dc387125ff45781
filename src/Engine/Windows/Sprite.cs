using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows;

/// <summary>A named part of a texture.</summary>
public sealed class Sprite : Asset
{
    public Sprite(Texture texture, Rect rect, string name = "") : base(name)
    {
        Texture = texture;
        Rect = rect;
        Pivot = rect.Size / 2;
    }

    /// <summary>The whole of a texture.</summary>
    public Sprite(Texture texture) : this(texture, new(0, 0, texture.Width, texture.Height), texture.Name)
    {
    }

    public Texture Texture { get; }

    /// <summary>Its rectangle in the texture, in pixels from the lower left.</summary>
    public Rect Rect { get; }

    /// <summary>In pixels from the lower left corner of the sprite.</summary>
    public Vector2 Pivot { get; init; }

    /// <summary>The thickness of the outer slices, in pixels, if the sprite is drawn in nine.</summary>
    public Margins Border { get; init; }

    /// <summary>Pixels of the texture in a canvas unit. More than one keeps the sprite sharp on large screens.</summary>
    public float PixelsPerUnit { get; init; } = 1;

    /// <summary>Its natural size in canvas units.</summary>
    public Vector2 Size => Rect.Size / PixelsPerUnit;

    internal Rect Uv => new(Rect.X / Texture.Width, Rect.Y / Texture.Height, Rect.Width / Texture.Width, Rect.Height / Texture.Height);
}
