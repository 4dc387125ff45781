namespace Orrin.Engine.Windows.Typography;

/// <summary>One typeface. Lengths are fractions of the font size.</summary>
internal abstract class FontFace
{
    public abstract float Ascent { get; }

    /// <summary>Below the base line, positive.</summary>
    public abstract float Descent { get; }

    /// <summary>The number of the glyph for a character; 0 when the face lacks it.</summary>
    public abstract int Find(int character);

    public abstract float AdvanceOf(int glyph);

    /// <summary>The kerning between two glyphs, which is added to the advance of the first.</summary>
    public virtual float Kern(int left, int right) => 0;
}

/// <summary>A character's glyph, and the face that it comes from.</summary>
internal readonly record struct Glyph(FontFace Face, int Number, float Advance);
