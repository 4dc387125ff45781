namespace Orrin.Engine;

/// <summary>The times of a world, in seconds. They move only when the world steps.</summary>
public sealed class Clock
{
    /// <summary>Length of a fixed step in game time.</summary>
    public const double StepLength = 0.02;

    /// <summary>The speed of game time: 0 stops it, 0.3 is slow motion. <see cref="SlowFor"/> slows it down further.</summary>
    public double Scale { get; set; } = 1;

    private double _slowScale = 1;
    private double _slowEnd;

    /// <summary>Game time since the start.</summary>
    public double Time { get; private set; }

    /// <summary>Game time that the running frame takes.</summary>
    public double FrameTime { get; private set; }

    /// <summary>Time since the start, whatever the scale.</summary>
    public double RealTime { get; private set; }

    /// <summary>Real time that the running frame takes.</summary>
    public double RealFrameTime { get; private set; }

    public long FrameCount { get; private set; }

    /// <summary>Slows the game down for some time. This ends by itself, even if the caller no longer exists.</summary>
    /// <param name="seconds">In real time.</param>
    public void SlowFor(double seconds, double scale) => (_slowScale, _slowEnd) = (scale, RealTime + seconds);

    internal void Advance(double seconds)
    {
        FrameCount++;
        RealFrameTime = seconds;
        RealTime += seconds;
        FrameTime = seconds * Math.Max(0, Scale) * (RealTime < _slowEnd ? _slowScale : 1);
        Time += FrameTime;
    }
}
