using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Typography;

/// <summary>A glyph's picture: its part of a texture and its box around the pen, in pixels, y downwards.</summary>
internal readonly record struct GlyphPicture(Texture Page, Rect Uv, GlyphBox Box);

/// <summary>
/// Pictures of glyphs at the sizes in use, drawn when they are first needed. Only so many are drawn in a frame: a text in a new script
/// fills in over a few frames instead of holding one up.
/// </summary>
internal sealed class GlyphCache
{
    /// <summary>Places between two pixels at which small letters are drawn, so that they stand evenly.</summary>
    public const int Shifts = 4;

    /// <summary>Larger letters are scaled up from this size, in pixels.</summary>
    public const float LargestSize = 300;

    /// <summary>Sizes count in quarters of a pixel.</summary>
    private const float SizeSteps = 4;

    private const int PageSize = 1024;
    private const int MostPages = 16;
    private const int MostInFrame = 240;

    private readonly Dictionary<Key, GlyphPicture> _pictures = [];
    private readonly List<Texture> _pages = [];
    private int _left = MostInFrame;
    private int _x, _y, _rowHeight;

    /// <summary>All texts share it, whatever world they are in.</summary>
    public static GlyphCache Shared { get; } = new();

    /// <summary>Counts up when all pictures were dropped to make room; who shows some must ask for them again.</summary>
    public int Generation { get; private set; }

    public static float RoundSize(float pixels) => Math.Max(1, MathF.Round(Math.Min(pixels, LargestSize) * SizeSteps)) / SizeSteps;

    public void BeginFrame() => _left = MostInFrame;

    /// <summary>False when the glyph must wait for a later frame.</summary>
    /// <param name="size">A rounded size in pixels.</param>
    /// <param name="shift">Quarters of a pixel to the right.</param>
    /// <param name="asRim">Asks for the glyph grown by its outline.</param>
    public bool TryGet(TrueTypeFace face, int glyph, float size, int shift, bool asRim, out GlyphPicture picture)
    {
        var key = new Key(face, glyph, (int)(size * SizeSteps) * Shifts + shift, asRim);
        if (_pictures.TryGetValue(key, out picture))
            return true;
        if (_left == 0)
            return false;
        _left--;
        _pictures[key] = picture = Draw(face, glyph, size, shift / (float)Shifts, asRim);
        return true;
    }

    private GlyphPicture Draw(TrueTypeFace face, int glyph, float size, float shift, bool asRim)
    {
        var ink = face.Measure(glyph, size, shift);
        var box = asRim ? GlyphRim.Around(ink, size) : ink;
        if (ink.Width <= 0 || ink.Height <= 0 || box.Width >= PageSize || box.Height >= PageSize)
            return new(Texture.White, default, default);
        var (page, x, y) = Reserve(box.Width, box.Height);
        var pixels = page.EditPixels()[(y * PageSize + x)..];
        if (asRim)
            GlyphRim.Draw(face, glyph, size, shift, ink, pixels, PageSize);
        else
            face.Draw(glyph, size, shift, ink, pixels, PageSize);
        page.MarkChanged(x, y, box.Width, box.Height);

        // The picture's first row is its top one, so v runs downwards.
        const float unit = 1f / PageSize;
        return new(page, new(x * unit, (y + box.Height) * unit, box.Width * unit, -box.Height * unit), box);
    }

    /// <summary>Finds room in rows, with a free pixel between neighbours.</summary>
    private (Texture Page, int X, int Y) Reserve(int width, int height)
    {
        if (_x + width + 1 > PageSize)
            (_x, _y, _rowHeight) = (0, _y + _rowHeight + 1, 0);
        if (_pages.Count == 0 || _y + height + 1 > PageSize)
            AddPage();
        var place = (_pages[^1], _x, _y);
        _x += width + 1;
        _rowHeight = Math.Max(_rowHeight, height);
        return place;
    }

    private void AddPage()
    {
        if (_pages.Count == MostPages)
        {
            _pages.Clear();
            _pictures.Clear();
            Generation++;
        }

        _pages.Add(new(PageSize, PageSize, TextureFormat.Red, "glyphs") { KeepsPixels = true, Repeats = false });
        (_x, _y, _rowHeight) = (0, 0, 0);
    }

    private readonly record struct Key(TrueTypeFace Face, int Glyph, int Size, bool IsRim);
}
