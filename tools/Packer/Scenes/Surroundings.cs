/*
 * Makes the water, the distant ridges and the merged props of a scene as meshes, and paints the
 * pictures for its water. Water keeps just the grid cells near or under the water level, while
 * Depths samples the whole ground, so both cover the same square through Land.Size. Merge puts the
 * geometry of many things into shared vertex lists, split so that no mesh exceeds the vertex
 * limit. Mountains builds a full circle in equal sectors, whose neighbours meet because a vertex
 * depends on its column and ring and not on its sector.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>What belongs to one scene alone: its water, and the mountains beyond its end.</summary>
internal static class Surroundings
{
    private const int DepthSize = 512;
    /// <summary>
    /// The depth that maps to a grey of 1: ground 1.6 under the water gives 0.5.
    /// </summary>
    private const float DeepWater = 3.2f;

    /// <summary>Water wherever the ground lies lower. Its textures are pictures of the whole ground.</summary>
    public static Mesh? Water(Land land)
    {
        const float step = 8, half = Land.Size / 2;
        var (positions, uv, triangles) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        for (float x = -half; x < half; x += step)
            for (float z = -half; z < half; z += step)
            {
                // Tests 5 by 5 points, 2 apart and including the cell's edges, so that a narrow
                // stream between the corners still counts: i = 7 tests x + 4, z + 2. The extra 0.1
                // takes in cells whose ground is barely above the water.
                bool isWet = Enumerable.Range(0, 25).Any(i => land.Height(x + i % 5 * step / 4, z + i / 5 * step / 4) < land.Water + 0.1f);
                if (!isWet)
                    continue;
                int first = positions.Count;
                foreach (var (right, up) in new[] { (0f, 0f), (0, step), (step, step), (step, 0) })
                {
                    // The height is 0 and not land.Water, so the level has to come from where the
                    // mesh is placed.
                    positions.Add(new(x + right, 0, z + up));
                    // V runs against z: z = -half gives 1 and z = half gives 0.
                    uv.Add(new((x + right) / Land.Size + 0.5f, 0.5f - (z + up) / Land.Size));
                }
                // This order of corners makes both triangles face up, as their normals do.
                triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            }
        return positions.Count == 0 ? null : new("water")
        {
            Positions = [.. positions],
            Normals = [.. positions.Select(_ => Vector3.UnitY)],
            Uv = [.. uv],
            Triangles = [.. triangles],
        };
    }

    /// <summary>How deep the water is, for its colour and the foam along its shore.</summary>
    public static byte[] Depths(Land land) => Grain.Paint(DepthSize, DepthSize, (column, row) =>
        Grain.Grey((land.Water - land.Height(Land.PlaceOf(column, row, DepthSize))) / DeepWater));

    public static byte[] Waves() => Grain.PaintBumps(256, 7, (x, y) => Grain.Cloud(x / 256f, y / 256f, 7, 4, 71));

    /// <summary>Joins things with the same materials to meshes, as many to each as it can hold.</summary>
    public static IEnumerable<Mesh> Merge(Thing[] things, Vector3 middle)
    {
        // Sized by the largest mesh, so any group fits: with a limit of 65,000 and a largest mesh
        // of 2,000 vertices, 32 things go together. There must be at least one thing, and none may
        // exceed the limit alone, or Chunk gets 0 and throws.
        int most = Engine.Drawing.Mesh.MostVertices / things.Max(thing => thing.Prop.Mesh.Positions.Length);
        // The meshes are built lazily, and again on each enumeration.
        return things.Chunk(most).Select(part =>
        {
            // The index of each thing's first vertex in the merged lists: meshes of 100, 40 and 60
            // vertices start at 0, 100 and 140.
            int[] starts = new int[part.Length];
            for (int i = 1; i < part.Length; i++)
                starts[i] = starts[i - 1] + part[i - 1].Prop.Mesh.Positions.Length;
            int[] Triangles(int material) =>
                [.. part.SelectMany((thing, i) => thing.Prop.Mesh.GetTriangles(material).Select(corner => corner + starts[i]))];
            // All lists go through the things in the same order, which the starts rely on. Normals
            // need only the rotation because the scale is the same on all axes. The first thing
            // sets the number of submeshes, so the others must have the same materials in the same
            // order.
            return new Mesh("merged")
            {
                Positions = [.. part.SelectMany(thing => thing.Prop.Mesh.Positions.Select(place => thing.ToWorld(place) - middle))],
                Normals = [.. part
                    .SelectMany(thing => thing.Prop.Mesh.Normals!.Select(normal => Vector3.Transform(normal, thing.Rotation)))],
                Uv = [.. part.SelectMany(thing => thing.Prop.Mesh.Uv!)],
                Colors = [.. part.SelectMany(thing => thing.Prop.Mesh.Colors!)],
                SubMeshes = [.. Enumerable.Range(0, part[0].Prop.Mesh.SubMeshCount).Select(Triangles)],
            };
        });
    }

    /// <summary>
    /// Must divide the 400 columns evenly, or the integer division leaves a gap in the circle. With
    /// 8, each sector has 50.
    /// </summary>
    private const int MountainParts = 8;

    /// <summary>Ridges one behind the other, each higher and paler than the one before it: the air does the rest.</summary>
    /// <returns>A part for each direction, so that those behind the viewer aren't drawn.</returns>
    public static Mesh[] Mountains(float foot, Color near, Color far, int seed) =>
        [.. Enumerable.Range(0, MountainParts).Select(part => Mountains(foot, near, far, seed, part))];

    private static Mesh Mountains(float foot, Color near, Color far, int seed, int sector)
    {
        const int rings = 4, columns = 400, rows = 14;
        // Sector 2 runs from column 100 to 150.
        int start = sector * columns / MountainParts, end = start + columns / MountainParts;
        var (positions, normals, colors, triangles) = (new List<Vector3>(), new List<Vector3>(), new List<Color>(), new List<int>());
        for (int ring = 0; ring < rings; ring++)
        {
            float radius = 350 + ring * 125, height = 66 + ring * 42;
            // Gives the surface at any column, even a fractional one, with part going from 0 at
            // the foot to 1 at the crest. The normals below use it between the vertices.
            Vector3 Slope(float column, float part)
            {
                var (sine, cosine) = MathF.SinCos(column * MathF.Tau / columns);
                // Sampling the noise on a circle closes the ridge without a seam after a full
                // turn.
                var around = new Vector3(cosine, sine, ring + seed) * (2.2f + ring * 0.5f);
                // The absolute value makes sharp crests where the noise crosses 0. The finer noise
                // grows with the square of part, so it shows mainly near the top.
                float peak = 1 - MathF.Abs(Curves.Noise(around)) * 1.25f + Curves.Noise(around * 4.3f) * 0.3f * part * part;
                // The crest keeps at least a quarter of the height, and the foot lies 100 nearer
                // to the middle, which gives the slope.
                float top = height * Math.Max(0.25f, 0.45f + 0.62f * peak), away = radius - (1 - part) * 100;
                // Spurs and hollows are as wide as they are long: anything that goes by the angle alone would be a streak from top to foot.
                var place = new Vector3(cosine * away, 0, sine * away);
                float rough = (0.5f - MathF.Abs(Curves.Noise(place / 46))) * 22
                    + Curves.Noise(place / 17) * 7 + Curves.Noise(place / 7) * 2.4f;
                // At part 0 this is foot - 30 whatever the noise, so the lower edge is level; at
                // part 1 it is foot + top + rough.
                return place with { Y = foot - 30 + (top + 30 + rough) * part };
            }
            int first = positions.Count;
            // Includes the end column, which the next sector repeats as its first, so no gap opens
            // between them.
            for (int column = start; column <= end; column++)
                for (int row = 0; row <= rows; row++)
                {
                    float part = row / (float)rows;
                    var place = Slope(column, part);
                    positions.Add(place);
                    // The cross product of the differences across and along the slope points up
                    // and towards the middle, where the viewer is.
                    var normal = Vector3.Normalize(Vector3.Cross(Slope(column - 0.5f, part) - Slope(column + 0.5f, part),
                        Slope(column, part - 0.04f) - Slope(column, part + 0.04f)));
                    normals.Add(normal);
                    // Woods leave the steepest rock free.
                    float rock = Curves.Smooth(0.55f, 0.35f, normal.Y + Curves.Noise(place * 0.08f) * 0.2f),
                        own = 0.8f + 0.3f * Curves.Noise(place * 0.19f);
                    // The share of the far colour is 0, 1/3, 2/3 and 1 from the first ring to the
                    // last.
                    colors.Add(Color.Lerp(Color.Lerp(near, Grain.Rgb(0x8A8880), rock * 0.6f).Bright(own), far, ring / (rings - 1f)));
                }
            for (int column = 0; column < end - start; column++)
                for (int row = 0; row < rows; row++)
                {
                    // A column has 15 vertices, so a + 15 is the same row in the next column. The
                    // triangles face the middle, like the normals.
                    int a = first + column * (rows + 1) + row, b = a + 1, d = a + rows + 1, c = d + 1;
                    triangles.AddRange([a, c, b, a, d, c]);
                }
        }
        return new("mountains") { Positions = [.. positions], Normals = [.. normals], Colors = [.. colors], Triangles = [.. triangles] };
    }
}
