using System.Diagnostics;
using System.Linq;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Desktop;

/// <summary>
/// How long a player waits for the busy town with everything cached, from leaving another scene to the first frame in which all sixty
/// players are dressed, and how much memory ten scene changes leave behind. The graphics card's work is left out.
/// </summary>
internal static class EnteringBenchmark
{
    private const int TownSceneId = 1002;

    private static readonly int[] s_scenes = [3011, TownSceneId, 1003, TownSceneId, 3011, 1003, 3011, TownSceneId, 1003, TownSceneId];

    public static IEnumerable<string> Run()
    {
        using var game = new BenchmarkGame { World = { Bundles = { WaitsForWorkers = false } } };
        var town = new BusyTownStage();
        town.Build();
        game.StepUntil(() => town.IsOpen && town.IsDressed);
        Enter(1003);
        Enter(3011);
        Enter(TownSceneId);

        var before = MemoryUse.Of(game.Window);
        var entries = s_scenes.Select(Enter).Where(entry => entry.Scene == TownSceneId).ToArray();
        yield return $"{"Entering",-12} {entries.Average(entry => entry.Loaded),7:F2} s until the town is loaded, {entries.Average(entry => entry.Dressed):F2} s "
            + $"until sixty players are dressed, {entries.Max(entry => entry.Dressed):F2} s at worst";
        yield return $"{"Ten changes",-12} from {before} to {MemoryUse.Of(game.Window)}";

        (int Scene, double Loaded, double Dressed) Enter(int scene)
        {
            long start = Stopwatch.GetTimestamp();
            town.Empty();
            town.Loader.sceneID = scene;
            town.Loader.Load();
            game.StepUntil(() => town.Loader.scene!.loadSceneComplate);
            double loadedSeconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
            if (scene == TownSceneId)
                town.Fill();
            game.StepUntil(() => town.IsDressed);
            return (scene, loadedSeconds, Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
    }
}
