/*
 * Checks what remains of objects when they die, are removed or come back, and that their models
 * move as they do. SampleServer adds, changes, moves and removes them, and Advance lets falls and
 * fades run. Tests keep a reference to a body or an object before removing it, because they look
 * at it afterwards.
 */
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Units;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

/// <summary>How objects move, die and go, with real models.</summary>
public sealed class LeavingTests : SceneFixture
{
    /// <summary>
    /// The removal comes at once, during the fall, or long after it. In each case the body must
    /// outlast the removal by half a second and be gone 5 seconds later.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    [InlineData(5)]
    public void TheDeadGoHoweverLongTheyHaveLain(double seconds)
    {
        var boar = Show(AddNpc("MonsterNpc", "beast_boar", ("Dead", 0)));
        var body = boar.mDynamicUnit!;
        Set(boar, "Dead", 1);
        Advance(seconds);
        Remove(boar);
        Advance(0.5);
        Assert.False(body.destroyed, "it isn't seen to fall and fade");
        Advance(5);
        Assert.True(body.destroyed);
    }

    /// <summary>
    /// A fall that can't be seen needn't be finished: the body goes within 0.1 seconds instead of
    /// staying for its fade.
    /// </summary>
    [Fact]
    public void WhoFallsOutOfSightGoesToo()
    {
        var player = Show(AddPlayer(("Dead", 0)));
        var body = player.mDynamicUnit!;
        Set(player, "Dead", 1);
        Remove(player);
        body.Invisible();
        Advance(0.1);
        Assert.True(body.destroyed);
    }

    /// <summary>
    /// The run of 15 at speed 6 would take 2.5 seconds, so both the death at 0.5 and the return at
    /// 1.5 fall within it. The animator must not take up the run again.
    /// </summary>
    [Fact]
    public void WhoFellWhileHeRanStandsOnceHeLivesAgain()
    {
        var player = Show(AddPlayer(("Dead", 0)));
        Move(player, new(15, 0, 0), speed: 6);
        Advance(0.5);
        Set(player, "Dead", 1);
        Advance(1);
        Set(player, "Dead", 0);
        Assert.False(player.mAnimator!.GetBool(ActionName.AC_MoveState));
    }

    [Fact]
    public void WhoComesIntoViewDeadLies() => Assert.True(Show(AddPlayer(("Dead", 1))).IsPlayingAnimState("Die"));

    [Fact]
    public void WhoComesBackAtOnceKeepsHisPlateAndGetsAModel()
    {
        var first = Show(AddPlayer(("Dead", 0), ("Name", "Quill")));
        Set(first, "Dead", 1);
        Remove(first);
        // The same id returns while the first body is still fading. When that one is finally
        // cleared away, it must not take the name plate of the second with it.
        var second = Show(Add(IdOf(first), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, default, ("Resource", "11"), ("Name", "Quill"))!);
        Assert.True(second.IsWhole);
        Advance(5);
        Assert.Null(first.mDynamicUnit);
        Assert.NotNull(second.mPlayerHeadPanel!.Node.GetComponentBelow<PlayerHeadInfoItem>());
    }

    [Fact]
    public void AMountThatWasGivenBackBelongsToItsNextRider()
    {
        var first = Show(AddPlayer(("ActivatedRide", "MountSkin001")));
        Assert.True(first.isOnMount);
        Set(first, "ActivatedRide", "");
        Advance(3);
        var second = Show(AddPlayer(("ActivatedRide", "MountSkin001")));
        // The first rider gave the mount up earlier, so its removal must not touch the mount that
        // the second now rides.
        Remove(first);
        Advance(0.1);
        Assert.Same(second.mVisualTrans, second.mMount!.Parent);

        // Losing the model also ends the ride, and showing the player again must bring the mount
        // back.
        second.OnDestroyFBX();
        Assert.Equal((false, RideState.Normal), (second.isOnMount, second.rideT));
        Assert.True(Show(second).isOnMount);
    }

    /// <summary>
    /// The goal is the same both times. The second order must not be dropped as already fulfilled,
    /// since the boar was put back in between.
    /// </summary>
    [Fact]
    public void WhoWasPutBackGoesTheSameWayAgain()
    {
        var (boar, goal) = (Show(AddNpc("MonsterNpc", "beast_boar")), new Vector3(4, 0, 0));
        Move(boar, goal, speed: 8);
        Advance(1);
        SetPosition(boar, Vector3.Zero);
        Move(boar, goal, speed: 8);
        Advance(1);
        Assert.Equal(goal.X, boar.Position.X, 0.01f);
    }

    /// <summary>
    /// The animation's speed is the ground speed divided by the speed the gait is made for, 1.6 for
    /// the walk and 8 for the gallop; both cases give 0.75. The way of 15 is long enough for the
    /// boar to be still moving after half a second.
    /// </summary>
    [Theory]
    [InlineData(1.2f, 1.2f / 1.6f)] // a walk
    [InlineData(6, 6 / 8f)] // a gallop
    public void LegsMoveAsFastAsTheGround(float speed, float pace)
    {
        var boar = Show(AddNpc("MonsterNpc", "beast_boar"));
        Move(boar, new(15, 0, 0), speed);
        Advance(0.5);
        Assert.Equal(pace, boar.mAnimator!.GetFloat(ActionName.RunSpeed), 0.01f);
    }
}
