/*
 * Builds the geometry of market props such as stalls, lanterns, banners and jars. The table pairs
 * a builder with the ground rectangles that block walking, and Prop runs the builder on a fresh
 * Solid when its Solid or its Mesh is first read. As these are two separate runs, a builder must
 * give the same result each time, or the materials chosen from one would not fit the other.
 * Builders place parts with Solid.At, whose coordinate systems nest, and share Cloth and Lantern.
 * The front faces −z.
 */
using System.Numerics;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

internal static class Market
{
    /// <summary>
    /// The blocks are set by hand and must follow the geometry: the ±6.5 of LanternLine is half of
    /// its length of 13. Clearance counts only where it exceeds the blocks' reach, as for
    /// LanternPost, whose block reaches just 0.3.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Stall"] = new(solid => Stall(solid, Rgb(0xB8402C))) { Blocks = [new(0, 0.1f, 3.4f, 2)] },
        ["StallBlue"] = new(solid => Stall(solid, Rgb(0x3F6C86))) { Blocks = [new(0, 0.1f, 3.4f, 2)] },
        ["StallGreen"] = new(solid => Stall(solid, Rgb(0x5C8A62))) { Blocks = [new(0, 0.1f, 3.4f, 2)] },
        ["TeaTable"] = new(TeaTable) { Blocks = [new(0, 0, 1.4f, 1.4f)] },
        ["Jars"] = new(Jars) { Blocks = [new(0, 0, 1.4f, 1.2f)] },
        ["Crates"] = new(Crates) { Blocks = [new(0, 0, 1.6f, 1.2f)] },
        ["FishRack"] = new(FishRack) { Blocks = [new(0, 0, 3, 0.8f)] },
        ["LanternPost"] = new(LanternPost) { Blocks = [new(0, 0, 0.6f, 0.6f)], Clearance = 1 },
        ["LanternLine"] = new(solid => LanternLine(solid, 13)) { Blocks = [new(-6.5f, 0, 0.6f, 0.6f), new(6.5f, 0, 0.6f, 0.6f)],
            Clearance = 1 },
        ["Banner"] = new(solid => Banner(solid, Rgb(0xB8402C))) { Blocks = [new(0, 0, 0.6f, 0.6f)], Clearance = 1 },
        ["BannerBlue"] = new(solid => Banner(solid, Rgb(0x2F5B7C))) { Blocks = [new(0, 0, 0.6f, 0.6f)], Clearance = 1 },
    };

    /// <summary>A narrow cloth on a pole that leans out of a house.</summary>
    public static void Flag(Solid solid, Color color)
    {
        solid.Tube([(new(0, 2.6f, 0.9f), 0.03f), (new(0, 3.1f, -0.5f), 0.03f)], 5, Strip.Planks, Tones.DarkOak);
        // Turned by 90 degrees, the cloth's width runs along z, in the plane of the pole. Its top
        // is at 0.9 + 2.1 = 3, close to the pole, which passes z = 0 at about 2.92.
        solid.At(new(0, 0.9f, 0), 90, () => Cloth(solid, color, 0.62f, 2.1f));
    }

    private static void Banner(Solid solid, Color color)
    {
        // Tube leaves its first ring open, so the foot is sunk 0.4 into the ground. The top is
        // then at 6.6 − 0.4 = 6.2, where the gold knob sits.
        solid.At(0, -0.4f, 0, () => solid.Post(0.08f, 6.6f, Strip.Planks, Tones.DarkOak, 6));
        solid.Tube([(new(-0.05f, 5.9f, 0), 0.035f), (new(0.95f, 5.9f, 0), 0.035f)], 5, Strip.Planks, Tones.DarkOak);
        // The top edge is at 2.3 + 3.55 = 5.85, just below the arm at 5.9. The cloth spans x from
        // 0.1 to 0.94, between the post and the arm's tip.
        solid.At(0.52f, 2.3f, 0, () => Cloth(solid, color, 0.84f, 3.55f));
        solid.At(0, 6.2f, 0,
            () => solid.Tube([(Vector3.Zero, 0.09f), (new(0, 0.18f, 0), 0.12f), (new(0, 0.4f, 0), 0.01f)], 6, Strip.Plain, Tones.Gold));
    }

    /// <summary>Hanging cloth with a pattern on a lighter field, seen from both sides.</summary>
    private static void Cloth(Solid solid, Color color, float width, float height)
    {
        // The factor 1 − v fades the wave out towards the top, so the edge at the pole stays
        // straight while the lower end swings.
        Vector3 Point(float u, float v) => new((u - 0.5f) * width, v * height, 0.12f * MathF.Sin(v * 5 + u) * (1 - v));
        foreach (bool isBack in (ReadOnlySpan<bool>)[false, true])
        {
            // Mirroring u reverses the order of the corners and so the normal, which makes the
            // second pass face +z.
            float Side(float u) => isBack ? 1 - u : u;
            solid.Sheet((u, v) => Point(Side(u), v), 2, 8, Strip.Plain, color, new(width, 1));
            // The field lies 0.012 and the frieze 0.022 in front of the cloth, on whichever side
            // is built. Without these steps the layers would coincide and flicker.
            solid.Sheet((u, v) => Point(0.16f + 0.68f * Side(u), 0.08f + 0.84f * v) + new Vector3(0, 0, isBack ? 0.012f : -0.012f), 1, 8,
                Strip.Plain, Color.Lerp(color, Rgb(0xF4E4C0), 0.82f), new(width, 1));
            solid.Sheet((u, v) => Point(0.3f + 0.4f * Side(u), 0.3f + 0.4f * v) + new Vector3(0, 0, isBack ? 0.022f : -0.022f), 1, 4,
                Strip.Frieze, Color.White, new(0.5f, 0.5f));
        }
    }

    /// <summary>Lanterns on a rope between two high poles.</summary>
    private static void LanternLine(Solid solid, float length)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * length / 2, -0.4f, 0, () => solid.Post(0.09f, 7.7f, Strip.Planks, Tones.Lacquer, 6));
        // The rope hangs at 7.1 at the poles and sags by 0.9 to 6.2 in the middle.
        Vector3 Rope(float t) => new((t - 0.5f) * length, 7.1f - 0.9f * MathF.Sin(t * MathF.PI), 0);
        var rope = new (Vector3, float)[11];
        for (int i = 0; i < rope.Length; i++)
            rope[i] = (Rope(i / 10f), 0.02f);
        // The ends lie inside the posts, so they need no cap.
        solid.Tube(rope, 4, Strip.Planks, Tones.DarkOak, closed: false);
        // Seven lanterns hang at the inner eighths, none at a pole. The 0.84 is the height of the
        // hanger's top in Lantern, so both must change together.
        for (int i = 1; i < 8; i++)
            solid.At(Rope(i / 8f) - new Vector3(0, 0.84f, 0), 0, () => Lantern(solid));
    }

    private static void FishRack(Solid solid)
    {
        // Each pair of legs crosses at a height of about 1.57, just where the bar at 1.6 rests.
        foreach (float x in (ReadOnlySpan<float>)[-1.4f, 1.4f])
        {
            solid.Tube([(new(x, -0.1f, -0.4f), 0.05f), (new(x, 1.7f, 0.03f), 0.045f)], 5, Strip.Planks, Tones.Oak);
            solid.Tube([(new(x, -0.1f, 0.4f), 0.05f), (new(x, 1.7f, -0.03f), 0.045f)], 5, Strip.Planks, Tones.Oak);
        }
        solid.Tube([(new(-1.6f, 1.6f, 0), 0.04f), (new(1.6f, 1.6f, 0), 0.04f)], 5, Strip.Planks, Tones.Oak);
        // Nine fish hang from −1.2 to 1.2. The limit of 1.3 leaves room for rounding in the summed
        // x, which could otherwise drop the last one.
        for (float x = -1.2f; x < 1.3f; x += 0.3f)
            solid.Tube([(new(x, 0.8f, 0), 0.1f), (new(x, 0.92f, 0), 0.03f), (new(x, 1.25f, 0), 0.1f), (new(x, 1.56f, 0), 0.02f)], 5,
                Strip.Plain, Rgb(0xA9B4B8));
    }

    /// <summary>A red paper lantern. Its lower rim is at the origin.</summary>
    public static void Lantern(Solid solid)
    {
        Vector3 Paper(float u, float v)
        {
            // Ribs run around it.
            var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
            // The radius grows from about 0.13 at the rims to about 0.31 halfway up. The paper is
            // open at both ends, and the gold rims of radius 0.15 cover its edges.
            float radius = 0.13f + 0.19f * MathF.Sin(v * MathF.PI) + 0.006f * MathF.Cos(v * 44);
            return new(cosine * radius, 0.58f * v, sine * radius);
        }
        solid.Sheet(Paper, 12, 8, Strip.Plain, Tones.Lit(0xFF6A3C), new(1, 0.6f));
        // Lamp applies the current transform, so each lantern placed through At records a light at
        // its own lower rim.
        solid.Lamp(Vector3.Zero);
        solid.Tube([(new(0, 0.57f, 0), 0.15f), (new(0, 0.65f, 0), 0.15f)], 10, Strip.Plain, Tones.Gold);
        solid.Tube([(new(0, -0.03f, 0), 0.15f), (new(0, 0.02f, 0), 0.15f)], 10, Strip.Plain, Tones.Gold);
        solid.Tube([(new(0, -0.42f, 0), 0.05f), (new(0, -0.03f, 0), 0.03f)], 5, Strip.Plain, Tones.Gold);
        solid.Tube([(new(0, 0.64f, 0), 0.015f), (new(0, 0.84f, 0), 0.015f)], 4, Strip.Plain, Tones.DarkOak);
    }

    private static void LanternPost(Solid solid)
    {
        solid.At(0, -0.4f, 0, () => solid.Post(0.08f, 3.5f, Strip.Planks, Tones.Oak, 6));
        solid.At(0.3f, 2.9f, 0, () => solid.Box(1.1f, 0.09f, 0.09f, Strip.Planks, Tones.Oak, hasBottom: true));
        // The hanger ends at 2.1 + 0.84 = 2.94, inside the beam, which spans 2.9 to 2.99.
        solid.At(0.7f, 2.1f, 0, () => Lantern(solid));
    }

    private static void Stall(Solid solid, Color cloth)
    {
        // The parity of i picks left or right, and i < 2 picks the lower front posts. At runs the
        // lambda at once, so it sees the current i.
        for (int i = 0; i < 4; i++)
            solid.At(i % 2 == 0 ? -1.5f : 1.5f, 0, i < 2 ? -0.9f : 0.9f,
                () => solid.Post(0.06f, i < 2 ? 2.2f : 2.6f, Strip.Planks, Tones.Oak, 6));
        solid.At(0, 0.85f, -0.2f, () => solid.Box(3, 0.1f, 1.2f, Strip.Planks, Tones.Oak, hasBottom: true));
        // The front board stands 0.02 behind the counter's edge and reaches 0.01 into its
        // underside, which leaves no gap.
        solid.Quad(new(-1.5f, 0, -0.78f), new(-1.5f, 0.86f, -0.78f), new(1.5f, 0.86f, -0.78f), new(1.5f, 0, -0.78f),
            Strip.Planks, Tones.Oak.Bright(0.85f));
        for (int stripe = 0; stripe < 8; stripe++)
        {
            float left = -1.8f + stripe * 0.45f;
            var color = stripe is 0 or 7 ? Rgb(0xEAD9B8) : cloth.Bright(stripe % 2 == 0 ? 1 : 1.1f);
            // Eight stripes of 0.45 span −1.8 to 1.8. v runs from the front edge at height 2.1 to
            // the back at 2.72, and the sine lets the cloth sag between them.
            Vector3 Point(float u, float v) =>
                new(left + u * 0.45f, 2.1f + 0.62f * v - 0.16f * MathF.Sin(v * MathF.PI), float.Lerp(-1.5f, 1.2f, v));
            solid.Sheet(Point, 1, 4, Strip.Plain, color, new(0.45f, 1));
            // The underside mirrors u to face down and lies 0.03 lower.
            solid.Sheet((u, v) => Point(1 - u, v) - new Vector3(0, 0.03f, 0), 1, 4, Strip.Plain, color, new(0.45f, 1));
            // The valance hangs from the front edge, with v = 0 at its hem, 0.28 lower. Its darker
            // inner side follows, 0.02 further back.
            solid.Sheet((u, v) => Point(u, 0) - new Vector3(0, 0.28f * (1 - v), 0), 1, 1, Strip.Plain, color, new(0.45f, 0.3f));
            solid.Sheet((u, v) => Point(1 - u, 0) - new Vector3(0, 0.28f * (1 - v), -0.02f), 1, 1, Strip.Plain,
                color.Bright(0.75f), new(0.45f, 0.3f));
        }
        ReadOnlySpan<Color> wares = [Rgb(0xD98A3A), Rgb(0x8FA650), Rgb(0xC4552F), Rgb(0xE3C26A)];
        for (int i = 0; i < 4; i++)
        {
            // A lambda can't capture a span, so the colour is copied to a local first.
            var color = wares[i];
            solid.At(-1.1f + i * 0.72f, 0.95f, -0.25f, () =>
            {
                solid.Tube([(new(0, 0, 0), 0.2f), (new(0, 0.16f, 0), 0.28f)], 8, Strip.Thatch, Rgb(0xC9A86A), closed: false);
                // Six steps of 1.05 radians make about one full turn. The basket is left open
                // above so that the fruit shows.
                for (int fruit = 0; fruit < 6; fruit++)
                    solid.At(new(MathF.Cos(fruit * 1.05f) * 0.13f, 0.1f, MathF.Sin(fruit * 1.05f) * 0.13f), 0, () =>
                        solid.Tube([(new(0, 0, 0), 0.03f), (new(0, 0.07f, 0), 0.09f), (new(0, 0.16f, 0), 0.02f)], 6, Strip.Plain, color));
            });
        }
    }

    private static void TeaTable(Solid solid)
    {
        solid.At(0, 0.62f, 0, () => solid.Box(1.1f, 0.08f, 1.1f, Strip.Planks, Tones.Oak, hasBottom: true));
        solid.Post(0.12f, 0.62f, Strip.Planks, Tones.Oak, 6);
        // Steps of 1.57 are about quarter turns, which spreads four stools evenly around the
        // table.
        for (int i = 0; i < 4; i++)
            solid.At(new(MathF.Cos(i * 1.57f + 0.4f) * 1.05f, 0, MathF.Sin(i * 1.57f + 0.4f) * 1.05f), 0,
                () => solid.Tube([(Vector3.Zero, 0.2f), (new(0, 0.42f, 0), 0.22f)], 8, Strip.Planks, Tones.Oak.Bright(0.9f)));
        solid.At(0.1f, 0.7f, 0,
            () => solid.Tube([(Vector3.Zero, 0.1f), (new(0, 0.09f, 0), 0.13f), (new(0, 0.17f, 0), 0.05f)], 8, Strip.Plain, Rgb(0x6D8C86)));
    }

    private static void Jars(Solid solid)
    {
        // Scaling works from each jar's own origin on the ground, so larger jars grow upwards and
        // stay sunk: the heights are 0.56, 0.7 and 0.84.
        for (int i = 0; i < 3; i++)
            solid.At(new(i * 0.55f - 0.5f, 0, i % 2 * 0.4f - 0.2f), 0, () => solid.Tube(
                [(new(0, -0.1f, 0), 0.16f), (new(0, 0.3f, 0), 0.3f), (new(0, 0.55f, 0), 0.24f), (new(0, 0.64f, 0), 0.14f),
                    (new(0, 0.7f, 0), 0.18f)], 9, Strip.Plain,
                i == 1 ? Rgb(0x7A5138) : Rgb(0xA06A44)), scale: 0.8f + 0.2f * i);
    }

    private static void Crates(Solid solid)
    {
        // Boxes have no bottom by default, so the lower crates are sunk by 0.05. This one's top is
        // then at 0.7, where the third crate stands.
        solid.At(new(-0.35f, -0.05f, 0), 8, () => solid.Box(0.8f, 0.75f, 0.8f, Strip.Planks, Tones.Oak));
        solid.At(new(0.5f, -0.05f, 0.1f), -14, () => solid.Box(0.7f, 0.6f, 0.7f, Strip.Planks, Tones.Oak.Bright(0.9f)));
        solid.At(new(-0.25f, 0.7f, 0), 30, () => solid.Box(0.6f, 0.5f, 0.6f, Strip.Planks, Tones.Oak.Bright(1.1f)));
    }
}
