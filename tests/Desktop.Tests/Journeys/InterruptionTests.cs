/*
 * Starts something that lasts, such as a sprint, a talk or a convoy, breaks it off, and checks
 * that the role stands still, can walk again or keeps its data. Interruptions are mostly made on
 * the server through _services.Game, and their effect is read from the client's static state once
 * WaitUntil has seen it arrive. A change of scene or a lost connection replaces the role object,
 * so WaitForNextRole remembers the old one before it interrupts. DieAndRevive stays with the same
 * scene and waits for death and revival in turn.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Shop;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;

namespace Orrin.Desktop.Tests.Journeys;

/// <summary>
/// Interruptions such as death, a change of scene and a lost connection. They end what the role is doing, and the game continues as usual.
/// </summary>
public sealed class InterruptionTests : GameFixture
{
    private const int BellQuest = 111;
    private const int ArrivalCutscene = 1;
    private const int RongCutscene = 2;
    private const int ConvoyQuest = 106;
    /// <summary>
    /// The test of all interruptions returns to this scene after each visit to the town.
    /// </summary>
    private const int ValleyScene = 11;
    private const int TownScene = 12;

    public InterruptionTests() : base("interruptions") => _player.EnterWorld();

    /// <summary>
    /// Looked up at each use, because the object is replaced with the scene or the connection. A
    /// copy kept across such a change would describe the old role, which is why only positions and
    /// the previous role are stored.
    /// </summary>
    private static CRoleObject Role => ObjectManager.mRole!;

    [Fact]
    public void DeathEndsSprintsAndPhotoMode()
    {
        StartSprint();
        _player.Wait(0.5);
        DieAndRevive();
        // Taken after the revival, and compared exactly 1.5 seconds later. A sprint that went on
        // would change the flag or the position.
        var position = Role.Position;
        _player.Wait(1.5);
        Assert.Equal((false, position), (Role.Sprint, Role.Position));

        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        _player.Wait(1);
        DieAndRevive();
        Assert.False(PhotoMode.bStartPhotoing);
    }

    [Fact]
    public void AWindowEndsTheSprintOfAHeldButton()
    {
        new DeveloperConsole(_services.Game).Execute("level 20");
        // The command runs on the server, so the test waits until the client knows the level
        // before it uses the button.
        _player.WaitUntil(static () => Role.mLevel == 20, "the level");
        var hand = new Hand(World.Current);
        hand.MoveTo(UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow("Qinggong")!);
        // The button stays down until the window has opened, so the window comes up in the middle
        // of a held sprint. It is released only after that.
        hand.Press();
        _player.WaitUntil(static () => Role.Sprint, "a sprint");
        hand.PressKey(Key.B);
        _player.WaitFor<CharacterMainPanel>();
        hand.Release();
        _player.Wait(0.5);
        var position = Role.Position;
        _player.Wait(1);
        Assert.Equal((false, position), (Role.Sprint, Role.Position));
    }

    /// <summary>In the tower, for example, a dead role revives at the start.</summary>
    [Fact]
    public void TheCameraShowsARoleThatIsRevivedElsewhere()
    {
        PlayerMainPanel.Get<ResultView>()!.SetMainCameraPosition();
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.SetPosition(hero.Position with { X = 34, Z = 92 });
        });
        // The bounds leave one unit of tolerance around the target of 34 and 92, as the client's
        // position needn't match the server's exactly.
        _player.WaitUntil(static () => Role.Position is { X: < 35, Z: > 91 }, "the role there");
        _player.Wait(1);
        Assert.InRange(Vector3.Distance(GameSceneManager.scene!.mainCamera!.Node.Position, Role.Position), 0, 12);
    }

    /// <summary>Death, a change of scene and a lost connection, each during several actions that last.</summary>
    [Fact]
    public void InterruptionsEndAllActionsAndTheRoleCanWalk()
    {
        (string What, Action Begin, Func<bool> Lasts)[] actions =
        [
            ("a sprint", StartSprint, static () => Role.Sprint),
            ("a cutscene", static () => SequenceControl.StarCG(CGMode.LocalCG, ArrivalCutscene), static () => SequenceControl.isPlaying),
            ("photographs", static () => PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode(), static () => PhotoMode.bStartPhotoing),
            ("a talk", StartDialogue, static () => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true),
            ("a convoy", JoinConvoy, static () => Role.Get<Convoys>().followConvoy),
        ];
        // Five actions with three interruptions make 15 rounds. Each round begins its action anew
        // and proves with isActive that it runs, since otherwise its end would prove nothing.
        foreach (var (name, start, isActive) in actions)
            foreach (var interrupt in (Action[])[DieAndRevive, () => GoTo(TownScene),
                () => WaitForNextRole(_services.Game.CloseConnections)])
            {
                start();
                _player.WaitUntil(isActive, name);
                _player.Wait(0.5);
                interrupt();
                // Only the change of scene leaves the role in the town. Going back here lets the
                // next round begin in the valley again.
                if (GameSceneManager.sceneID == TownScene)
                    GoTo(ValleyScene);
                _player.WaitUntil(
                    () =>
                    {
                        // After several deaths, the player gets an offer.
                        UIManager.HidePanel<DeathGiftPanel>();
                        // Both must hold in the same poll: the action is over, and the main window
                        // has its joystick back.
                        return !isActive() && HasJoystick;
                    },
                    $"the end of {name}");
                // Without input the role may drift by less than 0.5 in a second. This is checked
                // before AssertCanWalk, which moves the role itself.
                var position = Role.Position;
                _player.Wait(1);
                Assert.True(Vector3.Distance(position, Role.Position) < 0.5f, $"after {name} the role still walks");
                AssertCanWalk();
            }
    }

    [Fact]
    public void AnInterruptedTransferBarStartsNoWalkLater()
    {
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 20));
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.Wait(1);
        _player.Click<PlayerMainPanel>("MainTask");
        _player.WaitUntil(static () => FindRoadTool.isAutoMoving, "the bar");
        // Breaks off the transfer while isAutoMoving is still set. The flag must be gone after 0.2
        // seconds and not merely at some later time.
        Role.CaseSkill();
        _player.Wait(0.2);
        Assert.False(FindRoadTool.isAutoMoving);
    }

    /// <summary>Another bar is in the way, or the server refuses the transfer because of a fight.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AWalkInTheHallWhoseTransferFailedIsForgotten(bool isRefused)
    {
        _services.Game.Change(static world =>
        {
            // The level and the gold are given first, and the wait after them lets the client
            // learn of both before it asks for a guild.
            world.Players.Single().Set(ObjPropDefine.PropLevel, 20);
            Purse.Change(world.Players.Single(), Currency.Gold, 2_000);
        });
        _player.Wait(1);
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        _player.WaitUntil(static () => Role.GuildName.Length > 0, "the guild");
        // One point of damage from the role to itself starts the fight for which the server
        // refuses. In the other case a bar of one second, without a callback, is already running
        // when GoToTask wants its own.
        if (isRefused)
            _services.Game.Change(static world => world.Players.Single().TakeDamage(1, world.Players.Single()));
        else
            PlayerMainPanel.Get<TransferBar>()!.ShowTransferSlider(null, PlayerMainPanel.TransformIconType.CHANGEMODEL, 1);
        Role.Get<GuildLife>().GoToTask();
        // The refused case gets 8 seconds and the blocked one 1.5, so that the failure is complete
        // before the hall is entered by another way.
        _player.Wait(isRefused ? 8 : 1.5);
        // Proves that the transfer did fail. If the role were in the hall already, the rest would
        // test nothing.
        Assert.False(GameSceneManager.bStationScene);
        WaitForNextRole(GuildLife.OnLogicEnterGuildStation);
        _player.WaitUntil(static () => GameSceneManager.bStationScene && HasJoystick, "the hall");
        _player.Wait(1);
        // A destination still remembered from GoToTask would set the role walking once the hall is
        // ready, and that would show here.
        Assert.False(FindRoadTool.isAutoMoving);
    }

    [Fact]
    public void ARoleThatIsStillMountingDismountsForAnAction()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.WaitUntil(static () => Role.mReadyRide, "mounting");
        bool isOnFoot = false;
        // The callback notes whether the role is off its mount at the moment it is called. If it
        // were called too early, the flag would stay false and the wait below would not end well.
        PlayerMainPanel.Get<GatherBlock>()!.OnFoot(() => isOnFoot = !Role.isOnMount);
        _player.WaitUntil(() => isOnFoot, "the action");
    }

    [Fact]
    public void ADialogueStopsAndDismountsTheRoleAndEndsForACutscene()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.WaitUntil(static () => Role.isOnMount || Instance.Get<MountDataView>()!.GetActiveRemoteMount() != null, "a mount");
        // Takes the role down at once and mounts again, so that the dialogue begins right after
        // the call to UpMount, with no wait between them.
        Role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        _player.Wait(1);
        Role.Get<Mounts>().UpMount();
        StartDialogue();
        _player.WaitFor<TaskDialoguePanel>();
        // The start is taken once the dialogue is open. W is then held for two seconds, and the
        // role may move less than 0.5.
        var (hand, position) = (new Hand(World.Current), Role.Position);
        hand.HoldKey(Key.W);
        _player.Wait(2);
        hand.ReleaseKey(Key.W);
        Assert.False(Role.isOnMount);
        Assert.True(Vector3.Distance(position, Role.Position) < 0.5f);
        // Read from the world's clock, not from real time, so the limit of 6 seconds below doesn't
        // depend on the speed of the computer.
        double requestTime = World.Current.Clock.Time;
        SequenceControl.StarCG(CGMode.LocalCG, RongCutscene);
        _player.WaitUntil(static () => SequenceControl.isPlaying, "the cutscene");
        Assert.True(World.Current.Clock.Time - requestTime < 6);
    }

    [Fact]
    public void ARenamedRoleReturnsAfterALostConnection()
    {
        _services.Game.Change(static world =>
        {
            var player = world.Players.Single();
            // The item is in the bag before the request is handled, because both happen in this
            // order within one change.
            LocalServer.Features.Shared.Bag.Add(player, "Item8010001", 1);
            player.Request(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, "Lan");
        });
        _player.WaitUntil(static () => Role.Name == "Lan", "the new name");
        _player.Wait(0.5);
        // Kept before the connection closes, so that WaitForRole can tell the new role from this
        // one. The name is then read from the new object.
        CRoleObject previous = Role;
        _services.Game.CloseConnections();
        _player.WaitForRole(previous);
        Assert.Equal("Lan", Role.Name);
    }

    /// <summary>
    /// A window that opened at once would cover the loading window. Afterwards it would have no background, and the main window behind it.
    /// </summary>
    [Fact]
    public void AWindowRequestedWhileLoadingWaitsForTheScene()
    {
        CRoleObject previous = Role;
        // Calls the server directly, since the helper GoTo would return only after the loading,
        // and the window has to be requested during it.
        _services.Game.Change(static world => world.Players.Single().GoTo(world.Scene(TownScene)!));
        // A new role object exists before its scene is ready. This is the moment between the two
        // waits for the role in which the window is requested.
        _player.WaitUntil(() => ObjectManager.mRole is { } role && role != previous, "the next role");
        Interruptions.Open<OfflineHangUpPanel>(Speech.Window, static window => window.Show(720, "", 7200, 7200));
        _player.WaitForRole(previous);
        _player.WaitFor<OfflineHangUpPanel>();
        _player.Wait(0.5);
        // The opened window must have put the main window away, and the background behind it must
        // have a picture.
        Assert.False(UIManager.GetPanelScript<PlayerMainPanel>()!.Node.Active);
        Assert.True(UIManager.GetPanelScript<BackgroundPanel>()!.Node.FindBelow("RawImage")!.GetComponent<RawImage>()!.Texture != null);
    }

    /// <summary>
    /// True only if the main window is shown and the stick is active together with all that it
    /// hangs from. The stick alone could be active inside a hidden parent.
    /// </summary>
    private static bool HasJoystick => UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow()
        && window.Node.FindBelow("stick").OrNull() is { ActiveInTree: true };

    /// <summary>Repeats the call in each frame, as a held key does.</summary>
    private void StartSprint() => _player.WaitUntil(static () => Role.CastQinggong(BtnEventType.Press) && Role.Sprint, "a sprint");

    private static void StartDialogue()
    {
        // Takes the first quest in the table that has a talk, so the test needs no fixed number.
        // NpcList is separated by commas, and from "a,b" the first name "a" is used.
        Task quest = TemplateManager.GetTemplateData<TaskData>()!.GetAll().First(static quest => quest.TalkID.Length > 0);
        DialogControl.StartCommonDialog(quest.TalkID, quest.NpcList.Split(',')[0], "", null, auto: false);
    }

    private void JoinConvoy()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {ConvoyQuest}");
        _services.Game.Change(static world =>
        {
            // The role is put at the start of its scene before the quest is activated and the path
            // is sent. The caller waits for followConvoy, as nothing here waits for the client.
            var hero = world.Players.Single();
            hero.SetPosition(hero.Scene!.Start);
            hero.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, ConvoyQuest);
            hero.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, ConvoyQuest);
        });
    }

    private void GoTo(int scene) => WaitForNextRole(() => _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!)));

    private void WaitForNextRole(Action interrupt)
    {
        // Must be read before the interruption. Afterwards it could already be the next role, and
        // the wait would look for one more.
        CRoleObject previous = Role;
        interrupt();
        _player.WaitForRole(previous);
    }

    private void AssertCanWalk()
    {
        var (hand, position) = (new Hand(World.Current), Role.Position);
        // Something may stand in front of the role, so S gets a try if W has not led more than one
        // unit away from the start.
        foreach (Key key in (Key[])[Key.W, Key.S])
        {
            hand.HoldKey(key);
            _player.Wait(0.7);
            hand.ReleaseKey(key);
            if (Vector3.Distance(position, Role.Position) > 1)
                return;
        }
        Assert.Fail($"the role can't walk from {position}");
    }

    private void DieAndRevive()
    {
        _services.Game.Change(static world => world.Players.Single().TakeDamage(1_000_000, null));
        // The client must have seen the death before the heal is sent, or both could pass within
        // one wait and the actions would not be interrupted.
        _player.WaitUntil(static () => Role.Dead, "the role's death");
        _player.Wait(1);
        new DeveloperConsole(_services.Game).Execute("heal");
        _player.WaitUntil(static () => !Role.Dead, "the revival");
        _player.Wait(0.5);
    }
}
