/*
 * Steps a busy town offscreen and yields two lines of text: one with its frame times, draw calls
 * and allocations, then one from WayBenchmark. Run is an iterator, so work happens only as the
 * caller asks for lines, and the stage is left only when it asks for more after the second.
 * Loading and warm-up steps come first and aren't timed.
 */
using System.Diagnostics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

/// <summary>What a frame of the whole game costs at its busiest: a town full of dressed players who walk. The graphics card's work is left out.</summary>
internal static class TownBenchmark
{
    private const double Frame = 1 / 60.0;
    private const int MostFramesToLoad = 4000;
    private const int WarmUp = 600;
    private const int Frames = 400;

    public static IEnumerable<string> Run()
    {
        using var window = new GameWindow(new("benchmark") { Width = 1920, Height = 1080, IsOffscreen = true, LeavesDrawingOut = true });
        var world = new World { Bundles = { WaitsForWorkers = true } };
        using var painter = new Painter(window, world);
        var town = new BusyTownStage();
        town.Build();
        for (int i = 0; i < MostFramesToLoad && !town.IsOpen; i++)
            Step();
        for (int i = 0; i < WarmUp; i++)
            Step();

        double[] times = new double[Frames];
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Step();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Average per frame, for this thread only. The array of times was allocated before
        // counting began, so it isn't included.
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / Frames;
        Array.Sort(times);
        int calls = painter.CallCount;
        // Of the 400 sorted times these are entries 40 and 360, so single hitches among the
        // slowest tenth don't show.
        yield return $"{"A busy town",-12} {times[Frames / 10],7:F1} ms a frame, {times[Frames * 9 / 10]:F1} ms at worst but for a tenth; {calls} draw calls, {bytes} B allocated";
        yield return WayBenchmark.Run(GameScene.mapPath!);
        Stage.Leave(world);

        void Step()
        {
            world.Step(Frame);
            window.Present();
        }
    }
}
