namespace Orrin.Engine;

/// <summary>The times of a world, in seconds. They move only when the world steps.</summary>
public sealed class Clock
{
    /// <summary>Length of a fixed step in game time.</summary>
    public const double StepLength = 0.02;

    /// <summary>Game seconds in a real second: 0 stands still, 0.3 is slow motion.</summary>
    public double Scale { get; set; } = 1;

    /// <summary>Game time since the start.</summary>
    public double Time { get; private set; }

    /// <summary>Game time that the running frame takes.</summary>
    public double FrameTime { get; private set; }

    /// <summary>Time since the start, whatever the scale.</summary>
    public double RealTime { get; private set; }

    /// <summary>Real time that the running frame takes.</summary>
    public double RealFrameTime { get; private set; }

    public long FrameCount { get; private set; }

    internal void Advance(double seconds)
    {
        FrameCount++;
        RealFrameTime = seconds;
        RealTime += seconds;
        FrameTime = seconds * Math.Max(0, Scale);
        Time += FrameTime;
    }
}
