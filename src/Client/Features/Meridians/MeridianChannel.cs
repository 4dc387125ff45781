using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.Features;

/// <summary>
/// The channel of a meridian: a thread through its points. Where they are open, it glows, and sparks run along it. Motes of light rise
/// around it.
/// </summary>
public sealed class MeridianChannel : RawImage
{
    private const int SegmentsPerCurve = 12;
    private const float LitSharePerSecond = 1.8f;
    private const float DarkWidth = 12;
    private const float LightWidth = 40;
    private const int MoteCount = 26;

    private readonly List<Strand> _strands = [];
    private double _time;

    /// <summary>A thread between two points.</summary>
    private sealed class Strand(Vector2[] points)
    {
        public Vector2[] Points => points;
        public bool IsOpen;

        /// <summary>The share that glows; it grows after the strand has opened.</summary>
        public float LitShare;
    }

    /// <summary>Sets the path through points relative to the node's middle. The strands between them are numbered in order.</summary>
    public void SetPath(IReadOnlyList<Vector2> points)
    {
        _strands.Clear();
        for (int i = 1; i < points.Count; i++)
        {
            Vector2 before = points[Math.Max(0, i - 2)], from = points[i - 1], to = points[i],
                after = points[Math.Min(points.Count - 1, i + 1)];
            _strands.Add(new([.. Enumerable.Range(0, SegmentsPerCurve + 1)
                .Select(step => Curve(before, from, to, after, step / (float)SegmentsPerCurve))]));
        }
    }

    /// <summary>Adds a strand that leads away from the path. Returns its number.</summary>
    public int AddBranch(Vector2 from, Vector2 to)
    {
        _strands.Add(new([from, to]));
        return _strands.Count - 1;
    }

    /// <param name="immediately">Skips the animation: the strand was open before.</param>
    public void Open(int strand, bool isOpen, bool immediately)
    {
        _strands[strand].IsOpen = isOpen;
        if (immediately || !isOpen)
            _strands[strand].LitShare = isOpen ? 1 : 0;
    }

    protected override void Draw(Brush brush, Rect area)
    {
        double now = World.Current.Clock.RealTime;
        float elapsed = (float)Math.Min(0.1, now - _time);
        _time = now;
        DrawMotes(brush, area, (float)now);
        foreach (Strand strand in _strands)
        {
            DrawLine(brush, area.Centre, strand.Points, 1, DarkWidth, Palette.Jade with { A = 0.34f });
            if (strand.IsOpen)
                strand.LitShare = Math.Min(1, strand.LitShare + (elapsed * LitSharePerSecond));
            if (strand.LitShare > 0)
                DrawLine(brush, area.Centre, strand.Points, strand.LitShare, LightWidth, Palette.GoldLight);
        }
        for (int i = 0; i < _strands.Count; i++)
        {
            if (_strands[i].LitShare >= 1)
                DrawSpark(brush, area.Centre, _strands[i].Points, (((float)now * 0.55f) + (i * 0.37f)) % 1);
        }

        // The animation never ends.
        brush.PaintAgain();
    }

    /// <summary>A smooth curve between the two middle ones of four points.</summary>
    private static Vector2 Curve(Vector2 before, Vector2 from, Vector2 to, Vector2 after, float t) =>
        0.5f * ((2 * from) + ((to - before) * t) + (((2 * before) - (5 * from) + (4 * to) - after) * t * t)
            + (((3 * from) - before - (3 * to) + after) * t * t * t));

    private static Vector2 NormalAt(Vector2[] points, int i)
    {
        Vector2 direction = Vector2.Normalize(points[Math.Min(points.Length - 1, i + 1)] - points[Math.Max(0, i - 1)]);
        return new(-direction.Y, direction.X);
    }

    /// <param name="share">How much of the line to draw, from its beginning.</param>
    private void DrawLine(Brush brush, Vector2 centre, Vector2[] points, float share, float width, Color color)
    {
        Span<WidgetPoint> corners = stackalloc WidgetPoint[4];
        float segments = share * (points.Length - 1);
        for (int i = 0; i < segments; i++)
        {
            float end = Math.Min(1, segments - i);
            Vector2 from = centre + points[i], to = centre + Vector2.Lerp(points[i], points[i + 1], end);
            Vector2 first = NormalAt(points, i) * width / 2, second = NormalAt(points, i + 1) * width / 2;
            (corners[0], corners[1]) = (new(from - first, new(0, 0)), new(to - second, new(1, 0)));
            (corners[2], corners[3]) = (new(to + second, new(1, 1)), new(from + first, new(0, 1)));
            brush.Picture(Texture.OrNull(), corners, color);
        }
    }

    private static void DrawSpark(Brush brush, Vector2 centre, Vector2[] points, float progress)
    {
        float at = progress * (points.Length - 1);
        int i = Math.Min((int)at, points.Length - 2);
        float fade = MathF.Sin(progress * MathF.PI);
        Glow(brush, centre + Vector2.Lerp(points[i], points[i + 1], at - i), 1.6f, Palette.Paper with { A = 0.95f * fade }, 7);
    }

    /// <summary>Each mote has its own place and speed.</summary>
    private static void DrawMotes(Brush brush, Rect area, float time)
    {
        for (int i = 0; i < MoteCount; i++)
        {
            float seed = i * 0.618f % 1, rise = ((time * (0.03f + (0.03f * seed))) + (i * 0.381f)) % 1;
            float x = area.X + (area.Width * (0.12f + (0.76f * (i * 0.754f % 1)))) + (9 * MathF.Sin((time * 0.7f) + i));
            Glow(brush, new(x, area.Y + (area.Height * rise)), 0.8f + seed,
                Palette.GoldLight with { A = 0.5f * MathF.Sin(rise * MathF.PI) }, 4);
        }
    }

    private static void Glow(Brush brush, Vector2 position, float radius, Color color, float softness) =>
        brush.Box(new(position.X - radius, position.Y - radius, radius * 2, radius * 2), radius, color, softness: softness);
}
