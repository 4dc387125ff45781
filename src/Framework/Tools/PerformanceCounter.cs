using System.Diagnostics;

namespace Orrin.Framework.Tools;

/// <summary>A stopwatch in ticks of 100 nanoseconds.</summary>
public class PerformanceCounter
{
    private readonly Stopwatch m_watcher = new();

    public long ElapsedTicks => m_watcher.Elapsed.Ticks;

    public void Start() => m_watcher.Start();

    public void Stop() => m_watcher.Stop();

    /// <summary>Answers the ticks so far, and goes back to zero, stopped.</summary>
    public long Reset()
    {
        long ticks = ElapsedTicks;
        m_watcher.Reset();
        return ticks;
    }
}
