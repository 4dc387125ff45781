using System.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Orrin.Packer.Importers;

/// <summary>An SVG file as pixels.</summary>
internal static class SvgPicture
{
    /// <param name="widthOf">Returns the width in pixels for the width of the drawing.</param>
    public static SKBitmap Draw(PackJob job, string file, Func<float, float> widthOf)
    {
        using var svg = new SKSvg();
        var drawing = svg.FromSvg(job.ReadText(file)) ?? throw new PackException(file, "is no SVG drawing");
        var bounds = drawing.CullRect;
        float scale = widthOf(bounds.Width) / bounds.Width;
        var picture = new SKBitmap(new SKImageInfo((int)(bounds.Width * scale), (int)(bounds.Height * scale),
            SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(scale);
        canvas.DrawPicture(drawing);
        return picture;
    }

    /// <summary>
    /// The average colour of a picture, fully transparent. The picture's empty parts get this colour. Otherwise its edges would darken when
    /// it is scaled.
    /// </summary>
    public static SKColor ColorAround(SKBitmap picture)
    {
        var seen = picture.Pixels.Where(pixel => pixel.Alpha > 0).DefaultIfEmpty(SKColors.White).ToArray();
        return new((byte)seen.Average(pixel => pixel.Red), (byte)seen.Average(pixel => pixel.Green),
            (byte)seen.Average(pixel => pixel.Blue), 0);
    }
}
