using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>Moves an effect along a Bézier curve to a target that may move, and ends it there.</summary>
public sealed class BezierMove : Component
{
    private const float ArrivalRange = 1;
    private const float LostRange = 1000;

    private Vector3 _start;
    private Vector3 _controlPoint;
    private float _progress;

    public Node? end { get; set; }

    /// <summary>The maximum duration of the flight in seconds.</summary>
    public float time { get; set; } = 1;

    /// <summary>Called on arrival.</summary>
    public Action? callBack { get; set; }

    /// <summary>Starts a new flight. Set its <see cref="end"/> afterwards, or the effect ends in the next frame.</summary>
    public void Begin(Vector3 start, Vector3 controlPoint)
    {
        (_start, _controlPoint, _progress) = (start, controlPoint, 0);
        (end, callBack, Enabled) = (null, null, true);
    }

    protected override void OnFrame()
    {
        if (end == null || !end.ActiveInTree)
        {
            Finish();
            return;
        }

        _progress = Math.Min(_progress + (float)World.Clock.FrameTime / time, 1);
        float remaining = 1 - _progress;
        _start = remaining * remaining * _start + 2 * _progress * remaining * _controlPoint + _progress * _progress * end.Position;
        Node.Position = _start;
        float distance = Vector3.Distance(_start, end.Position);
        if (distance < ArrivalRange)
        {
            Node.Position = end.Position;
            callBack?.Invoke();
        }

        if (distance is < ArrivalRange or > LostRange)
            Finish();
    }

    private void Finish()
    {
        Enabled = false;
        EffectControl.DestroyEffect(Node);
    }
}
