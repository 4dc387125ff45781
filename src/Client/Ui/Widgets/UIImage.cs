using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>An image that can be shown grey, and can be masked.</summary>
public class UIImage : Image
{
    private static readonly Lazy<Material> s_grey = new(() => new("Unlit/Transparent Grey"));

    private bool _isEnabled = true;
    private bool _isMask = true;
    private Material? _maskMaterial;

    /// <summary>False shows the image grey.</summary>
    public bool isEnabled
    {
        get => _isEnabled;
        set
        {
            _isEnabled = value;
            Dress();
        }
    }

    /// <summary>Whether to use <see cref="maskMaterial"/>.</summary>
    public bool isMask
    {
        get => _isMask;
        set
        {
            _isMask = value;
            Dress();
        }
    }

    public Material? maskMaterial
    {
        get => _maskMaterial;
        set
        {
            _maskMaterial = value;
            Dress();
        }
    }

    public void SetSprite(Sprite? sprite)
    {
        Sprite = sprite;
        Dress();
    }

    protected override void OnCreated() => Dress();

    private void Dress()
    {
        if (_isMask && _maskMaterial != null && Sprite != null)
        {
            var (place, picture) = (Sprite.Rect, new Vector2(Sprite.Texture.Width, Sprite.Texture.Height));
            Material = new(_maskMaterial);
            Material.Set("_isGray", _isEnabled ? 0 : 1);
            Material.Set("_MainOffset",
                new Vector4(new Vector2(place.X, place.Y) / picture, place.Width / picture.X, place.Height / picture.Y));
        }
        else
        {
            Material = _isEnabled ? null : s_grey.Value;
        }
    }
}
