using System.Runtime.CompilerServices;
using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>The pictures that a window has loaded for its images.</summary>
internal sealed class LoadedPictures
{
    /// <summary>Each image's current picture and number of requests. Shared by all windows, since several may use one image.</summary>
    private static readonly ConditionalWeakTable<Image, Picture> s_pictures = [];

    private readonly HashSet<Image> _images = [];

    public static void LoadMaterial(string path, Action<Material?> answer) =>
        ResourceManagerEx.LoadRes(path, loaded => answer((loaded[0] as Material).OrNull()), LoadedWeight.Low, TYPERES.ETE_MAT);

    /// <summary>
    /// Loads a picture for an image. If several are requested, the last request counts, even if its picture arrives first.
    /// </summary>
    public static void LoadLatest(Image image, string path, Action<Material?> show)
    {
        var picture = s_pictures.GetOrCreateValue(image);
        int request = ++picture.Requests;
        LoadMaterial(path, material =>
        {
            if (image != null && request == picture.Requests)
                show(material);
            else
                DestroyUtils.AssetDestroy(material);
        });
    }

    public void Load(Image image, string path, Action<object?>? answer)
    {
        bool isEmpty = image.Sprite == null && image.Material == null;
        image.Color = isEmpty ? Color.Clear : Color.Black;
        LoadLatest(image, path, material =>
        {
            Show(image, material);
            answer?.Invoke(material);
        });
    }

    public void Release()
    {
        foreach (var image in _images)
            if (s_pictures.TryGetValue(image, out var picture))
                picture.Release(image);
        _images.Clear();
    }

    private void Show(Image image, Material? material)
    {
        var picture = s_pictures.GetOrCreateValue(image);
        picture.Release(image);
        image.Material = picture.CurrentMaterial = material;
        image.Color = Color.White;
        _images.Add(image);
        if (material != null)
            return;

        // An image without a picture would be a white rectangle.
        image.Sprite = null;
        image.Color = Color.Clear;
    }

    private sealed class Picture
    {
        public int Requests { get; set; }

        public Material? CurrentMaterial { get; set; }

        public void Release(Image image)
        {
            if (image != null && image.Material == CurrentMaterial)
                image.Material = null;
            DestroyUtils.AssetDestroy(CurrentMaterial);
            CurrentMaterial = null;
        }
    }
}
