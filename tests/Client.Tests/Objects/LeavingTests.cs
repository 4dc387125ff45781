using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Units;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

/// <summary>How objects move, die and go, with real models.</summary>
public sealed class LeavingTests : ShownGround
{
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    [InlineData(5)]
    public void TheDeadGoHoweverLongTheyHaveLain(double seconds)
    {
        var boar = Show(Npc("MonsterNpc", "beast_boar", ("Dead", 0)));
        var body = boar.mDynamicUnit!;
        Set(boar, "Dead", 1);
        Pass(seconds);
        Remove(boar);
        Pass(0.5);
        Assert.False(body.destroyed, "it isn't seen to fall and fade");
        Pass(5);
        Assert.True(body.destroyed);
    }

    [Fact]
    public void WhoFallsOutOfSightGoesToo()
    {
        var player = Show(Player(("Dead", 0)));
        var body = player.mDynamicUnit!;
        Set(player, "Dead", 1);
        Remove(player);
        body.Invisible();
        Pass(0.1);
        Assert.True(body.destroyed);
    }

    [Fact]
    public void WhoFellWhileHeRanStandsOnceHeLivesAgain()
    {
        var player = Show(Player(("Dead", 0)));
        Walk(player, new(15, 0, 0), speed: 6);
        Pass(0.5);
        Set(player, "Dead", 1);
        Pass(1);
        Set(player, "Dead", 0);
        Assert.False(player.mAnimator!.GetBool(ActionName.AC_MoveState));
    }

    [Fact]
    public void WhoComesIntoViewDeadLies() => Assert.True(Show(Player(("Dead", 1))).IsPlayingAnimState("Die"));

    [Fact]
    public void WhoComesBackAtOnceKeepsHisPlateAndGetsAModel()
    {
        var first = Show(Player(("Dead", 0), ("Name", "Quill")));
        Set(first, "Dead", 1);
        Remove(first);
        var second = Show(Add(IdOf(first), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, default, ("Resource", "11"), ("Name", "Quill"))!);
        Assert.True(second.IsWhole);
        Pass(5);
        Assert.Null(first.mDynamicUnit);
        Assert.NotNull(second.mPlayerHeadPanel!.Node.GetComponentBelow<PlayerHeadInfoItem>());
    }

    [Fact]
    public void AMountThatWasGivenBackBelongsToItsNextRider()
    {
        var first = Show(Player(("ActivatedRide", "MountSkin001")));
        Assert.True(first.isOnMount);
        Set(first, "ActivatedRide", "");
        Pass(3);
        var second = Show(Player(("ActivatedRide", "MountSkin001")));
        Remove(first);
        Pass(0.1);
        Assert.Same(second.mVisualTrans, second.mMount!.Parent);

        second.OnDestroyFBX();
        Assert.Equal((false, RideState.Normal), (second.isOnMount, second.rideT));
        Assert.True(Show(second).isOnMount);
    }

    [Fact]
    public void WhoWasPutBackGoesTheSameWayAgain()
    {
        var (boar, goal) = (Show(Npc("MonsterNpc", "beast_boar")), new Vector3(4, 0, 0));
        Walk(boar, goal, speed: 8);
        Pass(1);
        Put(boar, Vector3.Zero);
        Walk(boar, goal, speed: 8);
        Pass(1);
        Assert.Equal(goal.X, boar.Position.X, 0.01f);
    }

    [Theory]
    [InlineData(1.2f, 1.2f / 1.6f)] // a walk
    [InlineData(6, 6 / 8f)] // a gallop
    public void LegsMoveAsFastAsTheGround(float speed, float pace)
    {
        var boar = Show(Npc("MonsterNpc", "beast_boar"));
        Walk(boar, new(15, 0, 0), speed);
        Pass(0.5);
        Assert.Equal(pace, boar.mAnimator!.GetFloat(ActionName.RunSpeed), 0.01f);
    }
}
