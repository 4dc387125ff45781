using System.IO;
using System.Linq;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.LocalServer.Features.Dungeons;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Objects;

/// <summary>
/// The local server knows neither walls nor crowds: its people go straight from point to point, so their points must be well chosen.
/// </summary>
public sealed class InhabitantTests
{
    private const float Step = 0.1f;
    private const float Elbowroom = 0.8f;
    private const float LongStay = 3;

    private readonly TableSource _people = new(Path.Combine(AuthoredTables.Content, "Server"));

    [Theory]
    [InlineData(11, "3011")]
    [InlineData(12, "1002")]
    [InlineData(13, "1003")]
    [InlineData(450, "1050")]
    [InlineData(601, "1050")]
    [InlineData(1010, "1010")]
    [InlineData(1011, "1010")]
    [InlineData(3003, "1030")]
    public void NobodyGoesThroughWallsOrWaterOrBelowBridges(int number, string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked(resource));
        string[] faults =
        [
            .. from one in LivingIn(number)
               from leg in LegsOf(one)
               let fault = FaultOf(leg, scene)
               where fault != null
               select $"{Name(one)} {fault}",
        ];
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Theory]
    [InlineData(11)]
    [InlineData(12)]
    [InlineData(13)]
    public void NobodyGoesThroughOneWhoStands(int number)
    {
        string[] faults =
        [
            .. from one in LivingIn(number)
               from point in one.Path
               where one.Path.Length == 1 || point.ElementAtOrDefault(3) >= LongStay
               from other in LivingIn(number)
               where other != one
                   && LegsOf(other).SelectMany(StepsOf).Any(step => new Vector2(step.X - point[0], step.Z - point[2]).Length() < Elbowroom)
               select $"{Name(other)} runs into {Name(one)} at {point[0]} {point[2]}",
        ];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>An incense burner stands before the old temple, and whoever comes in must see whom he fights.</summary>
    [Fact]
    public void NothingStandsBetweenATeamAndItsFoes()
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked("1003"));
        var tables = new TableSource(AuthoredTables.Content);
        string[] faults =
        [
            .. from zone in _people.Get<ZoneFoes>().GetAll()
               let start = tables.Get<SceneClientData>().Find(tables.Get<SecretItemData>().Find(zone.Id)!.SceneID)!.bornPos
               from foe in zone.GuardPlaces().Select(static post => new Vector3(post.X, 0, post.Z))
                   .Append(new(zone.Place[0], zone.Place[1], zone.Place[2]))
               let fault = FaultOf((start, foe), scene)
               where fault != null
               select $"{zone.Id} {foe} {fault}",
        ];
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Fact]
    public void WhoeverWaitsInADungeonCanBeReached()
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked("1040"));
        var reached = AuthoredScenesTests.WalkFrom(scene, new(0, 0, -144));
        string[] faults =
        [
            .. from rule in _people.Get<DungeonRules>().GetAll()
               from pack in rule.Stages.SelectMany(static stage => stage)
               from way in pack.Patrols()
               let place = new Vector3(way.At.X, 0, way.At.Z)
               let fault = !reached.Contains(AuthoredScenesTests.CellOf(place)) ? $"can't be reached at {place}"
                   : FaultOf((place, way.To is { } to ? new(to.X, 0, to.Z) : place), scene)
               where fault != null
               select $"{pack.Config} in {rule.Id} {fault}",
        ];
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    private static string? FaultOf((Vector3 From, Vector3 To) leg, GameScene scene)
    {
        Vector3 OnFloor(Vector3 place) => place with { Y = scene.SampleHeight(place, out _, 1, interpolation: true) };
        var last = OnFloor(leg.From);
        foreach (var told in StepsOf(leg))
        {
            var place = OnFloor(told with { Y = last.Y });
            scene.SampleHeight(place, out int floor, 1, interpolation: false);
            string? fault = !scene.IsValidForWalk(last, place, 1, 1, 1, out _, out _) ? "meets a wall"
                : scene.Underwater(place, floor) ? "stands in water"
                : Math.Abs(place.Y - last.Y) > 0.5f ? "falls"
                : Math.Abs(OnFloor(told).Y - place.Y) > 0.5f ? "comes into view on another floor" : null;
            if (fault != null)
                return $"{fault} at {place:0.0}";
            last = place;
        }
        return null;
    }

    private static string Name(Inhabitant one) => $"{one.GetType().Name} {one.Id}";

    private static IEnumerable<(Vector3 From, Vector3 To)> LegsOf(Inhabitant one)
    {
        Vector3[] points = Array.ConvertAll(one.Path, point => new Vector3(point[0], point[1], point[2]));
        return points.Length == 1 ? [(points[0], points[0])] : points.Zip(points.Skip(1));
    }

    private static IEnumerable<Vector3> StepsOf((Vector3 From, Vector3 To) leg)
    {
        int steps = Math.Max(1, (int)(Vector3.Distance(leg.From, leg.To) / Step));
        return Enumerable.Range(0, steps + 1).Select(step => Vector3.Lerp(leg.From, leg.To, step / (float)steps));
    }

    /// <summary>Safe areas have no body.</summary>
    private IEnumerable<Inhabitant> LivingIn(int scene) => _people.Get<Townsfolk>().GetAll().Where(one => !one.Config.StartsWith("safe_"))
        .Concat<Inhabitant>(_people.Get<Travellers>().GetAll())
        .Where(one => one.Scene == scene);
}
