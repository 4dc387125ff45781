/*
 * Computes the atlas pixel by pixel, without any source picture. Paint finds the strip that a row
 * belongs to, turns the pixel into u and v within that strip, and calls the strip's painter. The
 * painters depend on u and v alone and share no state, so each can be changed by itself. They
 * build their patterns from the noise functions of Grain, with whole numbers of tiles, boards or
 * stones across the strip.
 */
using System.Linq;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Paints the texture atlas of props, except for their leaves. Its strips are mostly grey, and vertex colours tint them.</summary>
internal static class CraftPicture
{
    private const int Width = 1024;
    private const int Height = 2048;

    /// <summary>
    /// The entries must be in the order of their Top, and the first must start at 0: Paint takes
    /// the last one that starts at or above a row, and Last throws if there is none.
    /// </summary>
    private static readonly (Strip Strip, Func<float, float, Color> Paint)[] s_strips =
    [
        (Strip.Roof, Roof), (Strip.Planks, Planks), (Strip.Masonry, Masonry), (Strip.Plaster, Plaster), (Strip.Lattice, Lattice),
        (Strip.Frieze, Frieze),
        (Strip.Rock, Rock), (Strip.Bark, Bark), (Strip.Thatch, Thatch), (Strip.Plain, Plain),
    ];

    public static byte[] Paint() => Grain.Paint(Width, Height, (x, y) =>
    {
        var (strip, paint) = s_strips.Last(entry => entry.Strip.Top * Height <= y);
        // Pixels are sampled at their centres, so u stays below 1, and so does v within a strip. A
        // product like (int)(v * courses) thus never reaches courses. The subtraction from 1 turns
        // v upwards, as rows count downwards.
        return paint((x + 0.5f) / Width, 1 - ((y + 0.5f) / Height - strip.Top) / strip.Share);
    });

    // u and v go from 0 to 1 over the strip, v upwards.

    /// <summary>Half-round tiles in columns down the slope.</summary>
    private static Color Roof(float u, float v)
    {
        const int columns = 14, courses = 3;
        float across = u * columns % 1, along = v * courses % 1;
        int column = (int)(u * columns), course = (int)(v * courses);
        // The tile covers 0.34 on either side of the column's middle. Beyond that the root would
        // be of a negative number, so Max makes it 0, which marks the gutter. At across = 0.33 it
        // is 0.87.
        float round = MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow((across - 0.5f) / 0.34f, 2)));
        // The last factor falls with across, so tiles are lit from the left. Gutters get darker
        // towards the lower end of each course.
        float brightness = round > 0 ? 0.55f + 0.4f * round * (1.15f - across * 0.5f) : 0.34f + 0.12f * along;
        brightness *= along < 0.1f ? 0.72f : 1;
        return Grey(brightness * (0.88f + 0.14f * Hash(column, course)) * (0.9f + 0.2f * Cloud(u, v, 16)));
    }

    private static Color Planks(float u, float v)
    {
        const int boards = 4;
        int board = (int)(v * boards);
        float along = v * boards % 1, shift = Hash(board, 3);
        float fibre = Noise(u * 24 + shift * 9, v * 60, 24, 60, board) * 0.5f + Noise(u * 96, v * 120, 96, 120) * 0.5f;
        // Two joints per board, half the width apart and about 2 pixels wide. The shift by board
        // keeps them from lining up.
        bool isJoint = (u + shift) * 2 % 1 < 0.004f;
        float edge = along is < 0.05f or > 0.97f || isJoint ? 0.5f : along > 0.88f ? 1.08f : 1;
        return Grey((0.7f + 0.2f * fibre + 0.08f * Hash(board, 1)) * edge);
    }

    private static Color Masonry(float u, float v)
    {
        const int courses = 6, stones = 8;
        int course = (int)(v * courses);
        float shifted = u * stones + (course % 2) * 0.5f, along = v * courses % 1, across = shifted % 1;
        // Odd courses are shifted by half a stone, so shifted goes up to 8.5. The remainder makes
        // the cut stone at the right edge stone 0 again, the same as at the left edge, so both
        // halves match when the strip repeats.
        int stone = (int)shifted % stones;
        float edgeDistance = Math.Min(Math.Min(across, 1 - across) * 1.7f, Math.Min(along, 1 - along));
        float rough = Cloud(u, v, 24, 4, 5, 10);
        // This is 0 in the mortar and 1 on the stone. The noise moves the border a little, which
        // makes the edges uneven.
        float joint = Modelling.Curves.Smooth(0.02f, 0.09f, edgeDistance + (rough - 0.5f) * 0.05f);
        float lit = along > 0.86f ? 1.1f : along < 0.14f ? 0.9f : 1;
        float brightness = float.Lerp(0.42f, (0.68f + 0.2f * Hash(stone, course)) * lit, joint) * (0.8f + 0.4f * rough);
        return new(brightness, brightness * 0.985f, brightness * 0.95f);
    }

    private static Color Plaster(float u, float v)
    {
        float stain = Cloud(u, v, 12, 5, 9, 4);
        // Splashed and mossy at the foot, streaks below the eaves.
        float foot = Modelling.Curves.Smooth(0.24f, 0, v + (stain - 0.5f) * 0.3f),
            streak = Modelling.Curves.Smooth(0.75f, 1, v) * Noise(u * 90, v * 2, 90, 2);
        float brightness = 0.92f - 0.14f * (1 - stain) - 0.16f * streak;
        return Color.Lerp(new(brightness, brightness * 0.985f, brightness * 0.95f), new(0.52f, 0.5f, 0.42f), foot * 0.6f);
    }

    /// <summary>Windows: a lattice in a frame before warm paper.</summary>
    private static Color Lattice(float u, float v)
    {
        float across = u * 4 % 1;
        bool isFrame = across is < 0.06f or > 0.94f || v is < 0.05f or > 0.95f;
        if (isFrame)
            return new(0.36f, 0.2f, 0.13f);
        // Cells within the frame, 5 across and 8 up. The bars are left out in column 2 of rows 3
        // and 4, which gives a clear pane in the middle.
        float x = (across - 0.06f) / 0.88f * 5, y = (v - 0.05f) / 0.9f * 8;
        bool isBar = x % 1 is < 0.1f or > 0.9f || y % 1 is < 0.1f or > 0.9f;
        bool isMiddle = (int)x == 2 && (int)y is 3 or 4;
        if (isBar && !isMiddle)
            return new(0.42f, 0.25f, 0.16f);
        float glow = 0.9f + 0.1f * Cloud(u, v, 8);
        return new(0.98f * glow, 0.86f * glow, 0.62f * glow);
    }

    /// <summary>Painted brackets below the eaves.</summary>
    private static Color Frieze(float u, float v)
    {
        const int brackets = 8;
        float across = u * brackets % 1, middle = MathF.Abs(across - 0.5f);
        var (green, blue, gold, red) = (Rgb(0x3E7A66), Rgb(0x2F5B7C), Rgb(0xD9A94E), Rgb(0x8E3526));
        if (v is < 0.1f or > 0.9f)
            return gold;
        // The block widens upwards in three steps. At 0.2 from the middle, v = 0.6 is part of it
        // and v = 0.4 is background; at 0.35 it starts above 0.72.
        bool isBlock = middle < 0.12f || v > 0.5f && middle < 0.3f && v < 0.8f || v > 0.72f && middle < 0.42f;
        if (!isBlock)
            return red.Bright(0.45f + 0.3f * v);
        bool isEdge = MathF.Abs(middle - 0.12f) < 0.02f || MathF.Abs(v - 0.5f) < 0.04f || MathF.Abs(v - 0.72f) < 0.04f;
        return isEdge ? gold : (int)(u * brackets) % 2 == 0 ? green : blue;
    }

    private static Color Rock(float u, float v)
    {
        float layers = Noise(u * 10, (v + 0.16f * Cloud(u, v, 6, 2, 3, 3)) * 14, 10, 14, 4), rough = Cloud(u, v, 20, 5, 8, 5);
        var (nearest, next, _) = Stones(u, v, 14, 4, 21);
        // Where the two nearest stones are equally far away, the difference is 0: this is the
        // border between them, and it is darkened to 0.72.
        float crack = Modelling.Curves.Smooth(0, 0.1f, next - nearest);
        float brightness = (0.5f + 0.22f * layers + 0.3f * rough) * (0.72f + 0.28f * crack);
        return new(brightness, brightness * 0.99f, brightness * 0.96f);
    }

    private static Color Bark(float u, float v)
    {
        // The noise is much finer across than upwards, 40 to 3 and 90 to 8, which stretches it
        // into grooves along the trunk.
        float groove = Noise(u * 40, v * 3, 40, 3, 2) * 0.6f + Noise(u * 90, v * 8, 90, 8, 3) * 0.4f;
        return Grey(0.38f + 0.55f * groove);
    }

    private static Color Thatch(float u, float v)
    {
        // Two layers, each darkest at its lower end, with a sharp step where the next one begins.
        float straw = Noise(u * 260, v * 5, 260, 5, 2), layer = v * 2 % 1;
        return Grey((0.5f + 0.42f * straw) * (0.72f + 0.32f * layer));
    }

    /// <summary>
    /// Almost white with faint clouds, so the vertex colour comes through nearly unchanged.
    /// </summary>
    private static Color Plain(float u, float v) => Grey(0.86f + 0.12f * Cloud(u, v, 24, 3, 4, 6));
}
