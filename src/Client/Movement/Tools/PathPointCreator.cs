using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement.Tools;

/// <summary>Collects the points of a path on the ground, and logs them as lines of XML.</summary>
public sealed class PathPointCreator : Component
{
    public readonly List<PathPointBehavior> points = [];

    public string PathName => Node.Name;

    public int PointNum => points.Count;

    /// <summary>Adds a point where the creator is.</summary>
    public PathPointBehavior CreateNewPoint()
    {
        var point = new Node("Step", Node).AddComponent<PathPointBehavior>();
        point.Init(this);
        points.Add(point);
        return point;
    }

    public void DeletePoint(PathPointBehavior point)
    {
        if (points.Remove(point))
            point.Ins.Destroy();
    }

    public void OutPut()
    {
        if (points.Count > 0)
            LogSystem.Log(
                string.Concat(points.Select(point => FormattableString.Invariant($"<Step x=\"{point.Pos.X}\" z=\"{point.Pos.Z}\"/> \n"))));
    }
}

/// <summary>A point of the path, kept on the ground.</summary>
public sealed class PathPointBehavior : Component
{
    private PathPointCreator? _creator;

    public Vector3 Pos => Node.Position;

    public Node Ins => Node;

    public void Init(PathPointCreator creator) => _creator = creator;

    protected override void OnFrame()
    {
        if (_creator != null && GameScene.mainScene is { } scene)
            Node.Position = Pos with { Y = scene.SampleHeight(Pos, interpolation: true) };
    }

    protected override void OnDestroyed() => _creator.OrNull()?.DeletePoint(this);
}
