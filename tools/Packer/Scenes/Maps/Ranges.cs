using System.Numerics;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>A mountain on a map.</summary>
/// <param name="Foot">The centre of its foot.</param>
/// <param name="Width">In metres as drawn on the map, like the height.</param>
/// <param name="Seed">Selects its random shape.</param>
internal readonly record struct Peak(Vector2 Foot, float Width, float Height, int Seed);

/// <summary>Finds positions for the mountains of a map where the ground rises and they hide no roads, open places or water.</summary>
internal sealed class Ranges(Land land)
{
    private const float Spacing = 17;
    private const float MinRise = 7;
    private const float Edge = Land.Size / 2 - 14;

    public IEnumerable<Peak> Find()
    {
        int side = (int)(2 * Edge / Spacing);
        for (int row = 0; row <= side; row++)
            for (int column = 0; column <= side; column++)
            {
                var jitter = new Vector2(Grain.Hash(column, row, 1) + row % 2 * 0.5f, Grain.Hash(column, row, 2)) - new Vector2(0.5f);
                var foot = new Vector2(column, row) * Spacing - new Vector2(Edge) + jitter * Spacing * 0.8f;
                float rise = Rise(foot);
                if (rise < MinRise)
                    continue;
                float size = Math.Min(rise, 46) / 46, random = Grain.Hash(column, row, 3);
                var peak = new Peak(
                    foot, 24 + 26 * size * (0.7f + 0.6f * random), 11 + 30 * size * (0.7f + 0.5f * random), row * 97 + column);
                if (HidesNothing(peak))
                    yield return peak;
            }
    }

    /// <summary>The height of a position above the lowest ground or water around it.</summary>
    private float Rise(Vector2 position)
    {
        float lowest = float.MaxValue;
        for (int i = 0; i < 12; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 12);
            lowest = Math.Min(lowest, land.Height(position + 26 * new Vector2(cosine, sine)));
        }
        return land.Height(position) - Math.Max(lowest, land.Water);
    }

    private bool HidesNothing(Peak peak)
    {
        for (float up = -0.15f; up <= 1.05f; up += 0.2f)
            for (float offset = -0.5f; offset <= 0.5f; offset += 0.25f)
            {
                var position = peak.Foot + new Vector2(offset * peak.Width * (1.05f - 0.8f * Math.Max(up, 0)), up * peak.Height);
                if (land.Openness(position) > 0.02f || land.Height(position) < land.Water + 0.5f)
                    return false;
            }
        return true;
    }
}
