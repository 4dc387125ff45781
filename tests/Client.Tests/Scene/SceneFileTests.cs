/*
 * Checks the binary formats of scenes and their regions by reading bytes put together by hand, and
 * by writing files and reading them back. Bytes turns a list of values into a file, and
 * SmallestFile is the shortest scene used here, to which tests append blocks or do damage.
 * Optional blocks begin with a number as their tag. Reading into a GameScene also sets the static
 * GameScene.mainScene, which is why Dispose clears it after each test.
 */
using System.IO;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Walking;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Tests.Scene;

public sealed class SceneFileTests : IDisposable
{
    public SceneFileTests() => _ = new World();

    public void Dispose() => GameScene.mainScene = null;

    [Fact]
    public void TheSmallestFileHasDefaultValues()
    {
        byte[] bytes = SmallestFile();
        // 47 values of four bytes and one byte for the length of the empty string. The damage test
        // below relies on these positions.
        Assert.Equal(189, bytes.Length);

        var scene = new GameScene(false).Read(bytes);

        Assert.Same(scene, GameScene.mainScene);
        Assert.True(scene.readCompalte);
        Assert.Equal(3011, scene.sceneID);
        var config = scene.terrainConfig;
        // The file gives regions of 160 and tiles of 32. Three regions side by side are 480 wide,
        // and each has 5 x 5 = 25 tiles.
        Assert.Equal((480, 25, 480, 1f), (config.sceneWidth, config.tileCountPerRegion, config.sceneHeightmapResolution, config.gridSize));
        Assert.Equal((200, 150, 15f), (config.cameraFarClip, config.tileCullingDistance, config.dynamiCullingDistance));
        // 600 is beyond the 480 samples of the map. Such positions get the default height of the
        // file, here 50.
        Assert.Equal(50, scene.terrainData.GetHeight(479, 600));
        Assert.Null(scene.terrainWalkableData);
        Assert.Null(scene.detailDatabase);
    }

    /// <summary>Also those that we never write.</summary>
    [Fact]
    public void ReadsAllBlocks()
    {
        // The C# type of each value decides how many bytes it takes, so 2 and 2f can't be
        // exchanged, and the heights need their casts to short. The order matters too: tag 60001
        // occurs twice, with different contents after it.
        var file = SceneFile.Read(Bytes(
            7, 96, 32, 60001, 2, 12f, 300f, 10001, 3, 1, 1f, 2f, 3f, 5000f, 10031, 4f, 5f, 6f, 33111, 3, 8, 9, 8, 60003, 2, 60004, 0.1f,
            0.2f, ZeroFloats(4),
            10032, true, 2, 0.25f, 0.5f, 0.75f, 0.01f, 20f, 140f, 10012, 1, "sky", 13001, false, 10041, 4, 10045, true, 10046, 2f, 2f, 2f,
            660001, 3, ZeroFloats(16), 0.9f, 10047, ZeroFloats(7), "flare", ZeroFloats(4), 0.7f, 0.3f, 10048, false, 660002, 0,
            ZeroFloats(8), 1.5f, 500001, 2, 0.6f, 0.04f, 1f, 0f, 10010, ZeroFloats(12), "a", "b", 10017, 40f, 0.8f, ZeroFloats(4),
            ZeroFloats(12),
            10021, 9f, 3f, 2f, 10051, true, ZeroFloats(3), 10022, ZeroFloats(6), 11f, 1.25f, 70000, 1, "Fog", 2, true, false, 70001,
            ZeroFloats(8),
            "earth", 6f, 7f, 0f, 0f, 300, 180f, 60001, 5, 2f, 30f, 10018, 70f, 10023, 0f, 10024, 0f, 20003, 1, 0, "c", 20004, 1, "house",
            1, 10008, 0, "light",
            20006, 2, 3, (short)1, (short)2, (short)3, (short)4, (short)5, (short)-6,
            2017, 16, 16, 8, 0, 0, 0.2f, 0.4f, 6f,
            55557, 1, 2, 2, 1 << 16, 2 << 16 | 1, 3, 0, 11000 << 12 | 40, 2 << 28 | 9000 << 12 | 4000,
            1, 0, 0, 0, 4));

        var config = file.Config;
        // Tag 10001 gives 3 columns and 1 row of regions, 96 wide each: 288 x 96. The far clip is
        // 2000 although no such value was written, so the reader doesn't take it over as it is.
        Assert.Equal((7, 288, 96, 0.5f, 2000f),
            (file.SceneId, config.sceneWidth, config.sceneHeight, config.gridSize, config.cameraFarClip));
        // The block lists 8, 9 and 8 again; a repeated id is kept once.
        Assert.Equal([8, 9], file.SharedUnits);
        Assert.Equal(new(true, (FogKind)2, new(0.25f, 0.5f, 0.75f), 0.01f, 20, 140), file.Fog);
        Assert.Equal(("sky", false, 4, true, 0.9f),
            (file.SkyMaterial, config.enableTerrain, config.weather, config.skyboxFollow, file.Ambient!.Intensity));
        Assert.Equal(("flare", 0.7f, 0.3f, false), (file.Flare.Name, file.Flare.Brightness, file.Flare.FadeSpeed, file.ShowsSun));
        Assert.Equal((1.5f, ShadowKind.Soft, 0.6f, 0.04f, true),
            (file.Sun.Intensity, file.Sun.Shadows, file.Sun.ShadowStrength, file.Sun.ShadowBias, file.Sun.IsOn));
        Assert.Equal((40f, 9f, 3f, false, 11f), (config.waterSpecRange, config.pointLightRangeMax, config.pointLightRangeMin,
            config.enablePointLight, config.rolePointLightRange));
        Assert.Equal([1, 0], file.PostEffects["Fog"]);
        Assert.Equal(("earth", 7f, 300, 1), (config.baseSplat.key, config.baseSplat.tilingOffset.Y, file.LastUnitId, file.LightmapCount));
        Assert.Equal((180f, 5, 2f, 30f, 70f), (config.tileCullingDistance, config.tileRange, config.cullingBaseDistance,
            config.unitCullingDistance, config.dynamiCullingDistance));
        Assert.Equal(["house"], file.PreloadedUnits);
        // The block has 2 rows of 3 heights in tenths, stored row by row. Row 2 isn't in it and
        // keeps the default height of 12, which is 120.
        Assert.Equal((3, -6, 120), (file.Heights.heightmap![0, 2], file.Heights.heightmap[1, 2], file.Heights.heightmap[2, 0]));
        Assert.Equal((2, 6f), (file.Grass!.GetPatchCount(), file.Grass.WavingGrassSpeed));
        // Each cell of the grid is an int with two palette indices, the ground floor's in the high
        // half and the upper floor's in the low half. A palette entry is marker << 28 | (height *
        // 100 + 10000) << 12 | space * 10, so 11000 << 12 | 40 means marker 0, height 10 and space
        // 4. Entry 0 means no floor. The last five numbers are one edited marker: x, z and floor
        // 0, value 4, which replaces the marker from the palette.
        var cells = file.Walkable!;
        Assert.Equal((4, 10f, 4f, TerrainWalkableData.HEIGHT_NULL),
            (cells.GetWalkMarker(0, 0, 0), cells.GetFloorHeight(0, 0, 0), cells.GetFloorSpace(0, 0, 0), cells.GetFloorHeight(0, 0, 1)));
        Assert.Equal((2, -10f, 400f, 10f),
            (cells.GetWalkMarker(0, 1, 0), cells.GetFloorHeight(0, 1, 0), cells.GetFloorSpace(0, 1, 0), cells.GetFloorHeight(0, 1, 1)));
    }

    [Fact]
    public void ReadsOlderGridsWithCompleteFloors()
    {
        // This older block has no palette. It stores the packed cells themselves, first the whole
        // ground floor and then the whole upper floor, so the third number is cell (0, 0) of floor
        // 1.
        var cells = SceneFile.Read(Bytes(SmallestFile(), 55556, 2, 1, 2, 11000 << 12, 1 << 28 | 12000 << 12, 0, 15000 << 12)).Walkable!;
        Assert.Equal((10f, 20f, 1), (cells.GetFloorHeight(0, 0, 0), cells.GetFloorHeight(1, 0, 0), cells.GetWalkMarker(1, 0, 0)));
        Assert.Equal((TerrainWalkableData.HEIGHT_NULL, 50f), (cells.GetFloorHeight(0, 0, 1), cells.GetFloorHeight(1, 0, 1)));
    }

    /// <summary>The ground floor's palette indices are in the high bits of an int. With so many cells, they reach its sign bit.</summary>
    [Fact]
    public void StoresGridsWithLargePalettes()
    {
        static int CellAt(int x, int z, int floor) => floor == 0 ? x * 400 + z + 1 : x;
        // All 160000 ground cells differ, from 1 to 399 * 400 + 399 + 1 = 160000, so the palette
        // needs indices of 18 bits. The values of the upper floor, 0 to 399, add only the 0 to it.
        var cells = SceneFile.Read(new SceneFile { Walkable = TerrainWalkableData.Build(400, 400, 2, CellAt) }.Write()).Walkable!;
        Assert.Equal((160000, 399), (cells.GetCombineVal(399, 399, 0), cells.GetCombineVal(399, 399, 1)));
    }

    [Fact]
    public void StoresAllValues()
    {
        var file = new SceneFile
        {
            SceneId = 7,
            Fog = new(true, FogKind.Linear, new(0.1f, 0.2f, 0.3f), 0.5f, 20, 140),
            SkyMaterial = "Scenes/7/Sky",
            Ambient = new(1, Color.White, new(0.4f, 0.5f, 0.6f), Color.Black, Color.White, 0.8f),
            Flare = SunFlare.Default with { Position = new(1, 2, 3), Name = "small" },
            Sun = new(new(1, 0.9f, 0.7f), Quaternion.Identity, 1.2f) { Shadows = ShadowKind.Soft, ShadowStrength = 0.7f },
            ShowsSun = false,
            LightmapCount = 1,
            LastUnitId = 300,
            Heights = new(480, 200, 12.34f),
            Grass = new() { m_AtlasTexturePath = "Scenes/7/Grass", WavingGrassSpeed = 3 },
            Walkable = TerrainWalkableData.Build(480, 480, 2,
                (x, z, floor) => TerrainWalkableData.CombineData(x % 3, z + 1 + floor * 5, 4)),
        };
        file.Config.cameraFarClip = 400;
        file.Config.dynamiCullingDistance = 60;
        file.Config.bumpCount = 2;
        file.Config.tileCullingDistance = 160;
        file.Config.enablePointLight = false;
        file.Config.baseSplat.key = "Textures/Ground/Grass";
        file.PostEffects.Add("Fog", [1, 0, 0, 0, 0]);
        file.SharedUnits.AddRange([4, 9]);
        file.PreloadedUnits.Add("Prefabs/Scene/House");
        // SetHeight takes tenths and the indices in the opposite order of GetHeight: the -5 set at
        // (3, 8) is read below as -0.5 at (8, 3), while (3, 8) still has the default.
        file.Heights.SetHeight(3, 8, -5);
        // Replaces the marker 10 % 3 = 1 that Build has given this cell. Its height stays 20 + 1 +
        // 5 = 26.
        file.Walkable.AddEditorWalkMarkerData(10, 20, 1, 4);

        byte[] bytes = file.Write();
        var read = SceneFile.Read(bytes);

        Assert.Equal((file.SceneId, file.Fog, file.SkyMaterial, file.Ambient), (read.SceneId, read.Fog, read.SkyMaterial, read.Ambient));
        Assert.Equal((file.Flare, file.Sun, file.ShowsSun), (read.Flare, read.Sun, read.ShowsSun));
        Assert.Equal((400, 60, 2, "Textures/Ground/Grass"),
            (read.Config.cameraFarClip, read.Config.dynamiCullingDistance, read.Config.bumpCount, read.Config.baseSplat.key));
        Assert.Equal(-0.5f, read.Heights.GetHeight(8, 3));
        // 12.34 becomes 12.3, since heights are kept in tenths.
        Assert.Equal(12.3f, read.Heights.GetHeight(3, 8), 0.001);
        Assert.Equal((4, 480, 26f),
            (read.Walkable!.GetWalkMarker(10, 20, 1), read.Walkable.GetWidth(), read.Walkable.GetFloorHeight(10, 20, 1)));
        // Covers the values not compared above as well: one that the reader dropped would be
        // written with its default, and the bytes would differ.
        Assert.Equal(bytes, read.Write());
    }

    /// <summary>
    /// The offsets point into the smallest file: 4 is the size of a region, 8 the size of a tile,
    /// and 185 the last int, the number of lightmaps. With a 1 there, the reader expects a name
    /// after the end of the file.
    /// </summary>
    [Theory]
    [InlineData(8, 0)] // tiles without a size
    [InlineData(4, int.MaxValue)] // a region too large for the memory
    [InlineData(185, 1)] // a missing lightmap name
    public void ADamagedFileChangesNothing(int offset, int value)
    {
        byte[] bytes = SmallestFile();
        BitConverter.TryWriteBytes(bytes.AsSpan(offset), value);
        var scene = new GameScene(false);
        // A successful read makes its scene the main one. Another scene is put there first, to
        // show that a failed read leaves it in place.
        var before = GameScene.mainScene = new GameScene(false);

        Assert.ThrowsAny<Exception>(() => scene.Read(bytes));

        Assert.False(scene.readCompalte);
        Assert.Same(before, GameScene.mainScene);
    }

    [Fact]
    public void EmptyRegionsHaveTheirTiles()
    {
        var scene = new SceneFile { SceneId = 5 };
        var ground = new SceneGround(scene);
        var unit = new UnitRecord
        {
            Template = "Prefabs/Scene/Pine",
            Position = new(-90, 3, 240 - 1),
            Size = Units.StaticUnitType.Medium,
            Centre = new(1, 2, 3)
        };
        ground.Add(unit);

        var files = new Dictionary<string, byte[]>();
        foreach (var (name, bytes) in ground.Write())
            files.Add(name, bytes);

        // There is one file for each of the 3 x 3 regions, although only one of them has a unit.
        // The others are needed for their tiles.
        Assert.Equal(9, files.Count);
        Assert.Equal(1087 + 8, files["Scenes/5/0_0/Region"].Length);
        var region = new RegionFile();
        region.Read(files["Scenes/5/-1_1/Region"]);
        var tile = Assert.Single(region.Tiles, tile => tile.Units.Count > 0);
        // With regions of 160 and tiles of 32 centred on the origin, x = -90 is in region -1, 70
        // from its centre, and 70 / 32 rounds to tile 2. z = 239 is in region 1, 79 from its
        // centre, which is also tile 2.
        Assert.Equal((-1, 1, 2, 2), (region.X, region.Y, tile.X, tile.Y));
        Assert.Equivalent(unit, tile.Units[0]);
        // The unit was added without an id. Add has set the first free one on the object itself,
        // before anything was written.
        Assert.Equal(1, tile.Units[0].Id);
    }

    [Fact]
    public void NewThingsGetFreeIds()
    {
        var ground = new SceneGround(new());
        ground.Add(new() { Id = 1 });
        var unit = new UnitRecord();
        ground.Add(unit);
        // Id 1 is taken, so the unit without an id gets the next one.
        Assert.Equal(2, unit.Id);
    }

    /// <summary>Units of older tools have neither a type nor a size, a share id or a centre.</summary>
    [Fact]
    public void ReadsUnitsWithoutOptionalBlocks()
    {
        var region = new RegionFile();
        region.Read(Bytes(
            0, 1, 0, "Tile", -2, 1, new byte[17], 1, "GameObject", 12, "Tree", 0, 0, 512, 1f, 2f, 3f, ZeroFloats(4), 2f, 2f, 2f, 0.5f,
            ZeroFloats(5),
            true, 3, 10007, 2f, ZeroFloats(4), 10006, 1, "earth", 6f, 7f, 0f, 0f, "end"));

        var tile = Assert.Single(region.Tiles);
        Assert.Equal((1, -2, 1, 3, 2f), (region.Y, tile.X, tile.Y, tile.Lightmap!.lightmapIndex, tile.Lightmap.scale));
        Assert.Equal([new("earth", new(6, 7, 0, 0))], tile.Textures);
        var unit = Assert.Single(tile.Units);
        Assert.Equal((12, "Tree", new Vector3(1, 2, 3), new Vector3(2), 0.5f),
            (unit.Id, unit.Template, unit.Position, unit.Scale, unit.CullingFactor));
        Assert.Null(unit.Centre);
        // -1 means that the unit shares its model with no other; 0 would be a possible id.
        Assert.Equal(-1, unit.ShareId);
    }

    /// <summary>A file without optional blocks.</summary>
    private static byte[] SmallestFile() => Bytes(3011, 160, 32, 50f, 200f, ZeroFloats(3), 50f, ZeroFloats(29), "", ZeroFloats(4), 0, 100f,
        ZeroFloats(2), 0);

    /// <summary>Values that don't matter here.</summary>
    private static byte[] ZeroFloats(int count) => new byte[count * sizeof(float)];

    /// <summary>
    /// Reflection finds the overload of BinaryWriter.Write for the runtime type of each value: an
    /// int or a float takes four bytes, a short two and a bool one. A string gets its length in
    /// front, but a byte array is written as it is, so the result of SmallestFile can be the
    /// beginning of a longer file.
    /// </summary>
    private static byte[] Bytes(params object[] values)
    {
        using var writer = new BinaryWriter(new MemoryStream());
        foreach (object value in values)
            typeof(BinaryWriter).GetMethod(nameof(writer.Write), [value.GetType()])!.Invoke(writer, [value]);
        return ((MemoryStream)writer.BaseStream).ToArray();
    }
}
