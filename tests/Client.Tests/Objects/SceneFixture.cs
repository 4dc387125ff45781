/*
 * Builds a small world in which tests can place players and NPCs. The constructor registers the
 * tables first, then creates the scene with its ground, enters it through the game core, and adds
 * the combining component and the name panel. Tests add objects through SampleServer, pass them to
 * Show to get their models, and use Advance to let time pass. Dispose takes this down again before
 * the base fixture does its own cleanup, because the core and the main scene outlive a single
 * test.
 */
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using GameScene = Orrin.Client.Scene.GameScene;

namespace Orrin.Client.Tests.Objects;

/// <summary>For tests of objects in a scene. There is a flat ground, and objects can have models, names and effects.</summary>
public abstract class SceneFixture : PanelFixture
{
    private const int GroundSize = 40;

    private readonly GameCore _core = (GameCore)Instance.Get<Game>()!.GetCore();
    private readonly GameScene _scene;

    protected SceneFixture()
    {
        AuthoredTables.Register();
        SystemSetting.LoadDefaultConfig();
        var flat = TerrainWalkableData.Build(GroundSize, GroundSize, 1, (_, _, _) => TerrainWalkableData.CombineData(0, 0, 100));
        _scene = new GameScene(false) { terrainWalkableData = flat };
        _core.OnEntryScene(SampleServer.NewId(), 0, null);
        new Node("combining").AddComponent<CharacterCombineControl>();
        UIManager.CreatePanel<PlayerHeadPanel>();
        FinishLoading();
    }

    public override void Dispose()
    {
        GC.SuppressFinalize(this);
        // Objects go first and pending loads are finished, so that nothing arrives in the effect
        // cache or unit pool after they are cleared.
        ObjectManager.RemovePlayerAll();
        FinishLoading();
        EffectLoader.Clear();
        PoolManagerUtils.ClearDynamicUnitPool();
        _core.ResetGame();
        GameScene.mainScene = null;
        base.Dispose();
    }

    protected static CPlayerObject AddPlayer(params (string Name, object Value)[] properties) =>
        SampleServer.AddPlayer("11", Vector3.Zero, properties);

    protected static CNpcObject AddNpc(string script, string config, params (string Name, object Value)[] properties) =>
        SampleServer.AddNpc(script, config, Vector3.Zero, properties);

    /// <summary>Brings an object into view, and finishes loading.</summary>
    protected T Show<T>(T obj) where T : CGameObject
    {
        // The object must already have its dynamic unit. Loading is finished after each stage
        // because each one can request more resources.
        obj.mDynamicUnit!.Visible();
        FinishLoading();
        obj.OnCreateFBX();
        FinishLoading();
        Advance(0.1);
        FinishLoading();
        return obj;
    }

    /// <summary>Runs frames for this time, also for the units of the scene.</summary>
    protected void Advance(double seconds)
    {
        // Time is rounded up to whole steps: any remainder costs one more step, and zero seconds
        // runs none.
        for (double elapsed = 0; elapsed < seconds; elapsed += Clock.StepLength)
        {
            _scene.UpdateDynamicUnitsPos();
            World.Step(Clock.StepLength);
            AsyncTrigger.UpdateFrameTrigger();
            _scene.RemvoeWillRemoveDynUnits();
        }
    }
}
