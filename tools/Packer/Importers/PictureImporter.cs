using System.Linq;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using SkiaSharp;

namespace Orrin.Packer.Importers;

/// <summary>
/// Pictures that the client loads by path, such as those of items. Each SVG file becomes a material that an image can show. The folder is
/// laid out like the asset names below "Textures". Only "Local" isn't below it; its pictures are in the built-in bundle.
/// </summary>
internal sealed class PictureImporter : Importer
{
    private const string Folder = "content/Pictures/";
    private const string Local = "Local/";
    private const string Suffix = ".svg";

    /// <summary>A drawing up to this width counts as an icon, and is packed at twice its size.</summary>
    private const int MaxIconWidth = 128;

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, Suffix);

    public override void Import(PackJob job)
    {
        using var drawing = SvgPicture.Draw(job, job.Name, static width => width <= MaxIconWidth ? width * 2 : width);
        var around = SvgPicture.ColorAround(drawing);
        using var picture = new SKBitmap(drawing.Info.WithAlphaType(SKAlphaType.Unpremul));
        picture.Pixels = [.. drawing.Pixels.Select(pixel => pixel.Alpha == 0 ? around : pixel)];

        string path = job.Name[Folder.Length..^Suffix.Length];
        bool isLocal = path.StartsWith(Local, StringComparison.Ordinal);
        string name = isLocal ? path : "Textures/" + path;
        string? bundle = isLocal ? null : (drawing.Width <= 2 * MaxIconWidth ? name[..name.LastIndexOf('/')] : name).ToLowerInvariant();
        job.Add(name + ".png", picture.Encode(SKEncodedImageFormat.Png, 100).ToArray(), bundle);
        job.AddObject(name + ".mat", new StoredMaterial
        {
            Shader = Image.AtlasShader,
            Textures = { ["_MainTex"] = job.Refer(name + ".png", new Texture(1, 1)) },
        }, bundle);
    }
}
