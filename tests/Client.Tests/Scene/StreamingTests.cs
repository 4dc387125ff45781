using System.Linq;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Resources;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Tests.Scene;

public class StreamingTests : AssetFixture
{
    private readonly Camera _camera;

    public StreamingTests() : base(new SampleSceneImporter())
    {
        _camera = new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

        // Neither more nor less than the scene says.
        SystemSetting.ImageQuality = GameQuality.MIDDLE;
    }

    [Fact]
    public void SceneStandsAroundTheViewer()
    {
        var scene = Load(1);
        int reports = 0;
        scene.sceneLoadCompleListener = () => reports++;
        View(scene, Vector3.Zero, 3);
        Assert.Equal(0, _camera.Mask);
        Finish(scene, Vector3.Zero);

        Assert.Equal(1, reports);
        Assert.Equal(Camera.AllLayers, _camera.Mask);
        Assert.Equal(9, scene.regionsMap.Count);
        Assert.NotNull(scene.GetTileAt(new(-100, 0, 50))!.terrain);
        Assert.Equal(9, scene.tiles.Select(static tile => tile.terrain!.terrainRenderer!.Material).Distinct().Count());
        Assert.All(scene.units, stone => Assert.Equal(stone.viewDistance < stone.near, stone.ins != null));
        Assert.Equal(StonesWithin(75), scene.units.Count(stone => stone.visible));
        Assert.Equal(SampleSceneImporter.Ground, scene.eyePos.Y);
        scene.Destroy();
    }

    [Fact]
    public void WhatIsMissingOrDamagedLeavesNoHoleInTheGround()
    {
        var scene = Load(3);
        Finish(scene, new(40, 0, 40));

        foreach (var place in (Vector3[])[Vector3.Zero, new(96, 0, 32), new(-64, 0, 0), new(130, 0, 130)])
        {
            var ground = scene.GetTileAt(place)!.terrain!;
            Assert.True(ground.Node.ActiveInTree);
            Assert.Equal(place with { Y = SampleSceneImporter.Ground },
                Vector3.Clamp(place, ground.terrainRenderer!.Bounds.Min, ground.terrainRenderer.Bounds.Max));
        }
        var stone = scene.units.First(stone => stone.visible && stone.position is { X: > 48, Z: < -16 and > -48 });
        Assert.Equal(stone.position, stone.ins!.Position);
        scene.Destroy();
    }

    [Theory]
    [InlineData(-1, 9)]
    [InlineData(99, 45)] // as far as tiles are in sight
    public void CoarseGroundStandsForFarTiles(int range, int near)
    {
        var scene = Load(4);
        scene.terrainConfig.tileRange = range;
        Finish(scene, Vector3.Zero);
        Assert.Equal(near, scene.tiles.Count(static tile => tile.terrain!.Node.Active));
        Assert.All(scene.regionsMap.Values, static region =>
            Assert.Equal(region!.tiles.Any(static tile => !tile.visible || !tile.terrain!.Node.Active), region.combinTerObj!.Active));

        // It leaves out no place whose own ground isn't there yet, as after a leap across the scene. What is under one's feet comes first.
        View(scene, new(130, 0, 130), 1);
        Assert.True(scene.GetTileAt(new(130, 0, 130))!.visible);
        AssertIsWhole();

        // A cutscene may look from beyond the map.
        View(scene, new(130, 0, 130), 60);
        View(scene, new(200, 0, 0), 60);
        AssertIsWhole();
        scene.Destroy();

        void AssertIsWhole()
        {
            Assert.True(Shader.Globals.TryGet("_TileCenterPos", out Vector4 left));
            Assert.All(scene.regionsMap.Values.SelectMany(static region => region!.tiles), tile => Assert.True(
                tile.terrain is { Node.Active: true } || Vector3.Distance(tile.position with { Y = 0 }, new(left.X, 0, left.Z)) >= left.W));
        }
    }

    /// <summary>Other regions of the scene may have some.</summary>
    [Fact]
    public void WhereThereIsNoCoarseGroundTilesShowTheirs()
    {
        var scene = Load(1);
        scene.terrainConfig.useTerrainCombine = true;
        Finish(scene, Vector3.Zero);
        Assert.All(scene.tiles, static tile => Assert.True(tile.terrain!.Node.Active));
        scene.Destroy();
    }

    [Theory]
    [InlineData(GameQuality.HIGH, true, true, "Fog SunShafts TopGradualColor Vignetting")]
    [InlineData(GameQuality.LOW, true, true, "Fog")]
    [InlineData(GameQuality.MIDDLE, true, true, "Fog TopGradualColor")]
    [InlineData(GameQuality.MIDDLE, false, true, "Fog")]
    [InlineData(GameQuality.MIDDLE, true, false, "Fog")]
    public void EffectsNeedTheSceneTheQualityAndTheSwitch(GameQuality quality, bool isSwitchedOn, bool isWanted, string running)
    {
        AuthoredTables.Register();

        // What an earlier scene has switched off comes back.
        _camera.Node.AddComponent<Fog>(enabled: false);
        var scene = Load(1);
        foreach (string name in (string[])["SunShafts", "TopGradualColor", "Vignetting"])
            scene.peConfig[name] = [isWanted ? (byte)1 : (byte)0, 0, 0, 0, 0];
        View(scene, Vector3.Zero, 1);
        SystemSetting.ImageQuality = quality;
        scene.UpdateImageEffectSwitch(isSwitchedOn);

        var effects = new List<PEBase>();
        _camera.Node.GetComponents(effects);
        var names = effects.Where(effect => effect.Enabled)
            .Select(effect => effect.GetType().Name)
            .Except(["AdvanceBloom", "AtmosphericScattering"]);
        Assert.Equal(running, string.Join(' ', names.Order()));
        scene.Destroy();
        Assert.DoesNotContain(effects, effect => effect.Enabled);
    }

    [Fact]
    public void ThingsComeAndGoWithTheViewer()
    {
        var scene = Load(1);
        Finish(scene, new(-130, 0, 0));
        var near = scene.units.First(stone => stone.position.X < -120);
        var first = near.ins;

        View(scene, new(130, 0, 0), 600);

        Assert.True(first == null);
        Assert.DoesNotContain(scene.units, stone => stone.position.X < -10);
        Assert.DoesNotContain(scene.tiles, tile => tile.position.X < -100);
        View(scene, new(-130, 0, 0), 600);
        Assert.True(near.visible && near.ins!.ActiveInTree);
        scene.Destroy();
    }

    [Fact]
    public void WhatScenesShareIsLoadedOnce()
    {
        var scene = Load(1);
        Finish(scene, new(-130, 0, 0));
        var near = scene.units.First(stone => stone.position.X < -120 && stone.visible);
        (near.shareID, var model) = (7, near.ins);

        View(scene, new(130, 0, 0), 600);
        View(scene, new(-130, 0, 0), 600);
        Assert.Same(model, near.ins);

        scene.Destroy();
        var elsewhere = new GameObjectUnit(1) { scene = scene, prePath = SampleSceneImporter.Stone, position = new(5, 0, 0), shareID = 7 };
        elsewhere.Visible();
        Assert.Same(model, elsewhere.ins);
        Assert.Equal(elsewhere.position, model!.Position);

        elsewhere.Destroy();
        GameScene.EndSharedModels();
        World.Step(0.02);
        Assert.True(model == null);
    }

    [Fact]
    public void LeavingGivesEverythingBack()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        scene.Destroy();
        World.Step(0.02);

        Assert.Null(GameScene.mainScene);
        Assert.Null(GameScene.mapPath);
        Assert.Null(World.Find("stone"));
        foreach (var top in World.TopNodes)
            Assert.Equal(0, top.ChildCount);
        Assert.Null(CacheObjects.GetObjectCacheInfo("prefabs/scene/stone.prefab"));
        Assert.Null(CacheObjects.GetObjectCacheInfo("textures/ground/earth.tga"));
    }

    /// <summary>What the first scene asked for must neither appear in the second nor hold it up.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    [InlineData(30)]
    public void AnotherSceneMayComeWhileOneLoads(int frames)
    {
        var first = Load(1);
        View(first, Vector3.Zero, frames);
        first.Destroy();
        var second = Load(2);
        Finish(second, Vector3.Zero);
        second.Destroy();
        var again = Load(1);
        Finish(again, Vector3.Zero);

        Assert.Same(again, GameScene.mainScene);
        Assert.Equal(StonesWithin(75), again.units.Count(stone => stone.visible));
        Assert.Equal(again.units.Count(stone => stone.ins != null), GameScene.root.Node.ChildCount);
        Assert.All(again.regionsMap.Values, region => Assert.Same(again, region!.scene));
        again.Destroy();
    }

    [Fact]
    public void BodiesAppearNearAndLeaveLater()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        var near = scene.CreateDynamicUnit(new(5, 0, 0), SampleSceneImporter.Stone);
        var far = scene.CreateDynamicUnit(new(50, 0, 0), SampleSceneImporter.Stone);
        Assert.Equal(1, far.createID - near.createID);

        View(scene, Vector3.Zero, 20);
        Assert.True(near.visible);
        Assert.False(far.visible);
        Assert.Equal(SampleSceneImporter.Ground, near.ins!.Position.Y);

        scene.RemoveDynamicUnit(near, cache: true, immediately: false);
        Assert.Same(near, scene.FindUnit(near.createID));
        View(scene, Vector3.Zero, 2);
        Assert.Null(scene.FindUnit(near.createID));

        scene.RemoveDynamicUnit(far, cache: true, immediately: false);
        scene.RemoveDynamicUnit(far, cache: true, immediately: false);
        scene.RemvoeWillRemoveDynUnits();
        Assert.Null(scene.FindUnit(far.createID));
        scene.Destroy();
    }

    /// <summary>To take bodies down and put them together anew costs much, so a crowd of strangers comes to rest.</summary>
    [Fact]
    public void AGoodModelIsGivenUpOnlyForSomebodyDearerOrMuchNearer()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        int takenDown = 0;
        var most = (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum);
        (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum) = (24, 3);
        var crowd = Enumerable.Range(0, 24).Select(i => AddStranger(new(i / 2f, 0, 0))).ToArray();
        View(scene, Vector3.Zero, 400);
        Assert.Equal(0, takenDown);
        crowd[^1].isTeammate = true;
        View(scene, Vector3.Zero, 100);
        Assert.Equal((FBXType.HD, 2), (crowd[^1].fbxType, takenDown));
        View(scene, crowd[^2].position, 400);
        Assert.Equal(crowd[^3..], crowd.Where(static body => body.fbxType == FBXType.HD));
        Assert.Equal(6, takenDown);

        foreach (var body in crowd)
            ObjectManager.DecHDPlayerNum(body);
        (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum) = most;
        scene.Destroy();

        DynamicUnit AddStranger(Vector3 place)
        {
            var body = scene.CreateDynamicUnit(place, SampleSceneImporter.Stone);
            (body.dynamicUnitType, body.isPlayer) = (DynamicUnitType.Player, true);
            body.destroyFbxListene = () =>
            {
                takenDown++;
                ObjectManager.DecHDPlayerNum(body);
            };
            body.createFbxListene = () =>
            {
                if (body.fbxType == FBXType.None)
                    ObjectManager.AddHDPlayerNum(body);
            };
            return body;
        }
    }

    [Fact]
    public void WhoeverStandsBeforeThePlayerIsSeenInEachCrowd()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        int most = ObjectManager.maxPlayerNum;
        ObjectManager.maxPlayerNum = 3;
        var crowd = Enumerable.Range(6, 6).Select(AddStranger).ToList();
        Assert.Equal([6, 7, 8], Seen());
        crowd.Add(AddStranger(5));
        Assert.Equal([6, 7, 8], Seen());
        crowd.Add(AddStranger(1));
        Assert.Equal([1, 6, 7], Seen());

        ObjectManager.maxPlayerNum = most;
        scene.Destroy();

        DynamicUnit AddStranger(int distance)
        {
            var body = scene.CreateDynamicUnit(new(distance, 0, 0), SampleSceneImporter.Stone);
            (body.dynamicUnitType, body.isPlayer) = (DynamicUnitType.Player, true);
            body.createFbxListene = () => body.fbx ??= new Node("model");
            body.destroyFbxListene = () => body.fbx = null;
            return body;
        }

        int[] Seen()
        {
            View(scene, Vector3.Zero, 100);
            return [.. crowd.Where(static body => body.hasFBXIns).Select(static body => (int)body.position.X).Order()];
        }
    }

    private static int StonesWithin(float distance)
    {
        var line = Enumerable.Range(0, 24).Select(i => -138 + i * 12f).ToArray();
        return line.Sum(x => line.Count(z => new Vector2(x, z).Length() < distance));
    }

    private static GameScene Load(int id)
    {
        Config.sceneABPath = $"scenes/{id}";
        GameScene? scene = null;
        ResourceManagerEx.LoadSceneData($"Scenes/{id}/Scene", args => scene = (GameScene?)args[0]);
        return scene!;
    }

    private void View(GameScene scene, Vector3 place, int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            scene.UpdateView(place);
            World.Step(0.02);
        }
    }

    private void Finish(GameScene scene, Vector3 place)
    {
        for (int i = 0; i < 2000 && !scene.loadSceneComplate; i++)
        {
            scene.UpdateView(place);
            FinishLoading();
        }
        Assert.True(scene.loadSceneComplate);
        View(scene, place, 60);
    }
}
