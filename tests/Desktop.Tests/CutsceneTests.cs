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

/// <summary>The cutscene that greets a new role. However it ends, the game is the player's again.</summary>
public sealed class CutsceneTests : IDisposable
{
    private const int Valley = 11;
    private const int Town = 12;

    /// <summary>The cutscene of the bandits' chief.</summary>
    private const int Rong = 2;

    private readonly Services _services = new();
    private readonly Player _player;
    private int _ends;

    public CutsceneTests()
    {
        _services.StopGame();
        _services.StartGame(new() { StartsInFirstBattle = false });
        _player = new(_services.Profile, "cutscenes");
        _player.EnterWorld();
        _player.WaitUntil(() => SequenceControl.isPlaying, "the cutscene");
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _ends++);
    }

    public void Dispose()
    {
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void It_ends_where_the_player_sees_his_role_from_and_never_comes_again()
    {
        _player.Watch(3);
        Assert.True(UIManager.IsWorldCovered);
        Assert.False(ObjectManager.mRole!.CheckRoleJoyControl());
        _player.Photograph("cutscene");
        Assert.Equal(SequenceControl.Sequence!.FindBelow("Camera")!.Position, GameSceneManager.scene!.mainCamera!.Node.Position);
        SequenceControl.Player!.Jump(SequenceControl.Player.Clip!.Length - 0.1f);
        _player.WaitUntil(() => !SequenceControl.isTotlePlaying, "its end");
        ExpectGame();
        _player.Watch(1);
        _player.Photograph("game");

        Send(Town);
        Send(Valley);
        _player.Watch(2);
        Assert.False(SequenceControl.isTotlePlaying);
    }

    [Fact]
    public void It_can_be_skipped()
    {
        _player.Press<CGPanel>("SkipBtn");
        ExpectGame();
        _player.WaitUntil(
            () => _services.Game.Read(world => world.Players.Single().Record("play_cg_rec").Count) == 1, "the server to hear of it");
    }

    [Fact]
    public void Others_wait_for_its_end_or_make_room()
    {
        DialogControl.StartCommonDialog("task_101_give", "", "", onDialogOver: null, auto: false);
        _player.Watch(0.5);
        Assert.False(UIManager.HasPanel<TaskDialoguePanel>());
        _player.Press<CGPanel>("SkipBtn");
        _player.Press<TaskDialoguePanel>("SkipBtn");
        ExpectGame();

        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        _player.WaitUntil(static () => PlayerMainPanel.Get<PhotoMode>()!.takePhotoPanel is { IsOpened: true }, "photo mode");
        SequenceControl.StarCG(CGMode.LocalCG, Rong);
        _player.WaitUntil(() => SequenceControl.isPlaying, "the other cutscene");
        Assert.False(PhotoMode.bStartPhotoing);
        _player.Press<CGPanel>("SkipBtn");
        ExpectGame();
    }

    /// <summary>The role may fight by itself while the player looks into his bag, which stops the world's drawing.</summary>
    [Fact]
    public void It_is_seen_also_when_it_finds_a_page_open()
    {
        _player.Press<CGPanel>("SkipBtn");
        ExpectGame();
        var eye = GameSceneManager.scene!.mainCamera!;
        UIManager.CreatePanel<CharacterMainPanel>();
        _player.WaitFor<CharacterMainPanel>();
        Assert.Equal(0, eye.Mask);

        SequenceControl.StarCG(CGMode.LocalCG, Rong);
        _player.WaitUntil(() => SequenceControl.isPlaying, "the other cutscene");
        _player.WaitUntil(static () => !UIManager.HasPanel<FadeInOutPanel>(), "the light");
        Assert.NotEqual(0, eye.Mask);
        _player.Press<CGPanel>("SkipBtn");
        _player.WaitFor<CharacterMainPanel>();
        _player.WaitUntil(static () => !UIManager.HasPanel<FadeInOutPanel>(), "the light");
        Assert.Equal(0, eye.Mask);
        UIManager.HidePanel<CharacterMainPanel>();
        ExpectGame();
    }

    [Fact]
    public void A_lost_connection_ends_it()
    {
        var before = ObjectManager.mRole;
        _player.Watch(1);
        _services.Game.CloseConnections();
        WaitForRole(before);
        ExpectGame();
    }

    [Fact]
    public void Who_signs_out_in_its_middle_sees_it_from_the_start_the_next_time()
    {
        _player.Watch(1);
        SignInAgain();
        _player.WaitUntil(() => SequenceControl.isPlaying, "the cutscene again");
        _player.Press<CGPanel>("SkipBtn");
        ExpectGame();

        // In the dark before another one.
        SequenceControl.StarCG(CGMode.LocalCG, Rong);
        _player.WaitUntil(() => GameSceneManager.scene!.mainCamera!.Mask == 0, "the dark");
        SignInAgain();
        ExpectGame();
        SequenceControl.StarCG(CGMode.LocalCG, Rong);
        _player.WaitUntil(() => GameSceneManager.scene!.mainCamera!.Mask == 0, "the dark");
        var before = ObjectManager.mRole;
        _services.Game.CloseConnections();
        WaitForRole(before);
        ExpectGame();
    }

    [Fact]
    public void So_does_a_change_of_scene()
    {
        _player.Watch(1);
        Send(Town);
        ExpectGame();
    }

    private void SignInAgain()
    {
        var before = ObjectManager.mRole;
        Instance.Get<Game>()!.TerminateGame();
        _player.Press<LoginPanel>("LoginInBtn");
        _player.WaitFor<ChooseRolePanel>();
        _player.Watch(3);
        _player.Press<ChooseRolePanel>("EnterGameBtn");
        WaitForRole(before);
    }

    private void Send(int scene)
    {
        var before = ObjectManager.mRole;
        _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));
        WaitForRole(before);
    }

    private void WaitForRole(CRoleObject? before) => _player.WaitUntil(
        () => ObjectManager.mRole is { IsRoleReady: true } role && role != before
            && UIManager.GetPanelScript<LoadingPanel>()?.IsShow() != true, "his role");

    /// <summary>Camera, windows, controls and sounds are as if there had never been a cutscene.</summary>
    private void ExpectGame()
    {
        _player.WaitUntil(() => !UIManager.HasPanel<FadeInOutPanel>(), "the light");
        _player.WaitUntil(() => UIManager.GetPanelScript<PlayerMainPanel>() is { Node.ActiveInTree: true }, "the main window");
        _player.Watch(0.1);
        var follower = Instance.Get<FirstPersonCameraControl>()!;
        var eye = GameSceneManager.scene!.mainCamera!;
        Assert.Equal(follower.View.Position, follower.Node.Position);
        Assert.Equal((eye.BaseMask, (float)follower.ViewField), (eye.Mask, eye.FieldOfView));
        Assert.Equal((0, null, null), (UIManager.visibleCount, UIManager.GetPanelScript<CGPanel>(), GameOrrin.cgCamera));
        Assert.True(ObjectManager.mRole!.CheckRoleJoyControl() && UIManager.GetPanelScript<PlayerHeadPanel>()!.Node.Active);
        Assert.Equal(1, _ends);
    }
}
