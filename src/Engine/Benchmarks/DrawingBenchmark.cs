using System.Diagnostics;
using System.Linq;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Benchmarks;

/// <summary>
/// Compares the engine with plain OpenGL calls that draw the same reference scene. The graphics card's own work is left out if the driver
/// can skip it.
/// </summary>
public static class DrawingBenchmark
{
    private const int Frames = 400;

    /// <summary>Both sides are measured several times, and the best times count, since the machine has slow moments.</summary>
    private const int Rounds = 3;

    /// <summary>The runtime optimises code only after it has run for a while.</summary>
    private static readonly TimeSpan s_warmUp = TimeSpan.FromSeconds(0.5);

    /// <summary>Measures both sides, each in its own window, and returns the lines of the report.</summary>
    public static IEnumerable<string> Run()
    {
        KeepAllocatedMemory();
        var scene = new ReferenceScene();
        var options = new WindowOptions("benchmark") { IsOffscreen = true, SkipsDrawing = true };
        Dictionary<string, Result> bareResults = [], engineResults = [];
        for (int round = 0; round < Rounds; round++)
        {
            using (var window = new GameWindow(options))
                KeepBest(bareResults, Measure(window, new BareSide(window.OpenGL, scene)));
            using (var window = new GameWindow(options))
                KeepBest(engineResults, Measure(window, new EngineSide(window, scene)));
        }

        yield return $"{"a frame of",-12} {"engine",10} {"bare calls",11} {"times",6} {"draw calls",14} {"allocated",10}";
        foreach (var (name, engine) in engineResults)
            yield return $"{name,-12} {engine.Microseconds,7:F0} µs {bareResults[name].Microseconds,8:F0} µs {engine.Microseconds / bareResults[name].Microseconds,6:F1} "
                + $"{engine.Calls,6} / {bareResults[name].Calls,-5} {engine.Bytes,8} B";
    }

    private static void KeepBest(Dictionary<string, Result> best, Dictionary<string, Result> round)
    {
        foreach (var (name, result) in round)
            if (!best.TryGetValue(name, out var known) || result.Microseconds < known.Microseconds)
                best[name] = result;
    }

    /// <summary>
    /// Prevents Mesa's driver that skips drawing from returning the memory of buffers to the system, which would slow down both sides.
    /// </summary>
    private static void KeepAllocatedMemory()
    {
        const int trimThreshold = -1, mapThreshold = -3, large = 1 << 30;
        if (!OperatingSystem.IsLinux())
            return;
        _ = SetAllocator(trimThreshold, large);
        _ = SetAllocator(mapThreshold, large);
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    private static extern int SetAllocator(int option, int value);

    private static Dictionary<string, Result> Measure(GameWindow window, IBenchmarkSide side)
    {
        using var _ = side;
        var parts = Enum.GetValues<ScenePart>();
        var results = new Dictionary<string, Result>();
        foreach (var only in parts)
        {
            foreach (var part in parts)
                side.Show(part, part == only);
            results[only.ToString()] = Measure(window, side.DrawFrame) with { Calls = side.CallCount };
        }

        foreach (var part in parts)
            side.Show(part, true);
        results["Everything"] = Measure(window, side.DrawFrame) with { Calls = side.CallCount };
        return results;
    }

    private static Result Measure(GameWindow window, Action<float> drawFrame)
    {
        var times = new double[Frames];
        var clock = Stopwatch.StartNew();
        while (clock.Elapsed < s_warmUp)
        {
            drawFrame((float)clock.Elapsed.TotalSeconds);
            window.Present();
        }

        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int frame = 0; frame < Frames; frame++)
        {
            long start = Stopwatch.GetTimestamp();
            drawFrame(frame / 60f);
            times[frame] = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
            window.Present();
        }

        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / Frames;
        // The 10th percentile, since other programs slow some frames down.
        return new(times.Order().ElementAt(Frames / 10), 0, bytes);
    }

    private readonly record struct Result(double Microseconds, int Calls, long Bytes);
}
