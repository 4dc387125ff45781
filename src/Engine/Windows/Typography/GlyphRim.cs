using System.Buffers;

namespace Orrin.Engine.Windows.Typography;

/// <summary>
/// The outline of a glyph: its picture grown evenly to all sides, in a faint halo. A hard line alone would be seen as the letter itself on a
/// light ground.
/// </summary>
internal static class GlyphRim
{
    /// <summary>In pixels.</summary>
    private const float HaloWidth = 2;

    private const float HaloOpacity = 0.45f;

    /// <summary>The box that the outline needs around a glyph's own.</summary>
    public static GlyphBox Around(GlyphBox ink, float size)
    {
        int margin = MarginOf(size);
        return new(ink.X - margin, ink.Y - margin, ink.Width + 2 * margin, ink.Height + 2 * margin);
    }

    /// <summary>Draws into empty pixels of the size that <see cref="Around"/> gives.</summary>
    public static void Draw(TrueTypeFace face, int glyph, float size, float shift, GlyphBox ink, Span<byte> target, int stride)
    {
        byte[] cover = ArrayPool<byte>.Shared.Rent(ink.Width * ink.Height);
        Array.Clear(cover);
        face.Draw(glyph, size, shift, ink, cover, ink.Width);
        int margin = MarginOf(size);
        for (int y = -margin; y <= margin; y++)
            for (int x = -margin; x <= margin; x++)
                Stamp(cover, ink, WidthOf(size) - MathF.Sqrt(x * x + y * y), target[((y + margin) * stride + x + margin)..], stride);
        ArrayPool<byte>.Shared.Return(cover);
    }

    private static float WidthOf(float size) => Math.Clamp(size / 14, 1.2f, 4);

    private static int MarginOf(float size) => (int)MathF.Ceiling(WidthOf(size) + HaloWidth);

    /// <summary>Darkens the target by a moved copy of the glyph.</summary>
    /// <param name="reach">What is left of the outline's width after the move.</param>
    private static void Stamp(ReadOnlySpan<byte> cover, GlyphBox ink, float reach, Span<byte> target, int stride)
    {
        if (reach + 1 + HaloWidth <= 0)
            return;
        for (int row = 0; row < ink.Height; row++)
        {
            var from = cover.Slice(row * ink.Width, ink.Width);
            var to = target.Slice(row * stride, ink.Width);
            for (int i = 0; i < from.Length; i++)
                if (from[i] > 0)
                    to[i] = Math.Max(to[i], Shade(reach + from[i] / 255f));
        }
    }

    /// <param name="depth">How far the outline reaches into a pixel; negative where it ends before.</param>
    private static byte Shade(float depth)
    {
        float halo = Math.Clamp((depth + HaloWidth) / (HaloWidth + 1), 0, 1);
        return (byte)(float.Lerp(HaloOpacity * halo * halo, 1, Math.Clamp(depth, 0, 1)) * 255);
    }
}
