using System.IO;
using System.Linq;
using Orrin.Engine.Windows;
using SkiaSharp;

namespace Orrin.Packer.Importers;

/// <summary>The icons of the windows. Each folder of SVG files becomes one atlas; a sprite is named after its file.</summary>
internal sealed class IconImporter : Importer
{
    private const string Folder = "content/Icons";

    /// <summary>Icons are drawn on a square of this many units.</summary>
    private const int Units = 64;

    /// <summary>Keeps icons sharp up to twice the size of their drawings.</summary>
    private const int PixelsPerUnit = 2;

    /// <summary>In pixels, on each side of an icon. The texture's mipmaps would otherwise blend neighbouring icons.</summary>
    private const int Margin = 8;

    public override IEnumerable<string> FindJobs(SourceTree sources) =>
        sources.Find(Folder, ".svg").Select(file => Path.GetDirectoryName(file)!.Replace('\\', '/')).Distinct();

    public override void Import(PackJob job)
    {
        string[] files = [.. job.Find(job.Name, ".svg").Where(file => file.LastIndexOf('/') == job.Name.Length)];
        const int size = Units * PixelsPerUnit, cell = size + 2 * Margin;
        int columns = (int)Math.Ceiling(Math.Sqrt(files.Length)), rows = (files.Length + columns - 1) / columns;
        using var picture = new SKBitmap(new SKImageInfo(columns * cell, rows * cell, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new SKColor[picture.Width * picture.Height];
        var entries = new AtlasEntry[files.Length];
        for (int i = 0; i < files.Length; i++)
        {
            var (x, y) = (i % columns * cell + Margin, i / columns * cell + Margin);
            using var icon = SvgPicture.Draw(job, files[i], static _ => size);
            Copy(icon, pixels, picture.Width, x, y);
            entries[i] = new()
            {
                Name = Path.GetFileNameWithoutExtension(files[i]),
                Rect = new(x, rows * cell - y - size, size, size),
                Pivot = new(size / 2f),
            };
        }

        picture.Pixels = pixels;
        string name = job.Name == Folder ? "Icons" : job.Name[(Folder.Length + 1)..];
        job.AddObject($"Local/{name}{Atlas.FileSuffix}", new AtlasFile
        {
            Picture = picture.Encode(SKEncodedImageFormat.Png, 100).ToArray(),
            PixelsPerUnit = PixelsPerUnit,
            Entries = entries,
        });
    }

    private static void Copy(SKBitmap icon, SKColor[] picture, int width, int left, int top)
    {
        var pixels = icon.Pixels;
        var around = SvgPicture.ColorAround(icon);
        for (int y = -Margin; y < icon.Height + Margin; y++)
        {
            for (int x = -Margin; x < icon.Width + Margin; x++)
            {
                bool isInside = x >= 0 && y >= 0 && x < icon.Width && y < icon.Height;
                var pixel = isInside ? pixels[y * icon.Width + x] : around;
                picture[((top + y) * width) + left + x] = pixel.Alpha == 0 ? around : pixel;
            }
        }
    }
}
