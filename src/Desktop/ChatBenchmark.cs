/*
 * Floods the world channel with chat while an offscreen window runs at a fixed time step, and
 * reports frame times, memory growth and the lines kept. Step does a whole frame: it adds the
 * lines, steps the world and presents. The warm-up runs the same Step untimed, so its lines come
 * before the memory baseline.
 */
using System.Diagnostics;
using Orrin.Client.Features.Chat;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

/// <summary>What a frame costs while ten thousand lines flood a channel that the player looks at, and what stays of them in memory.</summary>
internal static class ChatBenchmark
{
    private const double Frame = 1 / 60.0;
    private const int WarmUp = 120;
    private const int Frames = 600;
    /// <summary>
    /// 600 frames of 17 lines make the 10,200 in the result, which leaves out the 2,040 of the
    /// warm-up.
    /// </summary>
    private const int LinesInFrame = 17;

    public static string Run()
    {
        using var window = new GameWindow(new("benchmark") { Width = 1920, Height = 1080, IsOffscreen = true, LeavesDrawingOut = true });
        var world = new World { Bundles = { WaitsForWorkers = true } };
        using var painter = new Painter(window, world);
        new ChatPanelStage().Build();
        for (int i = 0; i < WarmUp; i++)
            Step(i);
        long before = GC.GetTotalMemory(forceFullCollection: true);
        double[] times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Step(i);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        // Both readings force a collection first, so garbage from the frames doesn't count. This
        // one has to come before the stage is left.
        double grown = (GC.GetTotalMemory(forceFullCollection: true) - before) / 1e6;
        int kept = ChatModule.GetShowList(ChatType.World).Count;
        Array.Sort(times);
        Stage.Leave(world);
        return $"{"A flood",-12} {times[Frames / 2],7:F1} ms a frame, {times[^1]:F1} ms at worst, while {Frames * LinesInFrame:N0} lines of chat arrive; {kept} stay, and {grown:F1} MB";

        void Step(int frame)
        {
            for (int line = 0; line < LinesInFrame; line++)
                ChatModule.AddSpeechInfos(ChatType.World, "Grim", $"Line {frame}.{line}: who buys my old boots? They have seen every road of the valley.", 12, modelId: "31");
            world.Step(Frame);
            window.Present();
        }
    }
}
