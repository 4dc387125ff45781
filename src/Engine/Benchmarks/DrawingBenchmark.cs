using System.Diagnostics;
using System.Linq;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Benchmarks;

/// <summary>
/// What our layer costs: the reference scene drawn by the engine beside the bare calls that draw the same. The graphics card's own work is
/// left out where the driver can do that.
/// </summary>
public static class DrawingBenchmark
{
    private const int Frames = 400;

    /// <summary>The sides take turns, so that a slow moment of the machine doesn't count against one of them.</summary>
    private const int Rounds = 3;

    /// <summary>The runtime makes code fast only after it has run for a while.</summary>
    private static readonly TimeSpan s_warmUp = TimeSpan.FromSeconds(0.5);

    /// <summary>Measures both sides, each in a window of its own, and returns the lines to show.</summary>
    public static IEnumerable<string> Run()
    {
        KeepFreedMemory();
        var scene = new ReferenceScene();
        var options = new WindowOptions("benchmark") { IsOffscreen = true, SkipsDrawing = true };
        Dictionary<string, Result> bare = [], ours = [];
        for (int round = 0; round < Rounds; round++)
        {
            using (var window = new GameWindow(options))
                KeepBest(bare, Measure(window, new BareSide(window.OpenGL, scene)));
            using (var window = new GameWindow(options))
                KeepBest(ours, Measure(window, new EngineSide(window, scene)));
        }

        yield return $"{"a frame of",-12} {"engine",10} {"bare calls",11} {"times",6} {"draw calls",14} {"allocated",10}";
        foreach (var (name, engine) in ours)
            yield return $"{name,-12} {engine.Microseconds,7:F0} µs {bare[name].Microseconds,8:F0} µs {engine.Microseconds / bare[name].Microseconds,6:F1} "
                + $"{engine.Calls,6} / {bare[name].Calls,-5} {engine.Bytes,8} B";
    }

    private static void KeepBest(Dictionary<string, Result> best, Dictionary<string, Result> round)
    {
        foreach (var (name, result) in round)
            if (!best.TryGetValue(name, out var known) || result.Microseconds < known.Microseconds)
                best[name] = result;
    }

    /// <summary>
    /// Mesa's driver that draws nothing takes memory for each buffer from the system and gives it back, on both
    /// sides. Real drivers keep it.
    /// </summary>
    private static void KeepFreedMemory()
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
        // A quiet frame: other programs disturb the rest.
        return new(times.Order().ElementAt(Frames / 10), 0, bytes);
    }

    private readonly record struct Result(double Microseconds, int Calls, long Bytes);
}
