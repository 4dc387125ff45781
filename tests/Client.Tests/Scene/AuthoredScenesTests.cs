/*
 * Checks the walkable ground of the packed scenes against the positions and roads in the authored
 * tables. Each test reads a scene from its bundle into a GameScene, explores it with the same step
 * check, IsValidForWalk, and destroys it before or after the last assertions. Reachability is
 * found by flooding the map cell by cell in WalkFrom, while paths and roads are walked in short
 * steps. GameScene.mapPath is static and belongs to the scene read last, so a test finishes with
 * one scene before it reads another.
 */
using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Scene;

/// <summary>Where one can walk in the packed scenes.</summary>
public sealed class AuthoredScenesTests
{
    /// <summary>
    /// The four direct neighbours of a cell. Without diagonals, the flood can't slip between two
    /// blocked cells that touch at a corner.
    /// </summary>
    private static readonly (int X, int Z)[] s_steps = [(1, 0), (-1, 0), (0, 1), (0, -1)];

    private readonly TableSource _tables = new(AuthoredTables.Content);

    [Theory]
    [InlineData("3011")]
    [InlineData("1002")]
    [InlineData("1003")]
    [InlineData("1010")]
    [InlineData("1020")]
    [InlineData("1030")]
    [InlineData("1040")]
    [InlineData("1050")]
    public void AllPositionsInTablesCanBeReached(string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var scenes = _tables.Get<SceneClientData>().GetAll().Where(row => row.resource == resource).ToArray();
        var roads = _tables.Get<CustomMapData>().Find(scene.sceneID)!.PointList;
        // Some scenes share one map, and each only needs its own positions.
        var reached = scenes.Select(row => row.bornPos).Distinct().ToDictionary(start => start, start => WalkFrom(scene, start));
        // ToDictionary has already walked from each start, so the scene is no longer needed. The
        // checks below only look up cells in the finished sets.
        scene.Destroy();
        bool IsUnreachable(Vector3 start, Vector3 position) => !reached[start].Contains(CellOf(position));

        // Collects all failures instead of stopping at the first. A start fails the road check
        // only if it reaches no road point at all, each position must be reachable from the start
        // of its own scene, and a road point is fine if any start reaches it.
        string[] unreachable =
        [
            .. scenes
                .Where(row => roads.TrueForAll(point => IsUnreachable(row.bornPos, point.position)))
                .Select(row => $"from the start of {row.id} to any road"),
            .. scenes.SelectMany(row => PositionsIn(row.id)
                .Where(target => IsUnreachable(row.bornPos, target.Position))
                .Select(target => $"from the start of {row.id} to {target.Name} at {target.Position}")),
            .. roads
                .Where(point => reached.Keys.All(start => IsUnreachable(start, point.position)))
                .Select(point => $"to point {point.Index} of the roads at {point.position}"),
        ];
        Assert.True(unreachable.Length == 0, "no path leads\n" + string.Join("\n", unreachable));
    }

    [Theory]
    [InlineData("3011", 100, 84, 52, 80)] // over the stone bridge
    [InlineData("3011", 100, 84, 84, 77.5f)] // down the bank, onto the jetty
    [InlineData("1003", 0, -30, 0, 100)] // over the gorge
    [InlineData("1002", -150, 20, 0, -90)] // through the gate and the market
    public void FoundPathsCanBeWalkedWithoutSwimming(string resource, float x, float z, float toX, float toZ)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var finder = GameScene.mapPath!;
        // Takes the height from the scene, since the test data only gives x and z.
        Vector3 OnGround(Vector3 position) => position with { Y = scene.SampleHeight(position) };
        var (position, destination) = (OnGround(new(x, 0, z)), OnGround(new(toX, 0, toZ)));
        finder.RequestPaths(position, destination, 1, null);
        // The search is spread over several updates, which nobody else triggers here.
        while (!finder.pathFindEnd)
            finder.Update();

        // The position carries over from corner to corner. The offset leaves out the height, so a
        // slope doesn't keep the loop from ending, and a step of 0.1 is only taken while the
        // corner is farther than that, so it can't overshoot.
        foreach (var corner in finder.paths)
            while (new Vector3(corner.X - position.X, 0, corner.Z - position.Z) is var offset && offset.Length() > 0.1f)
            {
                // The step is checked at the height of the current position; only then is the
                // height of the new one sampled, together with the floor that the water check
                // needs.
                var next = position + Vector3.Normalize(offset) * 0.1f;
                Assert.True(scene.IsValidForWalk(position, next, 1, 1, 1, out _, out _), $"the path is blocked at {next}");
                position = next with { Y = scene.SampleHeight(next, out int floor, 1, interpolation: true) };
                Assert.False(scene.Underwater(position, floor), $"the path leads through water at {position}");
            }
        scene.Destroy();
        // Every step being free isn't enough: the path must also end within 1.5 of the
        // destination, height included.
        Assert.InRange(Vector3.Distance(position, destination), 0, 1.5f);
    }

    [Theory]
    [InlineData(-146)]
    [InlineData(146)]
    public void ClosedGatesBlockTheForts(float start)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked("1020"));
        // Adds the collision of the gates to the map, as it is while they are closed. This has to
        // happen before the walk starts.
        foreach (var gate in _tables.Get<CampBattlePassData>().GetDataByType(3))
            GameScene.mapPath!.SetDynamicCollisionForStatic(
                TemplateUtilTools.ParseInts(_tables.Get<MapCollisionData>().GetTemplate(gate.MapCollisionId)!.mapCollision!)!,
                isRemove: false);
        // The walk starts at z = -146 or 146, so a cell with |z| below 110 means that it got out
        // of the fort. The three cells nearest to that limit are enough to show where.
        var outside = WalkFrom(scene, new(0, 0, start))
            .Where(static cell => Math.Abs(cell.Z) < 110)
            .OrderByDescending(static cell => Math.Abs(cell.Z)).Take(3).ToArray();
        scene.Destroy();
        Assert.Empty(outside);
    }

    // Characters that the server steers go straight from point to point.
    [Theory]
    [InlineData("1003")]
    [InlineData("1010")]
    [InlineData("1020")]
    [InlineData("1030")]
    [InlineData("1040")]
    [InlineData("1050")]
    public void RoadsHaveNoObstacles(string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var points = _tables.Get<CustomMapData>().Find(scene.sceneID)!.PointList;
        // Comparing the indices takes each pair once, in the direction from the lower to the
        // higher number. A link counts if the lower point lists the other in weightDic, whose keys
        // are the indices as strings.
        var blocked = (from here in points
                      from next in points
                      where here.Index < next.Index && here.weightDic.ContainsKey($"{next.Index}") && !CanWalk(here.position, next.position)
                      select $"{here.Index} to {next.Index}, {here.position.X} {here.position.Z}").ToArray();
        scene.Destroy();
        Assert.Empty(blocked);

        bool CanWalk(Vector3 start, Vector3 end)
        {
            Vector3 position = start with { Y = scene.SampleHeight(start) };
            // Walks in steps of a quarter: for a length of 1 it checks 0.25, 0.5 and 0.75. Points
            // at most 0.25 apart pass without a check.
            for (float length = Vector3.Distance(start, end), walked = 0.25f; walked < length; walked += 0.25f)
            {
                // Interpolates between the ends, so rounding doesn't add up, but keeps the current
                // height, from which the step is judged.
                Vector3 next = Vector3.Lerp(start, end, walked / length) with { Y = position.Y };
                if (!scene.IsValidForWalk(position, next, 1, 1, 1, out _, out _))
                    return false;
                position = next with { Y = scene.SampleHeight(next, out _, 1, interpolation: true) };
            }
            return true;
        }
    }

    /// <summary>
    /// Returns the content of Scene.bytes from the newest bundle of the resource. The entry is
    /// copied to memory because a compressed stream can't be read as an array directly.
    /// </summary>
    internal static byte[] ReadPacked(string resource)
    {
        // The bundle of the previous pack may still exist.
        string file = Directory.GetFiles(Path.Combine(Folders.Packaged, "ABVersions/assetdata/scenes", resource))
            .MaxBy(File.GetLastWriteTimeUtc)!;
        using var archive = ZipFile.OpenRead(file);
        using var entry = archive.GetEntry("Scene.bytes")!.Open();
        using var bytes = new MemoryStream();
        entry.CopyTo(bytes);
        return bytes.ToArray();
    }

    /// <summary>
    /// Returns the cells that can be reached from the start, by a breadth-first search over steps
    /// of one cell. The start cell counts without a check. A cell is entered once, at the height of
    /// the first step that reached it, so where two floors lie above each other, only that one is
    /// explored further.
    /// </summary>
    internal static HashSet<(int X, int Z)> WalkFrom(GameScene scene, Vector3 start)
    {
        start.Y = scene.SampleHeight(start, interpolation: true);
        var pending = new Queue<Vector3>([start]);
        var reached = new HashSet<(int, int)> { CellOf(start) };
        while (pending.TryDequeue(out var position))
            foreach (var (x, z) in s_steps)
            {
                // Aims at the centre of the neighbouring cell: from x = -0.3, a step of 1 leads to
                // -1 + 0.5 + 1 = 0.5. The height stays that of the current position until the step
                // is accepted.
                var next = new Vector3(MathF.Floor(position.X) + 0.5f + x, position.Y, MathF.Floor(position.Z) + 0.5f + z);
                // A blocked step doesn't mark the cell, so it may still be entered from another
                // side.
                if (reached.Contains(CellOf(next)) || !scene.IsValidForWalk(position, next, 1, 1, 1.8f, out _, out _))
                    continue;
                next.Y = scene.SampleHeight(next, out _, 1, interpolation: true);
                reached.Add(CellOf(next));
                pending.Enqueue(next);
            }
        return reached;
    }

    /// <summary>
    /// Gathers the places in a scene that a player may be sent to, with a name for the failure
    /// message. Some tables hold the scene as a string and others as a number, hence both forms. A
    /// door counts in the scene it stands in and, with its arrival point, in the scene it leads to.
    /// </summary>
    private IEnumerable<(string Name, Vector3 Position)> PositionsIn(int scene)
    {
        string id = scene.ToString();
        foreach (var door in _tables.Get<CrossSceneInfoData>().GetAll().SelectMany(row => row.Doors))
        {
            if (door.SceneID == id)
                yield return (door.ID, door.Position);
            if (door.ToSceneID == id)
                yield return ($"arrival of {door.ID}", door.ToPostion);
        }
        foreach (var point in _tables.Get<HangUpPointData>().GetPointsByScene(scene))
            yield return ($"hunting ground {point.ID}", point.PositionVec);
        foreach (var target in _tables.Get<TargetPositionData>().GetAll().Where(row => row.SceneID == id))
            yield return (target.id, target.position);
        foreach (var boss in _tables.Get<BossClientData>().GetAll().Where(row => row.SceneID == scene))
            yield return (boss.ID, boss.bossPos);
        // The elites beside the great beast
        string? Constant(string name) => _tables.Get<GameConfigData>().Find(name)?.Value;
        // Counts up from 1 and stops at the first number without a constant. In other scenes than
        // the boss's own, the first condition ends the loop at once.
        for (int number = 1; Constant("WorldBossScene") == id && Constant($"WorldBossMonsterPostion{number}") is { } position; number++)
            yield return ($"companion {number}", TemplateUtilTools.ParseVector3(position));
    }

    /// <summary>
    /// Rounds down before the cast, which alone would cut towards zero: -0.5 belongs to cell -1,
    /// not to cell 0.
    /// </summary>
    internal static (int X, int Z) CellOf(Vector3 position) => ((int)MathF.Floor(position.X), (int)MathF.Floor(position.Z));
}
