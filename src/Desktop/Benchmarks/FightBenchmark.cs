using Orrin.Client.Combat.Stages;

namespace Orrin.Desktop;

/// <summary>
/// What a frame costs while twenty players and thirty bandits fight, beside the same people at rest. The graphics card's work is left out.
/// </summary>
internal static class FightBenchmark
{
    private const int WarmUp = 1200;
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

    /// <summary>What the server says costs memory by itself, so it is counted apart.</summary>
    private static string Measure(BenchmarkGame game, string name, Action say)
    {
        long said = 0;
        void Step(int frame)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            say();
            said += GC.GetAllocatedBytesForCurrentThread() - before;
            game.Step();
        }

        for (int i = 0; i < WarmUp; i++)
            Step(i);
        said = 0;
        var (times, bytes) = BenchmarkGame.Measure(Frames, Step);
        return $"{name,-12} {times[Frames / 2],7:F1} ms a frame, {times[Frames * 9 / 10]:F1} ms at worst but for a tenth; {game.Painter.CallCount} draw calls, "
            + $"{bytes - said / Frames} B allocated, and {said / Frames} B by the server's messages";
    }
}
