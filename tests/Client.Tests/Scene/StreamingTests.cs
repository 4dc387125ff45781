/*
 * Runs whole scenes in a simulated world and checks what is loaded, shown and released while a
 * viewer moves. Load starts a scene, View moves it on by a number of frames, and Finish lets it
 * load completely and then settle. Much of the state is static, such as GameScene.mainScene,
 * SystemSetting.ImageQuality and the limits of ObjectManager, so tests destroy their scenes and
 * put changed limits back. The sample scenes have stones at regular distances, which lets
 * StonesWithin work out how many must be visible.
 */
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
        // No test hands the camera to a scene. The scene finds it by itself, and changes its mask
        // and its effects.
        _camera = new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

        // With this quality, the scene's own distances apply.
        SystemSetting.ImageQuality = GameQuality.MIDDLE;
    }

    [Fact]
    public void LoadsTheSceneAroundTheViewer()
    {
        var scene = Load(1);
        int reports = 0;
        scene.sceneLoadCompleListener = () => reports++;
        View(scene, Vector3.Zero, 3);
        // Until the scene is complete, the camera draws no layer, so that nobody sees a
        // half-loaded scene.
        Assert.Equal(0, _camera.Mask);
        Finish(scene, Vector3.Zero);

        // Finish runs 60 more frames after loading, so this also shows that the listener isn't
        // called again.
        Assert.Equal(1, reports);
        Assert.Equal(Camera.AllLayers, _camera.Mask);
        Assert.Equal(9, scene.regionsMap.Count);
        Assert.NotNull(scene.GetTileAt(new(-100, 0, 50))!.terrain);
        // One material for each of the nine regions: the tiles of a region share theirs.
        Assert.Equal(9, scene.tiles.Select(static tile => tile.terrain!.terrainRenderer!.Material).Distinct().Count());
        // A stone has a model exactly if the viewer is nearer than the stone's own limit, so this
        // checks both missing and needless models.
        Assert.All(scene.units, stone => Assert.Equal(stone.viewDistance < stone.near, stone.ins != null));
        Assert.Equal(StonesWithin(75), scene.units.Count(stone => stone.visible));
        // The viewer was given at height 0; the scene puts the eye on the ground.
        Assert.Equal(SampleSceneImporter.GroundHeight, scene.eyePos.Y);
        scene.Destroy();
    }

    [Fact]
    public void MissingAndDamagedFilesLeaveNoHoleInTheGround()
    {
        var scene = Load(3);
        Finish(scene, new(40, 0, 40));

        foreach (var position in (Vector3[])[Vector3.Zero, new(96, 0, 32), new(-64, 0, 0), new(130, 0, 130)])
        {
            var ground = scene.GetTileAt(position)!.terrain!;
            Assert.True(ground.Node.ActiveInTree);
            // Clamping changes a point only if it is outside the bounds. Equality therefore means
            // that the ground of this tile reaches the position at the right height.
            Assert.Equal(position with { Y = SampleSceneImporter.GroundHeight },
                Vector3.Clamp(position, ground.terrainRenderer!.Bounds.Min, ground.terrainRenderer.Bounds.Max));
        }
        var stone = scene.units.First(stone => stone.visible && stone.position is { X: > 48, Z: < -16 and > -48 });
        Assert.Equal(stone.position, stone.ins!.Position);
        scene.Destroy();
    }

    [Theory]
    [InlineData(-1, 9)]
    [InlineData(99, 45)] // as far as the view distance allows
    public void CoarseGroundReplacesFarTiles(int range, int closeTiles)
    {
        var scene = Load(4);
        // Set before the first frame, so that the scene never chooses tiles with the range from
        // its file.
        scene.terrainConfig.tileRange = range;
        Finish(scene, Vector3.Zero);
        Assert.Equal(closeTiles, scene.tiles.Count(static tile => tile.terrain!.Node.Active));
        // A region shows its coarse ground exactly while at least one of its tiles is missing or
        // not drawn in detail.
        Assert.All(scene.regionsMap.Values, static region =>
            Assert.Equal(region!.tiles.Any(static tile => !tile.visible || !tile.terrain!.Node.Active), region.combinTerObj!.Active));

        // Coarse ground also covers tiles that haven't loaded yet, as after a jump across the scene. The tile below the viewer loads first.
        View(scene, new(130, 0, 130), 1);
        // One frame after the jump, hardly anything is loaded there, but the tile under the viewer
        // must be.
        Assert.True(scene.GetTileAt(new(130, 0, 130))!.visible);
        AssertNoHoles();

        // The camera of a cutscene may be beyond the map.
        View(scene, new(130, 0, 130), 60);
        View(scene, new(200, 0, 0), 60);
        AssertNoHoles();
        scene.Destroy();

        void AssertNoHoles()
        {
            // The shader cuts a circle out of the coarse ground, with its centre in X and Z and
            // its radius in W. A tile without detailed ground must have its centre outside the
            // circle, or there would be a hole.
            Assert.True(Shader.Globals.TryGet("_TileCenterPos", out Vector4 hidden));
            Assert.All(scene.regionsMap.Values.SelectMany(static region => region!.tiles), tile => Assert.True(
                tile.terrain is { Node.Active: true }
                    || Vector3.Distance(tile.position with { Y = 0 }, new(hidden.X, 0, hidden.Z)) >= hidden.W));
        }
    }

    [Fact]
    public void TilesStayVisibleWithoutCoarseGround()
    {
        var scene = Load(1);

        // As if another region had coarse ground. The loaded ones have none.
        scene.terrainConfig.useTerrainCombine = true;
        Finish(scene, Vector3.Zero);
        // Far tiles may only be hidden where coarse ground takes their place, whatever the setting
        // says.
        Assert.All(scene.tiles, static tile => Assert.True(tile.terrain!.Node.Active));
        scene.Destroy();
    }

    [Theory]
    [InlineData(GameQuality.HIGH, true, true, "Fog SunShafts TopGradualColor Vignetting")]
    [InlineData(GameQuality.LOW, true, true, "Fog")]
    [InlineData(GameQuality.MIDDLE, true, true, "Fog TopGradualColor")]
    [InlineData(GameQuality.MIDDLE, false, true, "Fog")]
    [InlineData(GameQuality.MIDDLE, true, false, "Fog")]
    public void EffectsDependOnTheSceneTheQualityAndTheSwitch(GameQuality quality, bool isSwitchedOn, bool isWanted, string running)
    {
        AuthoredTables.Register();

        // Fog that an earlier scene has disabled is enabled again.
        _camera.Node.AddComponent<Fog>(enabled: false);
        var scene = Load(1);
        foreach (string name in (string[])["SunShafts", "TopGradualColor", "Vignetting"])
            scene.peConfig[name] = [isWanted ? (byte)1 : (byte)0, 0, 0, 0, 0];
        // The effects are first set up with MIDDLE quality. The switch below has to apply the new
        // quality to a scene that is already running.
        View(scene, Vector3.Zero, 1);
        SystemSetting.ImageQuality = quality;
        scene.UpdateImageEffectSwitch(isSwitchedOn);

        var effects = new List<PEBase>();
        _camera.Node.GetComponents(effects);
        // Only the effects listed in the test cases are compared; these two are left out. Fog runs
        // in every case, as neither the quality nor the switch turns it off.
        var names = effects.Where(effect => effect.Enabled)
            .Select(effect => effect.GetType().Name)
            .Except(["AdvanceBloom", "AtmosphericScattering"]);
        Assert.Equal(running, string.Join(' ', names.Order()));
        scene.Destroy();
        // The list was filled before the scene ended. The camera outlives the scene, so its
        // effects have to be turned off.
        Assert.DoesNotContain(effects, effect => effect.Enabled);
    }

    [Fact]
    public void ObjectsAppearAndDisappearWithTheViewer()
    {
        var scene = Load(1);
        Finish(scene, new(-130, 0, 0));
        var westernStone = scene.units.First(stone => stone.position.X < -120);
        var model = westernStone.ins;

        // 600 frames of 0.02 are 12 in all, enough for the scene to drop what is far behind and
        // load what is ahead.
        View(scene, new(130, 0, 0), 600);

        Assert.True(model == null);
        Assert.DoesNotContain(scene.units, stone => stone.position.X < -10);
        Assert.DoesNotContain(scene.tiles, tile => tile.position.X < -100);
        View(scene, new(-130, 0, 0), 600);
        Assert.True(westernStone.visible && westernStone.ins!.ActiveInTree);
        scene.Destroy();
    }

    [Fact]
    public void SharedModelsAreLoadedOnce()
    {
        var scene = Load(1);
        Finish(scene, new(-130, 0, 0));
        var westernStone = scene.units.First(stone => stone.position.X < -120 && stone.visible);
        (westernStone.shareID, var model) = (7, westernStone.ins);

        View(scene, new(130, 0, 0), 600);
        View(scene, new(-130, 0, 0), 600);
        // The stone was out of range in between. Without a share id its model would have been
        // destroyed; with one it is kept and used again.
        Assert.Same(model, westernStone.ins);

        scene.Destroy();
        var elsewhere = new GameObjectUnit(1) { scene = scene, prePath = SampleSceneImporter.Stone, position = new(5, 0, 0), shareID = 7 };
        elsewhere.Visible();
        // The shared model even survives its scene: another unit with the same share id takes it
        // over, and it moves to that unit's position.
        Assert.Same(model, elsewhere.ins);
        Assert.Equal(elsewhere.position, model!.Position);

        elsewhere.Destroy();
        GameScene.EndSharedModels();
        World.Step(0.02);
        // The variable still refers to the node, whose own == treats a destroyed node as null.
        // Assert.Null would look only at the reference and fail.
        Assert.True(model == null);
    }

    [Fact]
    public void DestroyingASceneReleasesEverything()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        scene.Destroy();
        // Destroyed nodes are only gone after a step of the world, so the checks come after one.
        World.Step(0.02);

        Assert.Null(GameScene.mainScene);
        Assert.Null(GameScene.mapPath);
        Assert.Null(World.Find("stone"));
        // Top nodes may stay, but nothing of the scene may be left below them.
        foreach (var top in World.TopNodes)
            Assert.Equal(0, top.ChildCount);
        // The cache must forget both the model and a texture of the ground, which are requested in
        // different ways.
        Assert.Null(CacheObjects.GetObjectCacheInfo("prefabs/scene/stone.prefab"));
        Assert.Null(CacheObjects.GetObjectCacheInfo("textures/ground/earth.tga"));
    }

    /// <summary>What a scene requested before its end must not appear in a later one.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    [InlineData(30)]
    public void AnotherSceneCanLoadBeforeOneHasFinished(int frames)
    {
        var first = Load(1);
        View(first, Vector3.Zero, frames);
        first.Destroy();
        // The second scene starts at once, while requests of the first may still be on their way.
        // The three frame counts end the first scene at different stages of loading.
        var second = Load(2);
        Finish(second, Vector3.Zero);
        second.Destroy();
        var again = Load(1);
        Finish(again, Vector3.Zero);

        Assert.Same(again, GameScene.mainScene);
        Assert.Equal(StonesWithin(75), again.units.Count(stone => stone.visible));
        // Each model is a child of the root. One that arrived late for the first scene would make
        // the number of children too high.
        Assert.Equal(again.units.Count(stone => stone.ins != null), GameScene.root.Node.ChildCount);
        Assert.All(again.regionsMap.Values, region => Assert.Same(again, region!.scene));
        again.Destroy();
    }

    [Fact]
    public void UnitsAppearNearbyAndAreRemovedLater()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        scene.CreateDynamicUnit(new(4, 0, 0), SampleSceneImporter.Stone, dynamiCullingDistance: 1);
        var nearUnit = scene.CreateDynamicUnit(new(5, 0, 0), SampleSceneImporter.Stone);
        var farUnit = scene.CreateDynamicUnit(new(50, 0, 0), SampleSceneImporter.Stone);
        // Ids are given in the order of creation, without gaps.
        Assert.Equal(1, farUnit.createID - nearUnit.createID);

        View(scene, Vector3.Zero, 20);
        Assert.True(nearUnit.visible);
        Assert.False(farUnit.visible);
        Assert.Equal(SampleSceneImporter.GroundHeight, nearUnit.ins!.Position.Y);

        // Without immediately, the unit is only marked. It can still be found until the scene's
        // next frames remove it.
        scene.RemoveDynamicUnit(nearUnit, cache: true, immediately: false);
        Assert.Same(nearUnit, scene.FindUnit(nearUnit.createID));
        View(scene, Vector3.Zero, 2);
        Assert.Null(scene.FindUnit(nearUnit.createID));

        scene.RemoveDynamicUnit(farUnit, cache: true, immediately: false);
        // Asking twice must do no harm. The call below then removes marked units without waiting
        // for a frame.
        scene.RemoveDynamicUnit(farUnit, cache: true, immediately: false);
        scene.RemvoeWillRemoveDynUnits();
        Assert.Null(scene.FindUnit(farUnit.createID));
        scene.Destroy();
    }

    /// <summary>Building another model takes time.</summary>
    [Fact]
    public void DetailedModelsOnlyChangeForTeammatesOrMuchCloserPlayers()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        int destroyedModels = 0;
        var limits = (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum);
        (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum) = (24, 3);
        // The players stand 0.5 apart, from 0 to 11.5. All 24 may be shown, but only 3 of them in
        // detail.
        var crowd = Enumerable.Range(0, 24).Select(i => AddPlayer(new(i / 2f, 0, 0))).ToArray();
        View(scene, Vector3.Zero, 400);
        Assert.Equal(0, destroyedModels);
        crowd[^1].isTeammate = true;
        View(scene, Vector3.Zero, 100);
        // The teammate is the farthest player and still gets the detailed model. Another player
        // has to give one up, so two models are destroyed.
        Assert.Equal((FBXType.HD, 2), (crowd[^1].fbxType, destroyedModels));
        View(scene, crowd[^2].position, 400);
        Assert.Equal(crowd[^3..], crowd.Where(static unit => unit.fbxType == FBXType.HD));
        // The viewer now stands at 11, so the players at 10.5, 11 and 11.5 are the closest. The
        // last already has a detailed model; two gain one and two lose theirs, which adds 4 to the
        // 2 from before.
        Assert.Equal(6, destroyedModels);

        // The number of detailed players is static like the limits, so each unit is taken out of
        // it for the sake of later tests.
        foreach (var unit in crowd)
            ObjectManager.DecHDPlayerNum(unit);
        (ObjectManager.maxPlayerNum, ObjectManager.maxHDPlayerNum) = limits;
        scene.Destroy();

        DynamicUnit AddPlayer(Vector3 position)
        {
            var unit = scene.CreateDynamicUnit(position, SampleSceneImporter.Stone);
            (unit.dynamicUnitType, unit.isPlayer) = (DynamicUnitType.Player, true);
            unit.destroyFbxListene = () =>
            {
                destroyedModels++;
                ObjectManager.DecHDPlayerNum(unit);
            };
            unit.createFbxListene = () =>
            {
                // Only a unit without a type is counted. One that the manager has already given a
                // type keeps it when its model is built again.
                if (unit.fbxType == FBXType.None)
                    ObjectManager.AddHDPlayerNum(unit);
            };
            return unit;
        }
    }

    [Fact]
    public void MuchCloserPlayersReplaceOthersInACrowd()
    {
        var scene = Load(1);
        Finish(scene, Vector3.Zero);
        int previousMax = ObjectManager.maxPlayerNum;
        ObjectManager.maxPlayerNum = 3;
        var crowd = Enumerable.Range(6, 6).Select(AddPlayer).ToList();
        Assert.Equal([6, 7, 8], ShownDistances());
        crowd.Add(AddPlayer(5));
        // The new player at 5 is only 3 closer than the farthest one shown, at 8. That isn't
        // enough to replace it, which keeps models from changing all the time.
        Assert.Equal([6, 7, 8], ShownDistances());
        crowd.Add(AddPlayer(1));
        // At 1, a player is 7 closer than the one at 8 and takes its place. The player at 5 still
        // has to wait.
        Assert.Equal([1, 6, 7], ShownDistances());

        ObjectManager.maxPlayerNum = previousMax;
        scene.Destroy();

        DynamicUnit AddPlayer(int distance)
        {
            var unit = scene.CreateDynamicUnit(new(distance, 0, 0), SampleSceneImporter.Stone);
            (unit.dynamicUnitType, unit.isPlayer) = (DynamicUnitType.Player, true);
            unit.createFbxListene = () => unit.fbx ??= new Node("model");
            unit.destroyFbxListene = () => unit.fbx = null;
            return unit;
        }

        int[] ShownDistances()
        {
            // Lets 100 frames pass before it looks, so each call also gives the scene time to
            // replace models.
            View(scene, Vector3.Zero, 100);
            return [.. crowd.Where(static unit => unit.hasFBXIns).Select(static unit => (int)unit.position.X).Order()];
        }
    }

    /// <summary>
    /// Counts the stones of a 24 x 24 grid, 12 apart from -138 to 138, around a viewer at the
    /// origin. For 75, the columns at 6, 18, 30, 42, 54 and 66 have 6, 6, 6, 5, 4 and 3 stones on
    /// the positive side; these 30 in each of four quarters make 120.
    /// </summary>
    private static int StonesWithin(float distance)
    {
        var line = Enumerable.Range(0, 24).Select(i => -138 + i * 12f).ToArray();
        return line.Sum(x => line.Count(z => new Vector2(x, z).Length() < distance));
    }

    /// <summary>
    /// The path has to be set before the data is requested. The callback runs before LoadSceneData
    /// returns, so the scene is already there, though its regions and models still have to load.
    /// </summary>
    private static GameScene Load(int id)
    {
        Config.sceneABPath = $"scenes/{id}";
        GameScene? scene = null;
        ResourceManagerEx.LoadSceneData($"Scenes/{id}/Scene", args => scene = (GameScene?)args[0]);
        return scene!;
    }

    private void View(GameScene scene, Vector3 position, int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            scene.UpdateView(position);
            World.Step(0.02);
        }
    }

    /// <summary>
    /// Loading may take up to 2000 rounds, so a scene that never completes fails at the check
    /// instead of hanging. The 60 frames after it let models and tiles appear that are only
    /// requested or shown later.
    /// </summary>
    private void Finish(GameScene scene, Vector3 position)
    {
        for (int i = 0; i < 2000 && !scene.loadSceneComplate; i++)
        {
            scene.UpdateView(position);
            FinishLoading();
        }
        Assert.True(scene.loadSceneComplate);
        View(scene, position, 60);
    }
}
