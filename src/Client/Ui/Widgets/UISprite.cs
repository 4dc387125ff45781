using System.Diagnostics.CodeAnalysis;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>
/// An image that shows a sprite by its name: an icon or a face of the chat, unless an atlas is set. Without a sprite or a
/// style it is invisible.
/// </summary>
public class UISprite : Image
{
    private string _spriteName = "";
    private Atlas? _atlas;
    private bool _needsUpdate;

    public Atlas? atlas
    {
        get => _atlas;
        set
        {
            if (_atlas == value)
                return;
            _atlas = value;
            if (_spriteName.Length > 0)
                Show();
        }
    }

    /// <summary>An empty or unknown name removes the sprite of the previous name.</summary>
    [AllowNull]
    public string spriteName
    {
        get => _spriteName;
        set
        {
            if (string.IsNullOrEmpty(value) && _spriteName.Length == 0)
                return;
            _spriteName = value ?? "";
            Show();
        }
    }

    [NotStored]
    public Sprite? mSprite
    {
        get => Sprite;
        set
        {
            Sprite = value;
            Material = value == null ? null : _atlas == null ? IconAtlases.Icons?.Material : _atlas.Material;
            Enabled = true;
        }
    }

    public bool HasSprite(string name) => Find(name) != null;

    /// <summary>The atlases' shader shows a sprite with alpha 0 in grey.</summary>
    public void setSpriteGrey(bool isGrey) => Color = Color.White.WithAlpha(isGrey ? 0 : 1);

    public void SetImageColor(float r, float g, float b, float a) => Color = new(r, g, b, a);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_needsUpdate)
            Show();
    }

    protected override void Draw(Brush brush, Rect area)
    {
        if (Sprite != null || OverrideSprite != null || Style.Length > 0)
            base.Draw(brush, area);
    }

    private Sprite? Find(string name) => _atlas == null ? IconAtlases.FindPicture(name) : _atlas.Find(name);

    /// <summary>Waits until the image is visible, so that templates and pooled nodes don't load their sprites.</summary>
    private void Show()
    {
        _needsUpdate = true;
        if (Node == null || !Node.ActiveInTree)
            return;
        _needsUpdate = false;
        mSprite = Find(_spriteName);
        if (Sprite.OrNull() is not { } sprite)
        {
            if (_spriteName.Length > 0)
                LogSystem.LogWarning("当前图集不存在名字为", _spriteName, "的图片");
            return;
        }

        // If the sprite has a pivot of its own, the node takes it. Otherwise the pivot of the layout stays.
        if (sprite.Pivot != sprite.Rect.Size / 2 && Node.Area is { } area)
            area.Pivot = sprite.Pivot / sprite.Rect.Size;
    }
}
