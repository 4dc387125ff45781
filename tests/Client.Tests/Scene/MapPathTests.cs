/*
 * Checks path searches on small grids whose cells are walls, water, bridges or free ground, with
 * and without a network of waypoints. Make builds a grid with one floor, and Find runs a search on
 * it to its end; tests that need water, a second floor or waypoints replace the grid or the
 * waypoint list before they request a path. Cells count from 0 while the world's origin is in the
 * middle of the grid, so with 40 cells per side, cell 20 begins at world coordinate 0.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Tests.Scene;

public class MapPathTests
{
    [Fact]
    public void AStraightPathHasTwoPoints()
    {
        var path = Find(40, (_, _) => true, new(-10.5f, 0, 0.5f), new(10, 0, 7));
        Assert.Equal([new(-10.5f, 0, 0.5f), new(10, 0, 7)], path);
    }

    [Fact]
    public void GoesAroundWallsWithoutCuttingCorners()
    {
        // A wall along x = 20 with a gap at z = 3.
        static bool IsFree(int x, int z) => x != 20 || z == 3;
        // The start is in cell (9, 30) and the destination in cell (25, 30), so the straight line
        // hits the wall and the path must bend down to z = 3.
        var path = Find(40, IsFree, new(-5.5f, 0, 10.5f), new(5, 0, 10))!;

        Assert.Equal(new Vector3(5, 0, 10), path[^1]);
        Assert.True(path.Count > 2);
        for (int i = 1; i < path.Count; i++)
            for (float progress = 0.01f; progress < 1; progress += 0.01f)
            {
                // Adding half the grid's size turns world positions into cells. Sampling each leg
                // at every hundredth also catches a leg that clips the corner of a wall between
                // two free points.
                var position = Vector3.Lerp(path[i - 1], path[i], progress) + new Vector3(20, 0, 20);
                Assert.True(IsFree((int)position.X, (int)position.Z), $"the path leads through a wall at {position}");
            }
    }

    [Theory]
    [InlineData(3, 3)] // by the ford
    [InlineData(-1, 20)] // no ford: swims straight across
    public void OnlySwimsIfNoPathLeadsAround(int ford, int crossing)
    {
        var path = Make(40, (_, _) => true);
        path.gridDatas = TerrainWalkableData.Build(40, 40, 1, (x, z, _) =>
            TerrainWalkableData.CombineData(x is >= 20 and < 24 && z != ford ? TerrainWalkableData.FLOOR_MARKER_WATER : 0, 5, 40));
        path.RequestPaths(new(-10.5f, 0, 0.5f), new(10, 0, 0), 1, null);
        // The search is spread over frames, so it needs Update until it ends. The limit of 300
        // keeps a search that never ends from hanging the test.
        for (int frame = 0; frame < 300 && !path.pathFindEnd; frame++)
            path.Update();

        var points = path.paths.ConvertAll(point => point + new Vector3(20, 0, 20));
        // Finds the leg that crosses x = 22, the middle of the river, and interpolates its z
        // there. Without a ford, the line from (9.5, 20.5) to (30, 20) is at about z = 20.2 there,
        // which is cell 20.
        int last = points.FindIndex(point => point.X > 22);
        float progress = (22 - points[last - 1].X) / (points[last].X - points[last - 1].X);
        Assert.Equal(crossing, (int)float.Lerp(points[last - 1].Z, points[last].Z, progress));
    }

    /// <summary>A gorge along x = 20 to 23 with a bridge at z = 30. On its far side is a wall, around which the path must lead.</summary>
    [Theory]
    [InlineData(-10.5f, 0.5f)]
    [InlineData(1.5f, 10.5f)] // from the bridge itself
    public void CrossesAGorgeByItsBridge(float x, float z)
    {
        static bool IsGorge(int x) => x is >= 20 and < 24;
        var path = Make(40, (_, _) => true);
        // Floor 0 is blocked in the gorge and along the wall at x = 27, which leaves a way round
        // only from z = 36. The bridge is a cell on floor 1, above the blocked ground.
        path.gridDatas = TerrainWalkableData.Build(40, 40, 2, (x, z, floor) => floor == 0
            ? TerrainWalkableData.CombineData(IsGorge(x) || x == 27 && z < 36 ? 1 : 0, IsGorge(x) ? -20 : 5, 40)
            : IsGorge(x) && z == 30 ? TerrainWalkableData.CombineData(0, 5.5f, 40) : TerrainWalkableData.NoFloor);
        // No call to Update follows, so the search must end within this call. The high compute
        // count allows for that.
        path.RequestPaths(new(x, 5.5f, z), new(10, 5, 0), 1, null, maxComputeCount: 100000);

        Assert.Equal(new Vector3(10, 5, 0), path.paths[^1]);
        var walked = path.paths
            .Zip(path.paths.Skip(1))
            .SelectMany(leg => Enumerable.Range(0, 100).Select(i => Vector3.Lerp(leg.First, leg.Second, i / 100f)));
        // World x from 0 to 4 is the gorge, and z from 10 to 11 is the bridge's row 30. The next
        // check wants a point at z = 16 or more, which is row 36, where the wall ends.
        Assert.All(walked.Where(point => point.X is > 0 and < 4), point => Assert.InRange(point.Z, 10, 11));
        Assert.Contains(path.paths, point => point.Z >= 16);
    }

    /// <summary>On the far bank, a wall encloses the bridge's end, with the way out at z = 38. Swimming past it would be shorter.</summary>
    [Fact]
    public void DoesNotSwimFromABridge()
    {
        var path = Make(40, (_, _) => true);
        static bool IsRiver(int x) => x is >= 20 and < 24;
        static bool IsWall(int x, int z) => x == 26 && z is > 26 and < 38 || x is 24 or 25 && z == 27;
        path.gridDatas = TerrainWalkableData.Build(40, 40, 2, (x, z, floor) => floor == 0
            ? TerrainWalkableData.CombineData(IsRiver(x) ? TerrainWalkableData.FLOOR_MARKER_WATER : IsWall(x, z) ? 1 : 0, 5, 0)
            : IsRiver(x) && z == 30 ? TerrainWalkableData.CombineData(0, 5.5f, 40) : TerrainWalkableData.NoFloor);
        path.RequestPaths(new(0.5f, 5.5f, 10.5f), new(10, 5, -18), 1, null, maxComputeCount: 100000);
        // The way out at row 38 is world z = 18. A path that swam from the bridge towards the
        // destination at z = -18 would have no point beyond 17.
        Assert.Contains(path.paths, static point => point.Z > 17);
    }

    [Fact]
    public void FollowsTheCheapestRoad()
    {
        var path = Make(40, (_, _) => true);
        // Going from 0 to 2 by way of 1 costs 1 + 1 = 2, while the direct road costs 9. The detour
        // wins although it is longer on the map.
        path.customPointList =
        [
            new() { Index = 0, position = new(-10, 5, 0), weightDic = { ["1"] = 1, ["2"] = 9 } },
            new() { Index = 1, position = new(0, 5, 15), weightDic = { ["2"] = 1 } },
            new() { Index = 2, position = new(10, 5, 0) },
        ];
        var ends = new List<(float, float, bool)>();
        // The callback runs once per leg, and the last point of each leg shows which waypoint or
        // destination it leads to.
        path.RequestPaths(new(-15, 5, 0), new(15, 5, 0), 1,
            (points, isStep) => ends.Add((points[^1].X, points[^1].Z, isStep)), useCustomMap: true);
        Assert.Equal([(-10, 0, true), (0, 15, true), (10, 0, true), (15, 0, true)], ends);
    }

    /// <summary>
    /// The path doesn't begin at a waypoint behind the role. A pursuit requests paths again and again, and the role would turn back each
    /// time.
    /// </summary>
    [Theory]
    [InlineData(-13, 18, 10, 18)]
    [InlineData(18, -13, 10, -13)]
    [InlineData(-13, 8, 8)]
    public void StartsAndEndsInTheMiddleOfARoad(int from, int to, params int[] ends)
    {
        var path = Make(40, (_, _) => true);
        path.customPointList =
        [
            new() { Index = 0, position = new(-15, 5, 0), weightDic = { ["1"] = 25 } },
            new() { Index = 1, position = new(10, 5, 0), weightDic = { ["0"] = 25 } },
        ];
        var legs = new List<int>();
        path.RequestPaths(new(from, 5, 0), new(to, 5, 0), 1, (points, _) => legs.Add((int)points[^1].X), useCustomMap: true);
        // From -13 to 18, the role joins the road where it stands, walks to the waypoint at 10 and
        // then leaves for 18. From -13 to 8 both ends lie on the road, so a single leg is enough.
        Assert.Equal(ends, legs);
    }

    /// <summary>
    /// The destination is behind a wall on this side of a river. The road crosses a ford and passes the destination on the far side.
    /// </summary>
    [Fact]
    public void IgnoresRoadsBehindARiver()
    {
        var path = Make(40, (_, _) => true);
        path.gridDatas = TerrainWalkableData.Build(40, 40, 1, (x, z, _) => TerrainWalkableData.CombineData(
            x is >= 20 and < 24 && z != 38 ? TerrainWalkableData.FLOOR_MARKER_WATER : z == 20 && x is > 4 and < 20 ? 1 : 0, 5, 40));
        path.customPointList =
        [
            new() { Index = 0, position = new(-8, 5, 18.5f), weightDic = { ["1"] = 14 } },
            new() { Index = 1, position = new(6, 5, 18.5f), weightDic = { ["0"] = 14, ["2"] = 36 } },
            new() { Index = 2, position = new(6, 5, -18), weightDic = { ["1"] = 36 } },
        ];
        var ends = new List<int>();
        path.RequestPaths(new(-10, 5, 18.5f), new(-3, 5, -18), 1, (points, _) => ends.Add((int)points[^1].X), useCustomMap: true,
            maxComputeCount: 100000);
        // A single leg that ends at x = -3 means that no waypoint was used. The direct way leads
        // around the western end of the wall, through cells x = 0 to 4.
        Assert.Equal([-3], ends);
    }

    [Fact]
    public void ApproachesAnEnclosedDestination()
    {
        // A square ring of walls, one cell thick, lies 3 cells around the destination's cell (150,
        // 100). The path is expected to end just outside it, 3 to 5 units from the destination.
        static bool IsFree(int x, int z) => Math.Max(Math.Abs(x - 150), Math.Abs(z - 100)) != 3;
        var path = Find(200, IsFree, new(-90.5f, 0, 0.5f), new(50, 0, 0))!;
        Assert.InRange(Vector3.Distance(path[^1] with { Y = 0 }, new(50, 0, 0)), 3, 5);
    }

    /// <summary>
    /// The last leg counts as a continuation of the others. Otherwise the role would go straight to the leg's start, through obstacles.
    /// </summary>
    [Fact]
    public void ApproachesAnEnclosedDestinationByRoad()
    {
        var path = Make(200, static (x, z) => Math.Max(Math.Abs(x - 150), Math.Abs(z - 100)) != 3);
        path.customPointList =
        [
            new() { Index = 0, position = new(-40, 5, 0), weightDic = { ["1"] = 10 } },
            new() { Index = 1, position = new(0, 5, 0), weightDic = { ["0"] = 10 } },
        ];
        var steps = new List<bool>();
        path.RequestPaths(new(-90.5f, 5, 0.5f), new(50, 5, 0), 1, (_, isStep) => steps.Add(isStep), useCustomMap: true,
            maxComputeCount: 1000000);
        // The three legs lead to the waypoint at -40, to the one at 0, and from there towards the
        // ring.
        Assert.Equal([true, true, true], steps);
    }

    [Fact]
    public void FailsFromAnEnclosedStart()
    {
        bool hasFailed = false;
        // The start is in cell (20, 20), in the middle of a closed ring. The failure callback must
        // run and the one for paths must not, so the result stays null.
        var path = Find(40, (x, z) => Math.Max(Math.Abs(x - 20), Math.Abs(z - 20)) != 2, Vector3.Zero,
            new(15, 0, 0), () => hasFailed = true);
        Assert.Null(path);
        Assert.True(hasFailed);
    }

    [Fact]
    public void FindsAPathWithinACellAtOnce() =>
        Assert.Equal([new(0.9f, 0, 0.9f)], Find(10, (_, _) => false, new(0.1f, 0, 0.1f), new(0.9f, 0, 0.9f)));

    /// <summary>
    /// The wall's cell spans x = 5 to 6. From the left the walk ends at x = 4, where the last free
    /// cell begins, and from the right at x = 6, where the wall ends. The diagonal meets no wall
    /// and gets its full length, 4 times the root of 2.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.5f, 8.5f, 0.5f, 3.5f)] // up to the cell before the wall at x = 5
    [InlineData(8.5f, 0.5f, 0.5f, 0.5f, 2.5f)]
    [InlineData(0.5f, 0.5f, 4.5f, 4.5f, 5.65685f)]
    [InlineData(5.5f, 0.5f, 0.5f, 0.5f, 0)] // starts in the wall
    public void WalksStraightUpToAWall(float x, float z, float toX, float toZ, float distance)
    {
        var path = Make(20, (column, _) => column != 15);
        Assert.Equal(distance, path.TryWalkDistance(new(x, 0, z), new(toX, 0, toZ)), 0.01);
    }

    /// <summary>
    /// The callback gets cells counted from 0, not world positions. A blocked cell is stored with
    /// the value 1 and a free one with 0, on a single floor at height 5.
    /// </summary>
    private static MapPath Make(int size, Func<int, int, bool> isFree) => new(1, size, size)
    {
        gridDatas = TerrainWalkableData.Build(size, size, 1, (x, z, _) => TerrainWalkableData.CombineData(isFree(x, z) ? 0 : 1, 5, 40)),
    };

    /// <summary>
    /// Returns the points of the last leg that was reported, or null if the search ended without
    /// one. It fails the test if the search hasn't ended after 300 updates.
    /// </summary>
    private static List<Vector3>? Find(int size, Func<int, int, bool> isFree, Vector3 from, Vector3 to, Action? failed = null)
    {
        var path = Make(size, isFree);
        path.pathFindFaildBack = failed;
        List<Vector3>? found = null;
        path.RequestPaths(from, to, 1, (points, _) => found = points);
        for (int frame = 0; frame < 300 && !path.pathFindEnd; frame++)
            path.Update();
        Assert.True(path.pathFindEnd);
        return found;
    }
}
