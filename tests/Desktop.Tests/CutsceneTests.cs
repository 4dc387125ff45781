/*
 * Plays cutscenes against a running server and checks that camera, windows and controls come back
 * however one ends. The constructor returns while the first cutscene is playing, so each test
 * starts in the middle of it. The test then lets it run out, skips it, drops the connection, signs
 * out or changes the scene, and ExpectGame checks the outcome. The client's state is static and
 * changes over several frames, so the tests wait for a condition before they assert.
 */
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests;

/// <summary>Cutscenes. However one ends, the player can play afterwards.</summary>
public sealed class CutsceneTests : IDisposable
{
    private const int ValleyScene = 11;
    private const int TownScene = 12;

    private const int BanditChiefCutscene = 2;

    private readonly Services _services = new();
    private readonly Player _player;
    /// <summary>
    /// Counts calls of the callback added in the constructor. ExpectGame wants 1 even after a
    /// second cutscene, so that callback must run for the first ending only.
    /// </summary>
    private int _endCount;

    public CutsceneTests()
    {
        // StartGame takes the option, so the game is stopped and started anew before the player
        // connects.
        _services.StopGame();
        _services.StartGame(new() { StartsInFirstBattle = false });
        _player = new(_services.Profile, "cutscenes");
        _player.EnterWorld();
        _player.WaitUntil(() => SequenceControl.isPlaying, "the cutscene");
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _endCount++);
    }

    public void Dispose()
    {
        // The player goes first, while the server it is connected to still runs.
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void EndsWithTheViewOfTheRoleAndIsNotRepeated()
    {
        _player.Wait(3);
        Assert.True(UIManager.IsWorldCovered);
        Assert.False(ObjectManager.mRole!.CheckRoleJoyControl());
        _player.TakeScreenshot("cutscene");
        // The main camera has to follow the Camera node of the sequence while it plays.
        Assert.Equal(SequenceControl.Sequence!.FindBelow("Camera")!.Position, GameSceneManager.scene!.mainCamera!.Node.Position);
        // Jumps to 0.1 before the end of the clip, so the cutscene ends by itself without playing
        // in full.
        SequenceControl.Player!.Jump(SequenceControl.Player.Clip!.Length - 0.1f);
        _player.WaitUntil(() => !SequenceControl.isTotlePlaying, "its end");
        ExpectGame();
        _player.Wait(1);
        _player.TakeScreenshot("game");

        // Leaves the valley and enters it again. The two seconds after that give a wrongly
        // repeated cutscene time to start.
        SendTo(TownScene);
        SendTo(ValleyScene);
        _player.Wait(2);
        Assert.False(SequenceControl.isTotlePlaying);
    }

    [Fact]
    public void CanBeSkipped()
    {
        _player.Click<CGPanel>("SkipBtn");
        ExpectGame();
        // The server learns of the skip by a message, so its record is polled, not read once.
        _player.WaitUntil(
            () => _services.Game.Read(world => world.Players.Single().Record("play_cg_rec").Count) == 1, "the server to hear of it");
    }

    [Fact]
    public void DialoguesWaitForItsEndAndPhotoModeEnds()
    {
        DialogControl.StartCommonDialog("task_101_give", "", "", onDialogOver: null, auto: false);
        // The dialogue was requested during the cutscene and must be held back. Half a second
        // later it still has no panel, and it opens once the cutscene is skipped.
        _player.Wait(0.5);
        Assert.False(UIManager.HasPanel<TaskDialoguePanel>());
        _player.Click<CGPanel>("SkipBtn");
        _player.Click<TaskDialoguePanel>("SkipBtn");
        ExpectGame();

        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        _player.WaitUntil(static () => PlayerMainPanel.Get<PhotoMode>()!.takePhotoPanel is { IsOpened: true }, "photo mode");
        SequenceControl.StarCG(CGMode.LocalCG, BanditChiefCutscene);
        _player.WaitUntil(() => SequenceControl.isPlaying, "the other cutscene");
        // Photo mode must already be over when the cutscene plays, not only after it.
        Assert.False(PhotoMode.bStartPhotoing);
        _player.Click<CGPanel>("SkipBtn");
        ExpectGame();
    }

    /// <summary>A cutscene can begin while the player looks into the bag, which stops the drawing of the world.</summary>
    [Fact]
    public void IsVisibleEvenIfAPageIsOpen()
    {
        _player.Click<CGPanel>("SkipBtn");
        ExpectGame();
        var camera = GameSceneManager.scene!.mainCamera!;
        UIManager.CreatePanel<CharacterMainPanel>();
        _player.WaitFor<CharacterMainPanel>();
        // A mask of 0 means that the camera draws nothing, as the page covers the world.
        Assert.Equal(0, camera.Mask);

        SequenceControl.StarCG(CGMode.LocalCG, BanditChiefCutscene);
        _player.WaitUntil(() => SequenceControl.isPlaying, "the other cutscene");
        _player.WaitUntil(static () => !UIManager.HasPanel<FadeInOutPanel>(), "the end of the fade");
        // The cutscene needs the world drawn although the page was open. After the skip the page
        // is back and the mask must be 0 again, until the page is hidden.
        Assert.NotEqual(0, camera.Mask);
        _player.Click<CGPanel>("SkipBtn");
        _player.WaitFor<CharacterMainPanel>();
        _player.WaitUntil(static () => !UIManager.HasPanel<FadeInOutPanel>(), "the end of the fade");
        Assert.Equal(0, camera.Mask);
        UIManager.HidePanel<CharacterMainPanel>();
        ExpectGame();
    }

    [Fact]
    public void EndsWithALostConnection()
    {
        var previous = ObjectManager.mRole;
        _player.Wait(1);
        _services.Game.CloseConnections();
        WaitForRole(previous);
        ExpectGame();
    }

    [Fact]
    public void StartsAgainAfterASignOut()
    {
        _player.Wait(1);
        SignInAgain();
        // The first showing was broken off by the sign-out, so it doesn't count as seen and plays
        // again.
        _player.WaitUntil(() => SequenceControl.isPlaying, "the cutscene again");
        _player.Click<CGPanel>("SkipBtn");
        ExpectGame();

        // Signs out while the screen is dark before another cutscene.
        SequenceControl.StarCG(CGMode.LocalCG, BanditChiefCutscene);
        // The mask is 0 between the call of StarCG and the first picture, so the sign-out falls
        // into the fade.
        _player.WaitUntil(() => GameSceneManager.scene!.mainCamera!.Mask == 0, "the dark");
        SignInAgain();
        ExpectGame();
        SequenceControl.StarCG(CGMode.LocalCG, BanditChiefCutscene);
        // The same moment again, this time with a lost connection.
        _player.WaitUntil(() => GameSceneManager.scene!.mainCamera!.Mask == 0, "the dark");
        var previous = ObjectManager.mRole;
        _services.Game.CloseConnections();
        WaitForRole(previous);
        ExpectGame();
    }

    [Fact]
    public void EndsWithAChangeOfScene()
    {
        _player.Wait(1);
        SendTo(TownScene);
        ExpectGame();
    }

    private void SignInAgain()
    {
        var previous = ObjectManager.mRole;
        Instance.Get<Game>()!.TerminateGame();
        _player.Click<LoginPanel>("LoginInBtn");
        _player.WaitFor<ChooseRolePanel>();
        _player.Wait(3);
        _player.Click<ChooseRolePanel>("EnterGameBtn");
        WaitForRole(previous);
    }

    private void SendTo(int scene)
    {
        var previous = ObjectManager.mRole;
        _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));
        WaitForRole(previous);
    }

    /// <summary>
    /// Callers must read the previous role before they act. The old role can still be ready for a
    /// while, so only a different object counts. A loading panel that doesn't exist counts as
    /// closed.
    /// </summary>
    private void WaitForRole(CRoleObject? previous) => _player.WaitUntil(
        () => ObjectManager.mRole is { IsRoleReady: true } role && role != previous
            && UIManager.GetPanelScript<LoadingPanel>()?.IsShow() != true, "the role");

    /// <summary>Checks that camera, windows and controls are as if there had never been a cutscene.</summary>
    private void ExpectGame()
    {
        // The order matters: the fade hides the change of view, the main window appears with it,
        // and the short wait lets the camera take its place.
        _player.WaitUntil(() => !UIManager.HasPanel<FadeInOutPanel>(), "the end of the fade");
        _player.WaitUntil(() => UIManager.GetPanelScript<PlayerMainPanel>() is { Node.ActiveInTree: true }, "the main window");
        _player.Wait(0.1);
        var cameraControl = Instance.Get<FirstPersonCameraControl>()!;
        var camera = GameSceneManager.scene!.mainCamera!;
        // The node must stand exactly where the view wants it, with no offset left from the
        // cutscene.
        Assert.Equal(cameraControl.View.Position, cameraControl.Node.Position);
        Assert.Equal((camera.BaseMask, (float)cameraControl.ViewField), (camera.Mask, camera.FieldOfView));
        // No covering window is counted, and neither the cutscene's panel nor its camera remains.
        Assert.Equal((0, null, null), (UIManager.visibleCount, UIManager.GetPanelScript<CGPanel>(), GameOrrin.cgCamera));
        Assert.True(ObjectManager.mRole!.CheckRoleJoyControl() && UIManager.GetPanelScript<PlayerHeadPanel>()!.Node.Active);
        Assert.Equal(1, _endCount);
    }
}
