/*
 * Chooses the material of an image from three inputs: the enabled flag, the mask and the sprite.
 * Each setter here stores its value and then calls UpdateMaterial, which decides anew. While a
 * mask is in use, change the sprite through SetSprite, because the material holds the sprite's
 * place in its texture.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>An image that can be shown grey, and can be masked.</summary>
public class UIImage : Image
{
    /// <summary>
    /// Shared by all grey images without a mask, so don't set values of a single image on it.
    /// </summary>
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
            UpdateMaterial();
        }
    }

    /// <summary>Whether to use <see cref="maskMaterial"/>.</summary>
    public bool isMask
    {
        get => _isMask;
        set
        {
            _isMask = value;
            UpdateMaterial();
        }
    }

    public Material? maskMaterial
    {
        get => _maskMaterial;
        set
        {
            _maskMaterial = value;
            UpdateMaterial();
        }
    }

    public void SetSprite(Sprite? sprite)
    {
        Sprite = sprite;
        UpdateMaterial();
    }

    protected override void OnCreated() => UpdateMaterial();

    private void UpdateMaterial()
    {
        if (_isMask && _maskMaterial != null && Sprite != null)
        {
            var (spriteArea, textureSize) = (Sprite.Rect, new Vector2(Sprite.Texture.Width, Sprite.Texture.Height));
            // A material of its own, because the values below differ between images.
            Material = new(_maskMaterial);
            Material.Set("_isGray", _isEnabled ? 0 : 1);
            // The sprite's corner and size as fractions of its texture: a 64 x 64 sprite at (256,
            // 128) in a 512 x 256 texture gives (0.5, 0.5, 0.125, 0.25).
            Material.Set("_MainOffset",
                new Vector4(new Vector2(spriteArea.X, spriteArea.Y) / textureSize, spriteArea.Width / textureSize.X,
                    spriteArea.Height / textureSize.Y));
        }
        else
        {
            Material = _isEnabled ? null : s_grey.Value;
        }
    }
}
