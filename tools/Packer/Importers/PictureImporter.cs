using System.Linq;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using SkiaSharp;

namespace Orrin.Packer.Importers;

/// <summary>
/// Pictures that windows load by path: things, skills, heads. The folder content/Textures is laid out like the asset names, and each SVG file
/// becomes a material that an image can show.
/// </summary>
internal sealed class PictureImporter : Importer
{
    private const string Folder = "content/Textures/";
    private const string Suffix = ".svg";

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, Suffix);

    public override void Import(PackJob job)
    {
        using var drawing = SvgPicture.Draw(job, job.Name);
        var around = SvgPicture.ColorAround(drawing);
        using var picture = new SKBitmap(drawing.Info.WithAlphaType(SKAlphaType.Unpremul));
        picture.Pixels = [.. drawing.Pixels.Select(pixel => pixel.Alpha == 0 ? around : pixel)];

        string name = job.Name["content/".Length..^Suffix.Length];
        job.Add(name + ".png", picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        job.AddObject(name + ".mat", new StoredMaterial
        {
            Shader = Image.AtlasShader, Textures = { ["_MainTex"] = job.Refer(name + ".png", new Texture(1, 1)) },
        });
    }
}
