using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>
/// Four planes of falling snow that hang before the camera and slide by as the player's role moves. The one that falls behind goes to the
/// front, so they never end.
/// </summary>
public sealed class LoopWeather : Component
{
    private const string PlaneName = "snow_plan_";

    /// <summary>Distance of the planes in x and y.</summary>
    public Vector2 weight;
    public float verticalSpeed = 0.02f;
    public float horizontalSpeed = 0.03f;

    private static Node? s_target;

    private readonly List<Node> _planes = [];
    private Camera? _camera;
    private Vector2? _last;
    private Vector2 _scroll;

    /// <summary>Sets whose movement counts: the player's role.</summary>
    public static void SetTarget(Node? target) => s_target = target;

    protected override void OnFirstFrame()
    {
        while (_planes.Count < 4 && Node.Find(PlaneName + _planes.Count) is { } plane)
            _planes.Add(plane);
        Place();
    }

    protected override void OnFixedStep()
    {
        if (_camera == null)
            _camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (_camera == null || s_target == null)
            return;
        var place = Vector3.Transform(s_target.Position, Quaternion.Inverse(_camera.Node.Rotation));
        var now = new Vector2(place.X, place.Y);
        if (_last is { } last && now != last)
        {
            // Snow doesn't rise when the role goes down.
            _scroll += new Vector2((now.X - last.X) * verticalSpeed, Math.Max(0, now.Y - last.Y) * horizontalSpeed);
            Place();
        }
        _last = now;
    }

    private void Place()
    {
        for (int i = 0; i < _planes.Count; i++)
        {
            float x = Wrap(i % 2 * weight.X - _scroll.X, weight.X), y = Wrap(i / 2 * weight.Y + _scroll.Y, weight.Y);
            _planes[i].LocalPosition = new(x, -y, 0);
        }
    }

    /// <summary>Keeps a place within two planes, half of one before the first.</summary>
    private static float Wrap(float place, float size) =>
        size <= 0 ? place : place - 2 * size * MathF.Floor((place + size / 2) / (2 * size));
}
