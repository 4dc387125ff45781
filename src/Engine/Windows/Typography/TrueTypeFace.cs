using StbTrueTypeSharp;

namespace Orrin.Engine.Windows.Typography;

/// <summary>A face from a TrueType or OpenType file, whose data must stay in memory.</summary>
internal sealed unsafe class TrueTypeFace : FontFace
{
    private readonly StbTrueType.stbtt_fontinfo _info = new();
    private readonly Dictionary<(int, int), float> _kerns = [];
    private readonly float _emScale;
    private readonly float _xHeight;

    private TrueTypeFace(byte* data, int index)
    {
        IsUsable = StbTrueType.stbtt_InitFont(_info, data, StbTrueType.stbtt_GetFontOffsetForIndex(data, index)) != 0;
        if (!IsUsable)
            return;
        int ascent, descent, gap, left, bottom, right, top;
        _emScale = StbTrueType.stbtt_ScaleForMappingEmToPixels(_info, 1);
        StbTrueType.stbtt_GetFontVMetrics(_info, &ascent, &descent, &gap);
        Ascent = ascent * _emScale;
        Descent = -descent * _emScale;
        if (StbTrueType.stbtt_GetCodepointBox(_info, 'x', &left, &bottom, &right, &top) != 0)
            _xHeight = top * _emScale;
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
        return advance * _emScale;
    }

    public override float Kern(int left, int right)
    {
        if (!_kerns.TryGetValue((left, right), out float kern))
            _kerns[(left, right)] = kern = StbTrueType.stbtt_GetGlyphKernAdvance(_info, left, right) * _emScale;
        return kern;
    }

    /// <summary>The box of a glyph's picture in pixels around the pen, y downwards.</summary>
    public GlyphBox Measure(int glyph, float size, float shift)
    {
        int left, top, right, bottom;
        StbTrueType.stbtt_GetGlyphBitmapBoxSubpixel(_info, glyph, _emScale * size, VerticalScale(size), shift, 0, &left, &top, &right,
            &bottom);
        return new(left, top, right - left, bottom - top);
    }

    /// <summary>Draws the glyph's coverage, top row first.</summary>
    public void Draw(int glyph, float size, float shift, GlyphBox box, Span<byte> target, int stride)
    {
        fixed (byte* pixels = target)
            StbTrueType.stbtt_MakeGlyphBitmapSubpixel(_info, pixels, box.Width, box.Height, stride, _emScale * size,
                VerticalScale(size), shift, 0, glyph);
    }

    /// <summary>Rounds the x-height to whole pixels, which keeps lines of text sharp. Tiny and large letters keep theirs.</summary>
    private float VerticalScale(float size)
    {
        float height = _xHeight * size;
        return height is < 4 or > 40 ? _emScale * size : _emScale * size * MathF.Round(height) / height;
    }
}

internal readonly record struct GlyphBox(int X, int Y, int Width, int Height);
