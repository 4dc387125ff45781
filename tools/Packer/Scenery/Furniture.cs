using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>What people have put up outside their houses.</summary>
internal static class Furniture
{
    private static readonly Color s_oak = Rgb(0x9B7350);
    private static readonly Color s_stone = Rgb(0xC2B9A8);
    private static readonly Color s_red = Rgb(0xB8402C);

    public static readonly Dictionary<string, Prop> All = new()
    {
        // Its arch rises from both ends, so that boats pass below.
        ["StoneBridge"] = new(solid => StoneBridge(solid, 26, 5, 3.2f))
        {
            Size = StaticUnitType.Large,
            Room = 5,
            Decks = [new(new(0, 0, 26, 4.2f), (x, _) => Arch(x, 26, 3.2f), IsUpper: true)],
        },
        ["Fence"] = new(Fence) { Blocks = [new(0, 0, 3.2f, 0.8f)], IsLow = true, Room = 1 },
        ["StoneLantern"] = new(StoneLantern) { Blocks = [new(0, 0, 0.9f, 0.9f)], Room = 1 },
        ["LanternPost"] = new(LanternPost) { Blocks = [new(0, 0, 0.6f, 0.6f)], Room = 1 },
        ["Stall"] = new(solid => Stall(solid, s_red)) { Blocks = [new(0, 0.1f, 3.4f, 2)] },
        ["StallBlue"] = new(solid => Stall(solid, Rgb(0x3F6C86))) { Blocks = [new(0, 0.1f, 3.4f, 2)] },
        ["TeaTable"] = new(TeaTable) { Blocks = [new(0, 0, 1.4f, 1.4f)] },
        ["Well"] = new(Well) { Blocks = [new(0, 0, 2, 2)], Room = 2 },
        ["Jars"] = new(Jars) { Blocks = [new(0, 0, 1.4f, 1.2f)] },
        ["Crates"] = new(Crates) { Blocks = [new(0, 0, 1.6f, 1.2f)] },
        ["Haystack"] = new(Haystack) { Blocks = [new(0, 0, 2.2f, 2.2f)] },
        ["Boat"] = new(Boat) { Room = 3 },
        ["Jetty"] = new(solid => Jetty(solid, 9)) { Decks = [new(new(0, 0, 2.4f, 9), (_, _) => 0.1f)], Room = 2 },
        ["MemorialGate"] = new(MemorialGate) { Size = StaticUnitType.Large, Blocks = [new(-3.6f, 0, 1, 1.6f), new(3.6f, 0, 1, 1.6f), new(-6, 0, 1, 1.6f), new(6, 0, 1, 1.6f)], Room = 5 },
    };

    /// <summary>The height of a bridge's way at a place along it.</summary>
    private static float Arch(float x, float length, float rise) => rise * (0.5f + 0.5f * MathF.Cos(Math.Clamp(x / length * 2, -1, 1) * MathF.PI)) + 0.12f;

    private static void StoneBridge(Solid solid, float length, float width, float rise)
    {
        const int steps = 20;
        float half = width / 2;
        solid.Sheet((u, v) => new((u - 0.5f) * length, Arch((u - 0.5f) * length, length, rise), (v - 0.5f) * width), steps, 2, Strip.Masonry, s_stone, new(length, 2.4f));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(Vector3.Zero, side < 0 ? 0 : 180, () =>
            {
                // The side wall leaves an arch open for the water.
                solid.Sheet((u, v) => SidePoint(u, v, length, rise, -half), steps * 2, 2, Strip.Masonry, s_stone.Bright(0.95f), new(length, 2.4f), smooth: false);
                Parapet(solid, length, rise, half - 0.15f);
            });
        solid.Sheet((u, v) => SidePoint(1 - u, 0, length, rise, (v - 0.5f) * width), steps * 2, 1, Strip.Masonry, s_stone.Bright(0.7f), new(length, 2.4f));
    }

    private static Vector3 SidePoint(float u, float v, float length, float rise, float z)
    {
        float x = (u - 0.5f) * length, top = Arch(x, length, rise), open = length * 0.27f;
        float bottom = MathF.Abs(x) < open ? MathF.Min(top - 0.55f, -3 + (rise + 2.4f) * MathF.Sqrt(1 - x * x / open / open)) : -3;
        return new(x, float.Lerp(bottom, top, v), z);
    }

    private static void Parapet(Solid solid, float length, float rise, float away)
    {
        const float step = 1.86f;
        for (float x = -length / 2 + 0.4f; x < length / 2 - 0.2f; x += step)
        {
            float next = Math.Min(x + step, length / 2 - 0.3f), from = Arch(x, length, rise), to = Arch(next, length, rise), place = x;
            solid.At(place, from - 0.1f, -away, () =>
            {
                solid.Box(0.26f, 1.15f, 0.26f, Strip.Plain, s_stone);
                solid.At(0, 1.15f, 0, () => solid.Box(0.34f, 0.14f, 0.34f, Strip.Plain, s_stone.Bright(1.06f), taper: 0.08f));
            });
            Slab(solid, new(place, from, -away), new(next, to, -away), 0.12f, 0.78f, 0.14f);
        }
    }

    /// <summary>An upright plate between two places, between two heights above them.</summary>
    private static void Slab(Solid solid, Vector3 from, Vector3 to, float low, float high, float thick)
    {
        Vector3 down = new(0, low, 0), up = new(0, high, 0), out_ = new(0, 0, thick / 2);
        solid.Quad(from + down - out_, from + up - out_, to + up - out_, to + down - out_, Strip.Plain, s_stone.Bright(0.94f));
        solid.Quad(to + down + out_, to + up + out_, from + up + out_, from + down + out_, Strip.Plain, s_stone.Bright(0.94f));
        solid.Quad(from + up - out_, from + up + out_, to + up + out_, to + up - out_, Strip.Plain, s_stone);
    }

    private static void Fence(Solid solid)
    {
        for (int i = 0; i < 2; i++)
            solid.At(i * 1.5f - 1.5f, -0.5f, 0, () => solid.Post(0.09f, 1.65f, Strip.Bark, s_oak, 6));
        foreach (float y in (ReadOnlySpan<float>)[0.45f, 0.85f])
            solid.Tube([(new(-1.6f, y, 0.02f), 0.055f), (new(0, y + 0.04f, -0.05f), 0.06f), (new(1.6f, y, 0.02f), 0.055f)], 5, Strip.Bark, s_oak.Bright(1.1f));
    }

    private static void StoneLantern(Solid solid)
    {
        solid.At(0, -0.3f, 0, () => solid.Box(0.8f, 0.5f, 0.8f, Strip.Plain, s_stone, taper: 0.06f));
        solid.At(0, 0.2f, 0, () => solid.Post(0.15f, 0.9f, Strip.Plain, s_stone, 8));
        solid.At(0, 1.1f, 0, () => solid.Box(0.56f, 0.1f, 0.56f, Strip.Plain, s_stone, taper: -0.05f, hasBottom: true));
        solid.At(0, 1.2f, 0, () => solid.Box(0.42f, 0.4f, 0.42f, Strip.Plain, Rgb(0xFFD98A)));
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                solid.At(x * 0.2f, 1.2f, z * 0.2f, () => solid.Box(0.1f, 0.4f, 0.1f, Strip.Plain, s_stone));
        solid.At(0, 1.6f, 0, () => new Roof(0.95f, 0.95f, 0.34f, 0) { Lift = 0.12f, Cover = Strip.Plain, Color = s_stone, RidgeColor = s_stone, FinialColor = s_stone }.Build(solid));
    }

    private static void LanternPost(Solid solid)
    {
        solid.At(0, -0.4f, 0, () => solid.Post(0.08f, 3.5f, Strip.Planks, s_oak, 6));
        solid.At(0.3f, 2.9f, 0, () => solid.Box(1.1f, 0.09f, 0.09f, Strip.Planks, s_oak, hasBottom: true));
        solid.At(0.7f, 2.1f, 0, () => Lantern(solid));
    }

    /// <summary>A red paper lantern that hangs below its place's top.</summary>
    private static void Lantern(Solid solid)
    {
        solid.Tube([(new(0, 0, 0), 0.14f), (new(0, 0.1f, 0), 0.25f), (new(0, 0.3f, 0), 0.31f), (new(0, 0.5f, 0), 0.25f), (new(0, 0.6f, 0), 0.14f)], 10, Strip.Plain, Rgb(0xFF6A3C));
        solid.Tube([(new(0, 0.58f, 0), 0.15f), (new(0, 0.66f, 0), 0.15f)], 8, Strip.Plain, Rgb(0xE0B255));
        solid.Tube([(new(0, -0.4f, 0), 0.05f), (new(0, 0.02f, 0), 0.03f)], 5, Strip.Plain, Rgb(0xE0B255));
        solid.Tube([(new(0, 0.64f, 0), 0.015f), (new(0, 0.84f, 0), 0.015f)], 4, Strip.Plain, s_oak);
    }

    private static void Stall(Solid solid, Color cloth)
    {
        for (int i = 0; i < 4; i++)
            solid.At(i % 2 == 0 ? -1.5f : 1.5f, 0, i < 2 ? -0.9f : 0.9f, () => solid.Post(0.06f, i < 2 ? 2.2f : 2.6f, Strip.Planks, s_oak, 6));
        solid.At(0, 0.85f, -0.2f, () => solid.Box(3, 0.1f, 1.2f, Strip.Planks, s_oak, hasBottom: true));
        solid.Quad(new(-1.5f, 0, -0.78f), new(-1.5f, 0.86f, -0.78f), new(1.5f, 0.86f, -0.78f), new(1.5f, 0, -0.78f), Strip.Planks, s_oak.Bright(0.85f));
        for (int stripe = 0; stripe < 8; stripe++)
        {
            float left = -1.8f + stripe * 0.45f;
            var color = stripe % 2 == 0 ? cloth : Rgb(0xF0E4CC);
            Vector3 Point(float u, float v) => new(left + u * 0.45f, 2.1f + 0.62f * v - 0.16f * MathF.Sin(v * MathF.PI), float.Lerp(-1.5f, 1.2f, v));
            solid.Sheet(Point, 1, 4, Strip.Plain, color, new(0.45f, 1));
            solid.Sheet((u, v) => Point(1 - u, v) - new Vector3(0, 0.03f, 0), 1, 4, Strip.Plain, color.Bright(0.75f), new(0.45f, 1));
            solid.Sheet((u, v) => Point(u, 0) - new Vector3(0, 0.28f * (1 - v), 0), 1, 1, Strip.Plain, color, new(0.45f, 0.3f));
            solid.Sheet((u, v) => Point(1 - u, 0) - new Vector3(0, 0.28f * (1 - v), -0.02f), 1, 1, Strip.Plain, color.Bright(0.75f), new(0.45f, 0.3f));
        }
        ReadOnlySpan<Color> wares = [Rgb(0xD98A3A), Rgb(0x8FA650), Rgb(0xC4552F), Rgb(0xE3C26A)];
        for (int i = 0; i < 4; i++)
        {
            var color = wares[i];
            solid.At(-1.1f + i * 0.72f, 0.95f, -0.25f, () =>
            {
                solid.Tube([(new(0, 0, 0), 0.2f), (new(0, 0.16f, 0), 0.28f)], 8, Strip.Thatch, Rgb(0xC9A86A), closed: false);
                for (int fruit = 0; fruit < 6; fruit++)
                    solid.At(new(MathF.Cos(fruit * 1.05f) * 0.13f, 0.1f, MathF.Sin(fruit * 1.05f) * 0.13f), 0, () => solid.Tube([(new(0, 0, 0), 0.03f), (new(0, 0.07f, 0), 0.09f), (new(0, 0.16f, 0), 0.02f)], 6, Strip.Plain, color));
            });
        }
    }

    private static void TeaTable(Solid solid)
    {
        solid.At(0, 0.62f, 0, () => solid.Box(1.1f, 0.08f, 1.1f, Strip.Planks, s_oak, hasBottom: true));
        solid.Post(0.12f, 0.62f, Strip.Planks, s_oak, 6);
        for (int i = 0; i < 4; i++)
            solid.At(new(MathF.Cos(i * 1.57f + 0.4f) * 1.05f, 0, MathF.Sin(i * 1.57f + 0.4f) * 1.05f), 0, () => solid.Tube([(Vector3.Zero, 0.2f), (new(0, 0.42f, 0), 0.22f)], 8, Strip.Planks, s_oak.Bright(0.9f)));
        solid.At(0.1f, 0.7f, 0, () => solid.Tube([(Vector3.Zero, 0.1f), (new(0, 0.09f, 0), 0.13f), (new(0, 0.17f, 0), 0.05f)], 8, Strip.Plain, Rgb(0x6D8C86)));
    }

    private static void Well(Solid solid)
    {
        solid.Tube([(new(0, -0.5f, 0), 0.95f), (new(0, 0.7f, 0), 0.9f)], 12, Strip.Masonry, s_stone, closed: false);
        solid.Sheet((u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.9f - 0.22f * v) + new Vector3(0, 0.7f, 0), 12, 1, Strip.Plain, s_stone, new(4, 0.3f));
        solid.Sheet((u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.68f * (1 - v)) + new Vector3(0, 0.3f, 0), 12, 1, Strip.Plain, Rgb(0x22343A), new(4, 0.3f));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 1.05f, 0, 0, () => solid.Post(0.08f, 2.3f, Strip.Planks, s_oak, 6));
        solid.At(0, 2.1f, 0, () => new Roof(3, 1.9f, 0.7f, 2) { Lift = 0.2f }.Build(solid));
        solid.Tube([(new(-1.05f, 1.7f, 0), 0.06f), (new(1.05f, 1.7f, 0), 0.06f)], 6, Strip.Planks, s_oak);
    }

    private static void Jars(Solid solid)
    {
        for (int i = 0; i < 3; i++)
            solid.At(new(i * 0.55f - 0.5f, 0, i % 2 * 0.4f - 0.2f), 0, () => solid.Tube(
                [(new(0, -0.1f, 0), 0.16f), (new(0, 0.3f, 0), 0.3f), (new(0, 0.55f, 0), 0.24f), (new(0, 0.64f, 0), 0.14f), (new(0, 0.7f, 0), 0.18f)], 9, Strip.Plain,
                i == 1 ? Rgb(0x7A5138) : Rgb(0xA06A44)), scale: 0.8f + 0.2f * i);
    }

    private static void Crates(Solid solid)
    {
        solid.At(new(-0.35f, -0.05f, 0), 8, () => solid.Box(0.8f, 0.75f, 0.8f, Strip.Planks, s_oak));
        solid.At(new(0.5f, -0.05f, 0.1f), -14, () => solid.Box(0.7f, 0.6f, 0.7f, Strip.Planks, s_oak.Bright(0.9f)));
        solid.At(new(-0.25f, 0.7f, 0), 30, () => solid.Box(0.6f, 0.5f, 0.6f, Strip.Planks, s_oak.Bright(1.1f)));
    }

    private static void Haystack(Solid solid) => solid.Tube(
        [(new(0, -0.2f, 0), 1.05f), (new(0, 0.8f, 0), 1.15f), (new(0, 1.6f, 0), 0.8f), (new(0, 2.2f, 0), 0.3f), (new(0, 2.5f, 0), 0.05f)], 10, Strip.Thatch, Rgb(0xD9B868));

    private static void Boat(Solid solid)
    {
        Vector3 Hull(float u, float v, float shrink)
        {
            // Around from the stern; v goes from the keel to the edge.
            float along = u * 2 - 1, width = (0.72f - shrink) * MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(along), 3)), 0.6f);
            return new(along * (2.7f - shrink), -0.3f + shrink + (0.62f - shrink) * v + 0.45f * MathF.Pow(MathF.Abs(along), 3) * v, -width * (0.45f + 0.55f * v));
        }
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(Vector3.Zero, side, () =>
            {
                solid.Sheet((u, v) => Hull(u, v, 0), 12, 2, Strip.Planks, s_oak, new(5, 1));
                solid.Sheet((u, v) => Hull(1 - u, v, 0.07f), 12, 2, Strip.Planks, s_oak.Bright(0.8f), new(5, 1));
                solid.Sheet((u, v) => Hull(u, 1, v * 0.07f) + new Vector3(0, 0.01f, 0), 12, 1, Strip.Planks, s_oak.Bright(1.15f), new(5, 0.1f));
                solid.Sheet((u, v) => Hull(u, 0.15f, 0.07f) * new Vector3(1, 1, 1 - v), 12, 1, Strip.Planks, s_oak.Bright(0.9f), new(5, 1));
            });
        // A mat roof over the middle.
        solid.Sheet((u, v) => new(u * 2 - 1, 0.3f + 0.85f * MathF.Sin(v * MathF.PI), -0.72f * MathF.Cos(v * MathF.PI)), 3, 8, Strip.Thatch, Rgb(0xB99A62), new(2, 1));
        solid.Sheet((u, v) => new(1 - u * 2, 0.27f + 0.83f * MathF.Sin(v * MathF.PI), -0.7f * MathF.Cos(v * MathF.PI)), 3, 8, Strip.Thatch, Rgb(0x7C6540), new(2, 1));
    }

    private static void Jetty(Solid solid, float length)
    {
        solid.At(0, -0.08f, 0, () => solid.Box(2.3f, 0.16f, length, Strip.Planks, s_oak, hasBottom: true));
        for (float z = -length / 2 + 0.3f; z <= length / 2; z += (length - 0.6f) / 3)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                solid.At(side * 1.05f, -2.5f, z, () => solid.Post(0.11f, 3.1f, Strip.Bark, s_oak.Bright(0.85f), 6));
    }

    /// <summary>A gate over a road that needs no wall: four posts and three roofs.</summary>
    private static void MemorialGate(Solid solid)
    {
        foreach (float x in (ReadOnlySpan<float>)[-3.6f, 3.6f, -6, 6])
        {
            float height = MathF.Abs(x) < 4 ? 6 : 4.6f;
            solid.At(x, -0.5f, 0, () => solid.Box(0.95f, 1.3f, 1.5f, Strip.Masonry, s_stone, taper: 0.08f));
            solid.At(x, 0, 0, () => solid.Post(0.26f, height, Strip.Plain, Rgb(0x9A3B2B)));
        }
        Span(solid, 0, 7.2f, 4.9f, 2.6f);
        Span(solid, -4.8f, 2.4f, 3.7f, 1.8f);
        Span(solid, 4.8f, 2.4f, 3.7f, 1.8f);
    }

    private static void Span(Solid solid, float x, float width, float y, float depth) => solid.At(x, y, 0, () =>
    {
        solid.Box(width, 0.5f, 0.36f, Strip.Frieze, Color.White, hasBottom: true);
        solid.At(0, 0.5f, 0, () => solid.Box(width * 0.96f, 0.6f, 0.24f, Strip.Planks, Rgb(0x9A3B2B)));
        solid.At(0, 1.1f, 0, () => solid.Box(width, 0.4f, 0.5f, Strip.Frieze, Color.White, hasBottom: true));
        solid.At(0, 1.5f, 0, () => new Roof(width + 1.5f, depth, 0.95f, width - 0.2f) { Lift = 0.5f, Color = Rgb(0x4F7A72) }.Build(solid));
    });
}
