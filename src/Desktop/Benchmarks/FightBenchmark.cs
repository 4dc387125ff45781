using Orrin.Client.Combat.Stages;

namespace Orrin.Desktop;

/// <summary>
/// The cost of a frame while twenty players and thirty bandits fight, compared with the same characters at rest. The graphics card's work
/// is left out.
/// </summary>
internal static class FightBenchmark
{
    private const int WarmUpFrames = 1200;
    private const int Frames = 600;

    public static IEnumerable<string> Run()
    {
        using var game = new BenchmarkGame();
        var brawl = new BrawlStage { IsPaused = true };
        brawl.Build();
        game.StepUntil(() => brawl.IsLoaded);
        yield return Measure(game, "At rest", static () => { });
        yield return Measure(game, "A brawl", brawl.SendAttack);
    }

    /// <summary>The memory for the server's messages is counted separately.</summary>
    private static string Measure(BenchmarkGame game, string name, Action sendMessages)
    {
        long messageBytes = 0;
        void Step(int frame)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            sendMessages();
            messageBytes += GC.GetAllocatedBytesForCurrentThread() - before;
            game.Step();
        }

        for (int i = 0; i < WarmUpFrames; i++)
            Step(i);
        messageBytes = 0;
        var (times, bytes) = BenchmarkGame.Measure(Frames, Step);
        return $"{name,-12} {times[Frames / 2],7:F1} ms a frame, {times[Frames * 9 / 10]:F1} ms at the 90th percentile; {game.Painter.CallCount} draw calls, "
            + $"{bytes - messageBytes / Frames} B allocated, and {messageBytes / Frames} B by the server's messages";
    }
}
