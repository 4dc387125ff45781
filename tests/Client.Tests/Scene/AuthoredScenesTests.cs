using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Numerics;
using System.Text.Json;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Scene;

/// <summary>Tables tell where people stand and roads lead; the ground there comes from the scenes' own descriptions.</summary>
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

        var places = scenes.Select(row => ($"start of {row.id}", row.bornPos)).Concat(scenes.SelectMany(row => PlacesIn(row.id)));
        scene.Destroy();
        Assert.Empty(places.Where(place => !reached.Contains(CellOf(place.Item2))).Select(place => $"{place.Item1} at {place.Item2.X} {place.Item2.Z}"));
    }

    private static byte[] ReadPacked(string resource)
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

        // Only the server knows these.
        string townsfolk = File.ReadAllText(Path.Combine(AuthoredTables.Content, "Server/Tables/Townsfolk.json"));
        foreach (var row in JsonDocument.Parse(townsfolk, new() { CommentHandling = JsonCommentHandling.Skip }).RootElement.EnumerateArray())
            if (row.GetProperty("Scene").GetInt32() == scene)
                foreach (var point in row.GetProperty("Path").EnumerateArray())
                    yield return (row.GetProperty("Name").GetString()!, new(point[0].GetSingle(), 0, point[2].GetSingle()));
    }

    private static (int X, int Z) CellOf(Vector3 place) => ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Z));
}
