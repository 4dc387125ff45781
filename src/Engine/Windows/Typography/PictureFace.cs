/*
 * Serves sprites as glyphs that are numbered by their character codes. Find has to come first: it
 * records the sprite that AdvanceOf and PictureOf then look up by number.
 */
namespace Orrin.Engine.Windows.Typography;

/// <summary>A face whose glyphs are sprites.</summary>
internal sealed class PictureFace(IReadOnlyDictionary<char, Sprite> pictures) : FontFace
{
    private readonly Dictionary<int, Sprite> _pictures = [];
    private float _height;

    public override float Ascent => 1;

    public override float Descent => 0;

    /// <summary>The font size is the height of the tallest picture.</summary>
    private float Height
    {
        get
        {
            if (_height == 0)
                foreach (var picture in pictures.Values)
                    _height = Math.Max(_height, picture.Size.Y);
            return _height;
        }
    }

    public override int Find(int character)
    {
        // Without the range check, the cast would turn 0x10041 into the letter A.
        if (character > char.MaxValue || !pictures.TryGetValue((char)character, out var picture))
            return 0;
        _pictures[character] = picture;
        return character;
    }

    /// <summary>
    /// A sprite 30 wide, where the tallest is 40 high, advances by 0.75.
    /// </summary>
    public override float AdvanceOf(int glyph) => _pictures[glyph].Size.X / Height;

    public Sprite PictureOf(int glyph) => _pictures[glyph];
}
