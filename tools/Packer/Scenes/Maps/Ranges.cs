using System.Numerics;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>A mountain on a map.</summary>
/// <param name="Foot">The middle of its foot.</param>
/// <param name="Width">In metres, like the height to which it is drawn.</param>
/// <param name="Seed">No two look the same.</param>
internal readonly record struct Peak(Vector2 Foot, float Width, float Height, int Seed);

/// <summary>Finds where a map may have mountains: on steep, high ground, and nowhere in front of a place where people go.</summary>
internal sealed class Ranges(Land land)
{
    private const float Step = 17;
    private const float LeastRise = 7;
    private const float Edge = Land.Size / 2 - 14;

    public IEnumerable<Peak> Find()
    {
        int side = (int)(2 * Edge / Step);
        for (int row = 0; row <= side; row++)
            for (int column = 0; column <= side; column++)
            {
                var jitter = new Vector2(Grain.Hash(column, row, 1) + row % 2 * 0.5f, Grain.Hash(column, row, 2)) - new Vector2(0.5f);
                var foot = new Vector2(column, row) * Step - new Vector2(Edge) + jitter * Step * 0.8f;
                float rise = Rise(foot);
                if (rise < LeastRise)
                    continue;
                float size = Math.Min(rise, 46) / 46, own = Grain.Hash(column, row, 3);
                var peak = new Peak(foot, 24 + 26 * size * (0.7f + 0.6f * own), 11 + 30 * size * (0.7f + 0.5f * own), row * 97 + column);
                if (IsWild(peak))
                    yield return peak;
            }
    }

    /// <summary>How much higher a place is than the lowest ground around it.</summary>
    private float Rise(Vector2 place)
    {
        float lowest = float.MaxValue;
        for (int i = 0; i < 12; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 12);
            lowest = Math.Min(lowest, land.Height(place + 26 * new Vector2(cosine, sine)));
        }
        return land.Height(place) - Math.Max(lowest, land.Water);
    }

    private bool IsWild(Peak peak)
    {
        for (float up = -0.15f; up <= 1.05f; up += 0.2f)
            for (float aside = -0.5f; aside <= 0.5f; aside += 0.25f)
            {
                var place = peak.Foot + new Vector2(aside * peak.Width * (1.05f - 0.8f * Math.Max(up, 0)), up * peak.Height);
                if (land.Openness(place) > 0.02f || land.Height(place) < land.Water + 0.5f)
                    return false;
            }
        return true;
    }
}
