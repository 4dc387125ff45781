using System.Diagnostics;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

/// <summary>A game without a display, in which benchmarks open a stage and measure its frames.</summary>
internal sealed class BenchmarkGame : IDisposable
{
    public const double FrameSeconds = 1 / 60.0;

    private static readonly TimeSpan s_timeout = TimeSpan.FromMinutes(2);

    /// <param name="options">By default the graphics card's work is left out.</param>
    public BenchmarkGame(WindowOptions? options = null)
    {
        Window = new(options ?? new("benchmark") { Width = 1920, Height = 1080, IsOffscreen = true, SkipsDrawing = true });
        World = new() { Bundles = { WaitsForWorkers = true } };
        Painter = new(Window, World);
    }

    public GameWindow Window { get; }

    public World World { get; }

    public Painter Painter { get; }

    public void Dispose()
    {
        Stage.Close(World);
        Painter.Dispose();
        Window.Dispose();
    }

    public void Step()
    {
        World.Step(FrameSeconds);
        // The picture quality limits the frame rate, which would hide the cost of a frame.
        Screen.TargetFrameRate = 0;
        Window.Present();
    }

    public void Step(int frames)
    {
        for (int i = 0; i < frames; i++)
            Step();
    }

    public void StepUntil(Func<bool> condition)
    {
        var stopwatch = Stopwatch.StartNew();
        do
        {
            if (stopwatch.Elapsed > s_timeout)
                throw new TimeoutException("the stage never opened; the log says why");
            Step();
        }
        while (!condition());
    }

    /// <summary>Runs an action for a number of frames, and measures it.</summary>
    /// <returns>The milliseconds of each frame in ascending order, and the average bytes that this thread allocates in a frame.</returns>
    public static (double[] Times, long Bytes) Measure(int frames, Action<int> run)
    {
        double[] times = new double[frames];
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            run(i);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / frames;
        Array.Sort(times);
        return (times, bytes);
    }
}
