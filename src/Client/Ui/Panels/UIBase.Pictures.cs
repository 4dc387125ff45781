using Orrin.Client.Presentation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>Shows pictures in images.</summary>
public abstract partial class UIBase
{
    private const int MaxGrade = 5;

    private readonly LoadedPictures _pictures = new();

    public void BindUI(UISprite? image, string spriteName)
    {
        if (image != null)
            image.spriteName = spriteName;
    }

    /// <summary>Sets the frame of an item's box by the item's quality. Unknown qualities get the plainest frame.</summary>
    public static void BindItemBox(UISprite? component, int itemGrade)
    {
        if (component != null)
            component.spriteName = $"{(itemGrade is >= 0 and <= MaxGrade ? itemGrade : 0)}";
    }

    /// <summary>Loads a picture and shows it in an image.</summary>
    /// <param name="_onLoad">Called with the material, or null if there is no such picture. Not called if another picture has been
    /// requested since.</param>
    public void BindImage(Image? component, string assetPath, Action<object?>? _onLoad = null)
    {
        if (component == null)
            LogSystem.LogError("cannot bind image for null component");
        else
            _pictures.Load(component, assetPath, _onLoad);
    }

    public void BindImage([NodeName(typeof(Image))] string name, string assetPath, bool isPath = false, Action<object?>? _onLoad = null) =>
        BindImage(FindFirstComponent<Image>(name, isPath), assetPath, _onLoad);

    /// <summary>Releases the pictures that <c>BindImage</c> has loaded for this window.</summary>
    public void DestoryImageMaterial() => _pictures.Release();

    /// <summary>Loads a picture into an image whose material masks it.</summary>
    public void BindMaskIcon(Image? image, string assetPath, Action<object?>? _onLoad = null)
    {
        if (image == null || image.Material.OrNull() is not { } mask)
            return;
        LoadedPictures.LoadLatest(image, assetPath, picture =>
        {
            if (picture == null)
                return;
            image.Material = new Material(mask) { MainTexture = picture.MainTexture };
            _onLoad?.Invoke(picture);
            DestroyUtils.AssetDestroy(picture);
        });
    }

    /// <summary>Loads the numbered pictures of a folder as the frames of a movie, and then shows it.</summary>
    public void BindFrameMovie(FrameMovie? component, string rootPath, int num)
    {
        if (component == null)
        {
            LogSystem.LogError("cannot bind image for null component");
            return;
        }

        var frames = new Material?[num];
        int pending = num;
        for (int i = 0; i < num; i++)
        {
            int index = i;
            LoadedPictures.LoadMaterial($"{rootPath}/{i}", frame =>
            {
                frames[index] = frame;
                if (--pending > 0 || component == null)
                    return;
                component.m_materials = [.. frames.OfType<Material>()];
                component.Node.Active = true;
            });
        }
    }

    protected override void OnDestroyed() => DestoryImageMaterial();
}
