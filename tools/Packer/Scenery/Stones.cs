/*
 * Builds rocks, a cliff and pebbles out of one shape, a sphere roughened by noise. The table pairs
 * each name with a build action and, except for the pebbles, the ground it blocks. The actions all
 * end in Boulder, which adds one sheet to the Solid.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Packer.Modelling;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

internal static class Stones
{
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Rock"] = new(solid => Boulder(solid, Vector3.Zero, new(1.5f, 1.2f, 1.2f), 3)) { Blocks = [new(0, 0, 2.4f, 2)] },
        ["RockPile"] = new(Pile) { Blocks = [new(0, 0, 3.6f, 3)] },
        ["RockTall"] = new(solid => Boulder(solid, Vector3.Zero, new(1.7f, 4, 1.5f), 11)) { Blocks = [new(0, 0, 2.8f, 2.6f)] },
        ["Cliff"] = new(Cliff) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 9, 6)] },
        ["Pebbles"] = new(Pebbles) { Size = StaticUnitType.Small },
    };

    private static void Boulder(Solid solid, Vector3 centre, Vector3 size, int seed)
    {
        Vector3 Point(float u, float v)
        {
            var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
            var (ring, up) = MathF.SinCos((1 - v) * MathF.PI);
            var direction = new Vector3(cosine * ring, up, sine * ring);
            // Noise is read at the direction, not at u and v, so the edges at u = 0 and u = 1 meet
            // and each pole stays one point. The seed only shifts where it is read.
            float rough = Curves.Noise(direction * 1.3f + new Vector3(seed)) * 0.34f
                + Curves.Noise(direction * 3.1f + new Vector3(seed)) * 0.14f;
            return centre + direction * size * (1 + rough) + new Vector3(0, size.Y * 0.25f, 0);
        }
        solid.Sheet(Point, 10, 7, Strip.Rock, Rgb(0x969894), new(size.X * 4, 3), smooth: false);
    }

    private static void Pile(Solid solid)
    {
        Boulder(solid, Vector3.Zero, new(1.3f, 1.5f, 1.1f), 5);
        Boulder(solid, new(1.5f, 0, 0.4f), new(0.9f, 0.8f, 0.9f), 6);
        Boulder(solid, new(-1.1f, 0, -0.7f), new(0.7f, 0.5f, 0.8f), 9);
    }

    private static void Cliff(Solid solid)
    {
        Boulder(solid, new(-1.5f, -1, 0), new(3.4f, 6.5f, 2.8f), 21);
        Boulder(solid, new(2.6f, -1, 0.6f), new(2.6f, 4.2f, 2.4f), 25);
        Boulder(solid, new(0.6f, -1, -2), new(2.2f, 2.4f, 1.8f), 28);
    }

    private static void Pebbles(Solid solid)
    {
        // The distance from the centre is 0.2 * i, so pebble 0 lies in the middle and pebble 5 one
        // metre out, each 2.4 radians further round.
        for (int i = 0; i < 6; i++)
            Boulder(solid, new(MathF.Cos(i * 2.4f) * 0.4f * i / 2, -0.05f, MathF.Sin(i * 2.4f) * 0.4f * i / 2),
                new Vector3(0.32f, 0.2f, 0.26f) * (0.6f + 0.5f * solid.Random.NextSingle()), i);
    }
}
