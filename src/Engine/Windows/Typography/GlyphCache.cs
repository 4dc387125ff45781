using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Typography;

/// <summary>A glyph's picture: its part of a texture and its box around the pen, in pixels, y downwards.</summary>
internal readonly record struct GlyphPicture(Texture Page, Rect Uv, GlyphBox Box);

/// <summary>
/// Caches drawn glyphs by size. Only a limited number is drawn per frame, so that a text in a new script appears over several frames
/// instead of delaying one.
/// </summary>
internal sealed class GlyphCache
{
    /// <summary>The number of subpixel positions at which small letters are drawn, which keeps their spacing even.</summary>
    public const int SubpixelSteps = 4;

    /// <summary>Larger letters are scaled up from this size, in pixels.</summary>
    public const float MaxSize = 300;

    /// <summary>The number of sizes per pixel.</summary>
    private const float SizeSteps = 4;

    private const int PageSize = 1024;
    private const int MaxPages = 16;
    private const int MaxGlyphsPerFrame = 240;

    private readonly Dictionary<Key, GlyphPicture> _pictures = [];
    private readonly List<Texture> _pages = [];
    private int _remainingInFrame = MaxGlyphsPerFrame;
    private int _x, _y, _rowHeight;

    /// <summary>The cache of all texts, in all worlds.</summary>
    public static GlyphCache Shared { get; } = new();

    /// <summary>Increases when the cache is cleared because it was full. Windows must then be drawn again.</summary>
    public int Generation { get; private set; }

    public static float RoundSize(float pixels) => Math.Max(1, MathF.Round(Math.Min(pixels, MaxSize) * SizeSteps)) / SizeSteps;

    public void BeginFrame() => _remainingInFrame = MaxGlyphsPerFrame;

    /// <summary>False if the glyph has to wait for a later frame.</summary>
    /// <param name="size">A rounded size in pixels.</param>
    /// <param name="shift">The subpixel offset to the right, in quarters of a pixel.</param>
    /// <param name="isOutline">Returns the glyph enlarged by its outline.</param>
    public bool TryGet(TrueTypeFace face, int glyph, float size, int shift, bool isOutline, out GlyphPicture picture)
    {
        var key = new Key(face, glyph, (int)(size * SizeSteps) * SubpixelSteps + shift, isOutline);
        if (_pictures.TryGetValue(key, out picture))
            return true;
        if (_remainingInFrame == 0)
            return false;
        _remainingInFrame--;
        _pictures[key] = picture = Draw(face, glyph, size, shift / (float)SubpixelSteps, isOutline);
        return true;
    }

    private GlyphPicture Draw(TrueTypeFace face, int glyph, float size, float shift, bool isOutline)
    {
        var ink = face.Measure(glyph, size, shift);
        var box = isOutline ? GlyphOutline.Around(ink, size) : ink;
        if (ink.Width <= 0 || ink.Height <= 0 || box.Width >= PageSize || box.Height >= PageSize)
            return new(Texture.White, default, default);
        var (page, x, y) = Reserve(box.Width, box.Height);
        var pixels = page.EditPixels()[(y * PageSize + x)..];
        if (isOutline)
            GlyphOutline.Draw(face, glyph, size, shift, ink, pixels, PageSize);
        else
            face.Draw(glyph, size, shift, ink, pixels, PageSize);
        page.MarkChanged(x, y, box.Width, box.Height);

        // The picture's first row is its top one, so v runs downwards.
        const float unit = 1f / PageSize;
        return new(page, new(x * unit, (y + box.Height) * unit, box.Width * unit, -box.Height * unit), box);
    }

    /// <summary>Reserves space row by row, with an empty pixel between neighbours.</summary>
    private (Texture Page, int X, int Y) Reserve(int width, int height)
    {
        if (_x + width + 1 > PageSize)
            (_x, _y, _rowHeight) = (0, _y + _rowHeight + 1, 0);
        if (_pages.Count == 0 || _y + height + 1 > PageSize)
            AddPage();
        var slot = (_pages[^1], _x, _y);
        _x += width + 1;
        _rowHeight = Math.Max(_rowHeight, height);
        return slot;
    }

    private void AddPage()
    {
        if (_pages.Count == MaxPages)
        {
            _pages.Clear();
            _pictures.Clear();
            Generation++;
        }

        _pages.Add(new(PageSize, PageSize, TextureFormat.Red, "glyphs") { KeepsPixels = true, Repeats = false });
        (_x, _y, _rowHeight) = (0, 0, 0);
    }

    private readonly record struct Key(TrueTypeFace Face, int Glyph, int Size, bool IsOutline);
}
