using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows;

/// <summary>Shows a whole texture, such as a model stage's picture. It owns the texture and the material that code made for it: both end with it.</summary>
public class RawImage : Widget
{
    private Texture? _texture;
    private Material? _material;
    private Rect _uv = Rect.Unit;

    public Texture? Texture
    {
        get => _texture;
        set => Redraw(ref _texture, value);
    }

    public Material? Material
    {
        get => _material;
        set => Redraw(ref _material, value);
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

    private static void Drop(Asset? owned)
    {
        if (owned != null && !owned.IsShared)
            owned.Release();
    }
}
