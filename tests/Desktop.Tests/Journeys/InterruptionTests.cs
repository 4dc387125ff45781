using System.Linq;
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Dungeons;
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

namespace Orrin.Desktop.Tests.Journeys;

/// <summary>Whatever takes the role away from what it is doing ends that, and everything is as usual afterwards.</summary>
public sealed class InterruptionTests : PlayedGame
{
    private const int BellQuest = 111;
    private const int ArrivalCutscene = 1;
    private const int DarkCutscene = 2;
    private const int ConvoyQuest = 106;
    private const int Valley = 11;
    private const int Town = 12;

    public InterruptionTests() : base("interruptions") => _player.EnterWorld();

    private static CRoleObject Role => ObjectManager.mRole!;

    [Fact]
    public void Who_dies_in_a_sprint_or_with_a_camera_in_his_hand_gets_up_and_stands()
    {
        BeginSprint();
        _player.Watch(0.5);
        DieAndRise();
        var place = Role.Position;
        _player.Watch(1.5);
        Assert.Equal((false, place), (Role.Sprint, Role.Position));

        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        _player.Watch(1);
        DieAndRise();
        Assert.False(PhotoMode.bStartPhotoing);
    }

    /// <summary>He gets up at the start of the scene, as in the tower.</summary>
    [Fact]
    public void Who_lies_there_as_his_fight_ends_is_shown_where_he_gets_up()
    {
        PlayerMainPanel.Get<ResultView>()!.SetMainCameraPosition();
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.SetPosition(hero.Position with { X = 34, Z = 92 });
        });
        _player.WaitUntil(static () => Role.Position is { X: < 35, Z: > 91 }, "his role there");
        _player.Watch(1);
        Assert.InRange(Vector3.Distance(GameSceneManager.scene!.mainCamera!.Node.Position, Role.Position), 0, 12);
    }

    /// <summary>Death, a door and a lost connection, each in the middle of all that lasts.</summary>
    [Fact]
    public void Whatever_lasts_ends_and_the_role_walks_as_before()
    {
        (string What, Action Begin, Func<bool> Lasts)[] doings =
        [
            ("a sprint", BeginSprint, static () => Role.Sprint),
            ("a cutscene", static () => SequenceControl.StarCG(CGMode.LocalCG, ArrivalCutscene), static () => SequenceControl.isPlaying),
            ("photographs", static () => PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode(), static () => PhotoMode.bStartPhotoing),
            ("a talk", Talk, static () => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true),
            ("a convoy", JoinConvoy, static () => Role.Get<Convoys>().followConvoy),
        ];
        foreach (var (what, begin, lasts) in doings)
            foreach (var interrupt in (Action[])[DieAndRise, () => GoTo(Town), () => Leave(_services.Game.CloseConnections)])
            {
                begin();
                _player.WaitUntil(lasts, what);
                _player.Watch(0.5);
                interrupt();
                if (GameSceneManager.sceneID == Town)
                    GoTo(Valley);
                _player.WaitUntil(
                    () =>
                    {
                        // Who has died so often is offered something.
                        UIManager.HidePanel<DeathGiftPanel>();
                        return !lasts() && HasStick;
                    },
                    $"the end of {what}");
                var place = Role.Position;
                _player.Watch(1);
                Assert.True(Vector3.Distance(place, Role.Position) < 0.5f, $"after {what} he goes by himself");
                Walk();
            }
    }

    [Fact]
    public void A_bar_that_is_broken_off_leads_nobody_away_later()
    {
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 20));
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.Watch(1);
        _player.Press<PlayerMainPanel>("MainTask");
        _player.WaitUntil(static () => FindRoadTool.isAutoMoving, "the bar");
        Role.CaseSkill();
        _player.Watch(0.2);
        Assert.False(FindRoadTool.isAutoMoving);
    }

    [Fact]
    public void A_talk_ends_for_a_cutscene_and_finds_nobody_on_a_horse_or_walking_away()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.WaitUntil(static () => Role.isOnMount || Instance.Get<MountDataView>()!.GetActiveRemoteMount() != null, "a mount");
        Role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        _player.Watch(1);
        Role.Get<Mounts>().UpMount();
        Talk();
        _player.WaitFor<TaskDialoguePanel>();
        var (hand, place) = (new Hand(World.Current), Role.Position);
        hand.HoldKey(Key.W);
        _player.Watch(2);
        hand.ReleaseKey(Key.W);
        Assert.False(Role.isOnMount);
        Assert.True(Vector3.Distance(place, Role.Position) < 0.5f);
        double asked = World.Current.Clock.Time;
        SequenceControl.StarCG(CGMode.LocalCG, DarkCutscene);
        _player.WaitUntil(static () => SequenceControl.isPlaying, "the cutscene");
        Assert.True(World.Current.Clock.Time - asked < 6);
    }

    [Fact]
    public void Who_has_another_name_comes_back_after_a_lost_connection()
    {
        _services.Game.Change(static world =>
        {
            var player = world.Players.Single();
            LocalServer.Features.Shared.Bag.Add(player, "Item8010001", 1);
            player.Request(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, "Lan");
        });
        _player.WaitUntil(static () => Role.Name == "Lan", "his name");
        _player.Watch(0.5);
        CRoleObject before = Role;
        _services.Game.CloseConnections();
        _player.WaitForRole(before);
        Assert.Equal("Lan", Role.Name);
    }

    /// <summary>It would lie over the loading picture, and then before nothing, with the main window in it.</summary>
    [Fact]
    public void A_window_that_comes_on_the_way_into_a_scene_waits_for_the_scene()
    {
        CRoleObject before = Role;
        _services.Game.Change(static world => world.Players.Single().GoTo(world.Scene(Town)!));
        _player.WaitUntil(() => ObjectManager.mRole is { } role && role != before, "the next role");
        Interruptions.Open<OfflineHangUpPanel>(Speech.Window, static window => window.Show(720, "", 7200, 7200));
        _player.WaitForRole(before);
        _player.WaitFor<OfflineHangUpPanel>();
        _player.Watch(0.5);
        Assert.False(UIManager.GetPanelScript<PlayerMainPanel>()!.Node.Active);
        Assert.True(UIManager.GetPanelScript<BackgroundPanel>()!.Node.FindBelow("RawImage")!.GetComponent<RawImage>()!.Texture != null);
    }

    private static bool HasStick => UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow()
        && window.Node.FindBelow("stick").OrNull() is { ActiveInTree: true };

    /// <summary>As long as the key is held, the role tries again.</summary>
    private void BeginSprint() => _player.WaitUntil(static () => Role.CastQinggong(BtnEventType.Press) && Role.Sprint, "a sprint");

    private static void Talk()
    {
        Task quest = TemplateManager.GetTemplateData<TaskData>()!.GetAll().First(static quest => quest.TalkID.Length > 0);
        DialogControl.StartCommonDialog(quest.TalkID, quest.NpcList.Split(',')[0], "", null, auto: false);
    }

    private void JoinConvoy()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {ConvoyQuest}");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.SetPosition(hero.Scene!.Start);
            hero.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, ConvoyQuest);
            hero.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, ConvoyQuest);
        });
    }

    private void GoTo(int scene) => Leave(() => _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!)));

    private void Leave(Action leave)
    {
        CRoleObject before = Role;
        leave();
        _player.WaitForRole(before);
    }

    private void Walk()
    {
        var (hand, place) = (new Hand(World.Current), Role.Position);
        foreach (Key key in (Key[])[Key.W, Key.S])
        {
            hand.HoldKey(key);
            _player.Watch(0.7);
            hand.ReleaseKey(key);
            if (Vector3.Distance(place, Role.Position) > 1)
                return;
        }
        Assert.Fail($"he can't walk from {place}");
    }

    private void DieAndRise()
    {
        _services.Game.Change(static world => world.Players.Single().TakeDamage(1_000_000, null));
        _player.WaitUntil(static () => Role.Dead, "his death");
        _player.Watch(1);
        new DeveloperConsole(_services.Game).Execute("heal");
        _player.WaitUntil(static () => !Role.Dead, "his life");
        _player.Watch(0.5);
    }
}
