using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Paths may follow waypoints that a designer has placed and linked. They are then searched leg by leg.</summary>
public sealed partial class MapPath
{
    /// <summary>
    /// A metre off the road costs this many times as much as a metre on it. <see cref="ObstructedCost"/> replaces this factor if something
    /// is in the way and no detour is known.
    /// </summary>
    private const float OffRoadCost = 1.4f;
    private const float ObstructedCost = 2.2f;

    /// <summary>A position this near to the line between two linked waypoints is on the road.</summary>
    private const float RoadHalfWidth = 4;

    /// <summary>The ends of the legs that are still to be searched, the next one on top.</summary>
    private readonly Stack<Vector3> _legs = [];
    private bool _isLeg;

    public List<CustomMapPoint> customPointList
    {
        get;
        set
        {
            field = value;
            if (value.Count > 0)
                BuildRegions();
        }
    } = [];

    /// <summary>Reads a scene's waypoints from their table.</summary>
    public void InitMatrix(int sceneId) =>
        customPointList = TemplateManager.GetTemplateData<CustomMapData>()?.Find(sceneId)?.PointList ?? [];

    /// <summary>
    /// Finds the cheapest route: from the start over waypoints to the end, or straight there. Walking off the road costs more, and so do
    /// detours around obstacles. The start and the end may also lie in the middle of a road.
    /// </summary>
    private void PlanLegs(Vector3 start, Vector3 end)
    {
        _avoidsWater = true;
        var (fromStart, toEnd) = (EstimateLengthsFrom(start), EstimateLengthsFrom(end));
        var costToPoint = customPointList.ToDictionary(
            static point => point, point => EstimateOffRoad(start, point.position, fromStart(point.position)));
        var costToEnd = customPointList.ToDictionary(
            static point => point, point => EstimateOffRoad(point.position, end, toEnd(point.position)));
        float straight = EstimateOffRoad(start, end, fromStart(end));
        foreach (var from in customPointList)
            foreach (var to in customPointList)
                if (from.weightDic.TryGetValue(to.Index.ToString(), out int weight))
                {
                    float? startShare = ShareOfRoad(from, to, start), endShare = ShareOfRoad(from, to, end);
                    costToPoint[to] = Math.Min(costToPoint[to], weight * (1 - startShare) ?? float.MaxValue);
                    costToEnd[from] = Math.Min(costToEnd[from], weight * endShare ?? float.MaxValue);
                    if (endShare - startShare is > 0 and var share)
                        straight = Math.Min(straight, weight * share);
                }

        var previous = new Dictionary<CustomMapPoint, CustomMapPoint?>();
        var open = new PriorityQueue<(CustomMapPoint? Point, CustomMapPoint? From), float>();
        open.Enqueue((null, null), straight);
        foreach (var point in customPointList)
            open.Enqueue((point, null), costToPoint[point]);

        _legs.Push(end);
        while (open.TryDequeue(out var step, out float cost))
        {
            if (step.Point is not { } current)
            {
                // The end is reached: follow the waypoints back to the start.
                for (var point = step.From; point is not null; point = previous[point])
                {
                    // A building may stand on the road.
                    if (!HasWall(point.position))
                        _legs.Push(point.position);
                }
                return;
            }
            if (!previous.TryAdd(current, step.From))
                continue;
            open.Enqueue((null, current), cost + costToEnd[current]);
            foreach (var next in customPointList)
                if (current.weightDic.TryGetValue(next.Index.ToString(), out int weight))
                    open.Enqueue((next, current), cost + weight);
        }
    }

    /// <summary>
    /// The part of the road between two waypoints that lies before a position on it; null if the position isn't on the road.
    /// </summary>
    private static float? ShareOfRoad(CustomMapPoint from, CustomMapPoint to, Vector3 position)
    {
        Vector3 road = (to.position - from.position) with { Y = 0 }, offset = (position - from.position) with { Y = 0 };
        float share = Vector3.Dot(offset, road) / road.LengthSquared();
        return share is > 0 and < 1 && Vector3.Distance(offset, road * share) < RoadHalfWidth ? share : null;
    }

    /// <param name="detour">The length of the path around obstacles, if known.</param>
    private float EstimateOffRoad(Vector3 from, Vector3 to, float? detour)
    {
        float distance = GameScene.FlatDistance(from, to);
        return HasStraightPath(from, to) ? distance * OffRoadCost
            : detour is { } length ? Math.Max(distance, length) * OffRoadCost
            : distance * ObstructedCost;
    }
}
