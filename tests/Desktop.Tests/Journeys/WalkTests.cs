/*
 * Runs automatic walks, transfers and pursuits in a running client and its local server, and
 * checks where the role ends up. A test typically arranges the server's world with
 * _services.Game.Change, starts a movement through FindRoadTool, the tracker, the map, a quest
 * message or Pursuit, and lets _player run the game until a condition holds. The conditions read
 * static client state such as GameSceneManager.sceneID, ObjectManager.mRole and
 * FindRoadTool.isAutoMoving. They read it afresh at every check, because the role can be missing
 * or not ready while a scene changes. Server changes reach the client with a delay, so tests wait
 * for their effect before they go on.
 */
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

/// <summary>Automatic walks and transfers in the whole game.</summary>
public sealed class WalkTests : GameFixture
{
    /// <summary>
    /// Scene numbers are compared with sceneID as integers, but FindPath and AutoFindCrossSencePath
    /// take them as strings.
    /// </summary>
    private const int ValleyScene = 11;
    private const int NightCityScene = 1010;
    private const int TownScene = 12;
    private const int MountainScene = 13;
    private const int GuildHomeScene = 3003;
    private const int BellQuest = 111;
    /// <summary>
    /// Lies on the ground plane. Positions are compared with it after their Y is set to 0, so the
    /// height of the terrain doesn't count as distance.
    /// </summary>
    private static readonly Vector3 s_abbot = new(0, 0, 112);

    /// <summary>
    /// xUnit creates a new instance for each test case, so every case starts with a role that has
    /// just entered the world.
    /// </summary>
    public WalkTests() : base("walks") => _player.EnterWorld();

    /// <summary>The server starts the walk itself, as after a quest that leads to the next one.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AQuestLeadsFromTheValleyThroughTheTownToTheAbbot(bool rides)
    {
        // The jump to the quest also unlocks the mount. With needMount, the role then rides it by itself.
        var mounts = ObjectManager.mRole!.Get<Mounts>();
        mounts.needMount = rides;
        if (!rides)
            mounts.DownMount(true, bForce: true); // its request to mount may still be on its way to the server
        OfferBellQuest();

        // Moments of the previous quest are shown first.
        _player.WaitUntil(static () => !Moments.IsPending, "the end of all moments");
        // Single relies on this client being the only player on the server; a second one would
        // make it throw.
        _services.Game.Change(static world => world.Players.Single().Send(
            CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, BellQuest));

        // The walk pauses while the role can't move.
        _player.Wait(2);
        // SetImmobile returns only when the client knows of the change, so the position read next
        // is that of a role that has already been stopped.
        SetImmobile(true);
        var position = ObjectManager.mRole!.Position;
        _player.Wait(1);
        Assert.True(Vector3.Distance(position, ObjectManager.mRole.Position) < 1);
        SetImmobile(false);

        // Both sums are captured by FollowUntil and run on through its three calls, so they cover
        // the whole way and not just one scene.
        float ridden = 0, walked = 0;
        FollowUntil(static () => GameSceneManager.sceneID == TownScene, "the town");
        FollowUntil(static () => GameSceneManager.sceneID == MountainScene, "the mountain");
        FollowUntil(static () => IsInDialogue, "the abbot");
        _player.TakeScreenshot(rides ? "abbot-rider" : "abbot");
        Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, s_abbot) < 6);
        Assert.False(FindRoadTool.isAutoMoving);
        // With a mount, a short way on foot is accepted: 900 m ridden and 200 m walked pass, 700 m
        // and 200 m don't, as more than 800 m are needed. Without one, a single ridden step fails
        // the test, and the lower limit on the walk excludes a transfer.
        Assert.True(rides ? ridden > 4 * walked : ridden == 0 && walked > 500, $"{ridden:F0} m on horseback and {walked:F0} m on foot");

        // The role must not stop on the way.
        void FollowUntil(Func<bool> condition, string description)
        {
            // The zero vector stands for "no position known yet". Each call starts with it, so its
            // first check counts no step and sets lastMove to the current time.
            var (lastPosition, lastMove) = (Vector3.Zero, 0.0);
            _player.WaitUntil(
                () =>
                {
                    double now = World.Current.Clock.Time;
                    // A role that is missing or not ready gives the zero vector as well, which
                    // marks the time in which a scene loads.
                    var position = ObjectManager.mRole is { IsRoleReady: true } role ? role.Position : default;
                    // A step needs two known positions. A check during loading also resets
                    // lastPosition below, so the jump from the exit of one scene to the entrance
                    // of the next isn't added to the sums.
                    float step = lastPosition == default || position == default ? 0 : Vector3.Distance(lastPosition, position);
                    (ridden, walked) = ObjectManager.mRole?.isOnMount == true ? (ridden + step, walked) : (ridden, walked + step);
                    // The time is renewed by a step and while either position is unknown. Only a
                    // ready role that stays in one place lets it grow old, so slow loading doesn't
                    // count as standing.
                    if (step > 0 || position == default || lastPosition == default)
                        (lastPosition, lastMove) = (position, now);
                    // If the last step was at 10.0 s and the role is still there at 14.0 s, the
                    // difference is 4 and the test fails at once, within the wait.
                    Assert.True(now - lastMove < 4, $"the role stands at {lastPosition}");
                    return condition();
                },
                description);
        }
    }

    /// <summary>The bell quest again, but now the player clicks on the tracker.</summary>
    [Fact]
    public void TheTrackerTransfersTheRoleToAQuest()
    {
        // A role that is attacked walks instead.
        _services.Game.Change(static world =>
        {
            // ToArray completes the enumeration before Remove starts to take monsters out of the
            // same scene.
            var valley = world.Players.Single().Scene!;
            Array.ForEach(valley.Entities.OfType<Monster>().ToArray(), valley.Remove);
        });
        OfferBellQuest();
        _player.Click<PlayerMainPanel>("MainTask");
        var bar = UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow("TransferSlider")!.GetComponent<Slider>()!;
        // Both limits are excluded: an empty bar may not have started and a full one may already
        // have led to the transfer. The check of the scene that follows thus falls into the time
        // of filling.
        _player.WaitUntil(() => bar.IsLive && bar.Value is > 0 and < 1, "the bar that fills first");
        Assert.Equal(ValleyScene, GameSceneManager.sceneID);
        _player.TakeScreenshot("carried");
        _player.WaitUntil(
            () =>
            {
                // On foot the way to the mountain leads through the town, so a single sight of the
                // town shows that the role walked. This must be checked each time, since the final
                // scene is the same either way.
                Assert.NotEqual(TownScene, GameSceneManager.sceneID);
                return IsInDialogue && GameSceneManager.sceneID == MountainScene;
            },
            "the abbot");
    }

    /// <summary>No road leads to the guild's home, and fights delay transfers.</summary>
    [Fact]
    public void ARoleInAFightEscapesBeforeItsTransfer()
    {
        new DeveloperConsole(_services.Game).Execute("guild");
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == GuildHomeScene && ObjectManager.mRole is { IsRoleReady: true }, "the guild");
        // The role goes back to the valley on the server, without a walk, so that the search for a
        // path later starts in another scene than the guild's home.
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 20);
            hero.GoTo(world.Scene(ValleyScene)!, new(-82, 0, -2, 0));
        });
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == ValleyScene && ObjectManager.mRole is { IsRoleReady: true }, "the valley");
        // Auto combat makes the role look for a fight by itself. The path must not be requested
        // before fightState is 1, or the transfer would begin in peace and the test would miss its
        // case.
        HangUpManager.SetHangUp();
        _player.WaitUntil(static () => ObjectManager.mRole is { fightState: 1 }, "a fight");
        // No callback is given, so the arrival is judged by the scene alone.
        FindRoadTool.FindPath($"{GuildHomeScene}", new(0, 0, -16), 4, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => GameSceneManager.sceneID == GuildHomeScene, "the guild's home");
    }

    /// <summary>No road connects night cities with the rest of the world, and their monsters respawn before a fight is over.</summary>
    [Fact]
    public void PathsLeadOutOfANightCityAndItsFights()
    {
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 100);
            hero.GoTo(world.Scene(NightCityScene)!, new(0, 0, 34, 0));
        });
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == NightCityScene && ObjectManager.mRole is { IsRoleReady: true }, "the night city");
        // As in the valley, the fight has to be under way before the path is requested. Auto
        // combat is still on at that moment, so the request also has to prevail over it.
        HangUpManager.SetHangUp();
        _player.WaitUntil(static () => ObjectManager.mRole is { fightState: 1 }, "a fight");
        FindRoadTool.FindPath($"{TownScene}", new(0, 0, -10), 4, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => GameSceneManager.sceneID == TownScene, "the town");
    }

    /// <summary>Two teleports connect three islands: here two parts of the village and the far bank.</summary>
    [Fact]
    public void AWalkAcrossIslandsContinuesAfterEachTeleport()
    {
        const int islandScene = 7;
        var table = TemplateManager.GetTemplateData<CrossSceneInfoData>()!;
        // The table is shared by the whole client. The old rows are kept so that the finally block
        // can put them back, even after a failed assertion.
        var rows = table.data;
        // Each pair of doors forms one teleport. The way from "green" to "far" enters at (112,
        // 86), comes out at (102, 84), enters again at (97, 84) and comes out at (57, 84).
        CrossSceneInfo sample = new()
        {
            ID = $"{islandScene}",
            Doors =
            [
                Teleport("green", "bank", 112, 86), Teleport("bank", "green", 102, 84), Teleport("bank", "far", 97, 84),
                Teleport("far", "bank", 57, 84),
            ],
        };
        // The new row is initialized first, and then the table, once it holds the row.
        sample.Init();
        table.data = [.. rows, sample];
        table.Init();
        // FindPath gets the same number below, so the search treats the goal as part of the
        // current scene and uses the doors of the sample row.
        GameSceneManager.sceneID = islandScene;
        try
        {
            bool hasArrived = false;
            Vector3 meadow = new(38, 0, 92);
            // The callback belongs to the whole way: it has to survive both teleports and be
            // called at the meadow.
            FindRoadTool.FindPath($"{islandScene}", meadow, 2, () => hasArrived = true, null, 0, bTransfer: false);
            // The test itself plays the part of the teleport, by setting the role down at the door
            // on the other side.
            Cross(112, 86, 102, 84);
            // The walk can be resumed in two ways, and each is used once: here by the end of a
            // cutscene, after the second teleport by a direct call.
            SequenceControl.onCGCompleteCallbacks.ExecuteCalls();
            Cross(97, 84, 57, 84);
            FindRoadTool.FindRoadAfterTeleport();
            _player.WaitUntil(() => hasArrived, "the meadow");
            Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, meadow) < 4);
        }
        finally
        {
            GameSceneManager.sceneID = ValleyScene;
            table.data = rows;
            table.Init();
        }

        static Door Teleport(string from, string to, float x, float z) =>
            new() { Type = 2, IslandID = from, ToIslandID = to, PosX = x, PosZ = z };

        void Cross(float x, float z, float toX, float toZ)
        {
            // At a door the walk is still on, but isSynServerPos is off. Both are needed, as
            // isAutoMoving alone is also true on the way there.
            _player.WaitUntil(() => FindRoadTool.isAutoMoving && !FindRoadTool.isSynServerPos, "the role to wait for the cutscene");
            var role = ObjectManager.mRole!;
            Assert.True(Vector3.Distance(role.Position with { Y = 0 }, new(x, 0, z)) < 3, $"it waits at {role.Position}");
            // Moves only the client's unit; the short wait after it lets some frames pass before
            // the walk is resumed.
            role.mDynamicUnit!.OnLocation(new(toX, 0, toZ), 0);
            _player.Wait(0.2);
        }
    }

    [Fact]
    public void TheMapStartsWalksAndTransfers()
    {
        var meadow = new Vector3(60, 0, 78);
        UIManager.CreatePanel<MapPanel>();
        _player.WaitFor<MapPanel>();
        var map = UIManager.GetPanelScript<MapPanel>()!;
        var picture = map.Node.FindBelow("regionImage")!;
        // The point passes through two conversions, from the world to the picture of the map and
        // from there to the screen, so the click lands where a player would see the meadow.
        var point = map.mBigmapController!.TranslateVecter(meadow);
        map.OnPointerDown(new(0, picture.Area!.ToScreen(new(point.X, point.Y)), picture));
        // The start has to be seen first. Otherwise the wait for the end, which asks for the
        // opposite, could succeed before the role has moved at all.
        _player.WaitUntil(() => FindRoadTool.isAutoMoving, "the role to start");
        _player.Wait(1);
        _player.TakeScreenshot("map");
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "the role to arrive");
        Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, meadow) < 3,
            $"it stands at {ObjectManager.mRole.Position}");

        _player.Click<MapPanel>("nationMapBtn");
        _player.Click<MapPanel>("Region2");
        _player.Wait(1);
        _player.TakeScreenshot("transfer");
        _player.WaitUntil(() => GameSceneManager.sceneID == TownScene && ObjectManager.mRole is { IsRoleReady: true }, "the town");

        // The callback is also called after a change of scene.
        bool isBack = false;
        // This call is made on the role of the town, yet its callback has to arrive after the role
        // has changed to the valley.
        ObjectManager.mRole!.mRoleControl!.AutoFindCrossSencePath($"{ValleyScene}", new(170, 0, 73), 4, () => isBack = true);
        _player.WaitUntil(() => isBack, "the valley again");
        Assert.Equal(ValleyScene, GameSceneManager.sceneID);
    }

    /// <summary>The server doesn't know fences: here, a bandit stands on the last post of one.</summary>
    [Fact]
    public void AutoCombatReachesAnEnemyInAFence()
    {
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 8);
            // Only X and Z are replaced, so the height and the direction stay as they were.
            hero.SetPosition(hero.Position with { X = 34, Z = 92 });
            // The bandit is 10.74 m away in X and 9.02 m in Z, about 14 m in all, which is within
            // the 15 m of the search below.
            world.Spawn("bandit", hero.Scene!, hero.Position with { X = 23.26f, Z = 101.02f });
        });
        CGameObject? bandit = null;
        // The assignment inside the condition keeps the enemy that was found for the checks below.
        // The distance leaves out bandits elsewhere in the valley, and mFBX must be set before the
        // wait ends.
        _player.WaitUntil(
            () => (bandit = ObjectManager.CanBeAttackObjects.Find(static enemy => enemy.mConfig == "bandit"
                && Vector3.Distance(enemy.Position, ObjectManager.mRole!.Position) < 15)) is { mFBX: not null },
            "the bandit");
        // Makes sure that the case is the intended one: on a free cell, an ordinary path would do
        // and the test would show nothing.
        Assert.False(GameScene.mapPath!.IsFree(bandit!.Position));
        HangUpManager.SetHangUp();
        _player.WaitUntil(() => bandit.mHp < bandit.mMaxHP, "the first blow");
    }

    [Fact]
    public void InputEndsAWalkAndUnreachablePositionsAreApproached()
    {
        // Both walks set the same flag and neither may do so: the first is interrupted, the second
        // ends short of its goal.
        bool hasArrived = false;
        FindRoadTool.FindPath($"{ValleyScene}", new(38, 0, 112), 2, () => hasArrived = true, null, 0, bTransfer: false);
        _player.Wait(1);
        Assert.True(FindRoadTool.isAutoMoving);
        var hand = new Hand(World.Current);
        hand.HoldKey(Key.W);
        _player.Wait(0.2);
        // The key must be up before the next walk starts, because movement by hand would end that
        // one too.
        hand.ReleaseKey(Key.W);
        Assert.False(FindRoadTool.isAutoMoving);

        // Beyond the mountains in the north-east.
        var cliff = new Vector3(238, 0, 238);
        // The walk ends by itself at some reachable place. It then shows a tip instead of calling
        // the callback, which is reserved for a real arrival.
        FindRoadTool.FindPath($"{ValleyScene}", cliff, 2, () => hasArrived = true, null, 0, bTransfer: false);
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "the end of the walk");
        _player.Wait(0.3);
        _player.TakeScreenshot("cliff");
        Assert.False(hasArrived, $"it stands at {ObjectManager.mRole!.Position}");
        Assert.True(ShowsTip("sys_findPath_002"));
    }

    /// <summary>The target moves on, like a wanted player who is hunted.</summary>
    [Fact]
    public void APursuitFollowsItsTargetUntilThePlayersInput()
    {
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 20));
        // The lambda captures these variables and not their values. Later assignments therefore
        // move the target while the same pursuit goes on, without a second call of Begin.
        var (scene, position) = (ValleyScene, new Vector3(103, 0, 90));
        Pursuit.Begin(() => (scene, position));
        _player.WaitUntil(IsAtTarget, "the target");
        _player.Wait(2);
        // At the target the walk is over but the pursuit stays on, which is what lets it set off
        // again when the target moves.
        Assert.Equal((true, false), (Pursuit.IsOn, FindRoadTool.isAutoMoving));
        position = new(124, 0, 110);
        _player.WaitUntil(IsAtTarget, "the target further on");
        (scene, position) = (TownScene, new(0, 0, -30));
        _player.WaitUntil(IsAtTarget, "the target in the town");

        var hand = new Hand(World.Current);
        hand.HoldKey(Key.W);
        _player.Wait(0.5);
        hand.ReleaseKey(Key.W);
        Assert.False(Pursuit.IsOn);

        // Uses the current scene and position, so the same condition serves for all three targets.
        // The scene is compared first, as equal coordinates in another scene mean nothing.
        bool IsAtTarget() => GameSceneManager.sceneID == scene && ObjectManager.mRole is { IsRoleReady: true } role
            && Vector3.Distance(role.Position with { Y = 0 }, position) < 4;
    }

    /// <summary>Closed doors surround the role. Auto combat tries again and again, but only shows the first tip.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFailedSearchShowsATipAndEndsTheWalk(bool isInAutoCombat)
    {
        // The offsets run from -4 to 4, and those whose larger part is at least 3 are kept. This
        // gives a wall two cells thick: 81 cells less the inner 25 are 56, and the role stands in
        // the free 5 by 5 cells.
        const int outerRadius = 4;
        var (map, role) = (GameScene.mapPath!, ObjectManager.mRole!);
        // The world's origin lies in the middle of the grid. With a width of 512, an X of -3.4
        // becomes -4 + 256 = 252. Floor is needed because a plain cast would round -3.4 to -3, one
        // cell too far.
        int x = (int)MathF.Floor(role.Position.X) + map.gridDatas!.GetWidth() / 2,
            z = (int)MathF.Floor(role.Position.Z) + map.gridDatas.GetHeight() / 2;
        var ring = (from i in Enumerable.Range(-outerRadius, 2 * outerRadius + 1)
            from j in Enumerable.Range(-outerRadius, 2 * outerRadius + 1)
            where Math.Max(Math.Abs(i), Math.Abs(j)) >= outerRadius - 1
            select (X: x + i, Z: z + j)).ToArray();
        // The map takes a table with one row for each cell, X in the first column and Z in the
        // second.
        var doors = new int[ring.Length, 2];
        for (int i = 0; i < ring.Length; i++)
            (doors[i, 0], doors[i, 1]) = ring[i];
        map.SetDynamicCollisionForStatic(doors, isRemove: false);

        HangUpManager.Hangup = isInAutoCombat;
        foreach (bool isFirst in (bool[])[true, false])
        {
            // The goal is 20 m away and the wall ends after 4 cells, so it lies outside and no
            // path can reach it.
            role.mRoleControl!.AutoFindPath(role.Position + new Vector3(-20, 0, 0), null, bReSearchRoad: false);
            _player.WaitUntil(() => !role.mRoleControl.mbAutoMove, "the end of the search");
            _player.Wait(0.3);
            // Without auto combat the tip is expected both times; with it, only in the first
            // round. Hangup must keep its value, so a failed search doesn't switch auto combat
            // off.
            Assert.Equal((isInAutoCombat, isFirst || !isInAutoCombat), (HangUpManager.Hangup, ShowsTip("sys_findPath_001")));
            // The tip of the first round has to disappear, or the second round would take it for a
            // new one.
            _player.WaitUntil(() => !ShowsTip("sys_findPath_001"), "the end of the remark");
        }
    }

    /// <summary>The server decides who can enter a scene.</summary>
    [Fact]
    public void ARefusedTransferEndsTheWalk()
    {
        // The client has to know the level before the path is requested, hence the wait that
        // follows.
        new DeveloperConsole(_services.Game).Execute("level 25");
        _player.WaitUntil(static () => ObjectManager.mRole!.mLevel == 25, "the new level");
        FindRoadTool.FindPath($"{NightCityScene}", new(0, 0, -100), 2, null, null, 0, bTransfer: true);
        _player.WaitUntil(static () => FindRoadTool.isAutoMoving, "the bar");
        // The level falls while the bar fills, so the transfer starts with level 25 and the server
        // judges it with 24. That is how the refusal comes from the server.
        _services.Game.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 24));
        _player.WaitUntil(static () => !FindRoadTool.isAutoMoving, "the end of the walk");
        Assert.Equal(ValleyScene, GameSceneManager.sceneID);
    }

    /// <summary>Damage that isn't a hit, such as that of a poison, begins a fight but doesn't interrupt the bar.</summary>
    [Fact]
    public void ARoleInAFightWalksWhenItsTransferIsRefused()
    {
        FindRoadTool.FindPath($"{TownScene}", new(0, 0, -10), 2, null, null, 0, bTransfer: true);
        _player.Wait(1);
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            // The damage is applied directly on the server with a monster as its source, so a
            // fight begins without any blow. First throws if the valley has no monsters.
            hero.TakeDamage(1, hero.Scene!.Entities.OfType<Monster>().First());
        });
        _player.WaitUntil(static () => GameSceneManager.sceneID == TownScene, "the town");
    }

    [Fact]
    public void ADestinationChosenWhileTheBarFillsReplacesTheFirstOne()
    {
        new DeveloperConsole(_services.Game).Execute("level 25");
        _player.WaitUntil(static () => ObjectManager.mRole!.mLevel == 25, "the new level");

        // Both destinations have the same position, each in its own scene.
        FindRoadTool.FindPath($"{TownScene}", s_abbot, 2, null, null, 0, bTransfer: false);
        // The same destination again, now with a transfer: the bar has to replace the walk that
        // was just started.
        FindRoadTool.FindPath($"{TownScene}", s_abbot, 2, null, null, 0, bTransfer: true);
        _player.Wait(0.5);
        FindRoadTool.FindPath($"{MountainScene}", s_abbot, 2, null, null, 0, bTransfer: true);
        // Waits for any other scene and not for the mountain, so a transfer to the first
        // destination is reported by the comparison below.
        _player.WaitUntil(static () => GameSceneManager.sceneID != ValleyScene, "the transfer");
        float distance = 0;
        // Reads the destination that FindRoadTool holds after the transfer. The scene alone
        // wouldn't show that the rest of the walk belongs to the second request.
        FindRoadTool.GetCallback(out _, out int destination, ref distance);
        Assert.Equal((MountainScene, MountainScene), (GameSceneManager.sceneID, destination));
    }

    /// <summary>The path leads over the bridge, past its posts.</summary>
    [Fact]
    public void LongFramesDoNotLeadOffThePath()
    {
        // At 8 frames a second, each frame covers 0.125 s. A role that runs 4 m a second then
        // moves half a metre at once, as much as the whole tolerance below.
        _player.FrameTime = 1 / 8.0;
        bool hasArrived = false;
        var start = ObjectManager.mRole!.Position;
        List<Vector3> path = [];
        float deviation = 0;
        FindRoadTool.FindPath($"{ValleyScene}", new(38, 0, 92), 2, () => hasArrived = true, null, 0, bTransfer: false);
        _player.WaitUntil(
            () =>
            {
                var unit = ObjectManager.mRole!.mDynamicUnit!;
                // The path is copied once, as soon as it has several points, because the unit's
                // own list doesn't hold the point it is heading for. That point is put between the
                // start and the rest.
                if (path.Count == 0 && unit.Paths.Count > 1)
                    path = [start, unit.target, .. unit.Paths];
                // The nearest leg counts in each frame, and the worst frame counts in the end. A
                // role 0.3 m from one leg and 5 m from the next is 0.3 m off.
                if (path.Count > 0 && !hasArrived)
                    deviation = Math.Max(deviation, path.Zip(path.Skip(1)).Min(leg => DistanceToLeg(unit.position, leg.First, leg.Second)));
                return hasArrived;
            },
            "the meadow");
        // The number of points is checked too, since the deviation would stay 0 if no path had
        // been copied.
        Assert.True(path.Count > 3 && deviation < 0.5f, $"{deviation:F2} m off a path of {path.Count} points");
    }

    [Fact]
    public void AChangeOfSceneByTheServerEndsAWalk()
    {
        bool hasArrived = false;
        FindRoadTool.FindPath($"{ValleyScene}", new(38, 0, 112), 2, () => hasArrived = true, null, 0, bTransfer: false);
        _player.Wait(1);
        Assert.True(FindRoadTool.isAutoMoving);
        _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(TownScene)!));
        _player.WaitUntil(() => GameSceneManager.sceneID == TownScene && ObjectManager.mRole is { IsRoleReady: true }, "the town");
        // Gives a walk that wrongly goes on some time to show itself; the second after it measures
        // whether the role moves.
        _player.Wait(0.5);
        var position = ObjectManager.mRole!.Position;
        _player.Wait(1);
        Assert.Equal((false, false), (hasArrived, FindRoadTool.isAutoMoving));
        Assert.True(Vector3.Distance(position, ObjectManager.mRole.Position) < 0.5f);
    }

    /// <summary>The walk leads into another scene, where the role is a new object.</summary>
    [Fact]
    public void ARoleFromAnotherSceneWalksWithItsConvoy()
    {
        const int convoyQuest = 106;
        new DeveloperConsole(_services.Game).Execute($"quest {convoyQuest}");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();
            hero.Set(ObjPropDefine.PropLevel, 30);
            // The quest is activated in the name of the client while the role is still in the
            // valley. Only then is the role sent to the town, so that the walk has to cross
            // scenes.
            hero.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, convoyQuest);
            hero.GoTo(world.Scene(TownScene)!);
        });
        _player.WaitUntil(static () => GameSceneManager.sceneID == TownScene && ObjectManager.mRole is { IsRoleReady: true }, "the town");
        _services.Game.Change(static world => world.Players.Single().Send(
            CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, convoyQuest));
        // The role is read anew here, because the one from the town no longer counts after the
        // change of scene.
        _player.WaitUntil(static () => GameSceneManager.sceneID == ValleyScene && ObjectManager.mRole is { IsRoleReady: true } role
            && role.Get<Convoys>().followConvoy, "the convoy");
        var start = ObjectManager.mRole!.Position;
        _player.WaitUntil(static () => ObjectManager.mRole!.Position.X > 140, "the role to walk with the convoy");

        // The player has chosen something else.
        bool hasArrived = false;
        // The new goal is the place where the convoy was met, so the role has to leave the convoy
        // and turn back.
        FindRoadTool.FindPath($"{ValleyScene}", start, 1, () => hasArrived = true, null, 0, bTransfer: false);
        _player.WaitUntil(() => hasArrived, "the walk back");
        // If the role still followed the convoy, this second would lead it away from the start
        // again.
        _player.Wait(1);
        Assert.True(Vector3.Distance(start, ObjectManager.mRole!.Position) < 2);
    }

    /// <summary>
    /// Compares the visible texts with the translated string of the key, so it works in any
    /// language. Without the panel the list stays empty and the result is false.
    /// </summary>
    private static bool ShowsTip(string key)
    {
        List<Text> texts = [];
        UIManager.GetPanelScript<SystemText>()?.Node.GetComponentsBelow(texts);
        return texts.Exists(text => text.IsLive && text.Content == TextManager.GetSysString(key));
    }

    /// <summary>
    /// Projects the position onto the leg in the ground plane and limits the result to its ends.
    /// For a leg from (0, 0) to (10, 0), the point (4, 3) gives 40 / 100 = 0.4 and a distance of 3,
    /// while (12, 0) is limited to 1 and gives 2. The lower bound of 0.01 prevents 0 / 0 when both
    /// ends coincide.
    /// </summary>
    private static float DistanceToLeg(Vector3 position, Vector3 from, Vector3 to)
    {
        var (flat, leg) = (new Vector2(position.X - from.X, position.Z - from.Z), new Vector2(to.X - from.X, to.Z - from.Z));
        return Vector2.Distance(flat, leg * Math.Clamp(Vector2.Dot(flat, leg) / Math.Max(leg.LengthSquared(), 0.01f), 0, 1));
    }

    /// <summary>
    /// A panel that hasn't been created gives null, which counts as not shown.
    /// </summary>
    private static bool IsInDialogue => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>The abbot offers it.</summary>
    private void OfferBellQuest()
    {
        // The command runs on the server. Callers use the quest in the client right away, so the
        // method returns only when the client's log has it.
        new DeveloperConsole(_services.Game).Execute($"quest {BellQuest}");
        _player.WaitUntil(static () => ObjectManager.mRole!.Get<QuestLog>().taskRecordData.HasKey(BellQuest), "the quest");
    }

    /// <summary>
    /// Sets the property on the server and waits until the client's copy agrees, so callers can
    /// rely on it at once.
    /// </summary>
    private void SetImmobile(bool isOn)
    {
        _services.Game.Change(world => world.Players.Single().Set(ObjPropDefine.PropCantMove, isOn ? 1 : 0));
        _player.WaitUntil(() => ObjectManager.mRole!.mCantMove == (isOn ? 1 : 0), "the fetter");
    }
}
