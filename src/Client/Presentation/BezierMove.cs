using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>Flies an effect along a curve to something that may move away, and ends it there.</summary>
public sealed class BezierMove : Component
{
    private const float ArrivalRange = 1;
    private const float LostRange = 1000;

    private Vector3 _start;
    private Vector3 _middle;
    private float _bezierTime;

    public Node? end { get; set; }

    /// <summary>Seconds of the flight.</summary>
    public float time { get; set; } = 1;

    /// <summary>On arrival.</summary>
    public Action? callBack { get; set; }

    /// <summary>Starts anew; without an <see cref="end"/> the effect ends in the next frame.</summary>
    public void Begin(Vector3 from, Vector3 over)
    {
        (_start, _middle, _bezierTime) = (from, over, 0);
        (end, callBack, Enabled) = (null, null, true);
    }

    protected override void OnFrame()
    {
        if (end == null || !end.ActiveInTree)
        {
            Finish();
            return;
        }

        _bezierTime += (float)World.Clock.FrameTime / time;
        float left = 1 - _bezierTime;
        _start = left * left * _start + 2 * _bezierTime * left * _middle + _bezierTime * _bezierTime * end.Position;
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
