/*
 * Models the stalls and goods of street traders and lists them with the ground that they block.
 * Potter and Grocer share Mat, which lays out six goods below a parasol and calls Vase or Basket
 * with the number of the place, from 0 to 5. All variation comes from such indices and not from
 * solid.Random, so the sizes and colours asked for here are the same each time.
 */
using System.Numerics;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Goods that traders show in the street.</summary>
internal static class Wares
{
    private static readonly Color s_wicker = Rgb(0xC9A86A);
    /// <summary>
    /// Dyer hangs the first five as cloth by direct index, so the list must not get shorter than
    /// that.
    /// </summary>
    private static readonly Color[] s_dyes = [Rgb(0x2F5B7C), Rgb(0xC9523A), Rgb(0xEDE0C4), Rgb(0xD9A441), Rgb(0x5C8A72), Rgb(0x8A4A6A)];

    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Potter"] = new(solid => Mat(solid, Rgb(0xD9A441), Vase)) { Blocks = [new(0, 0, 2.4f, 1.8f)], IsLow = true },
        ["Grocer"] = new(solid => Mat(solid, Rgb(0xC9523A), Basket)) { Blocks = [new(0, 0, 2.4f, 1.8f)], IsLow = true },
        ["Dyer"] = new(Dyer) { Blocks = [new(0, 0, 3.6f, 1.2f)] },
        ["Cookshop"] = new(Cookshop) { Blocks = [new(0, 0, 3.2f, 2)] },
        ["Sacks"] = new(Sacks) { Blocks = [new(0, 0, 1.6f, 1.2f)], IsLow = true },
    };

    /// <summary>Two rows of goods on the ground, below a parasol of oiled paper.</summary>
    private static void Mat(Solid solid, Color paper, Action<Solid, int> ware)
    {
        solid.At(0, -0.05f, 0, () => solid.Box(2.5f, 0.09f, 1.7f, Strip.Thatch, s_wicker));
        // Integer division and remainder turn i into a row and a column: 4 is the middle of the
        // second row, at x = 0 and z = 0.32. The lambda captures i itself, so At has to run it at
        // once; later, i would be 6, past the end of Basket's colours.
        for (int i = 0; i < 6; i++)
            solid.At(i % 3 * 0.76f - 0.76f, 0.04f, i / 3 * 0.72f - 0.4f, () => ware(solid, i));
        solid.At(0.4f, 0, 0.75f, () => Parasol(solid, paper));
    }

    private static void Parasol(Solid solid, Color paper)
    {
        const int ribs = 16;
        solid.Post(0.035f, 2.85f, Strip.Planks, Tones.Oak, 5);
        // A cone: u goes around it, and v goes from the rim, 1.55 wide and 2.25 high, to the tip
        // at 2.75.
        Vector3 Point(float u, float v) =>
            new(MathF.Cos(u * MathF.Tau) * 1.55f * (1 - v), 2.25f + 0.5f * v, MathF.Sin(u * MathF.Tau) * 1.55f * (1 - v));
        solid.Sheet((u, v) => Point(u, v * 0.14f), ribs, 1, Strip.Plain, Rgb(0xF0E4CC), new(4, 0.3f), smooth: false);
        // Stops at v = 0.99, where the hole is 0.016 in radius and hidden by the pole, which is
        // thicker and rises above the tip.
        solid.Sheet((u, v) => Point(u, 0.14f + v * 0.85f), ribs, 1, Strip.Plain, paper, new(4, 1), smooth: false);
        // The underside: 1 - u reverses the direction so that it faces down, and the shift by 0.02
        // keeps it apart from the upper side.
        solid.Sheet((u, v) => Point(1 - u, v * 0.99f) - new Vector3(0, 0.02f, 0), ribs, 1, Strip.Plain, paper, new(4, 1), smooth: false);
    }

    private static void Vase(Solid solid, int number)
    {
        ReadOnlySpan<Color> glazes = [Rgb(0x8FB8A4), Rgb(0xE8E6DC), Rgb(0x3F5F8A), Rgb(0x8A5A3C)];
        // The front row, 0 to 2, grows from 0.36 to 0.48. The back row is taller, from 0.85 down
        // to 0.69, so that it shows behind the front one.
        float height = number < 3 ? 0.36f + 0.06f * number : 0.85f - 0.08f * (number % 3);
        solid.Tube(
            [(Vector3.Zero, 0.11f), (new(0, height * 0.35f, 0), 0.22f), (new(0, height * 0.62f, 0), 0.21f),
                (new(0, height * 0.85f, 0), 0.08f), (new(0, height, 0), 0.12f)],
            9, Strip.Plain, glazes[number % glazes.Length]);
    }

    private static void Basket(Solid solid, int number)
    {
        ReadOnlySpan<Color> crops = [Rgb(0xE08A32), Rgb(0x86A848), Rgb(0xC4402C), Rgb(0xE3C26A), Rgb(0x6A4470), Rgb(0xA9C46A)];
        float height = number < 3 ? 0.2f : 0.45f;
        solid.Tube([(Vector3.Zero, 0.24f), (new(0, height, 0), 0.34f)], 9, Strip.Thatch, s_wicker);
        // Six pieces go around the rim, as 1.05 is about a sixth of a turn, and the last lies 0.09
        // higher in the middle.
        for (int i = 0; i < 7; i++)
        {
            var position = i == 6
                ? new(0, height + 0.05f, 0)
                : new Vector3(MathF.Cos(i * 1.05f) * 0.19f, height - 0.04f, MathF.Sin(i * 1.05f) * 0.19f);
            // The crop is chosen without a remainder, unlike the glaze in Vase, so number must
            // stay below 6.
            solid.Tube([(position, 0.05f), (position + new Vector3(0, 0.09f, 0), 0.11f), (position + new Vector3(0, 0.19f, 0), 0.04f)], 6,
                Strip.Plain, crops[number]);
        }
    }

    /// <summary>Lengths of cloth over a high pole, and bolts on a bench before them.</summary>
    private static void Dyer(Solid solid)
    {
        foreach (float x in (ReadOnlySpan<float>)[-1.75f, 1.75f])
            solid.At(x, -0.1f, 0.3f, () => solid.Post(0.06f, 3.3f, Strip.Planks, Tones.Oak, 6));
        solid.Tube([(new(-1.95f, 3, 0.3f), 0.04f), (new(1.95f, 3, 0.3f), 0.04f)], 5, Strip.Planks, Tones.Oak);
        solid.At(0, -0.05f, -0.3f, () => solid.Box(2.8f, 0.6f, 0.6f, Strip.Planks, Tones.Oak));
        for (int i = 0; i < 5; i++)
        {
            // The remainder mixes the lengths without a draw: 1.9, 2.3, 2.1, 1.9 and 2.3.
            float x = i * 0.66f - 1.32f, length = 1.9f + 0.2f * (i * 2 % 3);
            // v is 1 at the pole and 0 at the hem. The wave is scaled by 1 - v, so the cloth is
            // still at the pole and swings most at the hem.
            Vector3 Point(float u, float v) =>
                new(x + (u - 0.5f) * 0.58f, 3.04f - (1 - v) * length, 0.25f + 0.1f * MathF.Sin(v * 4 + u * 3 + i) * (1 - v));
            solid.Sheet(Point, 3, 5, Strip.Plain, s_dyes[i], new(0.6f, 1));
            // The back of the cloth, reversed by 1 - u. It hangs 0.1 behind the front, so the pole
            // at z = 0.3 runs between the two.
            solid.Sheet((u, v) => Point(1 - u, v) + new Vector3(0, 0, 0.1f), 3, 5, Strip.Plain, s_dyes[i], new(0.6f, 1));
            // The radius of 0.12 puts the bolt exactly on the bench, whose top is at 0.55. The
            // shift by 3 gives it another colour than the cloth above.
            solid.Tube([(new(x * 0.8f, 0.67f, -0.62f), 0.12f), (new(x * 0.8f, 0.67f, 0), 0.12f)], 8,
                Strip.Plain, s_dyes[(i + 3) % s_dyes.Length]);
        }
    }

    /// <summary>A stove with towers of steamer baskets below a small tiled roof.</summary>
    private static void Cookshop(Solid solid)
    {
        for (int i = 0; i < 4; i++)
            solid.At(i % 2 == 0 ? -1.4f : 1.4f, -0.1f, i < 2 ? -0.8f : 0.8f, () => solid.Post(0.07f, 2.7f, Strip.Planks, Tones.Lacquer, 6));
        solid.At(0, 2.45f, 0, () => new Roof(4, 2.8f, 0.85f, 2.6f) { Lift = 0.25f }.Build(solid));
        solid.At(0, -0.1f, -0.35f, () => solid.Box(2.6f, 0.95f, 0.95f, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        // The remainder is taken before the sum, so the towers have 2, 4 and 3 baskets. Each
        // basket is 0.17 high, the same as the step between levels, and the first stands on the
        // stove's top at 0.85.
        for (int tower = 0; tower < 3; tower++)
            for (int level = 0; level < 2 + tower * 2 % 3; level++)
            {
                var foot = new Vector3(tower * 0.8f - 0.8f, 0.85f + level * 0.17f, -0.35f);
                solid.Tube([(foot, 0.3f), (foot + new Vector3(0, 0.12f, 0), 0.33f), (foot + new Vector3(0, 0.17f, 0), 0.27f)], 10,
                    Strip.Thatch, Rgb(0xDDBE82));
            }
        solid.At(new(-1.4f, 1.55f, -1.1f), 0, () => Market.Lantern(solid), scale: 0.8f);
    }

    private static void Sacks(Solid solid)
    {
        ReadOnlySpan<Color> grains = [Rgb(0xF0E8D2), Rgb(0xB8502C), Rgb(0xD9B04A), Rgb(0x6F7F40)];
        for (int i = 0; i < grains.Length; i++)
        {
            // Every second sack stands further back and is 0.12 taller, so the row zigzags.
            var foot = new Vector3(i * 0.42f - 0.63f, 0, i % 2 * 0.55f - 0.28f);
            var top = foot + new Vector3(0, 0.5f + 0.12f * (i % 2), 0);
            // The sack narrows just below the top and widens again to 0.31, like a rolled rim.
            solid.Tube([(foot, 0.26f), (Vector3.Lerp(foot, top, 0.4f), 0.33f), (top - new Vector3(0, 0.08f, 0), 0.26f), (top, 0.31f)], 8,
                Strip.Thatch, Rgb(0xCDB184));
            // The heap of grain starts at 0.26, inside that rim, so the cloth shows around it.
            solid.Tube([(top, 0.26f), (top + new Vector3(0, 0.14f, 0), 0.02f)], 8, Strip.Plain, grains[i]);
        }
    }
}
