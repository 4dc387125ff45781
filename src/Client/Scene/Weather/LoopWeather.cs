using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>
/// Four planes of falling snow before the camera, which slide past as the player's role moves. A plane that leaves the view on one side
/// comes back on the other.
/// </summary>
public sealed class LoopWeather : Component
{
    private const string PlaneName = "snow_plan_";

    /// <summary>Distance of the planes in x and y.</summary>
    public Vector2 weight;

    // In spite of their names, the first is the speed along x, and the second along y.
    public float verticalSpeed = 0.02f;
    public float horizontalSpeed = 0.03f;

    private static Node? s_target;

    private readonly List<Node> _planes = [];
    private Camera? _camera;
    private Vector2? _lastPosition;
    private Vector2 _scroll;

    /// <summary>Sets the node whose movement slides the planes: the player's role.</summary>
    public static void SetTarget(Node? target) => s_target = target;

    protected override void OnFirstFrame()
    {
        while (_planes.Count < 4 && Node.Find(PlaneName + _planes.Count) is { } plane)
            _planes.Add(plane);
        PlacePlanes();
    }

    protected override void OnFixedStep()
    {
        if (_camera == null)
            _camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (_camera == null || s_target == null)
            return;
        var viewPosition = Vector3.Transform(s_target.Position, Quaternion.Inverse(_camera.Node.Rotation));
        var position = new Vector2(viewPosition.X, viewPosition.Y);
        if (_lastPosition is { } previous && position != previous)
        {
            // Snow doesn't rise when the role goes down.
            _scroll += new Vector2((position.X - previous.X) * verticalSpeed, Math.Max(0, position.Y - previous.Y) * horizontalSpeed);
            PlacePlanes();
        }
        _lastPosition = position;
    }

    private void PlacePlanes()
    {
        for (int i = 0; i < _planes.Count; i++)
        {
            float x = Wrap(i % 2 * weight.X - _scroll.X, weight.X), y = Wrap(i / 2 * weight.Y + _scroll.Y, weight.Y);
            _planes[i].LocalPosition = new(x, -y, 0);
        }
    }

    /// <summary>Wraps a coordinate to the length of two planes, beginning half a plane before the first.</summary>
    private static float Wrap(float value, float size) =>
        size <= 0 ? value : value - 2 * size * MathF.Floor((value + size / 2) / (2 * size));
}
