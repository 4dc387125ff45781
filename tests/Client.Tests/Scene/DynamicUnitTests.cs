/*
 * Checks how a unit moves on a small artificial ground: straight moves, walls, found paths,
 * buildings, water and a bridge. FlatScene builds the ground from functions that give the data of
 * a cell, or null to leave it as it is, and provides the unit and its scene. Moves and paths are
 * only requested by a test and then progress with Advance, whereas TryMove answers at once. The
 * map for paths is reached through the static GameScene.mapPath, so each test disposes of its
 * ground before the next one.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Tests.Scene;

public class DynamicUnitTests
{
    private static readonly int s_blocked = TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_MOVE, FlatScene.Height, 40);

    [Fact]
    public void GoesStraightAtItsSpeed()
    {
        using var ground = new FlatScene();
        var unit = ground.Unit;
        int walks = 0;
        // Counts only the calls that report walking, not the one for stopping.
        unit.moveListener = isWalking => walks += isWalking ? 1 : 0;

        // The unit starts at x = 0.5, so at a speed of 4 it should be at 4.5 after one second,
        // facing along x, which is a turn of 90 degrees.
        unit.Move(new(8.5f, 0, 0.5f), 4, bPlayMove: true, bRot: true);
        ground.Advance(1);
        Assert.Equal(4.5f, unit.position.X, 0.05f);
        Assert.Equal(90, Angles.ToEuler(unit.rotation).Y, 1f);
        Assert.True(walks > 40);

        // The remaining 4 take one more second, and 0.2 are to spare. The unit then stands exactly
        // on the target in x and z, but at the height of the ground instead of the 0 that was
        // asked for.
        ground.Advance(1.2);
        Assert.Equal(new(8.5f, FlatScene.Height, 0.5f), unit.position);
        Assert.False(unit.moving);
    }

    [Theory]
    [InlineData(6, 0, false, 6.5f, 0.5f, false)]
    [InlineData(5.8f, 0, false, 6.5f, 0.5f, false)] // may end beyond the target, by up to its radius
    [InlineData(0.005f, 0, false, 0.505f, 0.5f, false)]
    [InlineData(-6, 0, false, -2, 0.5f, true)] // where the wall begins
    [InlineData(-6, -6, false, -1.975f, -1.975f, true)]
    public void MovesUpToTheFirstObstacle(float x, float z, bool avoids, float endX, float endZ, bool isBlocked)
    {
        // The wall fills the cells from x = -3 to -2, so a unit coming from 0.5 meets it at -2.
        using var ground = new FlatScene((cellX, _) => cellX == -3 ? s_blocked : null);
        // Collisions have to be switched on, or the wall would have no effect on the move.
        ground.Unit.dontComputeCollision = false;
        var end = ground.Unit.TryMove(ground.Unit.position + new Vector3(x, 0, z), out bool wasBlocked, out _, avoids, isAttacked: false);
        Assert.Equal((endX, endZ, isBlocked), (MathF.Round(end.X, 3), MathF.Round(end.Z, 3), wasBlocked));
    }

    [Theory]
    [InlineData(1, 1, 0.8f, 1.5f)] // slides on along z
    [InlineData(1, 0, 0.8f, 0.5f)] // straight on: stays
    public void SlidesAlongAWallInFrontOfIt(float x, float z, float endX, float endZ)
    {
        // The wall begins at x = 1, and the unit stands 0.2 in front of it. A diagonal step loses
        // its part along x and keeps that along z, from 0.5 to 1.5, but both cases are reported as
        // blocked.
        using var ground = new FlatScene((cellX, _) => cellX == 1 ? s_blocked : null);
        var unit = ground.Unit;
        (unit.dontComputeCollision, unit.position.X) = (false, 0.8f);
        var end = unit.TryMove(unit.position + new Vector3(x, 0, z), out bool isBlocked, out _, doneAvoid: true, isAttacked: false);
        Assert.Equal((endX, endZ, true), (end.X, end.Z, isBlocked));
    }

    [Fact]
    public void FollowsAPathAndCanStartAnotherAtItsEnd()
    {
        // A wall along x = 5 with a single gap at z = 6, so the only way to the other side leads
        // through there.
        using var ground = new FlatScene((x, z) => x == 5 && z != 6 ? s_blocked : null);
        var unit = ground.Unit;
        var waypoints = new List<Vector3>();
        int endCount = 0;
        unit.pathNextPointListener = waypoints.Add;
        // The listener itself starts the way back, which only works if the unit has finished with
        // the first path before it calls. The count keeps the second end from starting a third
        // path.
        unit.pathEndListener = () =>
        {
            if (++endCount == 1)
                unit.FindPathMove(new(0, FlatScene.Height, 0), 8, delayTick: 0, sysInvoke: false);
        };

        unit.FindPathMove(new(10, FlatScene.Height, 0), 8, delayTick: 0, sysInvoke: false);
        Assert.True(unit.IsFindPath());
        // There and back through the gap is about 31 long, which takes some 4 seconds at a speed
        // of 8.
        ground.Advance(5);

        Assert.Equal(2, endCount);
        // A waypoint near the gap proves that the path went around the wall.
        Assert.Contains(waypoints, point => point.X is >= 4 and <= 7 && point.Z is >= 5 and <= 7);
        Assert.InRange(Vector3.Distance(unit.position, new(0, FlatScene.Height, 0)), 0, 0.2f);
        Assert.False(unit.IsFindPath());
    }

    [Fact]
    public void FollowsAPathThatIsFoundAfterItsMoveHasEnded()
    {
        // A path through water takes a few frames, since a way around it is searched first.
        using var ground = new FlatScene((x, _) =>
            x == 5 ? TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_WATER, FlatScene.Height, 4) : null);
        var unit = ground.Unit;
        // A move to its own position ends with the next update, while the search for the path is
        // still going on. That end must not cancel the path.
        unit.Move(unit.position, 8, bPlayMove: true, bRot: true);
        unit.FindPathMove(new(10, FlatScene.Height, 0), 8, delayTick: 0, sysInvoke: true);
        ground.Scene.UpdateDynamicUnitsPos();
        Assert.False(unit.moving);

        ground.Advance(2);
        Assert.Equal(10, unit.position.X, 0.2f);
    }

    /// <summary>
    /// One tower stands from x = 5 to 11, another from 13 to 17. A unit that has leapt into the first tower comes out, and enters no
    /// tower again.
    /// </summary>
    [Theory]
    [InlineData(0, 18, 18)]
    [InlineData(0, 8, 4.5f)] // to the tower itself: up to its walls
    [InlineData(18, 8, 11)]
    [InlineData(7, 18, 18)]
    [InlineData(7, 8, 4.5f)]
    public void NoPathLeadsThroughABuilding(float from, float to, float end)
    {
        using var ground = new FlatScene();
        var (map, unit, tower) = (GameScene.mapPath!, ground.Unit, ground.Scene.CreateDynamicUnit(new(8, FlatScene.Height, 0), ""));
        var otherTower = ground.Scene.CreateDynamicUnit(new(15, FlatScene.Height, 0), "");
        (tower.collisionSize, otherTower.collisionSize, unit.position.X) = (3, 2, from);
        // The size and position of a tower must be set before its collision is added to the map.
        map.SetDynamicCollisionForDynamic(tower, isRemove: false);
        map.SetDynamicCollisionForDynamic(otherTower, isRemove: false);
        // The destination may lie inside a tower, so the nearest free position seen from the unit
        // is used. From 0 to 8 that is in front of the near wall at 5, from 18 to 8 it is behind
        // the far one at 11.
        unit.FindPathMove(map.NearestFreePosition(new(to, FlatScene.Height, 0), unit.position), 8, delayTick: 0, sysInvoke: false);

        var isInsideWall = new List<bool>();
        // Advances by single steps to look at each position on the way. The limit of 300 keeps a
        // unit that gets stuck from hanging the test.
        for (int step = 0; step < 300 && unit.IsFindPath(); step++)
        {
            ground.Advance(Clock.StepLength);
            isInsideWall.Add(map.IsInsideWall(unit.position));
        }
        // A unit that starts in the tower may be inside at first. From the first position outside,
        // it must not be inside again.
        Assert.DoesNotContain(true, isInsideWall.SkipWhile(static isInside => isInside));
        Assert.Equal(end, unit.position.X, 0.6f);

        // The player's own steps are blocked, too.
        map.SetDynamicCollisionForDynamic(otherTower, isRemove: true);
        (unit.dontComputeCollision, ground.Scene.mainUnit) = (false, unit);
        // The other tower is already gone, so the result depends only on this one, and changes as
        // soon as its collision is removed.
        Assert.True(IsBlocked());
        map.SetDynamicCollisionForDynamic(tower, isRemove: true);
        Assert.False(IsBlocked());

        bool IsBlocked()
        {
            unit.TryMove(tower.position, out bool isBlocked, out _, doneAvoid: false, isAttacked: false);
            return isBlocked;
        }
    }

    [Fact]
    public void StaysIfTheDestinationIsBlocked()
    {
        using var ground = new FlatScene((x, _) => x == 5 ? s_blocked : null);
        ground.Unit.FindPathMove(new(5.5f, 0, 0), 8, delayTick: 0, sysInvoke: false);
        // The search fails at once, without any update, and leaves the unit standing rather than
        // going as near as it can.
        Assert.False(GameScene.mapPath!.pathFindResult);
        Assert.False(ground.Unit.IsFindPath() || ground.Unit.moving);
    }

    [Fact]
    public void WalksOverABridgeOfTheUpperFloor()
    {
        // A ramp from x = 1 to 4 leads to a bridge over water.
        using var ground = new FlatScene(
            (x, _) => x is > 0 and < 5 ? TerrainWalkableData.CombineData(0, FlatScene.Height + x, 100)
                : x is >= 5 and < 10 ? TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_WATER, FlatScene.Height, 4)
                : null,
            (x, _) => x is >= 5 and < 10);
        ground.Unit.canSwim = true;
        // The way from 0.5 to 7.5 takes 1.4 seconds at a speed of 5. It ends on the bridge, 4
        // above the ground as the ramp's last cell, and not in the water below, although the unit
        // can swim.
        ground.Unit.Move(new(7.5f, 0, 0.5f), 5, bPlayMove: true, bRot: true);
        ground.Advance(1.5);
        Assert.Equal(FlatScene.Height + 4, ground.Unit.position.Y, 0.2f);
        Assert.False(ground.Unit.underwater);

        // Puts the unit at the same x and z, but then lowers it to the level of the water: the
        // height decides which floor it is on. The angle is given in radians, so half of pi reads
        // as 90 degrees.
        ground.Unit.OnLocation(new(7.5f, 0, 0.5f), MathF.PI / 2);
        ground.Unit.position.Y = FlatScene.Height;
        Assert.True(ground.Unit.OnWater());
        Assert.Equal(90, Angles.ToEuler(ground.Unit.rotation).Y, 0.01f);
    }

    [Fact]
    public void FindsTheClipOfAnAction()
    {
        Assert.Equal("Die", ActionName.GetClipName(ActionName.AC_DIE));
        Assert.Equal("BreakCollect", ActionName.GetClipName(ActionName.BreakCollection));
        Assert.Equal("", ActionName.GetClipName(ActionName.AC_MOUNT_FADE_IN));
        // For these actions the number becomes part of the name: 13 gives IdleT13 and 8 gives
        // RunT8.
        Assert.Equal("IdleT13", ActionName.GetClipName(ActionName.AC_IdleT, 13));
        Assert.Equal("", ActionName.GetClipName(ActionName.AC_IdleT, 14));
        Assert.Equal("RunT8", ActionName.GetClipName(ActionName.AC_RunT, 8));
    }
}
