using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>A long way may lead over points that a designer has set and joined; only the legs between them are searched.</summary>
public sealed partial class MapPath
{
    /// <summary>Where the legs end that are still to be searched, the next on top.</summary>
    private readonly Stack<Vector3> _legs = [];
    private bool _isLeg;

    public List<CustomMapPoint> customPointList { get; set; } = [];

    /// <summary>Takes the points of the current scene from their table.</summary>
    public void InitMatrix()
    {
        if (int.TryParse(GameSceneManager.mstrSceneID, out int id) && TemplateManager.GetTemplateData<CustomMapData>()?.GetTemplate(id) is { } row)
            customPointList = row.PointList;
    }

    private void PlanLegs(Vector3 start, Vector3 end)
    {
        var (first, last) = (NearestPoint(start), NearestPoint(end));
        if (first is null || first == last)
            return;
        var before = CheapestWaysFrom(first);
        _legs.Push(end);
        for (var point = last; point != first; point = before.GetValueOrDefault(point, first))
            _legs.Push(point!.position);
        _legs.Push(first.position);
    }

    private CustomMapPoint? NearestPoint(Vector3 place) => customPointList.MinBy(point => GameScene.FlatDistance(point.position, place));

    /// <summary>For each point that can be reached, the one before it.</summary>
    private Dictionary<CustomMapPoint, CustomMapPoint> CheapestWaysFrom(CustomMapPoint source)
    {
        var before = new Dictionary<CustomMapPoint, CustomMapPoint>();
        var open = new PriorityQueue<(CustomMapPoint Point, CustomMapPoint From), int>([((source, source), 0)]);
        while (open.TryDequeue(out var step, out int cost))
        {
            if (!before.TryAdd(step.Point, step.From))
                continue;
            foreach (var next in customPointList)
                if (step.Point.weightDic.TryGetValue(next.Index.ToString(), out int weight))
                    open.Enqueue((next, step.Point), cost + weight);
        }
        return before;
    }
}
