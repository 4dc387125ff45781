using System.Diagnostics;

namespace Orrin.Framework.Tools;

/// <summary>A stopwatch in ticks of 100 nanoseconds.</summary>
public class PerformanceCounter
{
    private readonly Stopwatch _watcher = new();

    public long ElapsedTicks => _watcher.Elapsed.Ticks;

    public void Start() => _watcher.Start();

    public void Stop() => _watcher.Stop();

    /// <summary>Stops, resets to zero, and returns the elapsed ticks.</summary>
    public long Reset()
    {
        long ticks = ElapsedTicks;
        _watcher.Reset();
        return ticks;
    }
}
