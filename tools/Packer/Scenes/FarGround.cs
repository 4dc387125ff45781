/*
 * Adds the assets for distant ground to the pack job. AddPicture paints one picture of the whole
 * scene, and AddRegion adds a mesh, material and prefab per region, whose material shows that
 * region's part of the picture. Both use the path in _picture, so the regions need the picture to
 * be added as well.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>
/// The ground beyond the detailed tiles: a coarse mesh for each region, and one texture with the colours of the whole scene.
/// </summary>
internal sealed class FarGround(PackJob job, int scene, TerrainConfig config)
{
    private const int PictureSize = 480;

    private readonly string _picture = $"Scenes/{scene}/Textures/CombinTerrain.png";

    /// <param name="paint">Returns the weights of the four textures at a position.</param>
    public void AddPicture(string[] textures, Func<Vector2, Vector4> paint)
    {
        // At most four textures, since each one's index also picks a component of the weights.
        Vector4[] colors = [.. textures.Select(static texture => GroundImporter.ColorOf(texture).ToVector())];
        job.Add(_picture, Grain.Paint(PictureSize, PictureSize, (column, row) =>
        {
            // Blended like the near ground: the brighter texture has more weight.
            var (weights, sum, totalWeight) = (paint(Land.PositionOf(column, row, PictureSize)), Vector4.Zero, 0f);
            for (int i = 0; i < colors.Length; i++)
            {
                // With equal weights of 0.5, greens of 0.2 and 0.7 give 0.125 and 0.25, so the
                // brighter texture counts double. At least one weight must be above 0, or the
                // division below yields no number.
                float weight = weights[i] * weights[i] * (0.3f + colors[i].Y);
                (sum, totalWeight) = (sum + colors[i] * weight, totalWeight + weight);
            }
            return new(sum.X / totalWeight, sum.Y / totalWeight, sum.Z / totalWeight);
        }));
    }

    public void AddRegion(RegionFile region, Func<float, float, float> heightAt)
    {
        string name = RegionFile.FarGroundOf(scene, region.X, region.Y);
        var centre = new Vector3(region.X, 0, region.Y) * config.regionSize;
        // One mesh covers all tiles of the region, each with the segments of the last level of
        // detail.
        int segments = config.terrainLODConfig.lodSegments[^1] * config.tileCountPerSide;
        var mesh = TileMesh.Build($"{region.X}_{region.Y}", centre, config.regionSize, heightAt, segments);
        mesh.Tangents = null;
        job.AddObject(name + ".mesh", mesh);
        // _MainTex_ST scales and shifts the texture coordinates to the region's place in the
        // shared picture.
        job.AddObject(name + ".mat", new StoredMaterial
        {
            Shader = "Vururodidi/TerrainMobile",
            Values = { ["_MainTex_ST"] = config.PlaceOfRegion(region.X, region.Y) },
            Textures = { ["_MainTex"] = job.Refer(_picture, new Texture(1, 1)) },
        });
        // The prefab finds the mesh and material by path, so the names must match those added
        // above.
        job.AddTemplate(name + ".prefab", new NodeDraft("CombinTer")
        {
            Layer = GameLayer.Layer_Ground,
            Components =
            {
                new ComponentDraft(typeof(MeshRenderer))
                {
                    ["Mesh"] = new AssetPath(name + ".mesh"), ["Materials"] = new AssetPath[] { new(name + ".mat") },
                },
            },
        });
    }
}
