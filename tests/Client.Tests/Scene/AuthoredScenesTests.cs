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
    public void WhateverTablesNameCanBeReached(string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(ReadPacked(resource));
        var scenes = _tables.Get<SceneClientData>().GetAll().Where(row => row.resource == resource).ToArray();
        var reached = WalkFrom(scene, scenes[0].bornPos);

        var places = scenes.Select(row => ($"start of {row.id}", row.bornPos)).Concat(scenes.SelectMany(row => PlacesIn(row.id)))
            .Concat(_tables.Get<CustomMapData>().Find(scene.sceneID)!.PointList.Select(point => ($"point {point.Index} of the roads", point.position)));
        scene.Destroy();
        var lost = places.Where(place => !reached.Contains(CellOf(place.Item2))).DistinctBy(place => place.Item1).ToArray();
        Assert.True(lost.Length == 0, string.Join("\n", lost.Select(place => $"nobody gets to {place.Item1} at {place.Item2.X} {place.Item2.Z}")));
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

    internal static byte[] ReadPacked(string resource)
    {
        string file = Directory.GetFiles(Path.Combine(Folders.Packaged, "ABVersions/assetdata/scenes", resource)).Single();
        using var archive = ZipFile.OpenRead(file);
        using var entry = archive.GetEntry("Scene.bytes")!.Open();
        using var bytes = new MemoryStream();
        entry.CopyTo(bytes);
        return bytes.ToArray();
    }

    private static HashSet<(int X, int Z)> WalkFrom(GameScene scene, Vector3 start)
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
    }

    private static (int X, int Z) CellOf(Vector3 place) => ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Z));
}
