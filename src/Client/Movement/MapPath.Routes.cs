using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>A long way may lead over points that a designer has set and joined; only the legs between them are searched.</summary>
public sealed partial class MapPath
{
    /// <summary>A metre off the points counts as so many on them; more if something is in the way and none around it is known.</summary>
    private const float Rough = 1.4f;
    private const float Obstructed = 2.2f;

    /// <summary>Whoever is so near the line between two joined points is on the road.</summary>
    private const float RoadSide = 4;

    /// <summary>Where the legs end that are still to be searched, the next on top.</summary>
    private readonly Stack<Vector3> _legs = [];
    private bool _isLeg;

    public List<CustomMapPoint> customPointList
    {
        get;
        set
        {
            field = value;
            if (value.Count > 0)
                CutPatches();
        }
    } = [];

    /// <summary>Takes the points of a scene from their table.</summary>
    public void InitMatrix(int sceneId) =>
        customPointList = TemplateManager.GetTemplateData<CustomMapData>()?.Find(sceneId)?.PointList ?? [];

    /// <summary>
    /// The legs of the easiest way: from the start over points to the end, or straight there. Off the points the going is harder, and
    /// whatever stands in the way must be gone around. Whoever sets out in the middle of a road goes on along it.
    /// </summary>
    private void PlanLegs(Vector3 start, Vector3 end)
    {
        _avoidsWater = true;
        var (fromStart, toEnd) = (MeasureFrom(start), MeasureFrom(end));
        var onto = customPointList.ToDictionary(static point => point, point => OffRoad(start, point.position, fromStart(point.position)));
        var ahead = customPointList.ToDictionary(static point => point, point => OffRoad(point.position, end, toEnd(point.position)));
        float straight = OffRoad(start, end, fromStart(end));
        foreach (var from in customPointList)
            foreach (var to in customPointList)
                if (from.weightDic.TryGetValue(to.Index.ToString(), out int weight))
                {
                    float? begun = PartOf(from, to, start), done = PartOf(from, to, end);
                    onto[to] = Math.Min(onto[to], weight * (1 - begun) ?? float.MaxValue);
                    ahead[from] = Math.Min(ahead[from], weight * done ?? float.MaxValue);
                    if (done - begun is > 0 and var part)
                        straight = Math.Min(straight, weight * part);
                }

        var before = new Dictionary<CustomMapPoint, CustomMapPoint?>();
        var open = new PriorityQueue<(CustomMapPoint? Point, CustomMapPoint? From), float>();
        open.Enqueue((null, null), straight);
        foreach (var point in customPointList)
            open.Enqueue((point, null), onto[point]);

        _legs.Push(end);
        while (open.TryDequeue(out var step, out float cost))
        {
            if (step.Point is not { } here)
            {
                // The end: back over the points by which one came.
                for (var point = step.From; point is not null; point = before[point])
                {
                    // A building may stand on the road.
                    if (!IsShut(point.position))
                        _legs.Push(point.position);
                }
                return;
            }
            if (!before.TryAdd(here, step.From))
                continue;
            open.Enqueue((null, here), cost + ahead[here]);
            foreach (var next in customPointList)
                if (here.weightDic.TryGetValue(next.Index.ToString(), out int weight))
                    open.Enqueue((next, here), cost + weight);
        }
    }

    /// <summary>How much of the road between two points lies behind a place on it; null for one that isn't.</summary>
    private static float? PartOf(CustomMapPoint from, CustomMapPoint to, Vector3 place)
    {
        Vector3 road = (to.position - from.position) with { Y = 0 }, way = (place - from.position) with { Y = 0 };
        float part = Vector3.Dot(way, road) / road.LengthSquared();
        return part is > 0 and < 1 && Vector3.Distance(way, road * part) < RoadSide ? part : null;
    }

    /// <param name="around">How long the way is if one can't go straight, as far as that is known.</param>
    private float OffRoad(Vector3 from, Vector3 to, float? around)
    {
        float flat = GameScene.FlatDistance(from, to);
        return IsInReach(from, to) ? flat * Rough : around is { } length ? Math.Max(flat, length) * Rough : flat * Obstructed;
    }
}
