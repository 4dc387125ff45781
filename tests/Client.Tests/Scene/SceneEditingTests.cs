/*
 * Checks the tools that build a scene's data: packing its files, placing lightmaps in atlases,
 * terrain triangles, texture painting, the weights of a tile and the walkable grid, and also how
 * the price of a transfer is found. Each test makes a small input of its own and compares the
 * result with numbers that can be worked out by hand. xUnit makes a new instance for each test, so
 * the temporary folder is never shared, and Dispose deletes it with its contents.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Editing;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Scene;

/// <summary>Tools for building scenes, and the prices of transfers.</summary>
public sealed class SceneEditingTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory();

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void UnpacksAPackedScene()
    {
        string scene = Path.Combine(_folder.FullName, "scene"), packed = Path.Combine(_folder.FullName, "scene.pack");
        string[] files = ["Scene.bytes", "Lightmap/LightmapFarJPG-0.jpg", .. from x in new[] { -1, 0, 1 }
            from y in new[] { -1, 0, 1 }
            select $"{x}_{y}/Region.bytes"];
        for (int i = 0; i < files.Length; i++)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(scene, files[i]))!);
            // Each file contains its own relative path, so the comparison below also notices
            // contents that end up under another name.
            File.WriteAllText(Path.Combine(scene, files[i]), files[i]);
        }
        SceneZip.Zip(scene, packed);
        SceneZip.UnZip(packed, 77);

        // UnZip is given only the scene's number and picks the target below the user data itself.
        // Dispose doesn't cover that folder, so the test deletes it.
        string target = Path.Combine(Folders.UserData, "AssetData/Scenes/77");
        Assert.All(files, file => Assert.Equal(file, File.ReadAllText(Path.Combine(target, file))));
        Directory.Delete(target, recursive: true);
    }

    [Fact]
    public void LightmapsOfAnAtlasDontOverlap()
    {
        var random = new Random(3);
        // X and Y are the size of a lightmap and Z is its number of vertices. The fixed seed gives
        // the same sizes in every run.
        Vector3[] sizes =
            [.. Enumerable.Range(0, 90).Select(_ => new Vector3(random.Next(20, 200), random.Next(20, 200), random.Next(50, 4000)))];
        var packer = new TexPacker();
        var placed = packer.Pack(sizes, 1024, padding: 2);

        Assert.Equal(Enumerable.Range(0, 90), placed.Select(image => image.id));
        Assert.All(placed.GroupBy(image => image.atlasIndex), atlas => Assert.InRange(atlas.Sum(image => image.vertexCount), 1, 65534));
        // Compares each pair within an atlas once, by the higher id. Two rectangles are apart if
        // one ends before the other begins in at least one direction; touching edges are allowed.
        foreach (var lightmap in placed)
            foreach (var other in placed.Where(other => other.id > lightmap.id && other.atlasIndex == lightmap.atlasIndex))
                Assert.True(lightmap.x + lightmap.width <= other.x || other.x + other.width <= lightmap.x
                    || lightmap.y + lightmap.height <= other.y
                    || other.y + other.height <= lightmap.y);
    }

    [Fact]
    public void LargeAtlasesHaveNoMoreVerticesThanAMesh()
    {
        var packer = new TexPacker();
        // By area, one atlas would do: the first two fit side by side, and the heights 900 + 800 +
        // 348 are exactly 2048. The vertices add up to 66123, though, more than the 65534 allowed
        // above, so a second atlas is needed.
        packer.Pack([new(1000, 900, 56248), new(1000, 890, 1350), new(1100, 800, 6660), new(1100, 348, 1865)], 2048, padding: 0);
        Assert.Equal(2, packer.atlasCount);
    }

    [Theory]
    [InlineData(15, 1536)]
    [InlineData(14, 1512)]
    [InlineData(0, 1440)]
    public void StitchedEdgesSkipEverySecondVertex(int sides, int indices)
    {
        // 17 vertices a side make 16 x 16 squares of 6 indices, 1536 with all flags set. Each
        // missing flag removes 8 triangles, or 24 indices: 1512 for one side, 1440 for all four.
        int[] triangles = TerrainIndexGenerator.GetTriangles(sides, 17);
        Assert.Equal(indices, triangles.Length);
        if ((sides & TerrainIndexGenerator.kDirectionLeftFlag) == 0)
            Assert.DoesNotContain(triangles, vertex => vertex < 17 && vertex % 2 == 1);
    }

    [Fact]
    public void PaintingATextureReducesTheOthers()
    {
        var config = new TerrainConfig();
        var ground = new LODTerrainData(config);
        var brush = new Brush(config) { targetAlpha = 0.6f };
        Assert.False(brush.Load(null, 8));
        brush.PaintSplatsmap(ground, Vector3.Zero, new(3.2f, 0, 4.2f), new() { key = "rock" }, insertIndex: -1);

        // Load has returned false, yet painting works: cells inside the brush get the full 0.6 and
        // the others stay at 0, with nothing in between. The base layer gives up what rock gains,
        // so the two add up to 1 in every cell.
        float[] rock = [.. ground.GetSplatmapAt(new() { key = "rock" })!.Cast<float>()];
        Assert.Equal([0, 0.6f], rock.Distinct().Order());
        Assert.All(Enumerable.Range(0, rock.Length), i => Assert.Equal(1, ground.splatsmap[i / 32, i % 32, 0] + rock[i], 4));
    }

    [Theory]
    [InlineData(10016, 0, 0, 0, 0, 0, 0, 10013)]
    [InlineData(1, 0, 10013)] // an older record: any number, the tile's height, then the tag of the weights
    public void ReadsTheWeightsOfATile(params int[] before)
    {
        using var writer = new SceneWriter();
        writer.WriteAll<int>(before);
        // The weights follow tag 10013, one for each layer of the single cell. Finding 0.75 in
        // layer 1 shows that the reader has skipped exactly the values before the tag.
        writer.WriteAll<float>([0.25f, 0.75f]);

        var tile = new LODTerrainData(new() { splatmapResolution = 1, spaltsmapLayers = 2, tileHeightmapResolution = 1 });
        using var reader = new SceneReader(writer.ToArray());
        tile.Read(reader);
        Assert.Equal(0.75f, tile.splatsmap[0, 0, 1]);
    }

    [Fact]
    public void GeneratesTheWalkableGridFromTheScene()
    {
        _ = new World();
        var scene = new GameScene(createNew: true);
        (scene.terrainConfig.regionSize, scene.terrainConfig.reginColumns, scene.terrainConfig.reginRows) = (32, 1, 1);
        // The derived sizes depend on the three values set above, so this has to come after them.
        scene.terrainConfig.DeriveSizes();
        Add(GameLayer.Layer_Ground, new(0, 4.5f, 0), new(40, 1, 40));
        Add(GameLayer.Layer_Builder, new(-8, 7, 0), new(4, 6, 4));
        Add(GameLayer.Layer_Builder_NO_Occlusion, new(8, 9, 0), new(6, 0.2f, 6));

        var grid = TerrainWalkableData.GenarateTerrainWalkableData(scene);
        scene.Destroy();
        GameScene.root.Node.DestroyNow();
        // Column and row 16 are at the origin, so cell (2, 2) is near (-14, -14), with nothing but
        // ground. Its centre at 4.5 and its height of 1 put the surface at 5.
        Assert.Equal((0, 5), (grid.GetWalkMarker(2, 2, 0), (int)MathF.Round(grid.GetFloorHeight(2, 2, 0))));
        Assert.Equal(TerrainWalkableData.FLOOR_MARKER_MOVE, grid.GetWalkMarker(8, 16, 0));
        Assert.Equal(9.1f, grid.GetFloorHeight(24, 16, 1), 1);
        // The roof is 0.2 thick around height 9, so its top, the upper floor, is at 9.1 and its
        // underside at 8.9. That leaves 3.9 above the ground, which rounds to 4.
        Assert.Equal(4, grid.GetFloorSpace(24, 16, 0), 0);
        Assert.Equal(TerrainWalkableData.HEIGHT_NULL, grid.GetFloorHeight(2, 2, 1));

        // Compared with a grid without the building.
        var open = TerrainWalkableData.Build(32, 32, 1, static (_, _, _) => TerrainWalkableData.CombineData(0, 5, 400));
        // Cells equal to those of the other grid become empty; a cell that differs keeps its own
        // value.
        var differences = grid.DifferencesFrom(open);
        Assert.Equal(TerrainWalkableData.HEIGHT_NULL, differences.GetFloorHeight(2, 2, 0));
        Assert.Equal(TerrainWalkableData.FLOOR_MARKER_MOVE, differences.GetWalkMarker(8, 16, 0));

        static void Add(int layer, Vector3 position, Vector3 size) =>
            new Node("thing", GameScene.root.Node)
            {
                Layer = layer,
                Position = position,
                LocalScale = size
            }.AddComponent<MeshRenderer>().Mesh = MeshShapes.Cube;
    }

    /// <summary>
    /// Entries are scene$price. Scene 0 stands for all scenes without an entry, so 7 costs 20 in
    /// the second case. Without it, an unlisted scene is closed and the price is 0. An unreadable
    /// entry also closes the scene, even if a matching one follows it.
    /// </summary>
    [Theory]
    [InlineData("101$50,0$20", 101, true, 50)]
    [InlineData("101$50,0$20", 7, true, 20)]
    [InlineData("101$50", 7, false, 0)]
    [InlineData("101$50,oops,7$5", 7, false, 0)]
    public void TransfersHaveAPrice(string prices, int scene, bool isOpen, int price) =>
        Assert.Equal((isOpen, price), (new SceneTransfer { transferInfo = prices }.IsTargetSceneValid(scene, out int found), found));
}
