/*
 * Checks how a scene answers walking questions on a small hand-made grid: which floor lies at a
 * height, where a body can stand, step, rise or land, and how ground heights are sampled. CellAt
 * supplies both floors of each cell, and the constructor hands the same grid to the static
 * GameScene.mapPath, so units and doors blocked through the path also show up in the scene's
 * answers. Dispose clears the static references afterwards. The slope, bridge and empty scenes in
 * the later tests have their own data or none.
 */
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Tests.Scene;

/// <summary>
/// The grid has 20 x 20 cells of one unit around the origin. Its ground is at height 10, except for a wall up to 60 at x = 7 and a floor at
/// 0 behind it. At x = -7 nobody can pass, at -5 is a chasm that only leaps cross, at -3 water, and from 3 to 5 a bridge at height 14.
/// </summary>
public sealed class WalkingTests : IDisposable
{
    private const int CellsPerSide = 20;
    private readonly GameScene _scene =
        new(false) { terrainWalkableData = TerrainWalkableData.Build(CellsPerSide, CellsPerSide, 2, CellAt) };

    /// <summary>
    /// The path has to share the grid of _scene, because the tests block cells through mapPath and
    /// then ask _scene whether they are free.
    /// </summary>
    public WalkingTests() => GameScene.mapPath = new MapPath(1, CellsPerSide, CellsPerSide) { gridDatas = _scene.terrainWalkableData };

    /// <summary>
    /// Both references are static and would otherwise carry over into the next test.
    /// </summary>
    public void Dispose()
    {
        GameScene.mapPath = null;
        GameScene.mainScene = null;
    }

    /// <summary>
    /// World x becomes a column by adding 10, half the grid, so x = 4 is column 14. There the
    /// bridge at 14 is found from 14.5 with a range of 1, but from 12 it is 2 above and out of
    /// reach, which leaves the ground at 10.
    /// </summary>
    [Theory]
    [InlineData(0, 10, 1, 0, 10, false)]
    [InlineData(4, 14.5f, 1, 1, 14, false)]
    [InlineData(4, 12, 1, 0, 10, false)] // the nearest below
    [InlineData(4, 9, 0.5f, 0, 10, true)] // below the ground
    [InlineData(8, 1, 2, 0, 0, true)] // a floor at 0 counts as none
    public void FindsTheFloorAtAHeight(int x, float y, float range, int floor, float height, bool isNone)
    {
        Assert.Equal(floor, _scene.GetApexFloor(x + CellsPerSide / 2, CellsPerSide / 2, y, range, out float found, out bool dontMove));
        Assert.Equal((height, isNone), (found, dontMove));
    }

    /// <summary>
    /// x = -10 falls in column 0 and is refused, while 9.5 falls in column 19, the last one, and is
    /// accepted. NaN has to give false rather than an arbitrary cell.
    /// </summary>
    [Theory]
    [InlineData(0, 10, true)]
    [InlineData(-3, 10, true)] // water
    [InlineData(-5, 10, false)]
    [InlineData(-7, 10, false)]
    [InlineData(4, 10, true)] // below the bridge
    [InlineData(4, 14, true)]
    [InlineData(-10, 10, false)] // the first cells count as outside
    [InlineData(9.5f, 10, true)]
    [InlineData(float.NaN, 10, false)]
    public void CanStandWhereTheGroundIsFree(float x, float y, bool isValid) =>
        Assert.Equal(isValid, _scene.IsValidForWalk(new Vector3(x, y, 0), 1, 1, 1.8f));

    /// <summary>
    /// The same x can succeed or fail depending on the height: from x = -4 the chasm stops a body
    /// at 10 but not one at 13. The last value is the height of the wall that stopped the step, and
    /// it stays 0 when a marker or a drop is the reason.
    /// </summary>
    [Theory]
    [InlineData(0, 10, 2, 10, true, 0)]
    [InlineData(0, 10, 0.5f, 10, true, 0)]
    [InlineData(0, 10, 6, 10, true, 0)] // below the bridge
    [InlineData(3, 14, 5, 14, true, 0)]
    [InlineData(3, 14, 1, 14, false, 0)] // off the bridge
    [InlineData(6, 10, 7, 10, false, 60)] // a high wall reports its height
    [InlineData(-4, 10, -6, 10, false, 0)]
    [InlineData(-4, 13, -6, 13, true, 0)] // a leap crosses the chasm
    [InlineData(-6, 13, -8, 13, false, 0)] // but not what is blocked
    public void OnlyStepsOverLowObstacles(float fromX, float fromY, float toX, float toY, bool expected, float wall)
    {
        bool isValid = _scene.IsValidForWalk(new(fromX, fromY, 0), new Vector3(toX, toY, 0), 1, 1, 1.8f, out _, out float height);
        Assert.Equal((expected, wall), (isValid, height));
    }

    /// <summary>
    /// Blocks of radius 1 around columns 10 and 11 overlap, so removing the first must not free the
    /// cell that the second still covers. World position (0, 0) is cell (10, 10).
    /// </summary>
    [Fact]
    public void UnitsAndDoorsBlockCells()
    {
        var path = GameScene.mapPath!;
        path.SetDynamicCollision((10, 10), 1, isRemove: false);
        path.SetDynamicCollision((11, 10), 1, isRemove: false);
        path.SetDynamicCollision((10, 10), 1, isRemove: true);
        Assert.False(_scene.IsValidForWalk(new Vector3(0, 10, 0), 1, 1, 1));
        path.SetDynamicCollision((11, 10), 1, isRemove: true);
        Assert.True(_scene.IsValidForWalk(new Vector3(0, 10, 0), 1, 1, 1));

        path.SetDynamicCollisionForStatic(new[,] { { 10, 10 } }, isRemove: false);
        Assert.False(_scene.IsValidForWalk(new Vector3(0, 10, 0), 1, 1, 1));
    }

    /// <summary>
    /// Below the bridge the ceiling is at 10 + 4 = 14, so the feet can rise to 14 - 1.8 = 12.2. At
    /// 11 the body fits and its own height comes back; at 12.5 it would reach 14.3, and the limit
    /// is returned instead.
    /// </summary>
    [Theory]
    [InlineData(11, true, 11)]
    [InlineData(12.5f, false, 12.2f)] // 4 units of space, less 1.8 of body
    public void CeilingsLimitTheHeight(float y, bool fits, float maxHeight)
    {
        Assert.Equal(fits, _scene.IsValidForUp(new(4, y, 0), 1, 1.8f, out float height));
        Assert.Equal(maxHeight, height, 0.01);
    }

    [Fact]
    public void LandsOnFreeGroundAndBridges()
    {
        Assert.False(_scene.GetFloorCanFlowDown(new(-5, 11, 0), 1, 1, out int marker));
        Assert.Equal(TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY, marker);
        Assert.True(_scene.GetFloorCanFlowDown(new(4, 14.5f, 0), 1, 1, out _));
        Assert.False(_scene.GetFloorCanFlowDown(new(40, 14.5f, 0), 1, 1, out _));
    }

    [Fact]
    public void InterpolatesHeightsUpToWalls()
    {
        // Column is x + 4 here. At x = 0.5 the result is halfway between column 4 at 7 and column
        // 5 at 7.5. At x = 1.5 the neighbour is the wall at 30, which must not be mixed in, so the
        // height stays 7.5.
        var slope = new GameScene(false) { terrainWalkableData = TerrainWalkableData.Build(8, 8, 1,
            (x, _, _) => TerrainWalkableData.CombineData(0, x < 6 ? 5 + x * 0.5f : 30, 9)) };
        Assert.Equal(7.25f, slope.SampleHeight(new Vector3(0.5f, 0, 0.5f), interpolation: true), 0.01);
        Assert.Equal(7.5f, slope.SampleHeight(new Vector3(1.5f, 0, 0.5f), interpolation: true), 0.01);
        // Positions beyond the grid give 50, whereas the overload with cell numbers takes the last
        // column's 30 past the far end and 0 for a negative column.
        Assert.Equal(50, slope.SampleHeight(new Vector3(100, 0, 0)));
        Assert.Equal(30, slope.SampleHeight(50, 2), 0.01);
        Assert.Equal(0, slope.SampleHeight(-3, 2));
    }

    [Fact]
    public void BridgesAreSmoothUpToTheirEdge()
    {
        // A sloping bridge along x, three cells wide
        var bridge = new GameScene(false)
        {
            terrainWalkableData = TerrainWalkableData.Build(12, 12, 2,
                (x, z, floor) => floor == 0 ? TerrainWalkableData.CombineData(0, 2, 9)
                    : z is >= 5 and <= 7 ? TerrainWalkableData.CombineData(0, 10 + (x * 0.4f), 9) : TerrainWalkableData.NoFloor),
        };
        // x = 0.5 lies at column 6.5, so the bridge is at 10 + 6.5 * 0.4 = 12.6. The upper floor
        // ends at row 7, which is z = 1, so at z = 1.5 a missing neighbour must neither drop the
        // height towards the ground at 2 nor alter it.
        foreach (float z in (ReadOnlySpan<float>)[-0.5f, 1.5f])
            Assert.Equal(12.6f, bridge.SampleHeight(new(0.5f, 12.4f, z), out _, 1, interpolation: true), 0.02);
    }

    /// <summary>
    /// Without data each query still returns: walking is refused with the blocking marker, and a
    /// sampled position keeps its own height of 7 on floor 0.
    /// </summary>
    [Fact]
    public void NothingCanWalkWithoutAGrid()
    {
        var empty = new GameScene(false);
        Assert.False(empty.IsValidForWalk(Vector3.Zero, 1, 1, 1));
        Assert.False(empty.GetFloorCanMove(0, 0, 0, 1, out int marker));
        Assert.Equal(TerrainWalkableData.FLOOR_MARKER_MOVE, marker);
        Assert.Equal(7, empty.SampleHeight(new(0, 7, 0), out int floor, 1, true));
        Assert.Equal(0, floor);
    }

    /// <summary>
    /// Ignores the row, so obstacles run along the whole z axis. The last number of CombineData is
    /// the free space above the floor; under the bridge it is 4, which puts the ceiling exactly at
    /// the bridge's height of 14.
    /// </summary>
    private static int CellAt(int column, int row, int floor)
    {
        int x = column - CellsPerSide / 2;
        bool isBridge = x is >= 3 and <= 5;
        if (floor == 1)
            return isBridge ? TerrainWalkableData.CombineData(0, 14, 20) : TerrainWalkableData.NoFloor;
        return x switch
        {
            -3 => TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_WATER, 10, 40),
            -5 => TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY, 10, 40),
            -7 => TerrainWalkableData.CombineData(TerrainWalkableData.FLOOR_MARKER_MOVE, 10, 40),
            7 => TerrainWalkableData.CombineData(0, 60, 40),
            8 => TerrainWalkableData.CombineData(0, 0, 40),
            _ => TerrainWalkableData.CombineData(0, 10, isBridge ? 4 : 40),
        };
    }
}
