/*
 * Checks how GameSceneManager enters, replaces and leaves scenes when the server's events arrive.
 * Enter prepares the framework's scene object and fires the entry event, and RunFrames then drives
 * loading by hand, frame by frame, with the scenes that SampleSceneImporter packs.
 * GameSceneManager and ObjectManager hold static state, so the constructor initializes the manager
 * and Dispose destroys the scene and releases the manager before the fixture is taken down.
 */
using System.Linq;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Resources;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using GameScene = Orrin.Client.Scene.GameScene;

namespace Orrin.Client.Tests.Scene;

public sealed class SceneChangeTests : AssetFixture
{
    /// <summary>
    /// Field initializers run before the base constructor, so the Game must already exist when the
    /// fixture is still to be set up.
    /// </summary>
    private readonly GameCore _core = (GameCore)Instance.Get<Game>()!.GetCore();
    private readonly List<bool> _changes = [];

    public SceneChangeTests() : base(new SampleSceneImporter())
    {
        new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        GameSceneManager.Initialize();
        GameSceneManager.mSceneChanged.Add(_changes.Add);
    }

    public override void Dispose()
    {
        GameSceneManager.scene?.Destroy();
        GameSceneManager.Release();
        base.Dispose();
    }

    [Fact]
    public void EntersAndLeaves()
    {
        Enter(120, "1");
        Assert.False(GameSceneManager.mbSceneLoaded);
        Assert.Equal(0, GameSceneManager.mfSceneProgress);
        RunFrames(400);

        var scene = GameSceneManager.scene!;
        Assert.True(GameSceneManager.mbSceneLoaded);
        // The scene's own id comes from the resource "1", while the manager keeps the server's id,
        // 120.
        Assert.Equal((1, 3, 120), (scene.sceneID, GameSceneManager.miNation, GameSceneManager.sceneID));
        Assert.Equal([true], _changes);

        Events<SysEventServerExitScene>.Fire(new());
        Assert.True(scene.destroyed);
        Assert.Null(GameSceneManager.scene);
        Assert.Equal(120, GameSceneManager.lastSceneId);
    }

    /// <summary>
    /// The same number of frames runs before each interruption, so scenes 1 and 2 are both cut off
    /// at that stage. The first is replaced without an exit event, the second is left by one.
    /// </summary>
    [Theory]
    [InlineData(1)] // before the file is read
    [InlineData(8)] // after the file is read
    [InlineData(40)]
    public void AnotherSceneReplacesOneThatIsLoading(int frames)
    {
        Enter(1, "1");
        RunFrames(frames);
        Enter(2, "2");
        RunFrames(frames);
        Events<SysEventServerExitScene>.Fire(new());
        Enter(1, "1");
        RunFrames(400);

        Assert.True(GameSceneManager.mbSceneLoaded);
        Assert.Equal(1, GameSceneManager.scene!.sceneID);
        Assert.Same(GameSceneManager.scene, GameScene.mainScene);
        // A scene that merely reports that it is loaded isn't enough: its stones must also have
        // become visible.
        Assert.True(GameSceneManager.scene.units.Count(unit => unit.visible) > 50);
    }

    [Fact]
    public void EnteringTheSameSceneAgainRemovesItsObjects()
    {
        Enter(1, "1");
        RunFrames(8);
        ObjectManager.mObjects["stranger"] = new CPlayerObject();
        Enter(1, "1");
        // No frame has run since the second entry, so the objects must be removed by the event
        // itself.
        Assert.Empty(ObjectManager.mObjects);
        RunFrames(400);
        Assert.True(GameSceneManager.mbSceneLoaded);
    }

    [Fact]
    public void AMissingSceneDoesNotAffectTheNextOne()
    {
        // No scene is packed under this name, so reading never completes. The manager still holds
        // the scene object, which the next entry has to replace.
        Enter(5, "none");
        RunFrames(20);
        Assert.False(GameSceneManager.scene!.readCompalte);
        Enter(1, "1");
        RunFrames(400);
        Assert.True(GameSceneManager.mbSceneLoaded);
    }

    [Theory]
    [InlineData(0, SceneMode.PlunderBattle, 701)]
    [InlineData(1, SceneMode.AreaBattle, 702)]
    [InlineData(3, SceneMode.CrossBattle, 701)]
    public void BattlesHaveTheirOwnScenes(int battle, SceneMode mode, int id)
    {
        // The battle type overrides the server's id 9. Types 0 and 3 share scene 701 and differ
        // only in their mode.
        Enter(9, "1", battle);
        Assert.Equal((mode, id), (GameSceneManager.mode, GameSceneManager.sceneID));
    }

    private void Enter(int id, string resource, int? battle = null)
    {
        var scene = (Framework.Objects.GameScene)_core.OnEntryScene(default, 0, null)!;
        scene.SetPropInt("ID", id);
        scene.SetPropString("Resource", resource);
        // Without a battle the property stays unset. Setting 0 instead would mean a plunder
        // battle.
        if (battle is { } type)
            scene.SetPropInt("BattleType", type);
        // Fired last, because the manager's handler needs the properties set above.
        Events<SysEventServerEntryScene>.Fire(new());
    }

    private void RunFrames(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            // The scene is null before the first entry and after an exit, and is looked up anew in
            // each frame because an event may have replaced it.
            GameSceneManager.scene?.UpdateView(default);
            AsyncTrigger.UpdateFrameTrigger();
            FinishLoading();
        }
    }
}
