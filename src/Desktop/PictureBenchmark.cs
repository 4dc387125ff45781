using System.Diagnostics;
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Desktop;

/// <summary>
/// What a picture of the valley costs at each quality level, and what each effect adds that the level allows: in time, and in work of all cores, which is
/// most of it where no graphics card draws.
/// </summary>
internal static class PictureBenchmark
{
    private const int WarmUp = 100;
    private const int Rounds = 6;

    public static IEnumerable<string> Run()
    {
        using var game = new BenchmarkGame(new("benchmark") { IsOffscreen = true, IsHasty = true });
        game.Painter.IsPaused = true;
        var valley = new DawnStage();
        valley.Build();
        game.StepUntil(() => valley.IsOpen);
        game.Step(WarmUp);
        game.Painter.IsPaused = false;

        var before = SystemSetting.ImageQuality;
        for (var quality = GameQuality.SUPER_LOW; quality <= GameQuality.HIGH; quality++)
        {
            SystemSetting.ShowQuality(quality);
            yield return Describe(game, quality, FindEffects(valley.Loader.scene!, quality));
        }
        SystemSetting.ShowQuality(before);
    }

    /// <summary>Those that the switch for all of them changes.</summary>
    private static List<PEBase> FindEffects(GameScene scene, GameQuality quality)
    {
        var all = new List<PEBase>();
        scene.mainCamera!.Node.GetComponents(all);
        scene.ActivePostEffect(quality, isOn: true);
        var allowed = all.Where(static effect => effect.Enabled).ToList();
        scene.ActivePostEffect(quality, isOn: false);
        return [.. allowed.Where(static effect => !effect.Enabled)];
    }

    private static string Describe(BenchmarkGame game, GameQuality quality, List<PEBase> effects)
    {
        var costs = Measure(game, effects);
        var (time, work) = costs[0];
        return $"{"The valley",-12} {time,7:F1} ms a picture at the quality {quality}, {work:F0} ms of work"
            + string.Concat(effects.Select((effect, i) => $"; {effect.GetType().Name} {costs[i + 1].Time - time:+0.0;-0.0;0.0} and {costs[i + 1].Work - work:+0;-0;0}"))
            + $"; equal pictures differ by {Math.Abs(costs[^1].Time - time):0.0} and {Math.Abs(costs[^1].Work - work):0}";
    }

    /// <summary>
    /// A picture without effects, one with each, and one without again, which tells how far to trust the others; and so on in turns. The best of each
    /// counts: others use the machine, too.
    /// </summary>
    private static (double Time, double Work)[] Measure(BenchmarkGame game, List<PEBase> effects)
    {
        var best = new (double Time, double Work)[effects.Count + 2];
        Array.Fill(best, (double.MaxValue, double.MaxValue));
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < best.Length; i++)
            {
                var effect = effects.ElementAtOrDefault(i - 1);
                if (effect != null)
                    effect.Enabled = true;
                var (time, work) = Draw(game);
                best[i] = (Math.Min(best[i].Time, time), Math.Min(best[i].Work, work));
                if (effect != null)
                    effect.Enabled = false;
            }
        }
        return best;
    }

    private static (double Time, double Work) Draw(BenchmarkGame game)
    {
        long start = Stopwatch.GetTimestamp();
        var worked = Environment.CpuUsage.TotalTime;
        game.World.Step(BenchmarkGame.Frame);
        // Whoever reads a pixel waits for the picture.
        Pictures.CaptureScreen(new(0, 0, 1, 1));
        var cost = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds);
        game.Window.Present();
        return cost;
    }
}
