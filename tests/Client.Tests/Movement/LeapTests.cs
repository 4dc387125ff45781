/*
 * Checks the vertical movement of leaps by letting time pass in a flat scene and measuring the
 * height above its ground. The constructor puts a small set of leaps into ObjectManager, which is
 * shared, so Dispose empties it again. A test makes a scene, changes the unit if it needs to, and
 * calls Prepare, which returns the YMoveControl and records its callbacks in _callbacks. Leaps are
 * then started through Action, or through SyncQinggong and CastQinggong for those of others.
 */
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Objects;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Tests.Scene;
using static Orrin.Client.Movement.Leaps.QinggongStage;

namespace Orrin.Client.Tests.Movement;

public sealed class LeapTests : IDisposable
{
    private const string Career = "slayer";

    private readonly CGameObject _actor = new();
    /// <summary>
    /// One entry per callback, with its arguments: the first is the kind of callback, the second
    /// can be the leap it is about.
    /// </summary>
    private readonly List<object?[]> _callbacks = [];

    /// <summary>
    /// SpeFiveUp and Sprint are left out on purpose of the tests that need a stage without a leap.
    /// </summary>
    public LeapTests() => ObjectManager.TakeLeaps(
    [
        Leap(FirstUp, height: 3, time: 1, cost: 10),
        Leap(SecondUp, height: 2, time: 0.5f, cost: 20),
        Leap(ThirdUp, height: 1, time: 0.5f, cost: 0, canBreakOff: false),
        Leap(AutoJump, height: 2, time: 0.5f, cost: 0),
        Leap(WallUp, height: 4, time: 1, cost: 0, upType: QinggongYMoveUpType.WallUp),
        Leap(SpeFirstUp, height: 4, time: 1, cost: 0, upType: QinggongYMoveUpType.Fly),
    ]);

    public void Dispose() => ObjectManager.TakeLeaps([]);

    /// <summary>
    /// A rise of 3 in 1 second needs a gravity of 2 * 3 / 1² = 6 and a starting rate of 6 * 1 = 6.
    /// Half a second later the height is 6 * 0.5 - 6 * 0.5² / 2 = 2.25. The fall from 3 at a
    /// gravity of 5 takes √(2 * 3 / 5), about 1.1 seconds, so 1.2 are enough.
    /// </summary>
    [Fact]
    public void RisesToItsHeightAndFalls()
    {
        using var ground = new FlatScene();
        var leaps = Prepare(ground);
        Assert.NotNull(leaps.Action(10, _actor));
        ground.Advance(0.02);
        Assert.Equal((6, 6), (leaps.GravityAcce, leaps.OriRate));
        ground.Advance(0.5);
        Assert.Equal(2.25f, HeightAboveGround(ground), 0.1f);
        ground.Advance(0.5);
        Assert.Equal(3, HeightAboveGround(ground), 0.05f);
        Assert.Equal(FlowDown, leaps.curQinggongStage);
        ground.Advance(1.2); // at a gravity of 5
        Assert.Equal(0, HeightAboveGround(ground));
        Assert.Equal(
            [QinggongCallbackType.EnterStageCallback, QinggongCallbackType.FlowDownCallback, QinggongCallbackType.NormalEndCallback],
            _callbacks.ConvertAll(args => args[0]));
        Assert.Equal(YMoveStage.Normal, leaps.moveStage);
    }

    /// <summary>
    /// The first argument of Action is the strength at hand, and one less than the cost gives null.
    /// Three rises cut off after 0.3 seconds add up to about 1.5 + 1.7 + 0.8 = 4, more than the 3
    /// that the first leap reaches alone.
    /// </summary>
    [Fact]
    public void LeapsCanBeChainedWhileStrengthLasts()
    {
        using var ground = new FlatScene();
        var leaps = Prepare(ground);
        Assert.Null(leaps.Action(9, _actor));
        Assert.NotNull(leaps.Action(10, _actor));
        Assert.Null(leaps.Action(100, _actor)); // the first leap has only begun
        ground.Advance(0.3);
        Assert.Null(leaps.Action(19, _actor));
        Assert.Equal(SecondUp, leaps.Action(20, _actor)?.type);
        ground.Advance(0.3);
        Assert.Equal(ThirdUp, leaps.Action(0, _actor)?.type);
        ground.Advance(0.3);
        Assert.Null(leaps.Action(100, _actor)); // it can't be interrupted, and there is no fourth leap
        Assert.True(HeightAboveGround(ground) > 3);
    }

    /// <summary>
    /// After 0.8 seconds the unit is about 2.9 up. An ordinary fall from there would take about a
    /// second, so being down after 0.12 shows that the plunge has its own, much higher speed.
    /// </summary>
    [Fact]
    public void PlungingAttacksOnlyStartInTheAir()
    {
        using var ground = new FlatScene();
        var leaps = Prepare(ground);
        Assert.False(leaps.SetYMoveStage(YMoveStage.AttackDown));
        leaps.Action(10, _actor);
        ground.Advance(0.8);
        Assert.True(leaps.CanAttackDown());
        Assert.True(leaps.SetYMoveStage(YMoveStage.AttackDown));
        ground.Advance(0.12);
        Assert.Equal(0, HeightAboveGround(ground));
        Assert.Equal(QinggongCallbackType.AttackDownEndCallbcak, _callbacks[^1][0]);
    }

    /// <summary>
    /// The floor allows flying over it but no standing. An ordinary leap is down after about 2.1
    /// seconds and a plunge after 0.9, so at 3 seconds the unit can only be in the air because an
    /// AutoJump followed.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void LeapsAgainWhereLandingIsForbidden(bool usesPlungingAttack)
    {
        int chasm = TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY, FlatScene.Height, 100);
        using var ground = new FlatScene((_, _) => chasm);
        var leaps = Prepare(ground);
        leaps.Action(10, _actor);
        ground.Advance(0.8);
        Assert.True(!usesPlungingAttack || leaps.SetYMoveStage(YMoveStage.AttackDown));
        ground.Advance(2.2);
        Assert.True(HeightAboveGround(ground) > 0.5f);
        Assert.Contains(_callbacks, args => args[1] is QinggongInfo { type: AutoJump });
    }

    /// <summary>
    /// Both floors lie at the same x and z, so only the starting height tells them apart. Four
    /// seconds cover the whole leap of about 2.1, and samples 0.1 apart come close enough to its
    /// peak.
    /// </summary>
    [Theory]
    [InlineData(0, 0)] // below the bridge
    [InlineData(4, 4)] // on it
    public void LandsOnTheFloorWhereItStarted(float start, float end)
    {
        using var ground = new FlatScene(hasUpperFloor: (_, _) => true);
        ground.Unit.position.Y = FlatScene.Height + start;
        Prepare(ground).Action(10, _actor);
        float maxHeight = 0;
        for (int i = 0; i < 40; i++)
        {
            ground.Advance(0.1);
            maxHeight = Math.Max(maxHeight, HeightAboveGround(ground));
        }
        Assert.Equal(end, HeightAboveGround(ground));
        Assert.Equal(start + 3, maxHeight, 0.1f);
    }

    /// <summary>
    /// The wall is 3 high and its leap rises by 4 a second, so half a second more gives 3 + 2 = 5.
    /// The 200 steps make 4 seconds, long enough to come down from there.
    /// </summary>
    [Theory]
    [InlineData(FirstUp, 3)]
    [InlineData(SecondUp, 2)] // the first one was missed
    [InlineData(WallUp, 5)] // half a second beyond the wall's top
    [InlineData(SpeFirstUp, 0)] // keeps its height
    [InlineData(SpeFiveUp, 0)] // not available to the career
    public void ShowsLeapsOfOthersFromTheirPosition(QinggongStage stage, float maxHeight)
    {
        using var ground = new FlatScene();
        (ground.Unit.fbx, ground.Unit.canWallUpHeight) = (new("model"), 3);
        var leaps = Prepare(ground);
        leaps.SyncQinggong(stage, jumpHeight: 0, _actor);
        var heights = new List<float>();
        for (int i = 0; i < 200; i++)
        {
            ground.Advance(0.02);
            heights.Add(HeightAboveGround(ground));
        }

        // Sorting leaves the lowest height first and the highest last. The lowest must be exactly
        // 0, so the unit doesn't sink into the ground either.
        heights.Sort();
        Assert.Equal(0, heights[0]);
        Assert.Equal(maxHeight, heights[^1], 0.12f);
        Assert.Equal(YMoveStage.Normal, leaps.moveStage);
    }

    /// <summary>
    /// No leap is listed for Sprint, so its end can't come from a leap's times: it is the cast of
    /// Normal that brings the stage back. The actor needs the unit first, since the casts go
    /// through it.
    /// </summary>
    [Fact]
    public void SprintsOfOthersAlsoEndWithoutALeap()
    {
        using var ground = new FlatScene();
        var leaps = Prepare(ground);
        _actor.mDynamicUnit = ground.Unit;
        _actor.CastQinggong((int)Sprint);
        ground.Advance(0.1);
        Assert.True(leaps.CheckQinggongSprint());
        _actor.CastQinggong((int)Normal);
        Assert.Equal(YMoveStage.Normal, leaps.moveStage);
    }

    /// <summary>
    /// Water covers x below 3, with its floor 5 lower, and the new place at 5.5 is ashore. The
    /// leaps' own update is stopped before the move, as in a flight.
    /// </summary>
    [Fact]
    public void LeavesTheWaterWhenMovedAshoreDuringAFlight()
    {
        int water = TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_WATER, FlatScene.Height - 5, 100);
        using var ground = new FlatScene((x, _) => x < 3 ? water : null);
        var leaps = Prepare(ground);
        ground.Unit.canSwim = true;
        ground.Advance(0.1);
        Assert.True(ground.Unit.underwater);

        bool hasLeftWater = false;
        // Once true, the flag stays true, so a single move reported out of the water is enough.
        ground.Unit.moveListener = _ => hasLeftWater |= !ground.Unit.underwater;
        leaps.StopMineFixedUpdate(true);
        ground.Unit.OnLocation(new(5.5f, 0, 0.5f), 0);
        ground.Advance(0.1);
        Assert.Equal((0, true), (HeightAboveGround(ground), hasLeftWater));
    }

    private static float HeightAboveGround(FlatScene ground) => ground.Unit.position.Y - FlatScene.Height;

    private static QinggongInfo Leap(
        QinggongStage stage, float height, float time, int cost, bool canBreakOff = true,
        QinggongYMoveUpType upType = QinggongYMoveUpType.Jump) => new()
        {
            job = Career,
            type = stage,
            perJumpHeight = height,
            perJumpTime = time,
            useStrengthValue = cost,
            canBreakOff = canBreakOff,
            yUpMoveType = upType,
            yMovnDownGravityAcce = 5,
        };

    /// <summary>
    /// Whatever a test changes about the unit's start, such as its height or model, is set before
    /// this call. The callbacks are attached after the first step, so what that step may report
    /// isn't recorded.
    /// </summary>
    private YMoveControl Prepare(FlatScene ground)
    {
        ground.Unit.canQinggong = true;
        ground.Unit.InitYMoveControl(Career, isRole: true);
        ground.Advance(0.02);
        var leaps = ground.Unit.yMoveControl!;
        leaps.qinggongCallback.AppendCalls(_callbacks.Add);
        return leaps;
    }
}
