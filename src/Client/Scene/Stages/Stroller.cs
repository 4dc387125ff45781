using System.Numerics;

namespace Orrin.Client.Scene.Stages;

/// <summary>Moves its node along a path and back, over the scene's ground and bridges.</summary>
internal sealed class Stroller : Component
{
    private const float TurnRate = 3;

    private Vector2[] _path = [];
    private float _speed;
    private Action? _onStep;
    private int _nextPoint = 1;
    private int _direction = 1;

    /// <param name="path">Two points or more, x and z.</param>
    /// <param name="onStep">Called again and again during the walk, since the model may be loaded later than the walk begins.</param>
    public void Begin(Vector2[] path, float speed, Action? onStep = null)
    {
        (_path, _speed, _onStep) = (path, speed, onStep);
        Node.Rotation = Facing(path[1] - path[0]);
        var start = new Vector3(path[0].X, 1000, path[0].Y);
        Node.Position = OnFloor(start);
    }

    protected override void OnFrame()
    {
        float seconds = (float)World.Clock.FrameTime;
        var ahead = _path[_nextPoint] - new Vector2(Node.Position.X, Node.Position.Z);
        if (ahead.Length() <= _speed * seconds)
        {
            _direction = _nextPoint == 0 ? 1 : _nextPoint == _path.Length - 1 ? -1 : _direction;
            _nextPoint += _direction;
            return;
        }
        var step = Vector2.Normalize(ahead) * _speed * seconds;
        Node.Position = OnFloor(Node.Position + new Vector3(step.X, 0, step.Y));
        Node.Rotation = Quaternion.Slerp(Node.Rotation, Facing(ahead), Math.Min(1, TurnRate * seconds));
        _onStep?.Invoke();
    }

    private static Quaternion Facing(Vector2 direction) => Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Y), 0, 0);

    private static Vector3 OnFloor(Vector3 position) =>
        GameScene.mainScene is { } scene
            ? position with { Y = scene.SampleHeight(position, out _, canMoveHeight: 1, interpolation: true) }
            : position;
}
