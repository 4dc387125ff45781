/*
 * Draws a soft dark disc at a unit's feet, as a flat square with a generated texture. When the
 * component is created, it adds a renderer to its own node. The mesh and material are static and
 * made on first need, so all spots share them, and a change to either shows on each.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>A round dark spot below a unit that has no real shadow.</summary>
public sealed class BlobShadow : Component
{
    private const float Size = 1.5f;
    private const int TextureSize = 32;

    /// <summary>Slightly above the ground, which isn't quite even.</summary>
    private const float Height = 0.05f;

    private static Mesh? s_mesh;
    private static Material? s_material;

    protected override void OnCreated()
    {
        var spot = Node.AddComponent<MeshRenderer>();
        // OrNull comes before the fallback so that a mesh that is no longer usable is made again.
        spot.Mesh = s_mesh.OrNull() ?? (s_mesh = MakeMesh());
        spot.Material = s_material.OrNull()
            ?? (s_material = new("Vururodidi/Transparent/Diffuse") { MainTexture = MakeSpot(), Color = new(0, 0, 0, 0.45f) });
        spot.CastsShadows = spot.ReceivesShadows = false;
    }

    private static Mesh MakeMesh()
    {
        const float half = Size / 2;
        return new("spot")
        {
            Positions = [new(-half, Height, -half), new(-half, Height, half), new(half, Height, half), new(half, Height, -half)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
            Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
    }

    private static Texture MakeSpot()
    {
        var spot = new Texture(TextureSize, TextureSize) { KeepsPixels = true, Repeats = false };
        for (int x = 0; x < TextureSize; x++)
            for (int y = 0; y < TextureSize; y++)
            {
                // Distance from the centre as a part of the radius, measured at the pixel's
                // middle: about 0.04 next to the centre, 1.37 in a corner.
                float distance = Vector2.Distance(new(x + 0.5f, y + 0.5f), new(TextureSize / 2f)) / (TextureSize / 2f);
                // Opacity falls to 0 at the rim; halfway it is about 0.57. Without Max, corners
                // would give Pow a negative base and yield NaN.
                spot.SetPixel(x, y, new(1, 1, 1, MathF.Pow(Math.Max(0, 1 - distance), 0.8f)));
            }
        return spot;
    }
}
