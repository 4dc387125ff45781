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
    public void SmallestFileHasTheDefaults()
    {
        byte[] bytes = Smallest();
        Assert.Equal(189, bytes.Length);

        var scene = new GameScene(false).Read(bytes);

        Assert.Same(scene, GameScene.mainScene);
        Assert.True(scene.readCompalte);
        Assert.Equal(3011, scene.sceneID);
        var config = scene.terrainConfig;
        Assert.Equal((480, 25, 480, 1f), (config.sceneWidth, config.tileCountPerRegion, config.sceneHeightmapResolution, config.gridSize));
        Assert.Equal((200, 150, 15f), (config.cameraFarClip, config.tileCullingDistance, config.dynamiCullingDistance));
        Assert.Equal(50, scene.terrainData.GetHeight(479, 600));
        Assert.Null(scene.terrainWalkableData);
        Assert.Null(scene.detailDatabase);
    }

    [Fact]
    public void EverythingComesBack()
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
            Walkable = TerrainWalkableData.Build(480, 480, 2, (x, z, floor) => TerrainWalkableData.CombineData(x % 3, z + 1 + floor * 5, 4)),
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
        file.Heights.SetHeight(3, 8, -5);
        file.Walkable.AddEditorWalkMarkerData(10, 20, 1, 4);

        byte[] bytes = file.Write();
        var read = SceneFile.Read(bytes);

        Assert.Equal((file.SceneId, file.Fog, file.SkyMaterial, file.Ambient), (read.SceneId, read.Fog, read.SkyMaterial, read.Ambient));
        Assert.Equal((file.Flare, file.Sun, file.ShowsSun), (read.Flare, read.Sun, read.ShowsSun));
        Assert.Equal((400, 60, 2, "Textures/Ground/Grass"),
            (read.Config.cameraFarClip, read.Config.dynamiCullingDistance, read.Config.bumpCount, read.Config.baseSplat.key));
        Assert.Equal(-0.5f, read.Heights.GetHeight(8, 3));
        Assert.Equal(12.3f, read.Heights.GetHeight(3, 8), 0.001);
        Assert.Equal((4, 480, 26f), (read.Walkable!.GetWalkMarker(10, 20, 1), read.Walkable.GetWidth(), read.Walkable.GetFloorHeight(10, 20, 1)));
        Assert.Equal(bytes, read.Write());
    }

    [Theory]
    [InlineData(8, 0)] // tiles without a size
    [InlineData(4, int.MaxValue)] // a region that no memory holds
    [InlineData(185, 1)] // a lightmap name that isn't there
    public void DamagedFileChangesNothing(int place, int value)
    {
        byte[] bytes = Smallest();
        BitConverter.TryWriteBytes(bytes.AsSpan(place), value);
        var scene = new GameScene(false);
        var before = GameScene.mainScene = new GameScene(false);

        Assert.ThrowsAny<Exception>(() => scene.Read(bytes));

        Assert.False(scene.readCompalte);
        Assert.Same(before, GameScene.mainScene);
    }

    [Fact]
    public void EmptyRegionHasItsTiles()
    {
        var scene = new SceneFile { SceneId = 5 };
        var ground = new SceneGround(scene);
        var unit = new UnitRecord { Template = "Prefabs/Scene/Pine", Position = new(-90, 3, 240 - 1), Size = Units.StaticUnitType.Medium, Centre = new(1, 2, 3) };
        ground.Add(unit);

        var files = new Dictionary<string, byte[]>();
        foreach (var (name, bytes) in ground.Write())
            files.Add(name, bytes);

        Assert.Equal(9, files.Count);
        Assert.Equal(1087 + 8, files["Scenes/5/0_0/Region"].Length);
        var region = new RegionFile();
        region.Read(files["Scenes/5/-1_1/Region"]);
        var tile = Assert.Single(region.Tiles, tile => tile.Units.Count > 0);
        Assert.Equal((-1, 1, 2, 2), (region.X, region.Y, tile.X, tile.Y));
        Assert.Equivalent(unit, tile.Units[0]);
        Assert.Equal(1, tile.Units[0].Id);
    }

    /// <summary>Units of older tools have neither a type nor a size, a share key or a centre.</summary>
    [Fact]
    public void UnitWithoutOptionalBlocksIsRead()
    {
        using var writer = new BinaryWriter(new MemoryStream());
        writer.Write(0);
        writer.Write(1);
        writer.Write(0);
        writer.Write("Tile");
        writer.Write(new byte[8 + 17]);
        writer.Write(1);
        writer.Write("GameObject");
        writer.Write(12);
        writer.Write("Tree");
        writer.Write(0);
        writer.Write(0);
        writer.Write(512);
        foreach (float value in (float[])[1, 2, 3, 0, 0, 0, 1, 2, 2, 2, 0.5f, 9, 9, 9, 0, 0])
            writer.Write(value);
        writer.Write(false);
        writer.Write("end");

        var region = new RegionFile();
        region.Read(((MemoryStream)writer.BaseStream).ToArray());

        var unit = Assert.Single(Assert.Single(region.Tiles).Units);
        Assert.Equal((12, "Tree", new Vector3(1, 2, 3), new Vector3(2), 0.5f), (unit.Id, unit.Template, unit.Position, unit.Scale, unit.CullingFactor));
        Assert.Null(unit.Centre);
        Assert.Equal(-1, unit.ShareId);
    }

    private static byte[] Smallest()
    {
        using var writer = new BinaryWriter(new MemoryStream());
        writer.Write(3011);
        writer.Write(160);
        writer.Write(32);
        writer.Write(50f); // ground height
        writer.Write(200f);
        writer.Write(new byte[12]); // camera
        writer.Write(50f); // far clip
        writer.Write(new byte[16 + 36 + 16 + 48]); // light from all sides, sun, shadows, unused
        writer.Write("");
        writer.Write(new byte[16 + 4]); // tiling, units
        writer.Write(100f); // tile distance
        writer.Write(new byte[8 + 4]); // unit distances, lightmaps
        return ((MemoryStream)writer.BaseStream).ToArray();
    }
}
