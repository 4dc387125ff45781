/*
 * Builds the shapes of small props and lists them by name, each with the clearance it asks for. A
 * Prop receives one of the builder methods, which adds leaves, sheets, tubes and boxes to the
 * Solid passed to it. The builders share no state, so the order in which they run doesn't matter.
 * Entries here set no Blocks or Decks, unlike those in Furniture and Houses that do.
 */
using System.Numerics;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Props that players search for, gather or use.</summary>
internal static class Finds
{
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Hearthleaf"] = new(Hearthleaf) { Clearance = 0.8f },
        ["LanternPiece"] = new(LanternPiece) { Clearance = 0.6f },
        ["RiverLantern"] = new(RiverLantern) { Clearance = 0.6f },
        ["Grindstone"] = new(Grindstone) { Clearance = 1.2f },
    };

    /// <summary>Young leaves around a spray of blossom, which shows from afar.</summary>
    private static void Hearthleaf(Solid solid)
    {
        for (int i = 0; i < 7; i++)
        {
            // Steps of 2.4 radians, about 137.5 degrees, spread the leaves without lining them up:
            // the first four point to 0, 137.5, 275 and 52.5 degrees.
            var (sine, cosine) = MathF.SinCos(i * 2.4f);
            var foot = new Vector3(cosine, 0, sine) * 0.22f;
            solid.Leaf(foot + new Vector3(0, 0.42f, 0),
                new Vector3(-sine, 0, cosine) * 0.42f, new Vector3(cosine * 0.25f, 0.45f, sine * 0.25f), LeafPicture.Fern,
                Rgb(0xA8C858).Bright(0.9f + (0.03f * i)), foot - (Vector3.UnitY * 2));
        }
        // Two upright pictures cross at a quarter turn, so the blossom doesn't vanish when one is
        // seen edge-on.
        foreach (float angle in (ReadOnlySpan<float>)[0, 1.57f])
        {
            var (sine, cosine) = MathF.SinCos(angle);
            solid.Leaf(new(0, 0.95f, 0), new Vector3(cosine, 0, sine) * 0.3f, new(0, 0.3f, 0),
                LeafPicture.Blossom, Rgb(0xFFE08A), -Vector3.UnitY);
        }
    }

    /// <summary>Torn paper on a bent frame.</summary>
    private static void LanternPiece(Solid solid)
    {
        // v runs along the lantern from x = -0.36 to 0.36, with a radius of 0.16 at the ends and
        // 0.4 in the middle. u sweeps 3.9 radians, about 223 degrees, which leaves the paper open.
        Vector3 Paper(float u, float v)
        {
            var (sine, cosine) = MathF.SinCos((u * 3.9f) - 0.4f);
            float radius = 0.16f + (0.24f * MathF.Sin(v * MathF.PI));
            return new(0.72f * (v - 0.5f), 0.26f + (cosine * radius), sine * radius);
        }
        solid.Sheet(Paper, 10, 6, Strip.Plain, Tones.Paper, new(1, 0.6f));
        // Running u backwards turns this sheet to face the other way, and the slight shrinking
        // keeps it apart from the first one.
        solid.Sheet((u, v) => Paper(1 - u, v) * 0.98f, 10, 6, Strip.Plain, Tones.Paper.Bright(0.8f), new(1, 0.6f));
        foreach (float x in (ReadOnlySpan<float>)[-0.38f, 0.38f])
            solid.Tube([(new(x, 0.26f, 0), 0.18f), (new(x * 1.12f, 0.26f, 0), 0.18f)], 10, Strip.Plain, Tones.Gold);
        solid.Tube([(new(0.3f, 0.02f, 0.3f), 0.03f), (new(0.9f, 0.06f, 0.5f), 0.02f)], 4, Strip.Planks, Tones.Oak);
    }

    private static void RiverLantern(Solid solid)
    {
        solid.At(0, -0.6f, 0, () => solid.Post(0.07f, 3, Strip.Planks, Tones.Oak, 6));
        solid.At(0.22f, 2.25f, 0, () => solid.Box(0.8f, 0.08f, 0.08f, Strip.Planks, Tones.Oak, hasBottom: true));
        solid.At(0.5f, 1.45f, 0, () => Market.Lantern(solid));
    }

    private static void Grindstone(Solid solid)
    {
        solid.At(0, 0.05f, 0, () => solid.Box(1.3f, 0.16f, 0.7f, Strip.Planks, Tones.Oak));
        foreach (float side in (ReadOnlySpan<float>)[-0.26f, 0.26f])
            solid.At(0, 0.2f, side, () => solid.Box(0.16f, 0.72f, 0.1f, Strip.Planks, Tones.Oak, taper: 0.03f));
        var stone = Tones.Stone.Bright(0.66f);
        solid.Tube([(new(0, 0.82f, -0.13f), 0.46f), (new(0, 0.82f, 0.13f), 0.46f)], 18, Strip.Plain, stone.Bright(0.75f));
        // Each flat face is drawn twice, with opposite turns, so one copy faces each way. At v = 0
        // the sheet shrinks to the centre.
        foreach (float side in (ReadOnlySpan<float>)[-0.13f, 0.13f])
            foreach (float turn in (ReadOnlySpan<float>)[-MathF.Tau, MathF.Tau])
                solid.Sheet((u, v) => new(0.46f * v * MathF.Cos(u * turn), 0.82f + (0.46f * v * MathF.Sin(u * turn)), side), 18, 1,
                    Strip.Plain, stone, new(1, 0.4f));
        // The first two points share a place, so the radius growing from 0 to 0.1 closes the front
        // end with a flat disc.
        solid.Tube([(new(0, 0.82f, -0.18f), 0), (new(0, 0.82f, -0.18f), 0.1f), (new(0, 0.82f, 0.18f), 0.1f)], 10, Strip.Plain,
            Tones.DarkOak);
        solid.Tube([(new(0, 0.82f, -0.42f), 0.04f), (new(0, 0.82f, 0.5f), 0.04f)], 6, Strip.Plain, Tones.DarkOak);
        solid.Tube([(new(0, 0.82f, 0.48f), 0.035f), (new(0.26f, 0.98f, 0.48f), 0.035f)], 5, Strip.Plain, Tones.DarkOak);
    }
}
