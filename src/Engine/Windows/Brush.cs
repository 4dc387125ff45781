using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

/// <summary>
/// Draws widgets, in the units of their node. Rectangles and lines of text are moved to whole pixels of the screen, so that they are sharp
/// at any window size. Rotated nodes are left as they are.
/// </summary>
public sealed class Brush
{
    /// <summary>Up to this size in pixels, letters can start between two pixels. Larger letters and ideographs can't.</summary>
    private const float MaxShiftedSize = 32;

    /// <summary>The slant of italic letters, relative to their height.</summary>
    private const float ItalicSlant = 0.2f;

    private Canvas _window = null!;
    private WidgetBatch _batch = null!;
    private Matrix3x2 _toCanvas;
    private Matrix3x2 _toPixels;
    private bool _isUpright;

    /// <summary>Pixels of the screen in a unit of the node.</summary>
    public float PixelsPerUnit { get; private set; }

    /// <summary>The material for what this widget draws next; null for the usual one.</summary>
    public Material? Material
    {
        get => _batch.Material;
        set => _batch.Material = value;
    }

    /// <summary>Draws the window again in the next frame. For letters that can't be drawn yet, and for animations.</summary>
    public void PaintAgain() => _window.IsChanged = true;

    /// <summary>Moves an area to whole pixels. Areas of equal size get equal sizes.</summary>
    public Rect Snap(Rect area)
    {
        if (!_isUpright)
            return area;
        var low = Vector2.Transform(new(area.X, area.Y), _toPixels);
        var whole = Vector2.Round(low);
        var size = Vector2.Round(area.Size * PixelsPerUnit);
        return new(
            area.X + (whole.X - low.X) / PixelsPerUnit, area.Y + (whole.Y - low.Y) / PixelsPerUnit,
            size.X / PixelsPerUnit, size.Y / PixelsPerUnit);
    }

    /// <summary>Draws a part of a texture; null draws plain colour.</summary>
    public void Picture(Texture? texture, Rect area, Rect uv, Color color, WidgetEffect effect = WidgetEffect.Picture) =>
        _batch.Quad(texture, Place(area), uv, color, effect);

    /// <summary>Draws a shape with four corners, given in order.</summary>
    public void Picture(Texture? texture, ReadOnlySpan<WidgetPoint> corners, Color color, WidgetEffect effect = WidgetEffect.Picture)
    {
        Span<WidgetPoint> placed = stackalloc WidgetPoint[4];
        for (int i = 0; i < 4; i++)
            placed[i] = corners[i] with { Position = _isUpright ? Vector2.Transform(corners[i].Position, _toPixels) : corners[i].Position };
        _batch.Quad(texture, placed, color, effect);
    }

    /// <summary>A box with round corners.</summary>
    /// <param name="line">The thickness of the border; 0 fills the box.</param>
    /// <param name="softness">The width over which the edge fades, for shadows and glows.</param>
    /// <param name="bottom">The colour at the lower edge, if it differs.</param>
    public void Box(Rect area, float radius, Color color, float line = 0, float softness = 0, Color? bottom = null)
    {
        float scale = _isUpright ? PixelsPerUnit : 1;
        float thickness = line <= 0 ? 0 : _isUpright ? Math.Max(1, MathF.Round(line * scale)) : line;
        _batch.Box(Place(Snap(area)), radius * scale, color, thickness, softness * scale, bottom);
    }

    /// <summary>From now on, this widget only draws inside the area or, if it is rotated, inside the area's bounds.</summary>
    internal void Cut(Rect area)
    {
        var cut = WindowPainter.BoundsOf(area, _toCanvas);
        _batch.Clip = _batch.Clip?.Intersect(cut) ?? cut;
    }

    internal void Begin(Canvas window, WidgetBatch batch, in Matrix3x2 toCanvas, Rect? clip, float fade, float opacity)
    {
        _window = window;
        _batch = batch;
        _toCanvas = toCanvas;
        _isUpright = toCanvas is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        float scale = window.PixelsPerUnit;
        var half = window.Node.Area!.SolvedSize / 2;
        _toPixels = toCanvas * Matrix3x2.CreateTranslation(half) * Matrix3x2.CreateScale(scale);
        PixelsPerUnit = scale * new Vector2(toCanvas.M21, toCanvas.M22).Length();
        batch.Transform = _isUpright ? Matrix3x2.CreateScale(1 / scale) * Matrix3x2.CreateTranslation(-half) : toCanvas;
        (batch.Clip, batch.Fade) = (clip, fade);
        batch.Opacity = opacity;
        batch.Material = null;
    }

    /// <summary>Draws a letter at a point of the base line.</summary>
    /// <param name="sharpness">The letter's picture is made for this many pixels per unit, and then scaled to the current size.</param>
    /// <param name="isOutline">Draws the outline below the letter. Letters that are pictures have none.</param>
    internal void Letter(in TextGlyph letter, Vector2 pen, Color color, float sharpness, bool isOutline = false)
    {
        if (letter.Glyph.Face is PictureFace pictures)
        {
            // Characters without a picture are left out.
            if (isOutline || letter.Glyph.Number == 0)
                return;
            var sprite = pictures.PictureOf(letter.Glyph.Number);
            Picture(sprite.Texture, new(pen.X, pen.Y, letter.Advance, letter.Advance * sprite.Size.Y / sprite.Size.X), sprite.Uv, color);
            return;
        }

        var face = (TrueTypeFace)letter.Glyph.Face;
        float exactSize = letter.Size * sharpness, size = GlyphCache.RoundSize(exactSize);
        float scale = Math.Max(1, exactSize / GlyphCache.MaxSize) / sharpness;
        int shift = 0;
        if (_isUpright)
        {
            pen = Vector2.Transform(pen, _toPixels);
            pen.Y = MathF.Round(pen.Y);
            float steps = size <= MaxShiftedSize && !Script.IsIdeograph(letter.Character) ? GlyphCache.SubpixelSteps : 1;
            float x = MathF.Round(pen.X * steps) / steps;
            pen.X = MathF.Floor(x);
            shift = (int)((x - pen.X) * GlyphCache.SubpixelSteps);
            scale *= PixelsPerUnit;
        }

        if (!GlyphCache.Shared.TryGet(face, letter.Glyph.Number, size, shift, isOutline, out var picture))
            PaintAgain();
        else if (picture.Box.Width > 0 && (letter.Style & LetterStyle.Italic) != 0)
            DrawItalic(picture.Page, pen, Around(pen, picture.Box, scale), picture.Uv, color);
        else if (picture.Box.Width > 0)
            _batch.Quad(picture.Page, Around(pen, picture.Box, scale), picture.Uv, color, WidgetEffect.Text);
    }

    private void DrawItalic(Texture page, Vector2 pen, Rect box, Rect uv, Color color)
    {
        float low = (box.Y - pen.Y) * ItalicSlant, high = (box.Top - pen.Y) * ItalicSlant;
        _batch.Quad(page,
            [new(new(box.X + low, box.Y), new(uv.X, uv.Y)), new(new(box.Right + low, box.Y), new(uv.Right, uv.Y)),
                new(new(box.Right + high, box.Top), new(uv.Right, uv.Top)), new(new(box.X + high, box.Top), new(uv.X, uv.Top))],
            color, WidgetEffect.Text);
    }

    /// <summary>Draws a character with its visible part centred at a point.</summary>
    internal void Sign(char sign, Vector2 centre, float size, Color color)
    {
        var glyph = Font.Regular.Find(sign);
        if (glyph.Face is not TrueTypeFace face)
            return;
        const float measuredSize = 100;
        var box = face.Measure(glyph.Number, measuredSize, 0);
        var middle = new Vector2(box.X + box.Width / 2f, -box.Y - box.Height / 2f) / measuredSize * size;
        Letter(new(glyph, sign, size, 0, null, 0), centre - middle, color, PixelsPerUnit);
    }

    private static Rect Around(Vector2 pen, GlyphBox box, float scale) =>
        new(pen.X + box.X * scale, pen.Y - (box.Y + box.Height) * scale, box.Width * scale, box.Height * scale);

    /// <summary>Converts the area to whole pixels if the node is upright.</summary>
    private Rect Place(Rect area)
    {
        if (!_isUpright)
            return area;
        var low = Vector2.Transform(new(area.X, area.Y), _toPixels);
        var high = Vector2.Transform(new(area.Right, area.Top), _toPixels);
        return Rect.FromEdges(MathF.Round(low.X), MathF.Round(low.Y), MathF.Round(high.X), MathF.Round(high.Y));
    }
}
