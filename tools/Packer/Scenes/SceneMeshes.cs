/*
 * Computes meshes and maps from the land and the placed things, without storing anything;
 * SceneImporter adds the results to the job. Water and Depths belong together, as the texture
 * coordinates of the surface look up the depth at the same place. Merge joins many things into few
 * meshes around a given middle. Mountains builds its rings sector by sector, and each sector
 * computes its border from the same formula as its neighbour, so that they meet without a gap.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>Makes the meshes of a single scene: its water, its merged things, and the mountains beyond its edge.</summary>
internal static class SceneMeshes
{
    private const int DepthMapSize = 512;
    /// <summary>
    /// From this depth on the map no longer tells depths apart.
    /// </summary>
    private const float MaxShownDepth = 3.2f;

    /// <summary>The water surface wherever the ground lies lower. Its texture coordinates cover the whole ground.</summary>
    public static Mesh? Water(Land land)
    {
        const float step = 8, half = Land.Size / 2;
        var (positions, uv, triangles) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        for (float x = -half; x < half; x += step)
            for (float z = -half; z < half; z += step)
            {
                // Looks at 5 by 5 points, 2 units apart and including the edges, so that a narrow
                // stream isn't missed: i = 7 is 4 to the right and 2 up. The margin of 0.1 lets
                // the surface reach a little under the shore.
                bool isWet = Enumerable.Range(0, 25).Any(i => land.Height(x + i % 5 * step / 4, z + i / 5 * step / 4) < land.Water + 0.1f);
                if (!isWet)
                    continue;
                // Squares don't share vertices; each has four of its own, and its triangles count
                // from here.
                int first = positions.Count;
                foreach (var (right, up) in new[] { (0f, 0f), (0, step), (step, step), (step, 0) })
                {
                    positions.Add(new(x + right, 0, z + up));
                    // V runs against z because pictures start at the top: the northern edge gets 0
                    // and the southern edge 1.
                    uv.Add(new((x + right) / Land.Size + 0.5f, 0.5f - (z + up) / Land.Size));
                }
                triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            }
        // Null tells the caller that the scene has no water at all.
        return positions.Count == 0 ? null : new("water")
        {
            Positions = [.. positions],
            Normals = [.. positions.Select(_ => Vector3.UnitY)],
            Uv = [.. uv],
            Triangles = [.. triangles],
        };
    }

    /// <summary>A map of the water's depth, for its colour and the foam along its shore.</summary>
    public static byte[] Depths(Land land) => Grain.Paint(DepthMapSize, DepthMapSize, (column, row) =>
        Grain.Grey((land.Water - land.Height(Land.PositionOf(column, row, DepthMapSize))) / MaxShownDepth));

    public static byte[] Waves() => Grain.PaintBumps(256, 7, (x, y) => Grain.Cloud(x / 256f, y / 256f, 7, 4, 71));

    /// <summary>Merges things with the same materials into meshes, none of which gets too many vertices.</summary>
    public static IEnumerable<Mesh> Merge(Thing[] things, Vector3 middle)
    {
        // Counting every thing as large as the largest keeps each mesh within the limit: with a
        // limit of 65000 and a largest mesh of 1500 vertices, 43 things go into one. No single
        // mesh may exceed the limit, as Chunk throws on a size of 0.
        int thingsPerMesh = Engine.Drawing.Mesh.MaxVertices / things.Max(thing => thing.Prop.Mesh.Positions.Length);
        return things.Chunk(thingsPerMesh).Select(chunk =>
        {
            // Where the vertices of each thing begin in the merged mesh. Lengths of 10, 20 and 5
            // give 0, 10 and 30, which Triangles adds to the corners.
            int[] starts = new int[chunk.Length];
            for (int i = 1; i < chunk.Length; i++)
                starts[i] = starts[i - 1] + chunk[i - 1].Prop.Mesh.Positions.Length;
            int[] Triangles(int material) =>
                [.. chunk.SelectMany((thing, i) => thing.Prop.Mesh.GetTriangles(material).Select(corner => corner + starts[i]))];
            // All lists go through the things in the same order, so that they match by index.
            // Normals are only rotated, since neither moving nor even scaling changes their
            // direction. The things need normals, texture coordinates and colours.
            return new Mesh("merged")
            {
                Positions = [.. chunk.SelectMany(thing => thing.Prop.Mesh.Positions.Select(position => thing.ToWorld(position) - middle))],
                Normals = [.. chunk
                    .SelectMany(thing => thing.Prop.Mesh.Normals!.Select(normal => Vector3.Transform(normal, thing.Rotation)))],
                Uv = [.. chunk.SelectMany(thing => thing.Prop.Mesh.Uv!)],
                Colors = [.. chunk.SelectMany(thing => thing.Prop.Mesh.Colors!)],
                SubMeshes = [.. Enumerable.Range(0, chunk[0].Prop.Mesh.SubMeshCount).Select(Triangles)],
            };
        });
    }

    private const int MountainSectors = 8;

    /// <summary>Rings of mountains, each higher than the one before it.</summary>
    /// <returns>One mesh for each sector, so that those behind the viewer aren't drawn.</returns>
    public static Mesh[] Mountains(float foot, Color near, Color far, int seed) =>
        [.. Enumerable.Range(0, MountainSectors).Select(sector => Mountains(foot, near, far, seed, sector))];

    private static Mesh Mountains(float foot, Color near, Color far, int seed, int sector)
    {
        const int rings = 4, columns = 400, rows = 14;
        // Each sector has 50 of the 400 columns; sector 1 runs from 50 to 100. The last column is
        // included, so it exists in both neighbours.
        int start = sector * columns / MountainSectors, end = start + columns / MountainSectors;
        var (positions, normals, colors, triangles) = (new List<Vector3>(), new List<Vector3>(), new List<Color>(), new List<int>());
        for (int ring = 0; ring < rings; ring++)
        {
            // The rings lie at 350, 475, 600 and 725, with heights from 66 to 192.
            float radius = 350 + ring * 125, height = 66 + ring * 42;
            // Gives the point of a ring at a share of its height, from 0 at the foot to 1 at the
            // crest. Fractions of a column and shares slightly outside 0 to 1 are allowed, because
            // the normals need points in between.
            Vector3 Slope(float column, float heightShare)
            {
                var (sine, cosine) = MathF.SinCos(column * MathF.Tau / columns);
                // The noise is taken along a circle, so the ring closes without a step where the
                // last column meets the first.
                var around = new Vector3(cosine, sine, ring + seed) * (2.2f + ring * 0.5f);
                float peak = 1 - MathF.Abs(Curves.Noise(around)) * 1.25f + Curves.Noise(around * 4.3f) * 0.3f * heightShare * heightShare;
                // The slope leans outwards: its foot is 100 nearer to the middle than its crest.
                float top = height * Math.Max(0.25f, 0.45f + 0.62f * peak), distance = radius - (1 - heightShare) * 100;
                // The noise depends on the position: if it depended on the angle alone, there would be streaks from top to bottom.
                var position = new Vector3(cosine * distance, 0, sine * distance);
                float rough = (0.5f - MathF.Abs(Curves.Noise(position / 46))) * 22
                    + Curves.Noise(position / 17) * 7 + Curves.Noise(position / 7) * 2.4f;
                // The foot lies 30 below the given level, which hides the lower edge, and the
                // roughness grows with the share: 0 gives foot - 30, 1 gives foot + top + rough.
                return position with { Y = foot - 30 + (top + 30 + rough) * heightShare };
            }
            int first = positions.Count;
            for (int column = start; column <= end; column++)
                for (int row = 0; row <= rows; row++)
                {
                    float heightShare = row / (float)rows;
                    var position = Slope(column, heightShare);
                    positions.Add(position);
                    // The cross product of the directions along the ring and down the slope points
                    // up and inwards, to the viewer. It comes from the formula and not from the
                    // triangles, so both sectors at a border get the same normal.
                    var normal = Vector3.Normalize(Vector3.Cross(Slope(column - 0.5f, heightShare) - Slope(column + 0.5f, heightShare),
                        Slope(column, heightShare - 0.04f) - Slope(column, heightShare + 0.04f)));
                    normals.Add(normal);
                    // The steepest slopes are bare rock.
                    float rock = Curves.Smooth(0.55f, 0.35f, normal.Y + Curves.Noise(position * 0.08f) * 0.2f),
                        brightness = 0.8f + 0.3f * Curves.Noise(position * 0.19f);
                    // Rock covers at most 0.6 of the near colour. The rings then fade by thirds,
                    // from no far colour on the first to nothing else on the last.
                    colors.Add(Color.Lerp(Color.Lerp(near, Grain.Rgb(0x8A8880), rock * 0.6f).Bright(brightness), far, ring / (rings - 1f)));
                }
            for (int column = 0; column < end - start; column++)
                for (int row = 0; row < rows; row++)
                {
                    // Vertices are stored column by column, 15 in each. For the first square a is
                    // 0, b above it 1, d in the next column 15 and c 16.
                    int a = first + column * (rows + 1) + row, b = a + 1, d = a + rows + 1, c = d + 1;
                    triangles.AddRange([a, c, b, a, d, c]);
                }
        }
        return new("mountains") { Positions = [.. positions], Normals = [.. normals], Colors = [.. colors], Triangles = [.. triangles] };
    }
}
