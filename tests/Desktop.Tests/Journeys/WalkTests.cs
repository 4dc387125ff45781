using System.Linq;
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests.Journeys;

/// <summary>The role walks by itself in the whole game, with its server.</summary>
public sealed class WalkTests : PlayedGame
{
    private const int Valley = 11;
    private const int NightCity = 1010;
    private const int Town = 12;
    private const int Mountain = 13;
    private const int GuildHome = 3003;
    private const int BellQuest = 111;
    private static readonly Vector3 s_abbot = new(0, 0, 112);

    public WalkTests() : base("walks") => _player.EnterWorld();

    /// <summary>The server sends the role there itself, as after a quest that leads on to the next.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_quest_leads_from_the_valley_through_the_town_to_the_abbot(bool rides)
    {
        // With the quest comes the mount, and who wants to ride gets on at once.
        var mounts = ObjectManager.mRole!.Get<Mounts>();
        mounts.needMount = rides;
        if (!rides)
            mounts.DownMount(true, bForce: true); // the wish with which it entered may still be on its way to the server
        TakeBellQuest();

        // What the quest before has brought is seen first.
        _player.WaitUntil(static () => !Moments.IsPending, "peace");
        _services.Game.Change(static world => world.Players.Single().Send(
            CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, BellQuest));

        // A fetter only delays it.
        _player.Watch(2);
        Fetter(true);
        var place = ObjectManager.mRole!.Position;
        _player.Watch(1);
        Assert.True(Vector3.Distance(place, ObjectManager.mRole.Position) < 1);
        Fetter(false);

        float ridden = 0, walked = 0;
        FollowUntil(static () => GameSceneManager.sceneID == Town, "the town");
        FollowUntil(static () => GameSceneManager.sceneID == Mountain, "the mountain");
        FollowUntil(static () => Talks, "the abbot");
        _player.Photograph(rides ? "abbot-rider" : "abbot");
        Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, s_abbot) < 6);
        Assert.False(FindRoadTool.isAutoMoving);
        Assert.True(rides ? ridden > 4 * walked : ridden == 0 && walked > 500, $"{ridden:F0} m on horseback and {walked:F0} m on foot");

        // Once under way, it stands nowhere.
        void FollowUntil(Func<bool> isThere, string what)
        {
            var (last, since) = (Vector3.Zero, 0.0);
            _player.WaitUntil(
                () =>
                {
                    double now = World.Current.Clock.Time;
                    var here = ObjectManager.mRole is { IsRoleReady: true } role ? role.Position : default;
                    float step = last == default || here == default ? 0 : Vector3.Distance(last, here);
                    (ridden, walked) = ObjectManager.mRole?.isOnMount == true ? (ridden + step, walked) : (ridden, walked + step);
                    if (step > 0 || here == default || last == default)
                        (last, since) = (here, now);
                    Assert.True(now - since < 4, $"the role stands at {last}");
                    return isThere();
                },
                what);
        }
    }

    /// <summary>The same quest by a click.</summary>
    [Fact]
    public void The_tracker_has_the_role_carried_to_a_quest()
    {
        // Who is struck goes on foot.
        _services.Game.Change(static world =>
        {
            var valley = world.Players.Single().Scene!;
            Array.ForEach(valley.Entities.OfType<Monster>().ToArray(), valley.Remove);
        });
        TakeBellQuest();
        _player.Press<PlayerMainPanel>("MainTask");
        var bar = UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow("TransferSlider")!.GetComponent<Slider>()!;
        _player.WaitUntil(() => bar.IsLive && bar.Value is > 0 and < 1, "the bar that fills first");
        Assert.Equal(Valley, GameSceneManager.sceneID);
        _player.Photograph("carried");
        _player.WaitUntil(
            () =>
            {
                Assert.NotEqual(Town, GameSceneManager.sceneID);
                return Talks && GameSceneManager.sceneID == Mountain;
            },
            "the abbot");
    }

    /// <summary>No road leads there, and nobody is carried out of a fight.</summary>
    [Fact]
    public void Whoever_fights_gets_away_before_he_is_carried_to_his_guild()
    {
        new DeveloperConsole(_services.Game).Execute("guild");
        _player.WaitUntil(static () => GameSceneManager.sceneID == GuildHome && ObjectManager.mRole is { IsRoleReady: true }, "his guild");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 20);
            hero.GoTo(world.Scene(Valley)!, new(-82, 0, -2, 0));
        });
        _player.WaitUntil(static () => GameSceneManager.sceneID == Valley && ObjectManager.mRole is { IsRoleReady: true }, "the valley");
        HangUpManager.SetHangUp();
        _player.WaitUntil(static () => ObjectManager.mRole is { fightState: 1 }, "a fight");
        FindRoadTool.FindPath($"{GuildHome}", new(0, 0, -16), 4, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => GameSceneManager.sceneID == GuildHome, "the guild's home");
    }

    /// <summary>No road joins them with the rest of the world, and enemies there come back before a fight is over.</summary>
    [Fact]
    public void Ways_lead_out_of_a_night_city_and_out_of_its_fights()
    {
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 100);
            hero.GoTo(world.Scene(NightCity)!, new(0, 0, 34, 0));
        });
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == NightCity && ObjectManager.mRole is { IsRoleReady: true }, "the night city");
        HangUpManager.SetHangUp();
        _player.WaitUntil(static () => ObjectManager.mRole is { fightState: 1 }, "a fight");
        FindRoadTool.FindPath($"{Town}", new(0, 0, -10), 4, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => GameSceneManager.sceneID == Town, "the town");
    }

    /// <summary>Two cutscenes join three islands: here two parts of the village and the far bank.</summary>
    [Fact]
    public void A_walk_over_islands_goes_on_after_each_hop()
    {
        const int islands = 7;
        var table = TemplateManager.GetTemplateData<CrossSceneInfoData>()!;
        var rows = table.data;
        CrossSceneInfo sample = new()
        {
            ID = $"{islands}",
            Doors =
            [
                Hop("green", "bank", 112, 86), Hop("bank", "green", 102, 84), Hop("bank", "far", 97, 84), Hop("far", "bank", 57, 84),
            ],
        };
        sample.Init();
        table.data = [.. rows, sample];
        table.Init();
        GameSceneManager.sceneID = islands;
        try
        {
            bool isThere = false;
            Vector3 meadow = new(38, 0, 92);
            FindRoadTool.FindPath($"{islands}", meadow, 2, () => isThere = true, null, 0, bTransfer: false);
            Cross(112, 86, 102, 84);
            SequenceControl.onCGCompleteCallbacks.ExecuteCalls();
            Cross(97, 84, 57, 84);
            FindRoadTool.FindRoadAfterTeleport();
            _player.WaitUntil(() => isThere, "the meadow");
            Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, meadow) < 4);
        }
        finally
        {
            GameSceneManager.sceneID = Valley;
            table.data = rows;
            table.Init();
        }

        static Door Hop(string from, string to, float x, float z) =>
            new() { Type = 2, IslandID = from, ToIslandID = to, PosX = x, PosZ = z };

        void Cross(float x, float z, float toX, float toZ)
        {
            _player.WaitUntil(() => FindRoadTool.isAutoMoving && !FindRoadTool.isSynServerPos, "the role to wait for the cutscene");
            var role = ObjectManager.mRole!;
            Assert.True(Vector3.Distance(role.Position with { Y = 0 }, new(x, 0, z)) < 3, $"it waits at {role.Position}");
            role.mDynamicUnit!.OnLocation(new(toX, 0, toZ), 0);
            _player.Watch(0.2);
        }
    }

    [Fact]
    public void The_map_leads_and_carries()
    {
        var meadow = new Vector3(60, 0, 78);
        UIManager.CreatePanel<MapPanel>();
        _player.WaitFor<MapPanel>();
        var map = UIManager.GetPanelScript<MapPanel>()!;
        var picture = map.Node.FindBelow("regionImage")!;
        var point = map.mBigmapController!.TranslateVecter(meadow);
        map.OnPointerDown(new(0, picture.Area!.ToScreen(new(point.X, point.Y)), picture));
        _player.WaitUntil(() => FindRoadTool.isAutoMoving, "his role to set out");
        _player.Watch(1);
        _player.Photograph("map");
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "his role to arrive");
        Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, meadow) < 3,
            $"it stands at {ObjectManager.mRole.Position}");

        _player.Press<MapPanel>("nationMapBtn");
        _player.Press<MapPanel>("Region2");
        _player.Watch(1);
        _player.Photograph("transfer");
        _player.WaitUntil(() => GameSceneManager.sceneID == Town && ObjectManager.mRole is { IsRoleReady: true }, "the town");

        // What the role comes for isn't forgotten at the door.
        bool isBack = false;
        ObjectManager.mRole!.mRoleControl!.AutoFindCrossSencePath($"{Valley}", new(170, 0, 73), 4, () => isBack = true);
        _player.WaitUntil(() => isBack, "the valley again");
        Assert.Equal(Valley, GameSceneManager.sceneID);
    }

    /// <summary>The server knows no fences: here somebody stands on the last post of one.</summary>
    [Fact]
    public void A_role_that_fights_by_itself_comes_to_an_enemy_in_a_fence()
    {
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 8);
            hero.SetPosition(hero.Position with { X = 34, Z = 92 });
            world.Spawn("bandit", hero.Scene!, hero.Position with { X = 23.26f, Z = 101.02f });
        });
        CGameObject? bandit = null;
        _player.WaitUntil(
            () => (bandit = ObjectManager.CanBeAttackObjects.Find(static one => one.mConfig == "bandit"
                && Vector3.Distance(one.Position, ObjectManager.mRole!.Position) < 15)) is { mFBX: not null },
            "the bandit");
        Assert.False(GameScene.mapPath!.IsFree(bandit!.Position));
        HangUpManager.SetHangUp();
        _player.WaitUntil(() => bandit.mHp < bandit.mMaxHP, "the first blow");
    }

    [Fact]
    public void The_players_hand_ends_a_walk_and_what_cannot_be_reached_is_approached()
    {
        bool isThere = false;
        FindRoadTool.FindPath($"{Valley}", new(38, 0, 112), 2, () => isThere = true, null, 0, bTransfer: false);
        _player.Watch(1);
        Assert.True(FindRoadTool.isAutoMoving);
        var hand = new Hand(World.Current);
        hand.HoldKey(Key.W);
        _player.Watch(0.2);
        hand.ReleaseKey(Key.W);
        Assert.False(FindRoadTool.isAutoMoving);

        // Beyond the mountains in the north-east.
        var cliff = new Vector3(238, 0, 238);
        FindRoadTool.FindPath($"{Valley}", cliff, 2, () => isThere = true, null, 0, bTransfer: false);
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "the end of the walk");
        _player.Watch(0.3);
        _player.Photograph("cliff");
        Assert.False(isThere, $"it stands at {ObjectManager.mRole!.Position}");
        Assert.True(Says("sys_findPath_002"));
    }

    /// <summary>As after somebody with a price on his head, who goes his own ways.</summary>
    [Fact]
    public void Who_goes_after_somebody_keeps_up_with_him_until_the_players_hand()
    {
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 20));
        var (scene, place) = (Valley, new Vector3(103, 0, 90));
        Pursuit.Begin(() => (scene, place));
        _player.WaitUntil(IsBesideHim, "him");
        _player.Watch(2);
        Assert.Equal((true, false), (Pursuit.IsOn, FindRoadTool.isAutoMoving));
        place = new(124, 0, 110);
        _player.WaitUntil(IsBesideHim, "him, further on");
        (scene, place) = (Town, new(0, 0, -30));
        _player.WaitUntil(IsBesideHim, "him, in the town");

        var hand = new Hand(World.Current);
        hand.HoldKey(Key.W);
        _player.Watch(0.5);
        hand.ReleaseKey(Key.W);
        Assert.False(Pursuit.IsOn);

        bool IsBesideHim() => GameSceneManager.sceneID == scene && ObjectManager.mRole is { IsRoleReady: true } role
            && Vector3.Distance(role.Position with { Y = 0 }, place) < 4;
    }

    /// <summary>Shut doors stand all around the role. One that fights by itself tries again and again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_finds_no_way_hears_so_and_walks_no_more(bool fights)
    {
        const int far = 4;
        var (map, role) = (GameScene.mapPath!, ObjectManager.mRole!);
        int x = (int)MathF.Floor(role.Position.X) + map.gridDatas!.GetWidth() / 2,
            z = (int)MathF.Floor(role.Position.Z) + map.gridDatas.GetHeight() / 2;
        var ring = (from i in Enumerable.Range(-far, 2 * far + 1)
            from j in Enumerable.Range(-far, 2 * far + 1)
            where Math.Max(Math.Abs(i), Math.Abs(j)) >= far - 1
            select (X: x + i, Z: z + j)).ToArray();
        var doors = new int[ring.Length, 2];
        for (int i = 0; i < ring.Length; i++)
            (doors[i, 0], doors[i, 1]) = ring[i];
        map.SetDynamicCollisionForStatic(doors, isRemove: false);

        HangUpManager.Hangup = fights;
        foreach (bool isFirst in (bool[])[true, false])
        {
            role.mRoleControl!.AutoFindPath(role.Position + new Vector3(-20, 0, 0), null, bReSearchRoad: false);
            _player.WaitUntil(() => !role.mRoleControl.mbAutoMove, "the end of the search");
            _player.Watch(0.3);
            Assert.Equal((fights, isFirst || !fights), (HangUpManager.Hangup, Says("sys_findPath_001")));
            _player.WaitUntil(() => !Says("sys_findPath_001"), "the end of the remark");
        }
    }

    /// <summary>The server has the last word on who may go where.</summary>
    [Fact]
    public void Whoever_is_not_carried_is_on_his_way_no_more()
    {
        const int nightCity = 1010;
        new DeveloperConsole(_services.Game).Execute("level 25");
        _player.WaitUntil(static () => ObjectManager.mRole!.mLevel == 25, "his level");
        FindRoadTool.FindPath($"{nightCity}", new(0, 0, -100), 2, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => FindRoadTool.isAutoMoving, "the bar");
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 24));
        _player.WaitUntil(static () => !FindRoadTool.isAutoMoving, "the end of his way");
        Assert.Equal(Valley, GameSceneManager.sceneID);
    }

    /// <summary>Over the bridge, past its posts.</summary>
    [Fact]
    public void Long_frames_lead_nobody_off_his_way()
    {
        _player.FrameTime = 1 / 8.0;
        bool isThere = false;
        var start = ObjectManager.mRole!.Position;
        List<Vector3> way = [];
        float astray = 0;
        FindRoadTool.FindPath($"{Valley}", new(38, 0, 92), 2, () => isThere = true, null, 0, bTransfer: false);
        _player.WaitUntil(
            () =>
            {
                var unit = ObjectManager.mRole!.mDynamicUnit!;
                if (way.Count == 0 && unit.Paths.Count > 1)
                    way = [start, unit.target, .. unit.Paths];
                if (way.Count > 0 && !isThere)
                    astray = Math.Max(astray, way.Zip(way.Skip(1)).Min(leg => DistanceToLeg(unit.position, leg.First, leg.Second)));
                return isThere;
            },
            "the meadow");
        Assert.True(way.Count > 3 && astray < 0.5f, $"{astray:F2} m off a way of {way.Count} points");
    }

    [Fact]
    public void A_walk_ends_when_its_role_is_taken_into_another_scene()
    {
        bool isThere = false;
        FindRoadTool.FindPath($"{Valley}", new(38, 0, 112), 2, () => isThere = true, null, 0, bTransfer: false);
        _player.Watch(1);
        Assert.True(FindRoadTool.isAutoMoving);
        _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(Town)!));
        _player.WaitUntil(() => GameSceneManager.sceneID == Town && ObjectManager.mRole is { IsRoleReady: true }, "the town");
        _player.Watch(0.5);
        var place = ObjectManager.mRole!.Position;
        _player.Watch(1);
        Assert.Equal((false, false), (isThere, FindRoadTool.isAutoMoving));
        Assert.True(Vector3.Distance(place, ObjectManager.mRole.Position) < 0.5f);
    }

    /// <summary>What a walk is for happens to the role that arrives, which isn't the one that set out.</summary>
    [Fact]
    public void Who_comes_to_a_convoy_through_a_door_walks_with_it()
    {
        const int convoy = 106;
        new DeveloperConsole(_services.Game).Execute($"quest {convoy}");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 30);
            hero.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, convoy);
            hero.GoTo(world.Scene(Town)!);
        });
        _player.WaitUntil(static () => GameSceneManager.sceneID == Town && ObjectManager.mRole is { IsRoleReady: true }, "the town");
        _services.Game.Change(static world => world.Players.Single().Send(
            CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, convoy));
        _player.WaitUntil(static () => GameSceneManager.sceneID == Valley && ObjectManager.mRole is { IsRoleReady: true } role
            && role.Get<Convoys>().followConvoy, "the convoy");
        _player.WaitUntil(static () => ObjectManager.mRole!.Position.X > 140, "his role to walk along");
    }

    private static bool Says(string key)
    {
        List<Text> texts = [];
        UIManager.GetPanelScript<SystemText>()?.Node.GetComponentsBelow(texts);
        return texts.Exists(text => text.IsLive && text.Content == TextManager.GetSysString(key));
    }

    private static float DistanceToLeg(Vector3 place, Vector3 from, Vector3 to)
    {
        var (flat, leg) = (new Vector2(place.X - from.X, place.Z - from.Z), new Vector2(to.X - from.X, to.Z - from.Z));
        return Vector2.Distance(flat, leg * Math.Clamp(Vector2.Dot(flat, leg) / Math.Max(leg.LengthSquared(), 0.01f), 0, 1));
    }

    private static bool Talks => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>The abbot has it.</summary>
    private void TakeBellQuest()
    {
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.WaitUntil(static () => ObjectManager.mRole!.Get<QuestLog>().taskRecordData.HasKey(BellQuest), "the quest");
    }

    private void Fetter(bool isOn)
    {
        _services.Game.Change(world => world.Players.Single().Set(ObjPropDefine.PropCantMove, isOn ? 1 : 0));
        _player.WaitUntil(() => ObjectManager.mRole!.mCantMove == (isOn ? 1 : 0), "the fetter");
    }
}
