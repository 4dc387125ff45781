/*
 * Builds the meshes of bridges, boats, quays and floating things from code. Each entry in All
 * pairs a build method, which adds its shapes to the Solid it is given, with the blocks, decks and
 * clearance of that prop. The mesh and the deck are computed apart, so lengths and heights that
 * both use have to change together. Long shapes run along x, and paired sides are built once at −z
 * and then turned by 180° or mirrored.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Bridges, boats and what else stands along the water.</summary>
internal static class Waterside
{
    /// <summary>
    /// The deck in All and the mesh in CoveredBridge both use this, so they stay equally long.
    /// </summary>
    private const float CoveredBridgeLength = 46;

    /// <summary>From the top of a quay to below the water.</summary>
    private const float StepsHeight = 3.6f;
    /// <summary>
    /// How far the steps reach along z while they fall by StepsHeight. The sloping deck and the
    /// boxes of QuaySteps both derive from it.
    /// </summary>
    private const float StepsLength = 6.5f;

    /// <summary>
    /// A deck's function gives the height to stand on at (x, z). For StoneBridge, 26 and 3.2 appear
    /// in both the build call and the deck, and must match. The deck of QuaySteps is clamped: it
    /// stays at 0 for z below 0, is −1.8 at z = 3.25 and ends at −3.6.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        // Its arch rises from both ends, so that boats pass below.
        ["StoneBridge"] = new(solid => StoneBridge(solid, 26, 5, 3.2f))
        {
            Size = StaticUnitType.Large,
            Clearance = 5,
            Decks = [new(new(0, 0, 26, 4.2f), (x, _) => Arch(x, 26, 3.2f), IsUpper: true)],
        },
        ["CoveredBridge"] = new(CoveredBridge)
        {
            Size = StaticUnitType.Large,
            Clearance = 6,
            Decks = [new(new(0, 0, CoveredBridgeLength, 4), (_, _) => 0.15f, IsUpper: true)]
        },
        ["Boat"] = new(Boat) { Blocks = [new(0, 0, 5.4f, 1.8f)], IsLow = true, Clearance = 3 },

        // With an effect: another boat sets out from time to time
        ["Ferry"] = new(Boat) { Blocks = [new(0, 0, 5.4f, 1.8f)], IsLow = true, Clearance = 3, Size = StaticUnitType.Large,
            Effect = "Prefabs/Effect/Scene/EScene_Boat" },

        // With an effect: herons rise from the reeds
        ["Herons"] = Trees.All["Reeds"] with { Size = StaticUnitType.Large, Effect = "Prefabs/Effect/Scene/EScene_Herons" },
        ["Junk"] = new(Junk) { Blocks = [new(0, 0, 13, 3.8f)], Size = StaticUnitType.Large, Clearance = 6 },
        ["Jetty"] = new(solid => Jetty(solid, 9)) { Decks = [new(new(0, 0, 2.4f, 9), (_, _) => 0.1f)], Clearance = 2 },
        ["FishingRod"] = new(FishingRod) { Clearance = 0.4f },
        ["FloatingLantern"] = new(FloatingLantern) { Clearance = 0.4f },
        ["QuayWall"] = new(QuayWall) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 12, 1)], IsLow = true },

        // Steps through the quay's wall, on which players who have jumped off the quay come back up.
        ["QuaySteps"] = new(QuaySteps) { Size = StaticUnitType.Large,
            Decks = [new(new(0, StepsLength / 2 - 1, 3, StepsLength + 2), (_, z) => -StepsHeight * Math.Clamp(z / StepsLength, 0, 1))] },
    };

    /// <summary>The origin of the rod is the hand that holds it.</summary>
    private static void FishingRod(Solid solid)
    {
        // Rod and line share the tip, so they stay joined when it moves. The cork hangs 2.6 below
        // the tip and 1.1 below the hand.
        Vector3 tip = new(0, 1.5f, -2.3f), cork = new(0, -1.1f, -2.6f);
        solid.Tube([(new(0, -0.1f, 0.3f), 0.022f), (new(0, 0.55f, -1), 0.015f), (tip, 0.006f)], 5, Strip.Planks, Tones.DarkOak);
        solid.Tube([(tip, 0.004f), (cork, 0.004f)], 3, Strip.Plain, Tones.Plaster);
        solid.At(cork, 0, () => solid.Post(0.05f, 0.1f, Strip.Plain, Tones.Lacquer, 6));
    }

    /// <summary>The height of an arched bridge's deck at x.</summary>
    private static float Arch(float x, float length, float rise) =>
        rise * (0.5f + 0.5f * MathF.Cos(Math.Clamp(x / length * 2, -1, 1) * MathF.PI)) + 0.12f;

    private static void StoneBridge(Solid solid, float length, float width, float rise)
    {
        const int steps = 20;
        float halfWidth = width / 2;
        // The surface follows the same Arch as the deck in All: 3.32 high in the middle and 0.12
        // at x = ±13, where the cosine reaches −1.
        solid.Sheet((u, v) => new((u - 0.5f) * length, Arch((u - 0.5f) * length, length, rise), (v - 0.5f) * width), steps, 2,
            Strip.Masonry, Tones.Stone, new(length, 2.4f));
        // Both sides are built at −z, and the second is turned by 180°. This works because the
        // arch is the same for x and −x.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(Vector3.Zero, side < 0 ? 0 : 180, () =>
            {
                // The side wall leaves an arch open for the water.
                // Its courses are level and end at the arch, which has a ring of its own.
                float wallHeight = 3 * Strip.Masonry.Height;
                // Clamping works per component. Both limits have the same x and z, so the zeros
                // here are replaced by the limits' values, and only y can vary between the opening
                // and the deck. Rows beyond a limit collapse onto it, which keeps the courses
                // level.
                Vector3 Course(float u, float v) =>
                    Vector3.Clamp(new(0, v * wallHeight - 3, 0), SidePoint(u, 0, length, rise, -halfWidth),
                        SidePoint(u, 1, length, rise, -halfWidth));
                // It has as many columns as the underside below, so that both have the same points
                // along the edge of the opening.
                solid.Sheet(Course, steps * 2, 18, Strip.Masonry, Tones.Stone.Bright(0.95f), new(length, wallHeight), smooth: false);
                // The ring stands 0.06 in front of the wall, so that the two surfaces don't
                // coincide.
                ArchRing(solid, length, rise, -halfWidth - 0.06f);
                Parapet(solid, length, rise, halfWidth - 0.15f);
            });
        // The underside follows the wall's lower edge (v = 0) across the width. Running u
        // backwards turns its face down, opposite to the deck's.
        solid.Sheet((u, v) => SidePoint(1 - u, 0, length, rise, (v - 0.5f) * width), steps * 2, 1, Strip.Masonry,
            Tones.Stone.Bright(0.7f), new(length, 2.4f));
    }

    /// <summary>
    /// A point of the side wall at z: u goes along the bridge, v from the lower edge to the deck.
    /// </summary>
    private static Vector3 SidePoint(float u, float v, float length, float rise, float z)
    {
        float x = (u - 0.5f) * length, top = Arch(x, length, rise), open = length * 0.27f;
        // Within the opening, the lower edge is half an ellipse that starts at −3. For a length of
        // 26 and a rise of 3.2, it is 7.02 wide to each side and reaches 2.6 in the middle. The
        // minimum keeps at least 0.55 of stone below the deck. The test against open also keeps
        // the root's argument from going negative.
        float bottom = MathF.Abs(x) < open ? MathF.Min(top - 0.55f, -3 + (rise + 2.4f) * MathF.Sqrt(1 - x * x / open / open)) : -3;
        return new(x, float.Lerp(bottom, top, v), z);
    }

    /// <summary>
    /// Traces the ellipse of SidePoint with the same centre and half-axes, 0.27 of the length and
    /// rise + 2.4. Change both together, or the ring leaves the opening.
    /// </summary>
    private static void ArchRing(Solid solid, float length, float rise, float z)
    {
        // An odd number puts one stone at the very top: the middle of stone 11 is at 11.5 / 23, a
        // quarter turn.
        const int stones = 23;
        Vector3 Point(float stone, float outwards)
        {
            // Stone 0 starts at the −x end, and the angle falls from π to 0 towards +x.
            var (sine, cosine) = MathF.SinCos(MathF.PI * (1 - stone / stones));
            return new(cosine * (length * 0.27f + outwards), -3 + sine * (rise + 2.4f + outwards), z);
        }
        // Each stone stops 0.02 short of its borders, which leaves a joint of 0.04 between
        // neighbours.
        for (int i = 0; i < stones; i++)
            solid.Quad(Point(i + 0.02f, -0.1f), Point(i + 0.02f, 0.55f), Point(i + 0.98f, 0.55f), Point(i + 0.98f, -0.1f), Strip.Plain,
                Tones.Stone.Bright(0.82f + 0.16f * Hash(i, 0)));
    }

    /// <summary>
    /// Expects a positive distance and builds at −distance, to be turned by the caller for the
    /// other side.
    /// </summary>
    private static void Parapet(Solid solid, float length, float rise, float distance)
    {
        float end = length / 2 - 0.4f;
        // The rail is 2 * end long, so spans are about 1.8 wide: for a length of 26, 12.6 / 0.9
        // gives 14 spans and 15 posts. The bridge must be long enough for one span, since the
        // posts' places are divided by this number.
        int spans = (int)MathF.Round(end / 0.9f);
        for (int post = 0; post <= spans; post++)
        {
            float start = float.Lerp(-end, end, (float)post / spans), from = Arch(start, length, rise);
            // Posts are sunk 0.1 into the deck, so that no gap shows where it slopes.
            solid.At(start, from - 0.1f, -distance, () =>
            {
                solid.Box(0.26f, 1.15f, 0.26f, Strip.Plain, Tones.Stone);
                solid.At(0, 1.15f, 0, () => solid.Box(0.34f, 0.14f, 0.34f, Strip.Plain, Tones.Stone.Bright(1.06f), taper: 0.08f));
            });
            // The last post only closes the row, as no span follows it.
            if (post == spans)
                break;
            float next = float.Lerp(-end, end, (post + 1f) / spans), to = Arch(next, length, rise);
            Slab(solid, new(start, from, -distance), new(next, to, -distance), 0, 0.3f, 0.16f);
            Slab(solid, new(start, from, -distance), new(next, to, -distance), 0.64f, 0.8f, 0.16f);
            // Three balusters at the quarters of the span. They reach from 0.25 to 0.7 above the
            // deck line, so their ends are hidden in the two slabs.
            for (int i = 1; i < 4; i++)
                solid.At(float.Lerp(start, next, i / 4f), float.Lerp(from, to, i / 4f) + 0.25f, -distance,
                    () => solid.Post(0.07f, 0.45f, Strip.Plain, Tones.Stone, 5));
        }
    }

    /// <summary>An upright slab between two points, from a lower to an upper height above them.</summary>
    private static void Slab(Solid solid, Vector3 from, Vector3 to, float low, float high, float thickness)
    {
        // The offsets are upright and the thickness lies along z, so the points must differ in x,
        // and a sloping slab is sheared rather than turned.
        Vector3 down = new(0, low, 0), up = new(0, high, 0), outwards = new(0, 0, thickness / 2);
        solid.Quad(from + down - outwards, from + up - outwards, to + up - outwards, to + down - outwards, Strip.Plain,
            Tones.Stone.Bright(0.94f));
        // The corners run the other way round than in the quad before, so that this side faces +z.
        solid.Quad(to + down + outwards, to + up + outwards, from + up + outwards, from + down + outwards, Strip.Plain,
            Tones.Stone.Bright(0.94f));
        solid.Quad(from + up - outwards, from + up + outwards, to + up + outwards, to + up - outwards, Strip.Plain, Tones.Stone);
    }

    /// <summary>A roofed bridge of timber over a gorge, with a tower in its middle.</summary>
    private static void CoveredBridge(Solid solid)
    {
        const float width = 4.8f, halfLength = CoveredBridgeLength / 2;
        // The top lies at 0.15, the height of the deck in All. The bottom is drawn because boats
        // below can see it.
        solid.At(0, -0.15f, 0, () => solid.Box(CoveredBridgeLength, 0.3f, width, Strip.Planks, Tones.Oak, hasBottom: true));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float z = side * (width / 2 - 0.3f);
            // Struts from the rock carry the deck.
            foreach (int end in (ReadOnlySpan<int>)[-1, 1])
            {
                // The strut's upper end is 0.4 below zero with a radius of 0.26, so it just
                // touches the bottom of the deck.
                solid.Tube([(new(end * halfLength, -9, z), 0.34f), (new(end * halfLength * 0.28f, -0.4f, z), 0.26f)], 6, Strip.Planks,
                    Tones.DarkOak);
                solid.Tube([(new(end * halfLength, -4.5f, z), 0.28f), (new(end * halfLength * 0.62f, -0.4f, z), 0.22f)], 6,
                    Strip.Planks, Tones.DarkOak);
                // The pier reaches from −12 to 0 and encloses the feet of both struts.
                solid.At(end * (halfLength - 0.5f), -12, z, () => solid.Box(3.4f, 12, 1.6f, Strip.Masonry, Tones.Stone, taper: 0.2f));
            }
            solid.At(Vector3.Zero, side < 0 ? 0 : 180, () =>
            {
                TimberHouse.Posts(solid, CoveredBridgeLength - 1, width / 2 - 0.2f, 17, 3, Tones.Lacquer, 0.13f);
                solid.At(0, 0.1f, 0.2f - width / 2, () => TimberHouse.Railing(solid, CoveredBridgeLength - 1, Tones.Lacquer));
                // The beam ends at 3.04, slightly above the base of the roof at 3, so that no gap
                // remains between them.
                solid.At(0, 2.7f, 0.2f - width / 2,
                    () => solid.Box(CoveredBridgeLength - 0.6f, 0.34f, 0.16f, Strip.Frieze, Color.White, hasBottom: true));
            });
        }
        solid.At(0, 3, 0,
            () => new Roof(CoveredBridgeLength + 2, width + 2.4f, 1.7f, CoveredBridgeLength - 1) { Color = Tones.GreyTiles }.Build(solid));
        solid.At(0, 4, 0,
            () => new TimberHouse(7, 4.4f, 1.9f) { Frame = Tones.Lacquer, Tiles = Tones.GreyTiles, Lift = 0.9f }.BuildStoreys(solid));
        // Turned by 90°, so that the long side of these roofs lies across the bridge.
        foreach (int end in (ReadOnlySpan<int>)[-1, 1])
            solid.At(new(end * (halfLength - 1.5f), 3.4f, 0), 90,
                () => new Roof(width + 3.6f, 4.6f, 2, 2.6f) { Color = Tones.GreyTiles, Lift = 0.9f }.Build(solid));
    }

    /// <summary>A candle in a paper flower.</summary>
    private static void FloatingLantern(Solid solid)
    {
        for (int i = 0; i < 6; i++)
        {
            // Petals stand 60° apart and lean outwards: the first goes from x = 0.26 at the water
            // to 0.42 at its tip.
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 6);
            solid.At(cosine * 0.26f, 0, sine * 0.26f, () => solid.Tube(
                [(Vector3.Zero, 0.12f), (new(cosine * 0.16f, 0.22f, sine * 0.16f), 0.01f)], 5, Strip.Plain, Tones.Lit(0xF29AA8, 0.8f)));
        }
        solid.Tube([(new(0, 0, 0), 0.2f), (new(0, 0.34f, 0), 0.16f)], 7, Strip.Plain, Tones.Lit(0xFFC860));
        // Daylight lights the ground around a solid's lamps, but only in scenes with some night.
        solid.Lamp(new(0, 0.5f, 0), 0.4f);
    }

    /// <summary>The edge of a quay, whose ground lies at −z.</summary>
    private static void QuayWall(Solid solid)
    {
        // The wall reaches from −4 to 0.2, so its top rises slightly above the quay's ground.
        solid.At(0, -4, 0.3f, () => solid.Box(12, 4.2f, 1, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        // Bollards 4 apart on a wall of 12 keep that distance across walls set end to end: 4 is
        // followed by 12 − 4 = 8.
        foreach (int x in (ReadOnlySpan<int>)[-4, 0, 4])
            solid.At(x, 0.2f, 0.3f,
                () => solid.Tube([(Vector3.Zero, 0.2f), (new(0, 0.5f, 0), 0.16f), (new(0, 0.6f, 0), 0.24f), (new(0, 0.72f, 0), 0.2f)], 7,
                    Strip.Plain, Tones.Stone.Bright(0.9f)));
    }

    private static void QuaySteps(Solid solid)
    {
        const int count = 12;
        const float depth = StepsLength / count;
        // Each box starts 1 below the foot of the steps and ends at the deck's height in the
        // middle of its step: −0.15 for the first, −3.45 for the last.
        for (int step = 0; step < count; step++)
            solid.At(0, -StepsHeight - 1, (step + 0.5f) * depth,
                () => solid.Box(3.4f, 1 + StepsHeight * (1 - (step + 0.5f) / count), depth, Strip.Masonry, Tones.Stone, top: Strip.Plain));
    }

    private static void Boat(Solid solid)
    {
        // One half of the hull, at −z. A larger shrink gives an inner skin that is narrower and
        // shorter but has its edge at the same height, 0.32 in the middle and 0.77 at the ends.
        // The maximum with 0 keeps rounding from feeding a negative number to the fractional
        // power.
        Vector3 Hull(float u, float v, float shrink)
        {
            // u goes from end to end, v from the keel to the edge.
            float along = u * 2 - 1, width = (0.72f - shrink) * MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(along), 3)), 0.6f);
            return new(along * (2.7f - shrink),
                -0.3f + shrink + (0.62f - shrink) * v + 0.45f * MathF.Pow(MathF.Abs(along), 3) * v, -width * (0.45f + 0.55f * v));
        }
        // Both ends are alike, so turning one half by 180° gives the other. They meet at z = 0.
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(Vector3.Zero, side, () =>
            {
                solid.Sheet((u, v) => Hull(u, v, 0), 12, 2, Strip.Planks, Tones.Oak, new(5, 1));
                // The inner skin runs u backwards to face inwards.
                solid.Sheet((u, v) => Hull(1 - u, v, 0.07f), 12, 2, Strip.Planks, Tones.Oak.Bright(0.8f), new(5, 1));
                // The rim spans the gap between the edges of both skins, raised by 0.01 to cover
                // them.
                solid.Sheet((u, v) => Hull(u, 1, v * 0.07f) + new Vector3(0, 0.01f, 0), 12, 1, Strip.Planks,
                    Tones.Oak.Bright(1.15f), new(5, 0.1f));
                // The floor lies above the water.
                solid.Sheet((u, v) => Hull(u, 0.6f, 0.07f) * new Vector3(1, 1, 1 - v), 12, 1, Strip.Planks,
                    Tones.Oak.Bright(0.9f), new(5, 1));
            });
        // A mat roof over the middle.
        solid.Sheet((u, v) => new(u * 2 - 1, 0.3f + 0.85f * MathF.Sin(v * MathF.PI), -0.72f * MathF.Cos(v * MathF.PI)), 3, 8,
            Strip.Thatch, Rgb(0xB99A62), new(2, 1));
        // The roof's lower face: slightly smaller than the upper one, with u reversed so that it
        // is seen from inside.
        solid.Sheet((u, v) => new(1 - u * 2, 0.27f + 0.83f * MathF.Sin(v * MathF.PI), -0.7f * MathF.Cos(v * MathF.PI)), 3, 8,
            Strip.Thatch, Rgb(0x7C6540), new(2, 1));
    }

    /// <summary>A trading ship with a ribbed sail.</summary>
    private static void Junk(Solid solid)
    {
        const float length = 13, width = 3.6f;
        Vector3 Hull(float u, float v)
        {
            // The exponent differs by end: at 0.8 of the way to +x the hull still has 62% of its
            // width, towards −x 80%. So the cabin at −x has room.
            float along = u * 2 - 1, belly = MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(along), along > 0 ? 2.4f : 5)), 0.55f);
            return new(along * length / 2, -0.7f + 2 * v + MathF.Pow(MathF.Abs(along), 2.4f) * 1.5f * v,
                -width / 2 * belly * (0.4f + 0.6f * v));
        }
        // The ends differ, so the other half is mirrored in z, not turned. Mirroring flips the
        // faces, which is why u is reversed along with side.
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
        {
            Vector3 Own(float u, float v) => Hull(u, v) * new Vector3(1, 1, side);
            solid.Sheet((u, v) => Own(side > 0 ? u : 1 - u, v), 16, 3, Strip.Planks, Tones.Oak.Bright(0.9f), new(length, 3));
            // The inner face covers only the upper half, because the ship's deck at v = 0.62 hides
            // what lies below.
            solid.Sheet((u, v) => Own(side > 0 ? 1 - u : u, 0.5f + 0.5f * v), 16, 1, Strip.Planks, Tones.Oak.Bright(0.75f), new(length, 1));
            solid.Sheet((u, v) => Own(side > 0 ? u : 1 - u, 0.62f) * new Vector3(1, 1, 1 - v), 16, 1,
                Strip.Planks, Tones.Oak, new(length, 1));
        }
        solid.At(-4.4f, 1.2f, 0, () => new TimberHouse(2.6f, 2.2f, 1.7f) { Frame = Tones.Lacquer, Lift = 0.3f }.BuildStoreys(solid));
        // The mast's foot is at 0.4, a little below the deck at about 0.54, so that it doesn't
        // float.
        solid.At(0.8f, 0.4f, 0, () => solid.Tube([(Vector3.Zero, 0.17f), (new(0, 10.5f, 0), 0.08f)], 7, Strip.Planks, Tones.DarkOak));
        const int ribs = 7;
        for (int i = 0; i < ribs; i++)
        {
            // Strips are 1.1 high and 1.12 apart. The width shrinks with the square of i, from 2.7
            // at the bottom to 1.44 at the top.
            float low = 2.2f + i * 1.12f, sailWidth = 2.7f - 0.1f * i * i * 0.35f;
            // The strip rises towards u = 1 by 0.08 * i, so upper ones slant more. The sine bulges
            // it by up to 0.32, as 3.1 is nearly half a wave.
            Vector3 Sail(float u, float v) =>
                new(0.8f - sailWidth * 0.8f + u * sailWidth * 1.9f, low + v * 1.1f + 0.2f * u * i * 0.4f,
                    0.25f + 0.32f * MathF.Sin(u * 3.1f));
            solid.Sheet(Sail, 4, 1, Strip.Thatch, Rgb(0xD8B98A).Bright(1 - 0.04f * (i % 2)), new(5, 1));
            // The back of the strip, with u reversed and moved by 0.02 so that it doesn't coincide
            // with the front.
            solid.Sheet((u, v) => Sail(1 - u, v) + new Vector3(0, 0, 0.02f), 4, 1, Strip.Thatch, Rgb(0xC9A878), new(5, 1));
            solid.Tube([(Sail(0, 0), 0.05f), (Sail(0.5f, 0), 0.05f), (Sail(1, 0), 0.05f)], 4, Strip.Planks, Tones.DarkOak, closed: false);
        }
    }

    private static void Jetty(Solid solid, float length)
    {
        solid.At(0, -0.08f, 0, () => solid.Box(2.3f, 0.16f, length, Strip.Planks, Tones.Oak, hasBottom: true));
        // For a length of 9, pairs of posts stand at −4.2, −1.4, 1.4 and 4.2. The last is 0.3
        // short of the limit, so rounding can't drop it. The length must exceed 0.6, or z would
        // not advance.
        for (float z = -length / 2 + 0.3f; z <= length / 2; z += (length - 0.6f) / 3)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                solid.At(side * 1.05f, -2.5f, z, () => solid.Post(0.11f, 3.1f, Strip.Bark, Tones.Oak.Bright(0.85f), 6));
    }
}
