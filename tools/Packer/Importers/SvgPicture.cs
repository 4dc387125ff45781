using System.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Orrin.Packer.Importers;

/// <summary>An SVG file as pixels.</summary>
internal static class SvgPicture
{
    /// <summary>Draws a file in so many pixels; without a size in twice its own.</summary>
    public static SKBitmap Draw(PackJob job, string file, int? size = null)
    {
        using var svg = new SKSvg();
        var drawing = svg.FromSvg(job.ReadText(file)) ?? throw new PackException(file, "is no SVG drawing");
        var bounds = drawing.CullRect;
        var picture = new SKBitmap(new SKImageInfo(size ?? (int)bounds.Width * 2, size ?? (int)bounds.Height * 2, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(picture.Width / bounds.Width, picture.Height / bounds.Height);
        canvas.DrawPicture(drawing);
        return picture;
    }

    /// <summary>The average colour of a picture, transparent. Its empty parts take it, or the edges would darken when it is scaled.</summary>
    public static SKColor ColorAround(SKBitmap picture)
    {
        var seen = picture.Pixels.Where(pixel => pixel.Alpha > 0).DefaultIfEmpty(SKColors.White).ToArray();
        return new((byte)seen.Average(pixel => pixel.Red), (byte)seen.Average(pixel => pixel.Green), (byte)seen.Average(pixel => pixel.Blue), 0);
    }
}
