using System.Buffers;

namespace Orrin.Engine.Windows.Typography;

/// <summary>
/// The outline of a glyph: its shape enlarged evenly on all sides, with a faint halo. On a light background, the outline alone would
/// look like the letter itself.
/// </summary>
internal static class GlyphOutline
{
    /// <summary>In pixels.</summary>
    private const float HaloWidth = 2;

    private const float HaloOpacity = 0.45f;

    /// <summary>The box that a glyph's outline needs, from the glyph's own box.</summary>
    public static GlyphBox Around(GlyphBox ink, float size)
    {
        int margin = MarginOf(size);
        return new(ink.X - margin, ink.Y - margin, ink.Width + 2 * margin, ink.Height + 2 * margin);
    }

    /// <summary>Draws into cleared pixels of the size that <see cref="Around"/> returns.</summary>
    public static void Draw(TrueTypeFace face, int glyph, float size, float shift, GlyphBox ink, Span<byte> target, int stride)
    {
        byte[] coverage = ArrayPool<byte>.Shared.Rent(ink.Width * ink.Height);
        Array.Clear(coverage);
        face.Draw(glyph, size, shift, ink, coverage, ink.Width);
        int margin = MarginOf(size);
        for (int y = 0; y < ink.Height; y++)
        {
            for (int x = 0; x < ink.Width; x++)
            {
                // Only edge pixels are enlarged, which keeps large letters fast.
                byte own = coverage[y * ink.Width + x];
                if (IsInside(coverage, ink, x, y))
                    target[(y + margin) * stride + x + margin] = byte.MaxValue;
                else if (own > 0)
                    Stamp(WidthOf(size) + own / 255f, margin, target[(y * stride + x)..], stride);
            }
        }

        ArrayPool<byte>.Shared.Return(coverage);
    }

    private static float WidthOf(float size) => Math.Clamp(size / 13, 0.7f, 4);

    private static int MarginOf(float size) => (int)MathF.Ceiling(WidthOf(size) + HaloWidth);

    private static bool IsInside(byte[] coverage, GlyphBox ink, int x, int y)
    {
        int index = y * ink.Width + x;
        return x > 0 && y > 0 && x < ink.Width - 1 && y < ink.Height - 1
            && (coverage[index] & coverage[index - 1] & coverage[index + 1] & coverage[index - ink.Width] & coverage[index + ink.Width])
                == byte.MaxValue;
    }

    /// <summary>Draws a disc into the square at the start of the target.</summary>
    private static void Stamp(float radius, int margin, Span<byte> target, int stride)
    {
        for (int y = -margin; y <= margin; y++)
        {
            var row = target[((y + margin) * stride)..];
            for (int x = -margin; x <= margin; x++)
                if (row[x + margin] < byte.MaxValue)
                    row[x + margin] = Math.Max(row[x + margin], Shade(radius - MathF.Sqrt(x * x + y * y)));
        }
    }

    /// <param name="depth">How far the outline reaches into a pixel; negative where it ends before.</param>
    private static byte Shade(float depth)
    {
        float halo = Math.Clamp((depth + HaloWidth) / (HaloWidth + 1), 0, 1);
        return (byte)(float.Lerp(HaloOpacity * halo * halo, 1, Math.Clamp(depth, 0, 1)) * 255);
    }
}
