/*
 * Writes the packed files of four small scenes that other tests load. Each job is named after a
 * scene's id, and Import builds the scene file, the stones of each region, the ground meshes, the
 * weights and the lightmap from it. The stone's mesh, material and template and the ground's
 * texture are written by job 1 alone and shared by the others. Scene 3 takes the same path, but
 * Damage alters its regions and Import returns before the remaining pictures are written.
 */
using System.Linq;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;
using Orrin.Packer;

namespace Orrin.Client.Tests.Scene;

/// <summary>
/// Packs flat scenes of 288 x 288 units at height 10, with a stone every 12 units. Scenes 1 and 2 differ only in their ids. No scene has a
/// ground mesh for the region in the north-east corner. Scene 3 is damaged: the middle region, the stones' template, the lightmap and the
/// weights are missing, the eastern region is cut off in the middle, and the western one and the ground's texture are garbage. Scene 4 also
/// has meshes for distant ground.
/// </summary>
public sealed class SampleSceneImporter : Importer
{
    public const string Stone = "Prefabs/Scene/Stone";
    public const float GroundHeight = 10;
    private const int StoneDistance = 12;

    public override IEnumerable<string> FindJobs(SourceTree sources) => ["1", "2", "3", "4"];

    public override void Import(PackJob job)
    {
        int id = int.Parse(job.Name);
        bool isDamaged = id == 3;
        // Scenes 2 and 4 refer to these assets too, so they can only be shown completely if job 1
        // is packed with them. Adding them in one job keeps their paths unique.
        if (id == 1)
            AddStone(job);
        var scene = new SceneFile { SceneId = id, LightmapCount = 1, SkyMaterial = "", Flare = SunFlare.Default, ShowsSun = false };
        (scene.Config.regionSize, scene.Config.tileSize) = (96, 32);
        scene.Config.tileCullingDistance = 150;
        scene.Config.baseSplat.key = isDamaged ? "Textures/Ground/Garbage" : "Textures/Ground/Earth";
        scene.Heights = new(288, 200, GroundHeight);
        scene.Walkable = TerrainWalkableData.Build(288, 288, 1, (_, _, _) => TerrainWalkableData.CombineData(0, GroundHeight, 400));

        var ground = new SceneGround(scene);
        // Stones stand at -138, -126 and so on up to 138, 24 per axis and 576 in all. That is 8 x
        // 8 in each region, and none lies on a region's border.
        for (int x = -138; x < 144; x += StoneDistance)
            for (int z = -138; z < 144; z += StoneDistance)
                ground.Add(new()
                {
                    Template = isDamaged ? "Prefabs/Scene/Lost" : Stone,
                    Position = new(x, GroundHeight, z),
                    Size = StaticUnitType.Medium
                });
        foreach (var (name, bytes) in ground.Write())
            if ((isDamaged ? Damage(name, bytes) : bytes) is { } stored)
                job.Add(name + ".bytes", stored);
        // Leaves out the last region, which is the one without a ground mesh. Its stones are still
        // written above.
        foreach (var (region, centres) in ground.Regions.SkipLast(1))
            job.AddObject(RegionFile.GroundOf(id, region.X, region.Y) + ".asset",
                TileMesh.BuildRegion("ground", centres, 32, (_, _) => GroundHeight));
        job.AddToArchive($"assetdata/scenes/{id}/scene.bytes.orrin3d", "Scene.bytes", scene.Write());
        if (isDamaged)
        {
            job.Add("Textures/Ground/Garbage.tga", [1, 2, 3]);
            return;
        }
        foreach (var (region, centres) in ground.Regions)
        {
            // The picture is 2 pixels wide and has 2 rows per tile, so 18 rows for the 9 tiles of
            // a region.
            job.Add(RegionFile.WeightsOf(id, region.X, region.Y) + ".png", Picture(centres.Length * 2));
            if (id == 4)
                job.AddTemplate(
                    RegionFile.FarGroundOf(id, region.X, region.Y) + ".prefab", new("far") { Components = { StoneRenderer() } });
        }
        job.Add($"Scenes/{id}/Lightmap/LightmapFarJPG-0.jpg", Picture());
    }

    /// <summary>
    /// The third part of the file's name is the region, as x_z. Regions other than these three pass
    /// through unchanged, so scene 3 has intact ones beside the damaged ones.
    /// </summary>
    private static byte[]? Damage(string region, byte[] bytes) => region.Split('/')[2] switch
    {
        "0_0" => null,
        "1_0" => bytes[..(bytes.Length / 2)],
        "-1_0" => [.. bytes.Reverse()],
        _ => bytes,
    };

    private static void AddStone(PackJob job)
    {
        job.AddObject("Meshes/Stone.mesh",
            new Mesh("stone") { Positions = [new(0, 0, 0), new(0, 1, 0), new(1, 0, 0)], Triangles = [0, 1, 2] });
        job.AddObject("Materials/Stone.mat", new StoredMaterial { Shader = "Vururodidi/Diffuse" });
        job.AddTemplate(Stone + ".prefab", new("stone") { Components = { StoneRenderer() } });
        job.Add("Textures/Ground/Earth.tga", Picture());
    }

    private static ComponentDraft StoneRenderer() => new(typeof(MeshRenderer))
    {
        ["Mesh"] = new AssetPath("Meshes/Stone.mesh"),
        ["Materials"] = new[] { new AssetPath("Materials/Stone.mat") },
    };

    private static byte[] Picture(int height = 2)
    {
        var picture = new Texture(2, height) { KeepsPixels = true };
        picture.SetPixel(0, 0, new(1, 0, 0, 0));
        return picture.EncodePng();
    }
}
