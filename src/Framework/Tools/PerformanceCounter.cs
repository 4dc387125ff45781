using System.Diagnostics;

namespace Orrin.Framework.Tools;

/// <summary>A stopwatch in ticks of 100 nanoseconds.</summary>
public class PerformanceCounter
{
    private readonly Stopwatch _watcher = new();

    public long ElapsedTicks => _watcher.Elapsed.Ticks;

    public void Start() => _watcher.Start();

    public void Stop() => _watcher.Stop();

    /// <summary>Answers the ticks so far, and goes back to zero, stopped.</summary>
    public long Reset()
    {
        long ticks = ElapsedTicks;
        _watcher.Reset();
        return ticks;
    }
}
