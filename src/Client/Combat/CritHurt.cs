using System.Numerics;
using Orrin.Framework;

namespace Orrin.Client.Combat;

/// <summary>Shows the number of a critical hit for a moment. Not used.</summary>
public sealed class CritHurt : Component
{
    private const float LifetimeSeconds = 1.1f;
    private const float FinalScale = 0.5f;

    private Vector3 _target;
    private Vector3 _driftTarget;
    private OnFinished? _onFinished;
    private float _remainingSeconds = LifetimeSeconds;

    /// <summary>Called at the end, instead of destroying the number.</summary>
    public delegate void OnFinished(CritHurt number);

    /// <summary>Whether the number moves sideways. <see cref="StartFn"/> clears it.</summary>
    [NotStored]
    public bool Second { get; set; }

    public static CritHurt Begin(Node number, OnFinished? finished)
    {
        var hurt = number.GetOrAddComponent<CritHurt>();
        (hurt._target, hurt._onFinished) = (number.LocalPosition, finished);
        hurt.StartFn();
        return hurt;
    }

    /// <summary>Also restarts a number from the pool.</summary>
    public void StartFn()
    {
        (Second, _remainingSeconds) = (false, LifetimeSeconds);
        (Node.LocalPosition, Node.LocalScale) = (_target, Vector3.Zero);
        _driftTarget = _target
            + new Vector3(Random.Shared.Next(-100, -50), 70 + Random.Shared.Next(0, 50) - Random.Shared.Next(50, 101), 0);
    }

    /// <summary>Called when the animation has enlarged it.</summary>
    public void TweenFinished1() => Node.LocalScale = new(FinalScale, FinalScale, 0);

    protected override void OnFrame()
    {
        float seconds = (float)World.Clock.FrameTime;
        _remainingSeconds -= seconds;
        if (_remainingSeconds > 0)
        {
            if (Second)
                Node.LocalPosition = Vector3.Lerp(Node.LocalPosition, _driftTarget, seconds);
            return;
        }

        if (_onFinished == null)
            Node.Destroy();
        else
            _onFinished(this);
    }
}
