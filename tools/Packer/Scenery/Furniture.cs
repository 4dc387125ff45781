using System.Numerics;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>What people have put up outside their houses.</summary>
internal static class Furniture
{
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Fence"] = new(Fence) { Blocks = [new(0, 0, 3.2f, 0.8f)], IsLow = true, Room = 1 },
        ["StoneLantern"] = new(StoneLantern) { Blocks = [new(0, 0, 0.9f, 0.9f)], Room = 1 },
        ["Well"] = new(Well) { Blocks = [new(0, 0, 2, 2)], Room = 2 },
        ["Haystack"] = new(Haystack) { Blocks = [new(0, 0, 2.2f, 2.2f)] },
        ["Cart"] = new(Cart) { Blocks = [new(0, 0, 1.6f, 2.6f)] },

        // One beside the other they make stairs on every slope.
        ["StepStone"] = new(solid => solid.At(0, -0.4f, 0, () => solid.Box(1, 0.5f, 4.4f, Strip.Plain, Tones.Stone))) { IsMerged = true, Room = 0.1f },
    };

    private static void Fence(Solid solid)
    {
        for (int i = 0; i < 2; i++)
            solid.At(i * 1.5f - 1.5f, -0.5f, 0, () => solid.Post(0.09f, 1.65f, Strip.Bark, Tones.Oak, 6));
        foreach (float y in (ReadOnlySpan<float>)[0.45f, 0.85f])
            solid.Tube([(new(-1.6f, y, 0.02f), 0.055f), (new(0, y + 0.04f, -0.05f), 0.06f), (new(1.6f, y, 0.02f), 0.055f)], 5, Strip.Bark, Tones.Oak.Bright(1.1f));
    }

    private static void StoneLantern(Solid solid)
    {
        solid.At(0, -0.3f, 0, () => solid.Box(0.8f, 0.5f, 0.8f, Strip.Plain, Tones.Stone, taper: 0.06f));
        solid.At(0, 0.2f, 0, () => solid.Post(0.15f, 0.9f, Strip.Plain, Tones.Stone, 8));
        solid.At(0, 1.1f, 0, () => solid.Box(0.56f, 0.1f, 0.56f, Strip.Plain, Tones.Stone, taper: -0.05f, hasBottom: true));
        solid.At(0, 1.2f, 0, () => solid.Box(0.42f, 0.4f, 0.42f, Strip.Plain, Rgb(0xFFD98A)));
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                solid.At(x * 0.2f, 1.2f, z * 0.2f, () => solid.Box(0.1f, 0.4f, 0.1f, Strip.Plain, Tones.Stone));
        solid.At(0, 1.6f, 0, () => new Roof(0.95f, 0.95f, 0.34f, 0) { Lift = 0.12f, Cover = Strip.Plain, Color = Tones.Stone, RidgeColor = Tones.Stone, FinialColor = Tones.Stone }.Build(solid));
    }

    private static void Well(Solid solid)
    {
        solid.Tube([(new(0, -0.5f, 0), 0.95f), (new(0, 0.7f, 0), 0.9f)], 12, Strip.Masonry, Tones.Stone, closed: false);
        solid.Sheet((u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.9f - 0.22f * v) + new Vector3(0, 0.7f, 0), 12, 1, Strip.Plain, Tones.Stone, new(4, 0.3f));
        solid.Sheet((u, v) => new Vector3(MathF.Cos(u * MathF.Tau), 0, MathF.Sin(u * MathF.Tau)) * (0.68f * (1 - v)) + new Vector3(0, 0.3f, 0), 12, 1, Strip.Plain, Rgb(0x22343A), new(4, 0.3f));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 1.05f, 0, 0, () => solid.Post(0.08f, 2.3f, Strip.Planks, Tones.Oak, 6));
        solid.At(0, 2.1f, 0, () => new Roof(3, 1.9f, 0.7f, 2) { Lift = 0.2f }.Build(solid));
        solid.Tube([(new(-1.05f, 1.7f, 0), 0.06f), (new(1.05f, 1.7f, 0), 0.06f)], 6, Strip.Planks, Tones.Oak);
    }

    private static void Haystack(Solid solid) => solid.Tube(
        [(new(0, -0.2f, 0), 1.05f), (new(0, 0.8f, 0), 1.15f), (new(0, 1.6f, 0), 0.8f), (new(0, 2.2f, 0), 0.3f), (new(0, 2.5f, 0), 0.05f)], 10, Strip.Thatch, Rgb(0xD9B868));

    private static void Cart(Solid solid)
    {
        solid.At(0, 0.72f, 0, () => solid.Box(1.2f, 0.1f, 2, Strip.Planks, Tones.Oak, hasBottom: true));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            solid.At(side * 0.6f, 0.8f, 0, () => solid.Box(0.07f, 0.34f, 2, Strip.Planks, Tones.Oak.Bright(0.9f)));
            solid.Tube([(new(side * 0.5f, 0.72f, 0.9f), 0.05f), (new(side * 0.4f, 0.62f, 2.4f), 0.04f)], 5, Strip.Planks, Tones.Oak);
            Wheel(solid, side * 0.74f);
        }
        for (int i = 0; i < 3; i++)
            solid.At(new(0.1f * i - 0.15f, 0.82f, i * 0.6f - 0.6f), i * 40, () => solid.Tube([(Vector3.Zero, 0.28f), (new(0, 0.3f, 0), 0.36f), (new(0, 0.62f, 0), 0.12f)], 7, Strip.Thatch, Rgb(0xCDB184)));
    }

    private static void Wheel(Solid solid, float x)
    {
        const int spokes = 8;
        for (int i = 0; i < spokes; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / spokes);
            var (next, along) = MathF.SinCos((i + 1) * MathF.Tau / spokes);
            Vector3 middle = new(x, 0.6f, 0), rim = middle + new Vector3(0, sine, cosine) * 0.58f;
            solid.Tube([(rim, 0.06f), (middle + new Vector3(0, next, along) * 0.58f, 0.06f)], 5, Strip.Planks, Tones.DarkOak, closed: false);
            solid.Tube([(middle, 0.045f), (rim, 0.035f)], 4, Strip.Planks, Tones.Oak, closed: false);
        }
    }
}
