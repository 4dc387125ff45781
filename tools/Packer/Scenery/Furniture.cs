/*
 * Builds larger outdoor props from boxes, posts, tubes, sheets and roofs, and lists them by name
 * with the ground they block or the decks on them. Each builder adds to the Solid it is given;
 * nested At calls place parts relative to the part around them, so a shape can be modelled once
 * and repeated by position or in quarter turns. Footprints are written apart from the meshes, so a
 * new size in a builder needs the same change in its entry. The dais shares constants between mesh
 * and decks.
 */
using System.Numerics;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Wells, carts and other things that people set up outside houses.</summary>
internal static class Furniture
{
    /// <summary>
    /// The spread runs DaisStairs while this field is being set, so that method can use constants
    /// but can't rely on static fields declared further down.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Fence"] = new(Fence) { Blocks = [new(0, 0, 3.2f, 0.8f)], IsLow = true, Clearance = 1 },
        ["StoneLantern"] = new(StoneLantern) { Blocks = [new(0, 0, 0.9f, 0.9f)], Clearance = 1 },
        ["Well"] = new(Well) { Blocks = [new(0, 0, 2, 2)], Clearance = 2 },
        ["Haystack"] = new(Haystack) { Blocks = [new(0, 0, 2.2f, 2.2f)] },
        ["Cart"] = new(Cart) { Blocks = [new(0, 0, 1.6f, 2.6f)] },
        ["Feast"] = new(Feast) { Blocks = [new(0, 0, 5, 1.3f)], IsLow = true, Clearance = 2 },
        ["Notices"] = new(Notices) { Blocks = [new(0, 0, 4, 0.8f)], Clearance = 2 },
        ["Chests"] = new(Chests) { Blocks = [new(0, 0, 2.4f, 1.6f)], IsLow = true, Clearance = 2 },
        ["Cage"] = new(Cage) { Blocks = [new(0, 0, 3, 3)], Clearance = 2.4f },

        // A platform for performances, with stairs on all four sides.
        ["Dais"] = new(Dais)
        {
            Size = Client.Units.StaticUnitType.Large,
            Decks = [new(new(0, 0, DaisWidth, DaisWidth), (_, _) => DaisHeight), .. DaisStairs()],
            Clearance = 9,
        },

        // In a row, these make stairs on any slope.
        ["StepStone"] = new(solid => solid.At(0, -0.4f, 0, () => solid.Box(1, 0.5f, 4.4f, Strip.Plain, Tones.Stone))) { IsMerged = true,
            Clearance = 0.1f },
    };

    private const float DaisWidth = 14;
    /// <summary>
    /// Height of the walkable deck. The lacquer layer of the mesh ends at exactly this height, and
    /// the pale floor lies 0.02 above it.
    /// </summary>
    private const float DaisHeight = 0.9f;
    private const float StairsDepth = 1.8f;

    /// <summary>
    /// Makes one sloping deck per side, 4 wide like the drawn steps. The decks are smooth ramps,
    /// although Dais draws them as steps.
    /// </summary>
    private static IEnumerable<Deck> DaisStairs()
    {
        const float offset = (DaisWidth + StairsDepth) / 2;
        // The argument is a distance from the middle of the dais. The result is 0.9 at 7, where
        // the platform starts, 0.45 at 7.9 and 0 at 8.8; the clamp holds these values beyond both
        // ends.
        static float Height(float outside) => DaisHeight * Math.Clamp(1 - ((outside - (DaisWidth / 2)) / StairsDepth), 0, 1);
        foreach (int side in (int[])[-1, 1])
        {
            yield return new(new(0, side * offset, 4, StairsDepth), (_, z) => Height(MathF.Abs(z)));
            yield return new(new(side * offset, 0, StairsDepth, 4), (x, _) => Height(MathF.Abs(x)));
        }
    }

    private static void Dais(Solid solid)
    {
        const int steps = 4;
        // The masonry reaches 2.5 below the ground and ends at 0.84. The next two layers rise to
        // 0.9 and 0.92 and get narrower each time, so the lower ones show as borders.
        solid.At(0, -2.5f, 0, () => solid.Box(DaisWidth, DaisHeight + 2.44f, DaisWidth, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        solid.At(0, DaisHeight - 0.1f, 0, () => solid.Box(DaisWidth - 1.2f, 0.1f, DaisWidth - 1.2f, Strip.Plain, Tones.Lacquer));
        solid.At(0, DaisHeight - 0.08f, 0, () => solid.Box(DaisWidth - 2, 0.1f, DaisWidth - 2, Strip.Plain, Rgb(0xD9C49A)));
        for (int ring = 0; ring < 2; ring++)
        {
            // The rings have outer radii of 4.6 and 2. They lie 0.01 above the floor, since
            // surfaces at the same height would flicker.
            float outside = 4.6f - (ring * 2.6f);
            solid.Sheet((u, v) => new(MathF.Cos(u * MathF.Tau) * (outside - (0.35f * v)), DaisHeight + 0.03f,
                MathF.Sin(u * MathF.Tau) * (outside - (0.35f * v))), 28, 1, Strip.Plain, Tones.Lacquer, new(8, 0.3f));
        }
        for (int side = 0; side < 4; side++)
            solid.At(Vector3.Zero, side * 90, () =>
            {
                // Step tops come to 0.205, 0.43, 0.655 and 0.88, each 0.02 below the height that
                // the ramp reaches at the step's inner edge. The boxes start 1 below the ground,
                // which hides their feet on uneven land.
                for (int step = 0; step < steps; step++)
                    solid.At(0, -1, -(DaisWidth / 2) - (StairsDepth * (1 - ((step + 0.5f) / steps))), () =>
                        solid.Box(4, (DaisHeight * (step + 1f) / steps) + 0.98f, StairsDepth / steps,
                            Strip.Plain, Tones.Stone.Bright(1.05f)));
                solid.At((DaisWidth / 2) - 0.3f, DaisHeight, (DaisWidth / 2) - 0.3f, () =>
                {
                    solid.Box(0.5f, 1, 0.5f, Strip.Plain, Tones.Stone);
                    solid.At(0, 1, 0,
                        () => solid.Box(0.66f, 0.16f, 0.66f, Strip.Plain, Tones.Stone.Bright(1.06f), taper: 0.1f, hasBottom: true));
                });
            });
    }

    /// <summary>A long table with wine and bowls, and cushions along it.</summary>
    private static void Feast(Solid solid)
    {
        solid.At(0, 0.42f, 0, () => solid.Box(4.8f, 0.1f, 1.1f, Strip.Planks, Tones.Lacquer, hasBottom: true));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 2, 0, 0, () => solid.Box(0.16f, 0.42f, 0.9f, Strip.Planks, Tones.DarkOak));
        for (int i = 0; i < 6; i++)
        {
            // Places run from -2 to 2 in steps of 0.8. The odd ones also get a tall vessel, at
            // -1.2, 0.4 and 2.
            float x = (i * 0.8f) - 2;
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                solid.At(x, -0.02f, side * 1.05f,
                    () => solid.Box(0.6f, 0.16f, 0.6f, Strip.Plain, i % 2 == 0 ? Rgb(0x2F5B7C) : Rgb(0xD9A441), taper: 0.05f));
                solid.Tube([(new(x, 0.52f, side * 0.36f), 0.06f), (new(x, 0.6f, side * 0.36f), 0.11f)], 7, Strip.Plain, Rgb(0xE8E6DC));
            }
            if (i % 2 == 1)
                solid.Tube([(new(x, 0.52f, 0), 0.1f), (new(x, 0.72f, 0), 0.16f), (new(x, 0.86f, 0), 0.06f), (new(x, 0.96f, 0), 0.08f)], 8,
                    Strip.Plain, Rgb(0x6D8C86));
        }
    }

    /// <summary>Papers on a wall of planks below a small roof.</summary>
    private static void Notices(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 1.8f, -0.4f, 0, () => solid.Post(0.12f, 3.4f, Strip.Planks, Tones.Lacquer, 6));
        solid.At(0, 0.9f, 0, () => solid.Box(3.5f, 1.7f, 0.14f, Strip.Planks, Tones.Oak, hasBottom: true));
        solid.At(0, 2.9f, 0, () => new Roof(4.6f, 1.7f, 0.6f, 3.6f) { Lift = 0.25f, Color = Tones.GreenTiles }.Build(solid));
        for (int i = 0; i < 8; i++)
        {
            // The integer division i / 4 picks the row, so papers 0 to 3 start near 1.05 and 4 to
            // 7 near 1.81.
            float x = ((i % 4) * 0.8f) - 1.2f, y = 1.05f + (i / 4 * 0.76f);
            // The half turn repeats the papers on the back of the wall. Hash shifts them by at
            // most 0.1 sideways, the same in each build; papers 0.5 wide at a spacing of 0.8
            // therefore stay apart. The depth of -0.09 leaves them 0.01 clear of the planks.
            foreach (int side in (ReadOnlySpan<int>)[0, 180])
                solid.At(new(0, y, 0), side, () => solid.At(x + (0.1f * Hash(i, side)), 0.06f * Hash(i, 4), -0.09f,
                    () => solid.Box(0.5f, 0.62f, 0.02f, Strip.Plain, i % 3 == 0 ? Rgb(0xE9C9A0) : Rgb(0xF6ECDA))));
        }
    }

    /// <summary>Two chests. One is open and full of gold.</summary>
    private static void Chests(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(new(side * 0.62f, 0, side * 0.12f), side * 9, () =>
            {
                solid.Box(1.05f, 0.62f, 0.75f, Strip.Planks, Tones.Lacquer);
                foreach (float x in (ReadOnlySpan<float>)[-0.38f, 0.38f])
                    solid.At(x, -0.01f, 0, () => solid.Box(0.1f, 0.66f, 0.79f, Strip.Plain, Tones.Gold));
                if (side < 0)
                    solid.At(0, 0.62f, 0, () => solid.Box(1.09f, 0.26f, 0.79f, Strip.Planks, Tones.Lacquer.Bright(0.9f), taper: 0.1f));
                else
                {
                    // The open lid is two quads with opposite corner orders, 0.04 apart, so that
                    // it shows from the front and from the back.
                    solid.Quad(new(-0.52f, 0.62f, 0.36f), new(-0.52f, 1.2f, 0.62f), new(0.52f, 1.2f, 0.62f),
                        new(0.52f, 0.62f, 0.36f), Strip.Planks, Tones.Lacquer);
                    solid.Quad(new(0.52f, 0.62f, 0.4f), new(0.52f, 1.2f, 0.66f), new(-0.52f, 1.2f, 0.66f),
                        new(-0.52f, 0.62f, 0.4f), Strip.Planks, Tones.DarkOak);
                    // The chest is a solid box, so the gold is a low cone on its top. It starts
                    // 0.02 inside the box to leave no gap.
                    solid.At(0, 0.6f, 0, () => solid.Tube([(Vector3.Zero, 0.42f), (new(0, 0.16f, 0), 0.3f), (new(0, 0.24f, 0), 0.05f)], 9,
                        Strip.Thatch, Tones.Lit(0xFFCB52, 0.6f)));
                }
            });
    }

    private static void Cage(Solid solid)
    {
        solid.At(0, -0.05f, 0, () => solid.Box(3, 0.25f, 3, Strip.Planks, Tones.DarkOak));
        solid.At(0, 2.5f, 0, () => solid.Box(3.1f, 0.2f, 3.1f, Strip.Planks, Tones.DarkOak, hasBottom: true));
        for (int side = 0; side < 4; side++)
            solid.At(Vector3.Zero, side * 90, () =>
            {
                // Posts stand from -1.35 to 0.9. The corner at 1.35 is left to another side's
                // thick post, and the limit of 1.3 keeps rounding from adding one there. At must
                // run the lambda before the loop moves on, since lambdas in a for loop share one
                // x.
                for (float x = -1.35f; x < 1.3f; x += 0.45f)
                    solid.At(x, 0.1f, -1.35f, () => solid.Post(x < -1.3f ? 0.12f : 0.06f, 2.45f, Strip.Planks, Tones.Oak, 5));
                solid.At(0, 1.3f, -1.35f, () => solid.Box(2.7f, 0.12f, 0.14f, Strip.Planks, Tones.Oak, hasBottom: true));
            });
    }

    private static void Fence(Solid solid)
    {
        for (int i = 0; i < 2; i++)
            solid.At(i * 1.5f - 1.5f, -0.5f, 0, () => solid.Post(0.09f, 1.65f, Strip.Bark, Tones.Oak, 6));
        foreach (float y in (ReadOnlySpan<float>)[0.45f, 0.85f])
            solid.Tube([(new(-1.6f, y, 0.02f), 0.055f), (new(0, y + 0.04f, -0.05f), 0.06f), (new(1.6f, y, 0.02f), 0.055f)], 5,
                Strip.Bark, Tones.Oak.Bright(1.1f));
    }

    private static void StoneLantern(Solid solid)
    {
        // Each part of the stack begins where the one below ends: the foot at 0.2, the post at
        // 1.1, the tray at 1.2 and the light box at 1.6. A new height for one part has to be
        // carried up through the rest.
        solid.At(0, -0.3f, 0, () => solid.Box(0.8f, 0.5f, 0.8f, Strip.Plain, Tones.Stone, taper: 0.06f));
        solid.At(0, 0.2f, 0, () => solid.Post(0.15f, 0.9f, Strip.Plain, Tones.Stone, 8));
        solid.At(0, 1.1f, 0, () => solid.Box(0.56f, 0.1f, 0.56f, Strip.Plain, Tones.Stone, taper: -0.05f, hasBottom: true));
        solid.At(0, 1.2f, 0, () => solid.Box(0.42f, 0.4f, 0.42f, Strip.Plain, Tones.Lit(0xFFD98A)));
        solid.Lamp(new(0, 1.4f, 0));
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                solid.At(x * 0.2f, 1.2f, z * 0.2f, () => solid.Box(0.1f, 0.4f, 0.1f, Strip.Plain, Tones.Stone));
        solid.At(0, 1.6f, 0, () => new Roof(0.95f, 0.95f, 0.34f, 0) { Lift = 0.12f, Cover = Strip.Plain, Color = Tones.Stone,
            RidgeColor = Tones.Stone, FinialColor = Tones.Stone }.Build(solid));
    }

    private static void Well(Solid solid)
    {
        // Four surfaces make the well look hollow: this outer wall, a rim at 0.7 that runs in from
        // radius 0.9 to 0.68, a shaft wall down to 0.3 and a dark disc that closes it. Their radii
        // and heights must agree where they meet.
        solid.Tube([(new(0, -0.5f, 0), 0.95f), (new(0, 0.7f, 0), 0.9f)], 12, Strip.Masonry, Tones.Stone, closed: false);
        solid.Sheet(
            (u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.9f - 0.22f * v) + new Vector3(0, 0.7f, 0),
            12, 1, Strip.Plain, Tones.Stone, new(4, 0.3f));
        // The minus before the sine reverses the winding, so this wall faces into the shaft.
        solid.Sheet(
            (u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, -MathF.Sin(u * MathF.Tau)) * 0.68f + new Vector3(0, 0.3f + 0.4f * v, 0),
            12, 1, Strip.Masonry, Tones.Stone.Bright(0.7f), new(4, 0.4f));
        solid.Sheet(
            (u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.68f * (1 - v)) + new Vector3(0, 0.3f, 0),
            12, 1, Strip.Plain, Rgb(0x22343A), new(4, 0.3f));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 1.05f, 0, 0, () => solid.Post(0.08f, 2.3f, Strip.Planks, Tones.Oak, 6));
        solid.At(0, 2.1f, 0, () => new Roof(3, 1.9f, 0.7f, 2) { Lift = 0.2f }.Build(solid));
        solid.Tube([(new(-1.05f, 1.7f, 0), 0.06f), (new(1.05f, 1.7f, 0), 0.06f)], 6, Strip.Planks, Tones.Oak);
    }

    private static void Haystack(Solid solid) => solid.Tube(
        [(new(0, -0.2f, 0), 1.05f), (new(0, 0.8f, 0), 1.15f), (new(0, 1.6f, 0), 0.8f), (new(0, 2.2f, 0), 0.3f), (new(0, 2.5f, 0), 0.05f)],
        10, Strip.Thatch, Rgb(0xD9B868));

    private static void Cart(Solid solid)
    {
        solid.At(0, 0.72f, 0, () => solid.Box(1.2f, 0.1f, 2, Strip.Planks, Tones.Oak, hasBottom: true));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            solid.At(side * 0.6f, 0.8f, 0, () => solid.Box(0.07f, 0.34f, 2, Strip.Planks, Tones.Oak.Bright(0.9f)));
            solid.Tube([(new(side * 0.5f, 0.72f, 0.9f), 0.05f), (new(side * 0.4f, 0.62f, 2.4f), 0.04f)], 5, Strip.Planks, Tones.Oak);
            Wheel(solid, side * 0.74f);
        }
        // The bundles stand on the upper face of the cart's floor, at 0.82. Each is turned a
        // further 40 degrees, so the copies don't look alike.
        for (int i = 0; i < 3; i++)
            solid.At(new(0.1f * i - 0.15f, 0.82f, i * 0.6f - 0.6f), i * 40, () =>
                solid.Tube([(Vector3.Zero, 0.28f), (new(0, 0.3f, 0), 0.36f), (new(0, 0.62f, 0), 0.12f)], 7, Strip.Thatch, Rgb(0xCDB184)));
    }

    private static void Wheel(Solid solid, float x)
    {
        const int spokes = 8;
        for (int i = 0; i < spokes; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / spokes);
            // For the last spoke, i + 1 is 8, a full turn, which closes the rim at the first
            // joint.
            var (nextSine, nextCosine) = MathF.SinCos((i + 1) * MathF.Tau / spokes);
            Vector3 hub = new(x, 0.6f, 0), rim = hub + new Vector3(0, sine, cosine) * 0.58f;
            solid.Tube([(rim, 0.06f), (hub + new Vector3(0, nextSine, nextCosine) * 0.58f, 0.06f)], 5,
                Strip.Planks, Tones.DarkOak, closed: false);
            solid.Tube([(hub, 0.045f), (rim, 0.035f)], 4, Strip.Planks, Tones.Oak, closed: false);
        }
    }
}
