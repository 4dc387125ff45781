namespace Orrin.Framework.Tools;

/// <summary>Time that only runs forward, whatever happens to the device's clock. Connections stamp and measure silence with it.</summary>
public static class SteadyClock
{
    public static long Milliseconds => Environment.TickCount64;

    /// <summary>Whole seconds of <see cref="Milliseconds"/>.</summary>
    public static long Seconds => Milliseconds / 1000;
}
