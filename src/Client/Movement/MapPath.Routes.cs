using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>A long way may lead over points that a designer has set and joined; only the legs between them are searched.</summary>
public sealed partial class MapPath
{
    /// <summary>A metre off the points counts as so many on them; more if something is in the way.</summary>
    private const float Rough = 1.4f;
    private const float Obstructed = 2.2f;

    /// <summary>Where the legs end that are still to be searched, the next on top.</summary>
    private readonly Stack<Vector3> _legs = [];
    private bool _isLeg;

    public List<CustomMapPoint> customPointList { get; set; } = [];

    /// <summary>Takes the points of a scene from their table.</summary>
    public void InitMatrix(int sceneId) =>
        customPointList = TemplateManager.GetTemplateData<CustomMapData>()?.Find(sceneId)?.PointList ?? [];

    /// <summary>
    /// The legs of the easiest way: from the start over points to the end, or straight there. Off the points the going is harder, and
    /// harder still where something stands in the way.
    /// </summary>
    private void PlanLegs(Vector3 start, Vector3 end)
    {
        _avoidsWater = true;
        var ahead = customPointList.ToDictionary(static point => point, point => OffRoad(point.position, end));
        var before = new Dictionary<CustomMapPoint, CustomMapPoint?>();
        var open = new PriorityQueue<(CustomMapPoint? Point, CustomMapPoint? From), float>();
        open.Enqueue((null, null), OffRoad(start, end));
        foreach (var point in customPointList)
            open.Enqueue((point, null), OffRoad(start, point.position));

        _legs.Push(end);
        while (open.TryDequeue(out var step, out float cost))
        {
            if (step.Point is not { } here)
            {
                // The end: back over the points by which one came.
                for (var point = step.From; point is not null; point = before[point])
                    _legs.Push(point.position);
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

    private float OffRoad(Vector3 from, Vector3 to) => GameScene.FlatDistance(from, to) * (IsInReach(from, to) ? Rough : Obstructed);
}
