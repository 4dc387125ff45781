/*
 * Paints ground textures and their normal maps from formulas. A table gives each kind a bump
 * strength and a function that turns a position in the texture, u and v from 0 to 1, into a colour
 * and a height. The table's keys are also the job names, and importing a job evaluates its
 * function over the picture for the colours and again for the heights. These functions must
 * therefore depend on u and v alone, or the bumps would not line up with the colours. The average
 * colour comes from the same functions, so it follows any change to them.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenes;

/// <summary>Makes the textures of the ground, each with a normal map.</summary>
public sealed class GroundImporter : Importer
{
    private const int Size = 512;
    private const string Folder = "Textures/Ground/";

    /// <summary>
    /// A new entry here is enough to give a kind its job, its name and its average colour.
    /// </summary>
    private static readonly Dictionary<string, (Func<float, float, (Color Color, float Height)> Paint, float Bumps)> s_kinds = new()
    {
        ["Meadow"] = (Meadow, 1.2f),
        ["Earth"] = (Earth, 3),
        ["Cliff"] = (Cliff, 5),
        ["Sand"] = (Sand, 2),
        ["Paving"] = (Paving, 4),
        ["Leaves"] = (Leaves, 3),
        ["Moss"] = (Moss, 3),
    };

    public static IEnumerable<string> Names => s_kinds.Keys;

    /// <summary>
    /// The path has no extension, because Import appends a different ending for each of its two
    /// pictures: "Meadow" gives "Textures/Ground/Meadow".
    /// </summary>
    public static string NameOf(string kind) => Folder + kind;

    /// <summary>The average colour, which the ground has from afar.</summary>
    public static Color ColorOf(string kind)
    {
        const int side = 32;
        var sum = Vector4.Zero;
        // One index runs over a grid of 32 by 32 cell centres: 33 is column 1, row 1, so u and v
        // are both 1.5 / 32.
        for (int i = 0; i < side * side; i++)
            sum += s_kinds[kind].Paint((i % side + 0.5f) / side, (i / side + 0.5f) / side).Color.ToVector();
        sum /= side * side;
        return new(sum.X, sum.Y, sum.Z);
    }

    public override IEnumerable<string> FindJobs(SourceTree sources) => s_kinds.Keys;

    public override void Import(PackJob job)
    {
        var (paint, bumps) = s_kinds[job.Name];
        (Color Color, float Height) At(int x, int y) => paint((x + 0.5f) / Size, (y + 0.5f) / Size);
        job.Add(NameOf(job.Name) + ".tga", Paint(Size, Size, (x, y) => At(x, y).Color));
        job.Add(NameOf(job.Name) + "_nmp.png", PaintBumps(Size, bumps, (x, y) => At(x, y).Height));
    }

    private static (Color, float) Meadow(float u, float v)
    {
        // Short blades that lean to one side or the other. Over the texture's height they lean by 40 cells, after which the noise repeats,
        // so there is no seam.
        float left = Noise(u * 120 + v * 40, v * 70, 40, 70, 1), right = Noise(u * 120 - v * 40, v * 70, 40, 70, 2),
            fine = Noise(u * 190, v * 190, 190, 190, 5);
        float blades = Math.Max(left, right) * 0.7f + fine * 0.3f, wide = Cloud(u, v, 5, 5, 3);
        var color = Color.Lerp(Rgb(0x52713A), Rgb(0x8CA055), wide * 0.8f + blades * 0.3f - 0.1f);
        return (color.Bright(0.62f + 0.5f * blades), blades * 0.3f + wide * 0.4f);
    }

    private static (Color, float) Earth(float u, float v)
    {
        // Trodden clay with drifts of pressed-in grit. Large patches would look like stripes where a road leads away from the viewer.
        float wide = Cloud(u, v, 4, 6, 11), fine = Cloud(u, v, 64, 3, 12), drift = Curves.Smooth(0.45f, 0.7f, Cloud(u, v, 5, 3, 14));
        // The share of cells with a chip grows from 0.14 outside the drifts to 0.36 inside them.
        var (grit, random) = Grit(u, v, 46, 0.14f + 0.22f * drift, 13);
        var ground = Color.Lerp(Rgb(0x846C50), Rgb(0xB59D78), 0.35f + wide * 0.36f).Bright(0.86f + 0.28f * fine);
        return (Color.Lerp(ground, Rgb(0x948A78).Bright(0.74f + 0.44f * random), grit * 0.7f), wide * 0.6f + fine * 0.16f + grit * 0.07f);
    }

    private static (Color, float) Cliff(float u, float v)
    {
        // Bent layers with worn clefts. They are light enough to show their form in the shade.
        float bend = Cloud(u, v, 3, 3, 21), rough = Cloud(u, v, 14, 5, 23),
            layers = Noise((u + bend * 0.25f) * 5, (v + bend * 0.4f) * 16, 5, 16, 22) * 0.6f
                + Noise(u * 12, (v + bend * 0.4f) * 40, 12, 40, 25) * 0.4f;
        // Shifting the position by the noises bends the clefts, which would otherwise be
        // straighter.
        var (nearest, next, random) = Stones(u + (rough - 0.5f) * 0.07f, v + (bend - 0.5f) * 0.2f, 7, 12, 24);
        float crack = Curves.Smooth(0, 0.16f, next - nearest + rough * 0.12f);
        float light = 0.42f + 0.34f * layers + 0.42f * (rough - 0.5f) + 0.1f * random;
        return (Color.Lerp(Rgb(0x62625E), Rgb(0x94938A), light).Bright((0.7f + 0.42f * light) * (0.84f + 0.16f * crack)),
            layers * 0.5f + rough * 0.5f + crack * 0.1f);
    }

    private static (Color, float) Sand(float u, float v)
    {
        // The scale and the period of the noise are both 200, so it ends where it began at the
        // opposite edge. Change them together, or a seam appears.
        float wide = Cloud(u, v, 7, 4, 31), fine = Noise(u * 200, v * 200, 200, 200, 32);
        var (grit, random) = Grit(u, v, 40, Curves.Smooth(0.4f, 0.7f, Cloud(u, v, 4, 3, 34)), 33);
        var color = Color.Lerp(Rgb(0xA39270), Rgb(0xC6B690), wide).Bright(0.9f + 0.14f * fine);
        return (Color.Lerp(color, Color.Lerp(Rgb(0x7E7A6E), Rgb(0xB0A690), random), grit * 0.75f), wide * 0.3f + grit * 0.14f);
    }

    /// <summary>
    /// Angular chips in a share of the cells. Returns how much a chip covers the point, and a random number for each chip.
    /// </summary>
    private static (float Cover, float Random) Grit(float u, float v, int cells, float share, int seed)
    {
        var (nearest, next, random) = Stones(u, v, cells, cells, seed);
        // Only random numbers below the share yield chips, so they would be too alike to use
        // directly. Multiplying and keeping the fraction spreads them out again: 0.1 gives size
        // 0.7, so a gap of 0.22, and returns 0.1 from 9.1.
        float size = random * 37 % 1, gap = 0.5f - 0.4f * size;
        return (random < share ? Curves.Smooth(gap, gap + 0.14f, next - nearest) : 0, random * 91 % 1);
    }

    /// <summary>Worn slabs in courses.</summary>
    private static (Color, float) Paving(float u, float v)
    {
        const int courses = 8;
        int course = (int)(v * courses), slabs = course % 2 == 0 ? 5 : 6;
        // The hash shifts each course sideways, so that the joints don't line up.
        float along = (u + Hash(course, 5)) * slabs, across = v * courses % 1;
        // The remainder gives a slab cut by the texture's edge the same number on both sides. With
        // a shift of 0.5 and 5 slabs, along runs from 2.5 to 7.5, and slab 2 is at both ends.
        int slab = (int)along % slabs;
        float rough = Cloud(u, v, 16, 5, 41), wide = Cloud(u, v, 4, 3, 43),
            edge = Math.Min(Math.Min(along % 1, 1 - along % 1) * 1.5f, Math.Min(across, 1 - across)) + (rough - 0.5f) * 0.05f;
        float joint = Curves.Smooth(0.01f, 0.07f, edge);
        var stone = Color.Lerp(Rgb(0x86837C), Rgb(0xAFA592), Hash(slab, course, 6) * 0.6f + wide * 0.4f).Bright(0.72f + 0.42f * rough);
        return (Color.Lerp(Rgb(0x6A6450), stone, 0.25f + 0.75f * joint), joint * 0.45f + rough * 0.3f + 0.08f * Hash(slab, course, 7));
    }

    private static (Color, float) Leaves(float u, float v)
    {
        var (nearest, next, random) = Stones(u, v, 30, 30, 51);
        float leaf = Curves.Smooth(0, 0.14f, next - nearest), wide = Cloud(u, v, 6, 4, 52);
        Color[] colors = [Rgb(0x8E7A44), Rgb(0xA98F4C), Rgb(0x74713C), Rgb(0x6E8044)];
        // The factor stays below 4 so that even a random number of 1 selects the last colour,
        // index 3.
        var color = colors[(int)(random * 3.99f)].Bright(0.62f + 0.42f * leaf - 0.25f * nearest);
        return (Color.Lerp(color, Rgb(0x5C5234), 0.45f * (1 - wide)), leaf * 0.5f + random * 0.4f);
    }

    private static (Color, float) Moss(float u, float v)
    {
        float cushions = Cloud(u, v, 9, 5, 61), fine = Noise(u * 170, v * 170, 170, 170, 62);
        return (Color.Lerp(Rgb(0x4E6632), Rgb(0x8FA050), cushions).Bright(0.78f + 0.4f * fine), cushions + fine * 0.25f);
    }
}
