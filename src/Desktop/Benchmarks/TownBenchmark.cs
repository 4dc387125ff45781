using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;

namespace Orrin.Desktop;

/// <summary>The cost of a frame of the whole game in a town with sixty players. The graphics card's work is left out.</summary>
internal static class TownBenchmark
{
    private const int WarmUpFrames = 600;
    private const int Frames = 400;

    public static IEnumerable<string> Run()
    {
        using var game = new BenchmarkGame();
        var town = new BusyTownStage();
        town.Build();
        game.StepUntil(() => town.IsOpen);
        game.Step(WarmUpFrames);

        var (times, bytes) = BenchmarkGame.Measure(Frames, _ => game.Step());
        yield return $"{"A busy town",-12} {times[Frames / 2],7:F1} ms a frame, {times[Frames * 9 / 10]:F1} ms at the 90th percentile; "
            + $"{game.Painter.CallCount} draw calls, {bytes} B allocated";
        yield return PathBenchmark.Run(GameScene.mapPath!);
    }
}
