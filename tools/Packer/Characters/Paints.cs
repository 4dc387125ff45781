using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Ways of painting cloth, skin and metal.</summary>
public static class Paints
{
    public static readonly Color Skin = Hex(0xF0C6A2);
    public static readonly Color FairSkin = Hex(0xF7D7BC);
    public static readonly Color TannedSkin = Hex(0xDBA67C);
    public static readonly Color Gold = Hex(0xC4A062);
    public static readonly Color Steel = Hex(0xA9B4BD);
    public static readonly Color Ink = Hex(0x2A2B33);
    public static readonly Color Leather = Hex(0x6B4630);

    public static Color Hex(int rgb) => Color.FromBytes((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, 255);

    public static Color Mix(Color from, Color to, float t) => Color.Lerp(from, to, Math.Clamp(t, 0, 1));

    public static Color Times(this Color color, float factor) => new(color.R * factor, color.G * factor, color.B * factor, color.A);

    /// <summary>Cloth that is lighter where it faces upwards, with soft brush strokes along it.</summary>
    public static Paint Cloth(Color color, float strokes = 0.05f) => spot => color.Times(1 + strokes * Brush(spot) + 0.05f * spot.Normal.Y);

    public static Paint Plain(Color color) => _ => color;

    /// <summary>Rows of small plates laced together.</summary>
    public static Paint Scales(Color plate, Color lace, int around, int rows) => spot =>
    {
        float row = spot.V * rows, column = spot.U * around + (MathF.Floor(row) % 2 == 0 ? 0 : 0.5f),
            x = column - MathF.Floor(column) - 0.5f, y = row - MathF.Floor(row);
        float edge = Math.Min(0.5f - MathF.Abs(x) - 0.06f, 1 - 0.5f * x * x * 4 * 0.5f - y);
        var shine = plate.Times(0.75f + 0.5f * Curves.Smooth(0.9f, 0.2f, y) + 0.1f * Brush(spot));
        return Mix(plate.Times(0.42f),
            Mix(shine, lace, Edge(0.07f - new Vector2(x, (y - 0.22f) * 0.8f).Length(), 0.04f)), Edge(edge, 0.07f));
    };

    /// <summary>A brush drawing of hills in mist, growing up from the end of the patch.</summary>
    public static Paint Hills(this Paint paint, Color ink, float height = 0.4f) => spot =>
    {
        var color = paint(spot);
        for (int range = 0; range < 3; range++)
        {
            float angle = spot.U * MathF.Tau, crest = 1 - height * (1 - range * 0.28f) * (0.62f
                + 0.38f * Curves.Noise(new(MathF.Cos(angle) * (2.2f + range), MathF.Sin(angle) * (2.2f + range), range * 7.3f))
                + 0.1f * Curves.Noise(new(MathF.Cos(angle) * 11, MathF.Sin(angle) * 11, range)));
            color = Mix(color, ink, Edge(spot.V - crest, 0.008f) * (0.25f + 0.2f * range) * Curves.Smooth(crest + 0.32f, crest, spot.V));
        }

        return color;
    };

    /// <summary>Adds a border along both open edges of a patch.</summary>
    public static Paint Hem(this Paint paint, Color color, float width = 0.03f) =>
        spot => Mix(paint(spot), color, Edge(width - Math.Min(spot.U, 1 - spot.U)));

    /// <summary>Adds a band across the patch between two v.</summary>
    public static Paint Band(this Paint paint, float from, float to, Color color) => spot =>
        Mix(paint(spot), color.Times(1 + 0.04f * Brush(spot)), Edge(spot.V - from) * Edge(to - spot.V));

    /// <summary>Adds a stripe along the patch, centred at a u.</summary>
    public static Paint Stripe(this Paint paint, float centre, float width, Color color, float from = 0, float to = 1) => spot =>
        Mix(paint(spot), color, Edge(width / 2 - MathF.Abs(spot.U - centre)) * Edge(spot.V - from) * Edge(to - spot.V));

    /// <summary>Fades to another colour along the patch.</summary>
    public static Paint Fade(this Paint paint, Color to, float from, float until, float maxOpacity = 1) => spot =>
        Mix(paint(spot), to, maxOpacity * Curves.Smooth(from, until, spot.V));

    /// <summary>Paints another colour over it, with an opacity from 0 to 1 at each point.</summary>
    public static Paint Over(this Paint paint, Func<Spot, float> opacity, Color color) => spot => Mix(paint(spot), color, opacity(spot));

    /// <summary>An antialiased edge: 0 outside, 1 inside.</summary>
    public static float Edge(float inside, float softness = 0.004f) => Curves.Smooth(-softness, softness, inside);

    /// <summary>The signed distance of a point from a line.</summary>
    public static float LineDistance(Vector2 from, Vector2 to, Vector2 point)
    {
        var direction = Vector2.Normalize(to - from);
        return (point.X - from.X) * direction.Y - (point.Y - from.Y) * direction.X;
    }

    private static float Brush(in Spot spot) =>
        Curves.Noise(spot.Position * new Vector3(38, 7, 38)) * 0.6f + Curves.Noise(spot.Position * new Vector3(14, 4, 14)) * 0.6f;
}
