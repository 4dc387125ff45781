/*
 * Paints a text in layers: the outline, the letters, the pictures, then the strokes of links and
 * of styled letters. DrawLetters goes through CurrentLayout, which recomposes the layout if it is
 * outdated; the later steps read _layout directly and so have to come after it. Heights grow
 * upwards, so each line's BaseLine is subtracted from the top of the text.
 */
using System.Numerics;
using Orrin.Engine.Windows.Styles;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

public partial class Text
{
    /// <summary>
    /// Offsets are multiplied by the font size: at size 18, an underline is 2.88 units below the
    /// base line.
    /// </summary>
    private const float UnderlineOffsetInEm = -0.16f;
    private const float StrikethroughOffsetInEm = 0.29f;

    /// <summary>
    /// A sharpness of 0 means that no scale has been chosen yet.
    /// </summary>
    private float _sharpness, _lastScale;

    /// <summary>A dark text is assumed to stand on a light background.</summary>
    internal bool IsDark => Palette.LightnessOf(Ink) < 0.5f;

    protected internal override void Draw(Brush brush, Rect area)
    {
        if (_content.Length == 0)
            return;
        float sharpness = ChooseSharpness(brush);
        // The outlines of the whole text come first, so that none covers a neighbouring letter.
        if (_outline.A > 0)
            DrawLetters(brush, sharpness, isOutline: true);
        DrawLetters(brush, sharpness, isOutline: false);
        DrawPictures(brush);
        // The underline takes the colour of the part's first glyph, even if later letters differ.
        foreach (var part in _layout.LinkParts)
            DrawStroke(brush, _layout.Lines[part.Line], _layout.Glyphs[part.First], part.Start, part.End, UnderlineOffsetInEm);
        DrawStrokes(brush);
    }

    /// <summary>
    /// Glyphs are drawn for a new scale only after it has been stable for two frames. While a window grows or shrinks, the old ones are
    /// scaled.
    /// </summary>
    private float ChooseSharpness(Brush brush)
    {
        float scale = brush.PixelsPerUnit;
        // If the scale goes from 1 to 1.5, the first draw still uses 1; a second draw at 1.5
        // adopts it.
        if (_sharpness == 0 || scale == _lastScale)
            _sharpness = scale;
        _lastScale = scale;
        // Without another paint, a text whose scale has just settled could keep its old, scaled
        // glyphs.
        if (_sharpness != scale)
            brush.PaintAgain();
        return _sharpness;
    }

    private void DrawLetters(Brush brush, float sharpness, bool isOutline)
    {
        var layout = CurrentLayout;
        float top = TopLeft.Y;
        // The outline fades with the widget: 0.9 at half opacity gives 0.45.
        var outlineColor = _outline with { A = _outline.A * Color.A };
        foreach (var line in layout.Lines)
        {
            var start = new Vector2(StartOf(line), top - line.BaseLine);
            for (int i = line.First; i < line.End; i++)
            {
                var letter = layout.Glyphs[i];
                if (letter.Picture < 0 && !Script.IsSpace(letter.Character))
                    brush.Letter(letter, start with { X = start.X + letter.X }, isOutline ? outlineColor : ColorOf(letter), sharpness,
                        isOutline);
            }
        }
    }

    /// <summary>A colour in the text keeps the widget's opacity, so that fading works on all of it.</summary>
    private Color ColorOf(in TextGlyph letter) =>
        letter.Color is { } own ? (IsDark ? own : Palette.OnInk(own)) with { A = own.A * Color.A } : Ink;

    private void DrawPictures(Brush brush)
    {
        if (_layout.Pictures.Count == 0)
            return;
        foreach (var line in _layout.Lines)
        {
            for (int i = line.First; i < line.End; i++)
            {
                var glyph = _layout.Glyphs[i];
                // A negative index marks an ordinary letter. A picture that isn't found is
                // skipped, but its space in the line remains.
                if (glyph.Picture < 0 || FindPicture?.Invoke(_layout.Pictures[glyph.Picture].Name).OrNull() is not { } sprite)
                    continue;
                var (_, width, height) = _layout.Pictures[glyph.Picture];
                float middle = TopLeft.Y - line.BaseLine + glyph.Size * TextLayout.PictureMiddle;
                // The picture is centred in its advance, and white keeps its own colours while the
                // widget's opacity still applies.
                brush.Picture(sprite.Texture,
                    new(StartOf(line) + glyph.X + (glyph.Advance - width) / 2, middle - height / 2, width, height),
                    sprite.Uv, Color.White with { A = Color.A });
            }
        }
    }

    private void DrawStrokes(Brush brush)
    {
        const LetterStyle strokes = LetterStyle.Underline | LetterStyle.Strikethrough;
        foreach (var line in _layout.Lines)
        {
            for (int i = line.First; i < line.End; i++)
            {
                var first = _layout.Glyphs[i];
                // Spaces at the end of a line don't count to its width.
                if ((first.Style & strokes) == 0 || first.X >= line.Width)
                    continue;
                // Alike neighbours share one stroke, without seams. Moving i here makes the outer
                // loop continue after the run.
                while (i + 1 < line.End && IsAlike(first, _layout.Glyphs[i + 1]))
                    i++;
                float end = Math.Min(_layout.Glyphs[i].X + _layout.Glyphs[i].Advance, line.Width);
                if ((first.Style & LetterStyle.Underline) != 0)
                    DrawStroke(brush, line, first, first.X, end, UnderlineOffsetInEm);
                if ((first.Style & LetterStyle.Strikethrough) != 0)
                    DrawStroke(brush, line, first, first.X, end, StrikethroughOffsetInEm);
            }
        }
    }

    /// <summary>
    /// Compares what decides a stroke's kind, colour, height and thickness.
    /// </summary>
    private static bool IsAlike(in TextGlyph a, in TextGlyph b) =>
        (a.Style, a.Color, a.Size) == (b.Style, b.Color, b.Size);

    /// <param name="height">The offset above the base line, relative to the font size.</param>
    private void DrawStroke(Brush brush, in TextLine line, in TextGlyph first, float start, float end, float height) =>
        brush.Box(
            new(StartOf(line) + start, TopLeft.Y - line.BaseLine + first.Size * height, end - start,
                Math.Max(1 / brush.PixelsPerUnit, first.Size / 18)),
            0, ColorOf(first));
}
