using System.Diagnostics;
using Orrin.Client.Combat.Stages;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

/// <summary>What a frame costs while twenty players and thirty bandits fight, beside the same people at rest. The graphics card's work is left out.</summary>
internal static class FightBenchmark
{
    private const double Frame = 1 / 60.0;
    private const int MostFramesToLoad = 4000;
    private const int WarmUp = 1200;
    private const int Frames = 600;

    public static IEnumerable<string> Run()
    {
        using var window = new GameWindow(new("benchmark") { Width = 1920, Height = 1080, IsOffscreen = true, LeavesDrawingOut = true });
        var world = new World { Bundles = { WaitsForWorkers = true } };
        using var painter = new Painter(window, world);
        var brawl = new BrawlStage { IsCalm = true };
        brawl.Build();
        for (int i = 0; i < MostFramesToLoad && !brawl.IsOpen; i++)
            Step();
        if (!brawl.IsOpen)
            throw new InvalidOperationException("The fighters don't come.");
        yield return Measure("At rest", static () => { });
        yield return Measure("A brawl", brawl.Strike);
        Stage.Leave(world);

        // What the server says costs memory by itself, so it is counted apart.
        string Measure(string name, Action say)
        {
            for (int i = 0; i < WarmUp; i++)
            {
                say();
                Step();
            }

            double[] times = new double[Frames];
            long said = 0, stepped = 0;
            for (int i = 0; i < Frames; i++)
            {
                long start = Stopwatch.GetTimestamp();
                long before = GC.GetAllocatedBytesForCurrentThread();
                say();
                long between = GC.GetAllocatedBytesForCurrentThread();
                Step();
                stepped += GC.GetAllocatedBytesForCurrentThread() - between;
                said += between - before;
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }

            Array.Sort(times);
            return $"{name,-12} {times[Frames / 2],7:F1} ms a frame, {times[Frames * 9 / 10]:F1} ms at worst but for a tenth; {painter.CallCount} draw calls, "
                + $"{stepped / Frames} B allocated, and {said / Frames} B by the server's messages";
        }

        void Step()
        {
            world.Step(Frame);
            // The role's settings ask for a steady rate, which would hide the cost here and in what is measured next.
            Screen.TargetFrameRate = 0;
            window.Present();
        }
    }
}
