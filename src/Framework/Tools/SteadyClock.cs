namespace Orrin.Framework.Tools;

/// <summary>A monotonic clock, independent of the device's date and time.</summary>
public static class SteadyClock
{
    /// <summary>The time source. Tests replace it.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    /// <summary>The time since an arbitrary moment in the past.</summary>
    public static TimeSpan Now => Source.GetElapsedTime(0);

    public static long Milliseconds => (long)Now.TotalMilliseconds;

    public static long Seconds => Milliseconds / 1000;
}
