using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>
/// Points that an author sets on the ground as the ends of a slope. Each one may be shown as a ball, and moving the ball moves the point.
/// </summary>
public sealed class SamplerPoint
{
    private static SamplerPoint? s_instance;

    private readonly List<Vector3> _points = [];
    private readonly List<Node> _balls = [];

    private SamplerPoint()
    {
    }

    /// <summary>Whether new points are accepted.</summary>
    public bool enableSamplePoint { get; set; }

    /// <summary>Whether the balls are shown.</summary>
    public bool viewPoint { get; set; } = true;

    public int Count => _points.Count;

    public static SamplerPoint getIns() => s_instance ??= new();

    public Vector3 GetPointAt(int index) => _points[index];

    /// <summary>A point's ball, or null.</summary>
    public Node? GetPointViewAt(int index) => index < _balls.Count ? _balls[index] : null;

    public void AppendPoint(Vector3 point)
    {
        if (enableSamplePoint)
            _points.Add(point);
    }

    public void RemovePoint(Vector3 point)
    {
        int index = _points.IndexOf(point);
        if (index < 0)
            return;
        HidePoint();
        _points.RemoveAt(index);
    }

    public void ClearPoint()
    {
        HidePoint();
        _points.Clear();
    }

    /// <summary>Call it once a frame while the tool is in use.</summary>
    public void Update()
    {
        if (!viewPoint)
            HidePoint();
        while (viewPoint && _balls.Count < _points.Count)
            _balls.Add(MakeBall(_points[_balls.Count]));
        for (int i = 0; i < _balls.Count; i++)
            if (_balls[i] != null)
                _points[i] = _balls[i].Position;
    }

    private void HidePoint()
    {
        _balls.ForEach(static ball => ball.OrNull()?.DestroyNow());
        _balls.Clear();
    }

    private Node MakeBall(Vector3 position)
    {
        var ball = new Node($"SamperPoint{_balls.Count}") { Position = position }.AddComponent<MeshRenderer>();
        var random = Random.Shared;
        (ball.Mesh, ball.Material) = (MeshShapes.Sphere,
            new Material("Vururodidi/Diffuse") { Color = new(random.NextSingle(), random.NextSingle(), random.NextSingle()) });
        return ball.Node;
    }
}
