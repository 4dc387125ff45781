using System.Numerics;

namespace Orrin.Client.Scene.Stages;

/// <summary>Carries its node along a way and back again, over the scene's ground and bridges.</summary>
internal sealed class Stroller : Component
{
    private const float TurnSpeed = 3;

    private Vector2[] _way = [];
    private float _speed;
    private Action? _walking;
    private int _next = 1;
    private int _direction = 1;

    /// <param name="way">Two points or more, x and z.</param>
    /// <param name="walking">Called each frame: a body may get its model at any time.</param>
    public void Begin(Vector2[] way, float speed, Action? walking = null)
    {
        (_way, _speed, _walking) = (way, speed, walking);
        Node.Rotation = Facing(way[1] - way[0]);
        var start = new Vector3(way[0].X, 1000, way[0].Y);
        Node.Position = OnFloor(start);
    }

    protected override void OnFrame()
    {
        float seconds = (float)World.Clock.FrameTime;
        var ahead = _way[_next] - new Vector2(Node.Position.X, Node.Position.Z);
        if (ahead.Length() <= _speed * seconds)
        {
            _direction = _next == 0 ? 1 : _next == _way.Length - 1 ? -1 : _direction;
            _next += _direction;
            return;
        }
        var step = Vector2.Normalize(ahead) * _speed * seconds;
        Node.Position = OnFloor(Node.Position + new Vector3(step.X, 0, step.Y));
        Node.Rotation = Quaternion.Slerp(Node.Rotation, Facing(ahead), Math.Min(1, TurnSpeed * seconds));
        _walking?.Invoke();
    }

    private static Quaternion Facing(Vector2 way) => Quaternion.CreateFromYawPitchRoll(MathF.Atan2(way.X, way.Y), 0, 0);

    private static Vector3 OnFloor(Vector3 place) =>
        GameScene.mainScene is { } scene
            ? place with { Y = scene.SampleHeight(place, out _, canMoveHeight: 1, interpolation: true) }
            : place;
}
