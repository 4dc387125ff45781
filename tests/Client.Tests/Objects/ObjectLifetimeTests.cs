/*
 * Runs objects through movement, death, removal and return, with the clock moved on by Advance.
 * The tests keep the dynamic unit or the first object in a variable, because a model can outlive
 * the removal of its object. Speeds and waiting times belong together: a test that needs a moving
 * object looks before the path can end.
 */
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Units;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

/// <summary>How objects move, die and disappear, with real models.</summary>
public sealed class ObjectLifetimeTests : SceneFixture
{
    /// <summary>
    /// The time between death and removal: none, during the fall, and long after it.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    [InlineData(5)]
    public void DeadMonstersFadeAfterTheirRemoval(double seconds)
    {
        var boar = Show(AddNpc("MonsterNpc", "beast_boar", ("Dead", 0)));
        // Kept here because the object may let go of its unit once it is removed.
        var unit = boar.mDynamicUnit!;
        Set(boar, "Dead", 1);
        Advance(seconds);
        Remove(boar);
        Advance(0.5);
        Assert.False(unit.destroyed, "it disappears without falling and fading");
        Advance(5);
        Assert.True(unit.destroyed);
    }

    [Fact]
    public void DeadPlayersOutOfSightAreDestroyedToo()
    {
        var player = Show(AddPlayer(("Dead", 0)));
        var unit = player.mDynamicUnit!;
        Set(player, "Dead", 1);
        Remove(player);
        // Nobody can see the fall now, so the unit must go within 0.1 seconds and not wait for it.
        unit.Invisible();
        Advance(0.1);
        Assert.True(unit.destroyed);
    }

    [Fact]
    public void RevivedPlayersStandEvenIfTheyDiedRunning()
    {
        var player = Show(AddPlayer(("Dead", 0)));
        // The path takes 15 / 6 = 2.5 seconds, so the player is still running when death comes
        // after 0.5.
        Move(player, new(15, 0, 0), speed: 6);
        Advance(0.5);
        Set(player, "Dead", 1);
        Advance(1);
        Set(player, "Dead", 0);
        Assert.False(player.mAnimator!.GetBool(ActionName.AC_MoveState));
    }

    [Fact]
    public void DeadPlayersAppearLying() => Assert.True(Show(AddPlayer(("Dead", 1))).IsPlayingAnimState("Die"));

    [Fact]
    public void APlayerWhoReturnsAtOnceKeepsTheNamePlateAndGetsAModel()
    {
        var first = Show(AddPlayer(("Dead", 0), ("Name", "Quill")));
        Set(first, "Dead", 1);
        Remove(first);
        // The same ID returns while the first body is still falling. The end of that body must not
        // take the name plate from the second player.
        var second = Show(Add(IdOf(first), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, default, ("Resource", "11"), ("Name", "Quill"))!);
        Assert.True(second.IsWhole);
        Advance(5);
        Assert.Null(first.mDynamicUnit);
        Assert.NotNull(second.mPlayerHeadPanel!.Node.GetComponentBelow<PlayerHeadInfoItem>());
    }

    [Fact]
    public void AReusedMountBelongsToItsNewRider()
    {
        var first = Show(AddPlayer(("ActivatedRide", "MountSkin001")));
        Assert.True(first.isOnMount);
        Set(first, "ActivatedRide", "");
        Advance(3);
        var second = Show(AddPlayer(("ActivatedRide", "MountSkin001")));
        // The second rider has the same mount skin, so removing the first rider must not take that
        // mount along.
        Remove(first);
        Advance(0.1);
        Assert.Same(second.mVisualTrans, second.mMount!.Parent);

        // Losing the model ends the ride, but ActivatedRide stays set, so the next Show mounts the
        // player again.
        second.OnDestroyFBX();
        Assert.Equal((false, RideState.Normal), (second.isOnMount, second.rideT));
        Assert.True(Show(second).isOnMount);
    }

    [Fact]
    public void ARelocatedObjectWalksTheSamePathAgain()
    {
        var (boar, destination) = (Show(AddNpc("MonsterNpc", "beast_boar")), new Vector3(4, 0, 0));
        Move(boar, destination, speed: 8);
        Advance(1);
        // The first walk needs half a second, 4 / 8, and has ended. The second has the same
        // destination and must not be skipped as already done.
        SetPosition(boar, Vector3.Zero);
        Move(boar, destination, speed: 8);
        Advance(1);
        Assert.Equal(destination.X, boar.Position.X, 0.01f);
    }

    /// <summary>
    /// Both rows give 0.75, but through different divisors: 1.6 for the walk and 8 for the gallop.
    /// With the wrong one the results would be 0.15 and 3.75.
    /// </summary>
    [Theory]
    [InlineData(1.2f, 1.2f / 1.6f)] // a walk
    [InlineData(6, 6 / 8f)] // a gallop
    public void TheWalkAnimationMatchesTheSpeed(float speed, float animationSpeed)
    {
        var boar = Show(AddNpc("MonsterNpc", "beast_boar"));
        Move(boar, new(15, 0, 0), speed);
        Advance(0.5);
        Assert.Equal(animationSpeed, boar.mAnimator!.GetFloat(ActionName.RunSpeed), 0.01f);
    }
}
