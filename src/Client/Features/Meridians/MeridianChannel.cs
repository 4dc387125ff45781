using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.Features;

/// <summary>
/// The channel of a meridian: a thread of light through its points, which glows where they are open. Sparks run along it,
/// and motes rise around it.
/// </summary>
public sealed class MeridianChannel : RawImage
{
    private const int Steps = 12;
    private const float Speed = 1.8f;
    private const float DarkWidth = 12;
    private const float LightWidth = 40;
    private const int Motes = 26;

    private readonly List<Strand> _strands = [];
    private double _time;

    /// <summary>A piece of the thread.</summary>
    private sealed class Strand(Vector2[] points)
    {
        public Vector2[] Points => points;
        public bool IsOpen;

        /// <summary>The part that glows; it grows when the piece opens.</summary>
        public float Light;
    }

    /// <summary>
    /// Leads the thread through points, given from the middle of the node. The pieces between them are numbered in order.
    /// </summary>
    public void Thread(IReadOnlyList<Vector2> points)
    {
        _strands.Clear();
        for (int i = 1; i < points.Count; i++)
        {
            Vector2 before = points[Math.Max(0, i - 2)], from = points[i - 1], to = points[i],
                after = points[Math.Min(points.Count - 1, i + 1)];
            _strands.Add(new([.. Enumerable.Range(0, Steps + 1).Select(step => Curve(before, from, to, after, step / (float)Steps))]));
        }
    }

    /// <summary>Adds a piece that leads away from the thread, and gives its number.</summary>
    public int Branch(Vector2 from, Vector2 to)
    {
        _strands.Add(new([from, to]));
        return _strands.Count - 1;
    }

    /// <param name="atOnce">Doesn't let it grow: it was open before.</param>
    public void Open(int strand, bool isOpen, bool atOnce)
    {
        _strands[strand].IsOpen = isOpen;
        if (atOnce || !isOpen)
            _strands[strand].Light = isOpen ? 1 : 0;
    }

    protected override void Draw(Brush brush, Rect area)
    {
        double now = World.Current.Clock.RealTime;
        float passed = (float)Math.Min(0.1, now - _time);
        _time = now;
        DrawMotes(brush, area, (float)now);
        foreach (Strand strand in _strands)
        {
            DrawLine(brush, area.Centre, strand.Points, 1, DarkWidth, Palette.Jade with { A = 0.34f });
            if (strand.IsOpen)
                strand.Light = Math.Min(1, strand.Light + (passed * Speed));
            if (strand.Light > 0)
                DrawLine(brush, area.Centre, strand.Points, strand.Light, LightWidth, Palette.GoldLight);
        }
        for (int i = 0; i < _strands.Count; i++)
        {
            if (_strands[i].Light >= 1)
                DrawSpark(brush, area.Centre, _strands[i].Points, (((float)now * 0.55f) + (i * 0.37f)) % 1);
        }

        // It never stands still.
        brush.PaintAgain();
    }

    /// <summary>A smooth curve between the two middle ones of four points.</summary>
    private static Vector2 Curve(Vector2 before, Vector2 from, Vector2 to, Vector2 after, float t) =>
        0.5f * ((2 * from) + ((to - before) * t) + (((2 * before) - (5 * from) + (4 * to) - after) * t * t)
            + (((3 * from) - before - (3 * to) + after) * t * t * t));

    private static Vector2 Side(Vector2[] points, int i)
    {
        Vector2 along = Vector2.Normalize(points[Math.Min(points.Length - 1, i + 1)] - points[Math.Max(0, i - 1)]);
        return new(-along.Y, along.X);
    }

    /// <param name="part">How much of it, from its beginning.</param>
    private void DrawLine(Brush brush, Vector2 centre, Vector2[] points, float part, float width, Color color)
    {
        Span<WidgetPoint> corners = stackalloc WidgetPoint[4];
        float pieces = part * (points.Length - 1);
        for (int i = 0; i < pieces; i++)
        {
            float end = Math.Min(1, pieces - i);
            Vector2 from = centre + points[i], to = centre + Vector2.Lerp(points[i], points[i + 1], end);
            Vector2 first = Side(points, i) * width / 2, second = Side(points, i + 1) * width / 2;
            (corners[0], corners[1]) = (new(from - first, new(0, 0)), new(to - second, new(1, 0)));
            (corners[2], corners[3]) = (new(to + second, new(1, 1)), new(from + first, new(0, 1)));
            brush.Picture(Texture.OrNull(), corners, color);
        }
    }

    private static void DrawSpark(Brush brush, Vector2 centre, Vector2[] points, float place)
    {
        float at = place * (points.Length - 1);
        int i = Math.Min((int)at, points.Length - 2);
        float fade = MathF.Sin(place * MathF.PI);
        Glow(brush, centre + Vector2.Lerp(points[i], points[i + 1], at - i), 1.6f, Palette.Paper with { A = 0.95f * fade }, 7);
    }

    /// <summary>Each mote has a way of its own, always the same.</summary>
    private static void DrawMotes(Brush brush, Rect area, float time)
    {
        for (int i = 0; i < Motes; i++)
        {
            float seed = i * 0.618f % 1, rise = ((time * (0.03f + (0.03f * seed))) + (i * 0.381f)) % 1;
            float x = area.X + (area.Width * (0.12f + (0.76f * (i * 0.754f % 1)))) + (9 * MathF.Sin((time * 0.7f) + i));
            Glow(brush, new(x, area.Y + (area.Height * rise)), 0.8f + seed,
                Palette.GoldLight with { A = 0.5f * MathF.Sin(rise * MathF.PI) }, 4);
        }
    }

    private static void Glow(Brush brush, Vector2 place, float radius, Color color, float softness) =>
        brush.Box(new(place.X - radius, place.Y - radius, radius * 2, radius * 2), radius, color, softness: softness);
}
