using System.Diagnostics;
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Reddot;
using Orrin.Engine;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Desktop;

/// <summary>
/// The cost of the red dots when a server sends 3,000 changes of items at once: in the frame of the changes, and in the frames after it,
/// which update the dots.
/// </summary>
internal static class RedDotBenchmark
{
    private const int Changes = 3000;
    private const int Runs = 20;
    private const int FramesAfter = 200;

    public static string Run()
    {
        var world = new World { Bundles = { WaitsForWorkers = true } };
        new FullBagStage().Build();
        PackageDataView items = Instance.Get<PackageDataView>()!;
        BagChange[] news = [.. items.mPackItems.Keys.Select(slot => new BagChange(UpdataType.CHANAGE, slot, "Amount"))];
        RedPointTiperManager.Initialize();

        double atOnce = 0, after = 0;
        for (int run = 0; run < Runs; run++)
        {
            double changes = Measure(() =>
            {
                for (int i = 0; i < Changes; i++)
                    items.Changed.Raise(news[i % news.Length]);
            });
            double worst = Enumerable.Range(0, FramesAfter).Max(static _ => Measure(RedPointTiperManager.MineUpdate));

            // The first runs don't count, since their code is still being compiled.
            if (run >= Runs / 2)
                (atOnce, after) = (Math.Max(atOnce, changes), Math.Max(after, worst));
        }
        RedPointTiperManager.Release();
        Stage.Close(world);
        return $"{"Red dots",-12} {atOnce,7:F1} ms for {Changes} item changes in one frame; at most {after:F2} ms in each frame after it";
    }

    private static double Measure(Action action)
    {
        long start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
