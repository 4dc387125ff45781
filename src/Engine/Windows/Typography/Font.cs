namespace Orrin.Engine.Windows.Typography;

/// <summary>The weights of the windows' font.</summary>
public enum FontWeight
{
    Regular,
    Medium,
    SemiBold,
    Bold,
}

/// <summary>A font for texts. The windows' font takes missing characters from the fonts of the system.</summary>
public sealed class Font : Asset
{
    private static readonly Font?[] s_weights = new Font?[Enum.GetValues<FontWeight>().Length];

    private readonly FontFace _face;
    private readonly Func<List<FontFace>> _openFallbacks;
    private readonly Dictionary<int, Glyph> _glyphs = [];
    private List<FontFace>? _fallbacks;

    /// <summary>A font of pictures. The font size is the height of the tallest one.</summary>
    public Font(string name, IReadOnlyDictionary<char, Sprite> pictures) : this(name, new PictureFace(pictures), static () => [])
    {
    }

    private Font(string name, FontFace face, Func<List<FontFace>> openFallbacks) : base(name)
    {
        _face = face;
        _openFallbacks = openFallbacks;
    }

    public static Font Regular => Of(FontWeight.Regular);

    public static Font Bold => Of(FontWeight.Bold);

    internal float Ascent => _face.Ascent;

    internal float Descent => _face.Descent;

    /// <summary>The windows' usual font.</summary>
    public static Font Of(FontWeight weight) => s_weights[(int)weight].OrNull() ?? (s_weights[(int)weight] = Open(weight));

    /// <summary>The advance width of a character, in the unit of the font size.</summary>
    public float AdvanceOf(char character, float size) => Find(character).Advance * size;

    internal Glyph Find(int character)
    {
        if (!_glyphs.TryGetValue(character, out var glyph))
            _glyphs[character] = glyph = FindGlyph(character);
        return glyph;
    }

    private static Font Open(FontWeight weight) =>
        new(weight.ToString(), FontFiles.OpenInter(weight.ToString()), () => FontFiles.OpenSystemFaces(weight >= FontWeight.SemiBold));

    private Glyph FindGlyph(int character)
    {
        if (_face.Find(character) is > 0 and var own)
            return new(_face, own, _face.AdvanceOf(own));
        _fallbacks ??= _openFallbacks();
        foreach (var face in _fallbacks)
            if (face.Find(character) is > 0 and var glyph)
                return new(face, glyph, face.AdvanceOf(glyph));

        // A placeholder of the usual width keeps texts readable where a font is missing.
        return new(_face, 0, Script.IsIdeograph(character) ? 1 : 0.5f);
    }
}
