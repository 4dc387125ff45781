/*
 * Builds the drop meshes that RainLayer hands out to its boxes. All four corners of a quad get the
 * same point, so a quad has no area until the shader spreads it by its uv.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>Makes meshes of many quads. The shader spreads each quad around its point and moves it.</summary>
internal static class DropMeshes
{
    /// <summary>
    /// The number of each mesh also seeds its Random, so the meshes differ from each other but come
    /// out alike on each call with the same sizes.
    /// </summary>
    private const int MeshCount = 3;

    private static readonly Vector2[] s_corners = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];

    /// <summary>Makes several different meshes, which the boxes use in turn.</summary>
    public static Mesh[] Make(int count, float width, float height) =>
        [.. Enumerable.Range(0, MeshCount).Select(number => Make(new Random(number), count, width, height))];

    private static Mesh Make(Random random, int count, float width, float height)
    {
        var (positions, uv, seeds, triangles) =
            (new Vector3[count * 4], new Vector2[count * 4], new Vector2[count * 4], new int[count * 6]);
        for (int quad = 0; quad < count; quad++)
        {
            // Centred in x and z, but starting at 0 in y: a width of 40 gives -20 to 20. Splashes
            // pass a height of 0 and lie flat.
            var point = new Vector3(width * (random.NextSingle() - 0.5f), height * random.NextSingle(),
                width * (random.NextSingle() - 0.5f));
            // Drawn once per quad, so that its corners move together.
            var seed = new Vector2(random.NextSingle(), random.NextSingle());
            int first = quad * 4;
            for (int corner = 0; corner < 4; corner++)
                (positions[first + corner], uv[first + corner], seeds[first + corner]) = (point, s_corners[corner], seed);
            ((ReadOnlySpan<int>)[first, first + 1, first + 2, first, first + 2, first + 3]).CopyTo(triangles.AsSpan(quad * 6));
        }

        return new("drops") { Positions = positions, Uv = uv, Uv2 = seeds, Triangles = triangles, KeepsArrays = false };
    }
}
