namespace Orrin.Framework.Tools;

/// <summary>
/// Time that only runs forward, whatever happens to the device's clock. Connections stamp and measure silence with it, and the
/// local server goes by it.
/// </summary>
public static class SteadyClock
{
    /// <summary>
    /// The device's clocks. Tests whose games run faster than the real time, or slower, bring a time that passes with the game.
    /// </summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    /// <summary>Since some moment in the past.</summary>
    public static TimeSpan Now => Source.GetElapsedTime(0);

    public static long Milliseconds => (long)Now.TotalMilliseconds;

    /// <summary>Whole seconds of <see cref="Milliseconds"/>.</summary>
    public static long Seconds => Milliseconds / 1000;
}
