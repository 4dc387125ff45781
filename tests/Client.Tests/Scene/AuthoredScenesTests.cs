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

/// <summary>Tables tell where roles begin and roads lead; the ground there comes from the scenes' own descriptions.</summary>
public sealed class AuthoredScenesTests
{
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
    public void WhateverTablesNameCanBeReached(string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var scenes = _tables.Get<SceneClientData>().GetAll().Where(row => row.resource == resource).ToArray();
        var roads = _tables.Get<CustomMapData>().Find(scene.sceneID)!.PointList;
        // Some scenes are yards of one ground: each only needs its own places.
        var reached = scenes.Select(row => row.bornPos).Distinct().ToDictionary(start => start, start => WalkFrom(scene, start));
        scene.Destroy();
        bool IsLost(Vector3 start, Vector3 place) => !reached[start].Contains(CellOf(place));

        string[] lost =
        [
            .. scenes
                .Where(row => roads.TrueForAll(point => IsLost(row.bornPos, point.position)))
                .Select(row => $"from the start of {row.id} to any road"),
            .. scenes.SelectMany(row => PlacesIn(row.id)
                .Where(place => IsLost(row.bornPos, place.Place))
                .Select(place => $"from the start of {row.id} to {place.Name} at {place.Place}")),
            .. roads
                .Where(point => reached.Keys.All(start => IsLost(start, point.position)))
                .Select(point => $"to point {point.Index} of the roads at {point.position}"),
        ];
        Assert.True(lost.Length == 0, "nobody gets\n" + string.Join("\n", lost));
    }

    [Theory]
    [InlineData("3011", 100, 84, 52, 80)] // over the stone bridge
    [InlineData("3011", 100, 84, 84, 77.5f)] // down the bank, onto the jetty
    [InlineData("1003", 0, -30, 0, 100)] // over the gorge
    [InlineData("1002", -150, 20, 0, -90)] // through the gate and the market
    public void FoundWaysCanBeWalkedWithDryFeet(string resource, float x, float z, float toX, float toZ)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var finder = GameScene.mapPath!;
        Vector3 OnGround(Vector3 place) => place with { Y = scene.SampleHeight(place) };
        var (place, goal) = (OnGround(new(x, 0, z)), OnGround(new(toX, 0, toZ)));
        finder.RequestPaths(place, goal, 1, null);
        while (!finder.pathFindEnd)
            finder.Update();

        foreach (var corner in finder.paths)
            while (new Vector3(corner.X - place.X, 0, corner.Z - place.Z) is var way && way.Length() > 0.1f)
            {
                var next = place + Vector3.Normalize(way) * 0.1f;
                Assert.True(scene.IsValidForWalk(place, next, 1, 1, 1, out _, out _), $"the way is barred at {next}");
                place = next with { Y = scene.SampleHeight(next, out int floor, 1, interpolation: true) };
                Assert.False(scene.Underwater(place, floor), $"the way leads through water at {place}");
            }
        scene.Destroy();
        Assert.InRange(Vector3.Distance(place, goal), 0, 1.5f);
    }

    [Theory]
    [InlineData(-146)]
    [InlineData(146)]
    public void ShutGatesCloseTheForts(float start)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked("1020"));
        foreach (var gate in _tables.Get<CampBattlePassData>().GetDataByType(3))
            GameScene.mapPath!.SetDynamicCollisionForStatic(
                TemplateUtilTools.ParseInts(_tables.Get<MapCollisionData>().GetTemplate(gate.MapCollisionId)!.mapCollision!)!,
                isRemove: false);
        var outside = WalkFrom(scene, new(0, 0, start))
            .Where(static cell => Math.Abs(cell.Z) < 110)
            .OrderByDescending(static cell => Math.Abs(cell.Z)).Take(3).ToArray();
        scene.Destroy();
        Assert.Empty(outside);
    }

    // Whoever the server steers goes straight from point to point.
    [Theory]
    [InlineData("1003")]
    [InlineData("1010")]
    [InlineData("1020")]
    [InlineData("1030")]
    [InlineData("1040")]
    [InlineData("1050")]
    public void NothingStandsOnTheRoads(string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var points = _tables.Get<CustomMapData>().Find(scene.sceneID)!.PointList;
        var barred = (from here in points
                      from next in points
                      where here.Index < next.Index && here.weightDic.ContainsKey($"{next.Index}") && !CanWalk(here.position, next.position)
                      select $"{here.Index} to {next.Index}, {here.position.X} {here.position.Z}").ToArray();
        scene.Destroy();
        Assert.Empty(barred);

        bool CanWalk(Vector3 start, Vector3 end)
        {
            Vector3 place = start with { Y = scene.SampleHeight(start) };
            for (float way = Vector3.Distance(start, end), gone = 0.25f; gone < way; gone += 0.25f)
            {
                Vector3 next = Vector3.Lerp(start, end, gone / way) with { Y = place.Y };
                if (!scene.IsValidForWalk(place, next, 1, 1, 1, out _, out _))
                    return false;
                place = next with { Y = scene.SampleHeight(next, out _, 1, interpolation: true) };
            }
            return true;
        }
    }

    internal static byte[] ReadPacked(string resource)
    {
        // The bundles of the last pack are still there.
        string file = Directory.GetFiles(Path.Combine(Folders.Packaged, "ABVersions/assetdata/scenes", resource))
            .MaxBy(File.GetLastWriteTimeUtc)!;
        using var archive = ZipFile.OpenRead(file);
        using var entry = archive.GetEntry("Scene.bytes")!.Open();
        using var bytes = new MemoryStream();
        entry.CopyTo(bytes);
        return bytes.ToArray();
    }

    internal static HashSet<(int X, int Z)> WalkFrom(GameScene scene, Vector3 start)
    {
        start.Y = scene.SampleHeight(start, interpolation: true);
        var open = new Queue<Vector3>([start]);
        var reached = new HashSet<(int, int)> { CellOf(start) };
        while (open.TryDequeue(out var place))
            foreach (var (x, z) in s_steps)
            {
                var next = new Vector3(MathF.Floor(place.X) + 0.5f + x, place.Y, MathF.Floor(place.Z) + 0.5f + z);
                if (reached.Contains(CellOf(next)) || !scene.IsValidForWalk(place, next, 1, 1, 1.8f, out _, out _))
                    continue;
                next.Y = scene.SampleHeight(next, out _, 1, interpolation: true);
                reached.Add(CellOf(next));
                open.Enqueue(next);
            }
        return reached;
    }

    private IEnumerable<(string Name, Vector3 Place)> PlacesIn(int scene)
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
        // Those around the great beast
        string? Constant(string name) => _tables.Get<GameConfigData>().Find(name)?.Value;
        for (int number = 1; Constant("WorldBossScene") == id && Constant($"WorldBossMonsterPostion{number}") is { } place; number++)
            yield return ($"companion {number}", TemplateUtilTools.ParseVector3(place));
    }

    internal static (int X, int Z) CellOf(Vector3 place) => ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Z));
}
