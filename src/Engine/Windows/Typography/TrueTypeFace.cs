using StbTrueTypeSharp;

namespace Orrin.Engine.Windows.Typography;

/// <summary>A face out of a TrueType or OpenType file that stays in memory.</summary>
internal sealed unsafe class TrueTypeFace : FontFace
{
    private readonly StbTrueType.stbtt_fontinfo _info = new();
    private readonly Dictionary<(int, int), float> _kerns = [];
    private readonly float _em;
    private readonly float _smallHeight;

    private TrueTypeFace(byte* data, int index)
    {
        IsUsable = StbTrueType.stbtt_InitFont(_info, data, StbTrueType.stbtt_GetFontOffsetForIndex(data, index)) != 0;
        if (!IsUsable)
            return;
        int ascent, descent, gap, left, bottom, right, top;
        _em = StbTrueType.stbtt_ScaleForMappingEmToPixels(_info, 1);
        StbTrueType.stbtt_GetFontVMetrics(_info, &ascent, &descent, &gap);
        Ascent = ascent * _em;
        Descent = -descent * _em;
        if (StbTrueType.stbtt_GetCodepointBox(_info, 'x', &left, &bottom, &right, &top) != 0)
            _smallHeight = top * _em;
    }

    public override float Ascent { get; }

    public override float Descent { get; }

    private bool IsUsable { get; }

    /// <summary>Null when the data holds no such face.</summary>
    public static TrueTypeFace? Open(byte* data, int index = 0)
    {
        var face = new TrueTypeFace(data, index);
        return face.IsUsable ? face : null;
    }

    public override int Find(int character) => StbTrueType.stbtt_FindGlyphIndex(_info, character);

    public override float AdvanceOf(int glyph)
    {
        int advance, bearing;
        StbTrueType.stbtt_GetGlyphHMetrics(_info, glyph, &advance, &bearing);
        return advance * _em;
    }

    public override float Kern(int left, int right)
    {
        if (!_kerns.TryGetValue((left, right), out float kern))
            _kerns[(left, right)] = kern = StbTrueType.stbtt_GetGlyphKernAdvance(_info, left, right) * _em;
        return kern;
    }

    /// <summary>The box of a glyph's picture in pixels around the pen, y downwards.</summary>
    public GlyphBox Measure(int glyph, float size, float shift)
    {
        int left, top, right, bottom;
        StbTrueType.stbtt_GetGlyphBitmapBoxSubpixel(_info, glyph, _em * size, HeightScale(size), shift, 0, &left, &top, &right, &bottom);
        return new(left, top, right - left, bottom - top);
    }

    /// <summary>Draws the glyph's coverage, top row first.</summary>
    public void Draw(int glyph, float size, float shift, GlyphBox box, Span<byte> target, int stride)
    {
        fixed (byte* pixels = target)
            StbTrueType.stbtt_MakeGlyphBitmapSubpixel(_info, pixels, box.Width, box.Height, stride, _em * size,
                HeightScale(size), shift, 0, glyph);
    }

    /// <summary>Small letters end on a whole pixel, which keeps lines of text sharp; at large sizes it makes no difference.</summary>
    private float HeightScale(float size)
    {
        float height = _smallHeight * size;
        return height is < 4 or > 40 ? _em * size : _em * size * MathF.Round(height) / height;
    }
}

internal readonly record struct GlyphBox(int X, int Y, int Width, int Height);
