/*
 * Fills a table of temple props, each a build action on a Solid with the ground it blocks. The two
 * halls come from Raised, which sets a TimberHouse on a platform and gives the heights of platform
 * and stairs as decks. The pagoda stacks a TimberHouse too, while the pavilion, the burner and the
 * lion are put together from simple solids. Nested At calls add up, so numbers inside a callback
 * count from the spot that At was given.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Temples and what belongs to them.</summary>
internal static class Temples
{
    private const float PlatformHeight = 1.5f;
    private const float StairsDepth = 3.6f;

    private static readonly Color s_bronze = Rgb(0x8C7A4E);

    public static readonly Dictionary<string, Prop> All = new()
    {
        ["TempleHall"] = Raised(new(16, 9.5f, 3.9f) { Storeys = 2, Front = Front.Hall, Frame = Tones.Lacquer, Walls = Rgb(0xD9A05A),
            Tiles = Tones.GoldTiles, Lift = 1.3f }, 23, 16),
        ["TempleSide"] = Raised(
            new(11, 7, 3.3f) { Front = Front.Hall, Frame = Tones.Lacquer, Walls = Rgb(0xE0B070), Tiles = Tones.GreyTiles, Lift = 0.9f },
            14.5f, 10),
        ["Pagoda"] = new(Pagoda) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 11, 11)], Clearance = 8 },
        ["BellPavilion"] = new(BellPavilion) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 5, 5)] },
        ["IncenseBurner"] = new(IncenseBurner) { Blocks = [new(0, 0, 1.8f, 1.8f)], Clearance = 2 },
        ["StoneLion"] = new(Lion) { Blocks = [new(0, 0, 1.4f, 1.8f)], Clearance = 1.5f },
    };

    /// <summary>A hall on a platform with stairs in front.</summary>
    private static Prop Raised(TimberHouse hall, float width, float depth) => new(solid =>
    {
        // At sets the base of a box, so this one starts 3 below the ground and its top comes out
        // at PlatformHeight.
        solid.At(0, -3, 0, () => solid.Box(width, PlatformHeight + 3, depth, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        const int steps = 8;
        for (int step = 0; step < steps; step++)
        {
            // Step 0 has 1/8: its top is at 0.19 and its centre 3.375 in front of the platform.
            // Step 7 has 1: its top is at 1.5 and its centre 0.225 in front. Each box is 0.45
            // deep, so they join without gaps.
            float fraction = (step + 1f) / steps;
            solid.At(0, -1, -depth / 2 - StairsDepth * (1 - fraction + 0.5f / steps),
                () => solid.Box(5.4f, PlatformHeight * fraction + 1, StairsDepth / steps, Strip.Plain, Tones.Stone.Bright(1.05f)));
        }
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            // Runs from 3.1 to width / 2 - 0.1 on either side; a width of 23 gives a centre of
            // 7.25 and a length of 8.3. The gap between the two clears the stairs, which reach 2.7
            // from the middle.
            solid.At(side * (width / 4 + 1.5f), PlatformHeight, 0.3f - depth / 2,
                () => TimberHouse.Railing(solid, width / 2 - 3.2f, Tones.Stone.Bright(1.08f)));
            // The turn lays this railing along z. The back edge gets none.
            solid.At(new(side * (width / 2 - 0.3f), PlatformHeight, 0), 90,
                () => TimberHouse.Railing(solid, depth - 0.6f, Tones.Stone.Bright(1.08f)));
        }
        // BuildStoreys is called instead of Build because the platform replaces the plinth. The
        // shift of 0.6 leaves more room in front for the posts and appears again in Blocks, so
        // change both together.
        solid.At(0, PlatformHeight, 0.6f, () =>
        {
            hall.BuildStoreys(solid);
            // An even count keeps the middle open: for a hall 16 wide the posts stand 3.52 apart,
            // the inner two 1.76 from the axis of the stairs.
            TimberHouse.Posts(solid, hall.Width + 1.6f, hall.Depth / 2 + 1, 6, hall.Height, Tones.Lacquer, 0.22f);
        });
    })
    {
        // Only the hall blocks, not the platform around it. The second deck treats the steps as a
        // ramp: 1.5 high at the platform's edge, 0.75 halfway and 0 at the foot. Its width of 5.4
        // has to match the step boxes.
        Size = StaticUnitType.Large,
        Blocks = [new(0, 0.6f, hall.Width + 0.6f, hall.Depth + 0.6f)],
        Clearance = width / 2 + 2,
        Decks = [new(new(0, 0, width, depth), (_, _) => PlatformHeight), new(new(0, -depth / 2 - StairsDepth / 2, 5.4f, StairsDepth),
            (_, z) => PlatformHeight * Math.Clamp(1 + (z + depth / 2) / StairsDepth, 0, 1))],
    };

    private static void Pagoda(Solid solid)
    {
        solid.At(0, -2, 0, () => solid.Box(11, 3.1f, 11, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        // Each storey starts 3.25 above the last (2.7 + 0.55) and is 0.84 narrower, so the sixth
        // starts 16.25 above the base and is 3.2 wide.
        solid.At(0, 1.1f, 0, () => new TimberHouse(7.4f, 7.4f, 2.7f) { Storeys = 6, StepBack = 0.42f, Frame = Tones.Lacquer,
            Tiles = Tones.GreenTiles, Lift = 0.9f }.BuildStoreys(solid));
        // This height is a plain number that does not follow from the house. Changing the base,
        // the storeys or their height means setting it anew.
        solid.At(0, 22.4f, 0, () => solid.Tube(
            [(Vector3.Zero, 0.3f), (new(0, 0.7f, 0), 0.42f), (new(0, 0.9f, 0), 0.16f), (new(0, 1.6f, 0), 0.3f), (new(0, 1.8f, 0), 0.12f),
                (new(0, 2.4f, 0), 0.2f), (new(0, 3.6f, 0), 0.02f)], 8, Strip.Plain, Tones.Gold));
    }

    private static void BellPavilion(Solid solid)
    {
        solid.At(0, -2, 0, () => solid.Box(5, 2.5f, 5, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        // Each quarter turn adds one corner post and the beam from it to the next corner, so four
        // passes close the square. The posts end at 0.5 + 3.4 = 3.9, where the roof is placed.
        foreach (int side in (ReadOnlySpan<int>)[0, 90, 180, 270])
            solid.At(new(0, 0.5f, 0), side, () =>
            {
                solid.At(-1.9f, 0, -1.9f, () => solid.Post(0.2f, 3.4f, Strip.Plain, Tones.Lacquer));
                solid.At(0, 3, -1.9f, () => solid.Box(3.8f, 0.36f, 0.2f, Strip.Frieze, Color.White, hasBottom: true));
            });
        solid.At(0, 3.9f, 0, () => new Roof(6.6f, 6.6f, 2.6f, 0) { Lift = 1, Color = Tones.GreyTiles }.Build(solid));
        // Heights count from the ground here, so the rim hangs 0.7 above the base's top at 0.5.
        // The last two points form the thin rod that holds the bell.
        solid.Tube([(new(0, 1.2f, 0), 0.95f), (new(0, 1.35f, 0), 0.86f), (new(0, 2.3f, 0), 0.74f), (new(0, 2.8f, 0), 0.5f),
            (new(0, 2.95f, 0), 0.1f), (new(0, 3.7f, 0), 0.07f)], 14, Strip.Plain, s_bronze);
    }

    private static void IncenseBurner(Solid solid)
    {
        solid.At(0, -0.3f, 0, () => solid.Box(1.9f, 0.55f, 1.9f, Strip.Plain, Tones.Stone, taper: 0.1f));
        for (int i = 0; i < 3; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 3);
            // The legs start 0.05 inside the base, whose top is at 0.25, and lean inwards to end
            // within the bowl.
            solid.Tube([(new(cosine * 0.6f, 0.2f, sine * 0.6f), 0.09f), (new(cosine * 0.45f, 0.85f, sine * 0.45f), 0.15f)], 6,
                Strip.Plain, s_bronze);
        }
        solid.Tube([(new(0, 0.7f, 0), 0.35f), (new(0, 0.9f, 0), 0.68f), (new(0, 1.3f, 0), 0.78f), (new(0, 1.45f, 0), 0.88f),
            (new(0, 1.52f, 0), 0.84f)], 12, Strip.Plain, s_bronze, closed: false);
        // Fills the bowl, which is left open. The radius of 0.8 stays inside the bowl's wall,
        // about 0.85 from the axis at this height.
        solid.At(0, 1.4f, 0, () => solid.Tube([(Vector3.Zero, 0.8f), (new(0, 0.02f, 0), 0.78f)], 12, Strip.Thatch, Rgb(0xB9AE9A)));
        // The root of i spreads the sticks evenly over the area, from the centre to 0.34 out. They
        // start 0.02 below the disc's top and lean outwards slightly.
        for (int i = 0; i < 9; i++)
            solid.Tube([(new(MathF.Cos(i * 2.4f) * 0.12f * MathF.Sqrt(i), 1.4f, MathF.Sin(i * 2.4f) * 0.12f * MathF.Sqrt(i)), 0.014f),
                (new(MathF.Cos(i * 2.4f) * 0.13f * MathF.Sqrt(i), 2, MathF.Sin(i * 2.4f) * 0.13f * MathF.Sqrt(i)), 0.012f)],
                4, Strip.Plain, Rgb(0xA5402E));
    }

    /// <summary>A guardian on its plinth, with a broad face between curls and a paw on a ball. It looks to −z.</summary>
    private static void Lion(Solid solid)
    {
        var stone = Tones.Stone.Bright(1.04f);
        // Adds an ellipsoid: u runs around it and v from its lowest point to its highest. A light
        // below 1 darkens the stone.
        void Ball(Vector3 centre, Vector3 radii, int columns = 8, int rows = 5, float light = 1) => solid.Sheet((u, v) =>
        {
            var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
            var (ring, up) = MathF.SinCos((1 - v) * MathF.PI);
            return centre + new Vector3(cosine * ring, up, sine * ring) * radii;
        }, columns, rows, Strip.Plain, stone.Bright(light), new(1, 0.8f));

        solid.At(0, -0.4f, 0, () => solid.Box(1.3f, 1.05f, 1.9f, Strip.Plain, Tones.Stone));
        solid.At(0, 0.65f, 0, () => solid.Box(1.46f, 0.18f, 2.06f, Strip.Plain, Tones.Stone.Bright(1.06f), taper: 0.08f));
        // 0.83 is the top of the slab, 0.65 + 0.18.
        solid.At(0, 0.83f, 0.06f, () =>
        {
            // Haunches, back and a full chest.
            solid.Tube(
                [(new(0, 0, 0.45f), 0.44f), (new(0, 0.4f, 0.36f), 0.46f), (new(0, 0.85f, 0.06f), 0.42f), (new(0, 1.2f, -0.12f), 0.34f)], 10,
                Strip.Plain, stone);
            Ball(new(0, 0.78f, -0.3f), new(0.36f, 0.4f, 0.28f));
            solid.Tube(
                [(new(0, 0.1f, 0.86f), 0.1f), (new(0, 0.55f, 0.98f), 0.2f), (new(0, 0.95f, 0.84f), 0.17f), (new(0, 1.25f, 0.66f), 0.02f)],
                7, Strip.Plain, stone);
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                // Raises only the foreleg at +x. Its paw reaches down to 0.35 - 0.1 = 0.25 and the
                // ball up to 0.13 + 0.18 = 0.31, so they overlap and no gap shows.
                float lift = side > 0 ? 0.26f : 0;
                Ball(new(side * 0.4f, 0.3f, 0.3f), new(0.2f, 0.34f, 0.4f));
                Ball(new(side * 0.44f, 0.09f, -0.08f), new(0.15f, 0.1f, 0.22f));
                solid.Tube([(new(side * 0.27f, 0.95f, -0.3f), 0.17f), (new(side * 0.29f, 0.5f + lift, -0.44f), 0.14f),
                    (new(side * 0.29f, 0.08f + lift, -0.54f), 0.13f)], 8, Strip.Plain, stone);
                Ball(new(side * 0.29f, 0.09f + lift, -0.64f), new(0.16f, 0.1f, 0.2f));
                // Eyes bulge below heavy brows.
                Ball(new(side * 0.18f, 1.62f, -0.6f), new(0.09f, 0.08f, 0.08f), 7, 4, 1.05f);
                solid.Tube([(new(side * 0.05f, 1.68f, -0.68f), 0.04f), (new(side * 0.2f, 1.77f, -0.62f), 0.075f),
                    (new(side * 0.36f, 1.72f, -0.46f), 0.03f)], 6, Strip.Plain, stone);
                Ball(new(side * 0.15f, 1.4f, -0.7f), new(0.17f, 0.12f, 0.16f));
                Ball(new(side * 0.43f, 1.72f, -0.3f), new(0.06f, 0.13f, 0.1f), 6, 4);
            }

            Ball(new(0.29f, 0.13f, -0.66f), new(0.18f));
            Ball(new(0, 1.52f, -0.3f), new(0.42f, 0.38f, 0.38f), 10, 7);
            Ball(new(0, 1.51f, -0.8f), new(0.12f, 0.075f, 0.08f), 7, 4);
            // The low light makes a dark slot between the muzzle above and the jaw below.
            Ball(new(0, 1.28f, -0.6f), new(0.22f, 0.08f, 0.18f), 8, 4, 0.4f);
            Ball(new(0, 1.18f, -0.6f), new(0.2f, 0.08f, 0.2f));
            Ball(new(0, 0.98f, -0.58f), new(0.1f), 7, 5, 1.05f);
            // Rings of curls, around the face and behind it.
            foreach (var (back, radius, curls) in (ReadOnlySpan<(float, float, int)>)[(-0.26f, 0.44f, 13),
                (-0.04f, 0.41f, 12), (0.14f, 0.24f, 7)])
                for (int curl = 0; curl < curls; curl++)
                {
                    // In each ring the curls are about 0.21 apart and 0.25 wide, so they overlap.
                    // A larger radius needs more curls to stay closed.
                    var (sine, cosine) = MathF.SinCos((curl + 0.5f) / curls * MathF.Tau);
                    Ball(new(cosine * radius, 1.46f + sine * radius, back), new(0.125f), 6, 3, 0.94f);
                }
        });
    }
}
