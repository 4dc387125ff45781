using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>
/// The ground of a painted map: silk, washes of green and blue on higher ground, water with lines along its shores, and pale roads.
/// </summary>
internal sealed class InkGround(Land land)
{
    /// <summary>Within about this distance of the edge, the colours fade to bare silk.</summary>
    private const float FadeWidth = 26;
    private const int SamplesPerSide = (int)Land.Size + 1;

    private static readonly Color s_silk = Grain.Rgb(0xE7DABB);
    private static readonly Color s_meadow = Grain.Rgb(0xC9C795);
    private static readonly Color s_hill = Grain.Rgb(0x8FAE8C);
    private static readonly Color s_mountain = Grain.Rgb(0x6C94A0);
    private static readonly Color s_road = Grain.Rgb(0xF0E4C6);
    private static readonly Color s_shallow = Grain.Rgb(0xBFD3CA);
    private static readonly Color s_deep = Grain.Rgb(0x8DB4B8);
    private static readonly Color s_ink = Grain.Rgb(0x3A4644);

    /// <summary>How much roads and open places cover the ground, sampled every metre.</summary>
    private readonly float[] _openness = new float[SamplesPerSide * SamplesPerSide];

    public SKColor[] Paint(int side)
    {
        Parallel.For(0, SamplesPerSide, z =>
        {
            for (int x = 0; x < SamplesPerSide; x++)
                _openness[z * SamplesPerSide + x] = land.Openness(new(x - SamplesPerSide / 2, z - SamplesPerSide / 2));
        });
        var pixels = new SKColor[side * side];
        Parallel.For(0, side, row =>
        {
            for (int column = 0; column < side; column++)
                pixels[row * side + column] = ToPixel(At(Land.PositionOf(column, side - 1 - row, side)));
        });
        return pixels;
    }

    private static float Cloud(Vector2 position, float width, float seed) =>
        Curves.Noise(new(position / width, seed)) * 0.65f + Curves.Noise(new(position / width * 2.3f, seed + 7)) * 0.35f;

    private float OpennessAt(Vector2 position)
    {
        float x = Math.Clamp(position.X + SamplesPerSide / 2, 0, SamplesPerSide - 1.01f),
            z = Math.Clamp(position.Y + SamplesPerSide / 2, 0, SamplesPerSide - 1.01f);
        int index = (int)z * SamplesPerSide + (int)x;
        return float.Lerp(float.Lerp(_openness[index], _openness[index + 1], x % 1),
            float.Lerp(_openness[index + SamplesPerSide], _openness[index + SamplesPerSide + 1], x % 1), z % 1);
    }

    private Color At(Vector2 position)
    {
        float height = land.Height(position), above = height - land.Water;
        // The strength of the colour varies like that of a brush.
        float wash = 0.5f + 0.5f * Cloud(position, 34, 3);
        var painted = above < 0 ? Water(position, -above) : Ground(position, above, wash);

        float inside = Land.Size / 2 - Math.Max(MathF.Abs(position.X), MathF.Abs(position.Y)) + 9 * Cloud(position, 22, 8);
        var color = Color.Lerp(s_silk, painted, Curves.Smooth(2, FadeWidth, inside));
        float weave = 0.985f + 0.03f * Curves.Noise(new(position.X * 1.9f, position.Y * 0.35f, 1))
            + 0.02f * Curves.Noise(new(position.X * 0.3f, position.Y * 2.1f, 2));
        return color.Bright(weave);
    }

    private Color Ground(Vector2 position, float above, float wash)
    {
        float east = land.Height(position + 2 * Vector2.UnitX) - land.Height(position - 2 * Vector2.UnitX),
            north = land.Height(position + 2 * Vector2.UnitY) - land.Height(position - 2 * Vector2.UnitY);
        var color = Color.Lerp(s_silk, s_meadow, 0.45f + 0.5f * wash);
        color = Color.Lerp(color, s_hill, Curves.Smooth(5, 24, above) * (0.55f + 0.4f * wash));
        color = Color.Lerp(color, s_mountain, Curves.Smooth(24, 60, above) * 0.7f);
        // Light comes from the north-west; slopes that face away are shaded with thin ink.
        float shade = Math.Clamp((-east + north) * 0.07f, -0.25f, 0.5f);
        color = shade > 0 ? Color.Lerp(color, s_ink, shade * 0.7f) : Color.Lerp(color, s_silk, -shade);

        float openness = OpennessAt(position);
        color = Color.Lerp(color, s_road, openness * 0.92f);
        color = Color.Lerp(color, s_ink, 0.34f * Curves.Bump(0.42f, 0.4f, openness) * (0.6f + 0.4f * wash));
        // Without the slope, the shoreline would be far wider on flat banks than on steep ones.
        float shoreDistance = 4 * above / (0.2f + MathF.Abs(east) + MathF.Abs(north));
        return Color.Lerp(color, s_ink, 0.7f * (1 - Curves.Smooth(0.4f, 1.1f, shoreDistance)));
    }

    private static Color Water(Vector2 position, float depth)
    {
        var color = Color.Lerp(s_shallow, s_deep, Curves.Smooth(0.3f, 3, depth));
        // Thin lines follow the shore; in deep water there are only traces of waves.
        float lines = Curves.Bump(0.5f, 0.16f, (depth * 1.5f + 0.25f * Cloud(position, 9, 5)) % 1) * (1 - Curves.Smooth(0.8f, 2.2f, depth));
        float waves =
            Curves.Smooth(0.62f, 0.8f, MathF.Sin(position.Y * 1.9f + 2.6f * Cloud(position, 14, 6))
                * (0.5f + 0.8f * Cloud(position, 12, 9)))
                * Curves.Smooth(1.2f, 2.4f, depth);
        return Color.Lerp(color, s_ink, 0.22f * lines + 0.2f * waves);
    }

    private static SKColor ToPixel(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B));

    private static byte ToByte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255);
}
