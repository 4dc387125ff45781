/*
 * Fills a world with nodes that alternate between a Worker, whose frame hook counts up, and an
 * Idler, which overrides no hook. Run times whole world steps and then a plain loop over the same
 * workers, so the difference shows what the engine adds to the calls.
 */
using System.Diagnostics;
using System.Linq;

namespace Orrin.Engine.Benchmarks;

/// <summary>
/// The cost of a frame with 10,000 nodes, half of which have a component with a frame hook, compared with direct calls of these hooks.
/// </summary>
public static class HookBenchmark
{
    private const int NodeCount = 10_000;
    private const int FrameCount = 200;

    public static string Run()
    {
        var world = new World();
        var hooked = new Worker[NodeCount / 2];
        for (int i = 0; i < NodeCount; i++)
        {
            var node = new Node("node");
            if (i % 2 == 0)
                hooked[i / 2] = node.AddComponent<Worker>();
            else
                node.AddComponent<Idler>();
        }

        var (frame, bytes) = Measure(() => world.Step(1 / 60.0));
        var (calls, _) = Measure(() =>
        {
            foreach (var worker in hooked)
                worker.Work();
        });
        world.Clear();
        return $"a frame of 10,000 nodes with {hooked.Length:N0} frame hooks: {frame:F0} µs, the bare calls {calls:F0} µs; {bytes} bytes allocated";
    }

    private static (double Microseconds, long Bytes) Measure(Action frame)
    {
        // These runs aren't timed: they keep one-time work, such as compilation and first frames,
        // out of the result.
        for (int i = 0; i < FrameCount; i++)
            frame();
        var times = new double[FrameCount];
        // Read after the array for the times is made, so that array isn't counted.
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < FrameCount; i++)
        {
            long start = Stopwatch.GetTimestamp();
            frame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
        }

        // The division drops the remainder: fewer than 200 bytes over all timed runs show as 0.
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / FrameCount;
        // Takes the 21st lowest of 200 times, which a few interrupted frames can't raise.
        return (times.Order().ElementAt(FrameCount / 10), bytes);
    }

    private sealed class Worker : Component
    {
        public int Count { get; private set; }

        public void Work() => Count++;

        protected internal override void OnFrame() => Work();
    }

    private sealed class Idler : Component;
}
