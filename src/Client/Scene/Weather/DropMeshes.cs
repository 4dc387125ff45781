using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>Many cards in one mesh, whose shader spreads each around its point. They are made once and then only moved.</summary>
internal static class DropMeshes
{
    private const int Meshes = 3;

    private static readonly Vector2[] s_corners = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];

    /// <summary>Some that differ, for boxes to take turns.</summary>
    public static Mesh[] Make(int count, float width, float height) =>
        [.. Enumerable.Range(0, Meshes).Select(number => Make(new Random(number), count, width, height))];

    private static Mesh Make(Random chance, int count, float width, float height)
    {
        var (positions, uv, variety, triangles) =
            (new Vector3[count * 4], new Vector2[count * 4], new Vector2[count * 4], new int[count * 6]);
        for (int card = 0; card < count; card++)
        {
            var point = new Vector3(width * (chance.NextSingle() - 0.5f), height * chance.NextSingle(),
                width * (chance.NextSingle() - 0.5f));
            var own = new Vector2(chance.NextSingle(), chance.NextSingle());
            int first = card * 4;
            for (int corner = 0; corner < 4; corner++)
                (positions[first + corner], uv[first + corner], variety[first + corner]) = (point, s_corners[corner], own);
            ((ReadOnlySpan<int>)[first, first + 1, first + 2, first, first + 2, first + 3]).CopyTo(triangles.AsSpan(card * 6));
        }

        return new("drops") { Positions = positions, Uv = uv, Uv2 = variety, Triangles = triangles, KeepsArrays = false };
    }
}
