using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows a texture without a sprite, such as the picture of a model stage. Textures and materials that code has created for it are released
/// with the last image that shows them.
/// </summary>
public class RawImage : Widget
{
    private Texture? _texture;
    private Material? _material;
    private Rect _uv = Rect.Unit;

    public Texture? Texture
    {
        get => _texture;
        set
        {
            Exchange(_texture, value);
            Redraw(ref _texture, value);
        }
    }

    public Material? Material
    {
        get => _material;
        set
        {
            Exchange(_material, value);
            Redraw(ref _material, value);
        }
    }

    /// <summary>The part of the texture that is shown.</summary>
    public Rect Uv
    {
        get => _uv;
        set => Redraw(ref _uv, value);
    }

    protected internal override void Draw(Brush brush, Rect area)
    {
        brush.Material = _material.OrNull();
        brush.Picture(_texture.OrNull() ?? _material.OrNull()?.MainTexture, area, _uv, Color);
    }

    protected internal override void OnDestroyed()
    {
        Drop(_texture);
        Drop(_material);
    }

    /// <summary>The old asset isn't released here, because the caller may still need it.</summary>
    private static void Exchange(Asset? before, Asset? next)
    {
        if (next != null)
            next.Owners++;
        if (before != null)
            before.Owners--;
    }

    private static void Drop(Asset? owned)
    {
        if (owned != null && --owned.Owners <= 0 && !owned.IsShared)
            owned.Release();
    }
}
