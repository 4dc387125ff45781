/*
 * Checks the authored places of townsfolk, travellers and monsters against the packed scenes. Each
 * test turns table rows into legs, straight lines between two points, and LegsOf and StepsOf cut a
 * path into small steps. FaultOf walks a leg on the scene's ground and describes the first thing
 * wrong with it. The tests gather these texts and fail with the whole list, so one run shows the
 * faults of many rows.
 */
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
/// The inhabitants of scenes go straight from point to point, through walls and each other, so their points must be well chosen.
/// </summary>
public sealed class InhabitantTests
{
    private const float StepLength = 0.1f;
    /// <summary>
    /// Measured on the ground plane only, from the middle of one character to that of the other.
    /// </summary>
    private const float MinPassingDistance = 0.8f;
    /// <summary>
    /// A path point can have a fourth value, its stay in seconds. From this length on, whoever
    /// waits there counts as standing; without the value the stay is 0.
    /// </summary>
    private const float LongStaySeconds = 3;

    private readonly TableSource _serverTables = new(Path.Combine(AuthoredTables.Content, "Server"));

    /// <summary>
    /// Some scenes share a resource, such as 450 and 601. They are still checked one by one,
    /// because the inhabitants are chosen by scene id.
    /// </summary>
    [Theory]
    [InlineData(11, "3011")]
    [InlineData(12, "1002")]
    [InlineData(13, "1003")]
    [InlineData(450, "1050")]
    [InlineData(601, "1050")]
    [InlineData(1010, "1010")]
    [InlineData(1011, "1010")]
    [InlineData(3003, "1030")]
    public void PathsAvoidWallsAndWaterAndStayOnTheirFloor(int sceneId, string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked(resource));
        string[] faults =
        [
            .. from inhabitant in LivingIn(sceneId)
               from leg in LegsOf(inhabitant)
               let fault = FaultOf(leg, scene)
               where fault != null
               select $"{Name(inhabitant)} {fault}",
        ];
        // The array of faults is complete by now, so the scene can go. Doing it before the
        // assertion frees the scene even when the test fails.
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Someone with a single point counts both as standing and as a path of one place, so two who
    /// stand closer than 0.8 are found too, once from each side.
    /// </summary>
    [Theory]
    [InlineData(11)]
    [InlineData(12)]
    [InlineData(13)]
    public void PathsAvoidStandingCharacters(int sceneId)
    {
        string[] faults =
        [
            .. from standing in LivingIn(sceneId)
               from point in standing.Path
               where standing.Path.Length == 1 || point.ElementAtOrDefault(3) >= LongStaySeconds
               from walking in LivingIn(sceneId)
               where walking != standing
                   && LegsOf(walking).SelectMany(StepsOf)
                       .Any(step => new Vector2(step.X - point[0], step.Z - point[2]).Length() < MinPassingDistance)
               select $"{Name(walking)} runs into {Name(standing)} at {point[0]} {point[2]}",
        ];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>Whoever comes in must see the monsters, not the incense burner in front of the old temple.</summary>
    [Theory]
    [InlineData(501, "1003")]
    [InlineData(502, "1004")]
    public void NothingStandsBetweenATeamAndItsMonsters(int sceneId, string resource)
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked(resource));
        var tables = new TableSource(AuthoredTables.Content);
        // Teams enter here, and a straight line from this point to each guard and to the zone's
        // own place must be free.
        var start = tables.Get<SceneClientData>().Find(sceneId)!.bornPos;
        string[] faults =
        [
            .. from zone in _serverTables.Get<ZoneFoes>().GetAll()
               where tables.Get<SecretItemData>().Find(zone.Id)!.SceneID == sceneId
               from monster in zone.GuardPlaces().Select(static post => new Vector3(post.X, 0, post.Z))
                   .Append(new(zone.Place[0], zone.Place[1], zone.Place[2]))
               let fault = FaultOf((start, monster), scene)
               where fault != null
               select $"{zone.Id} {monster} {fault}",
        ];
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Fact]
    public void MonstersInDungeonsCanBeReached()
    {
        _ = new World();
        var scene = new GameScene().Read(AuthoredScenesTests.ReadPacked("1040"));
        // A straight line isn't asked for here: a monster may be behind corners, as long as its
        // cell can be walked to from this start. Only the patrol itself must then be a leg without
        // faults.
        var reached = AuthoredScenesTests.WalkFrom(scene, new(0, 0, -144));
        string[] faults =
        [
            .. from rule in _serverTables.Get<DungeonRules>().GetAll()
               from pack in rule.Stages.SelectMany(static stage => stage)
               from patrol in pack.Patrols()
               let position = new Vector3(patrol.At.X, 0, patrol.At.Z)
               let fault = !reached.Contains(AuthoredScenesTests.CellOf(position)) ? $"can't be reached at {position}"
                   : FaultOf((position, patrol.To is { } to ? new(to.X, 0, to.Z) : position), scene)
               where fault != null
               select $"{pack.Config} in {rule.Id} {fault}",
        ];
        scene.Destroy();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Returns null for a leg without faults. The checks run in order and the first that applies is
    /// reported, so a step into a wall isn't also called a fall.
    /// </summary>
    private static string? FaultOf((Vector3 From, Vector3 To) leg, GameScene scene)
    {
        // The height given with the position decides which floor is found where several lie above
        // each other.
        Vector3 OnFloor(Vector3 position) => position with { Y = scene.SampleHeight(position, out _, 1, interpolation: true) };
        var previous = OnFloor(leg.From);
        foreach (var sentPosition in StepsOf(leg))
        {
            // The height of the last step is used, not the one in the table, so the walk stays on
            // the floor it has reached. The last check then samples from the table's height as
            // well: if the walk is on a bridge at 4 and the table leads to the ground at 0,
            // someone who first sees the inhabitant there would see it on the wrong floor.
            var position = OnFloor(sentPosition with { Y = previous.Y });
            scene.SampleHeight(position, out int floor, 1, interpolation: false);
            string? fault = !scene.IsValidForWalk(previous, position, 1, 1, 1, out _, out _) ? "meets a wall"
                : scene.Underwater(position, floor) ? "stands in water"
                : Math.Abs(position.Y - previous.Y) > 0.5f ? "falls"
                : Math.Abs(OnFloor(sentPosition).Y - position.Y) > 0.5f ? "comes into view on another floor" : null;
            if (fault != null)
                return $"{fault} at {position:0.0}";
            // Heights are compared from step to step, so a slope may climb far in total while no
            // single step changes by more than 0.5.
            previous = position;
        }
        return null;
    }

    private static string Name(Inhabitant inhabitant) => $"{inhabitant.GetType().Name} {inhabitant.Id}";

    private static IEnumerable<(Vector3 From, Vector3 To)> LegsOf(Inhabitant inhabitant)
    {
        Vector3[] points = Array.ConvertAll(inhabitant.Path, point => new Vector3(point[0], point[1], point[2]));
        // Three points give two legs, and the way from the last point back to the first isn't
        // among them. A single point becomes a leg to itself, so that water and floor are checked
        // there too.
        return points.Length == 1 ? [(points[0], points[0])] : points.Zip(points.Skip(1));
    }

    private static IEnumerable<Vector3> StepsOf((Vector3 From, Vector3 To) leg)
    {
        // Rounding down makes steps a little longer than 0.1: a leg of 0.25 gets 2 steps of 0.125
        // and so 3 positions. At least one step is needed, or a leg without length would divide by
        // zero below.
        int steps = Math.Max(1, (int)(Vector3.Distance(leg.From, leg.To) / StepLength));
        return Enumerable.Range(0, steps + 1).Select(step => Vector3.Lerp(leg.From, leg.To, step / (float)steps));
    }

    /// <summary>Safe areas have no model.</summary>
    private IEnumerable<Inhabitant> LivingIn(int scene) =>
        _serverTables.Get<Townsfolk>().GetAll().Where(inhabitant => !inhabitant.Config.StartsWith("safe_"))
        .Concat<Inhabitant>(_serverTables.Get<Travellers>().GetAll())
        .Where(inhabitant => inhabitant.Scene == scene);
}
