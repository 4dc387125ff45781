using System.Diagnostics;
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Scene.Stages;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

/// <summary>
/// What a picture of the valley costs at each quality level, and what each effect adds that the level allows: in time, and in work of all cores, which is
/// most of it where no graphics card draws.
/// </summary>
internal static class PictureBenchmark
{
    private const double Frame = 1 / 60.0;
    private const int MostFramesToLoad = 4000;
    private const int WarmUp = 100;
    private const int Rounds = 6;

    public static IEnumerable<string> Run()
    {
        using var window = new GameWindow(new("benchmark") { IsOffscreen = true, IsHasty = true });
        var world = new World { Bundles = { WaitsForWorkers = true } };
        using var painter = new Painter(window, world) { IsPaused = true };
        var valley = new DawnStage();
        valley.Build();
        for (int i = 0; i < MostFramesToLoad && !valley.IsOpen; i++)
            world.Step(Frame);
        for (int i = 0; i < WarmUp; i++)
            world.Step(Frame);
        painter.IsPaused = false;

        var before = SystemSetting.ImageQuality;
        for (var quality = GameQuality.SUPER_LOW; quality <= GameQuality.HIGH; quality++)
        {
            SystemSetting.ShowQuality(quality);
            var effects = FindEffects(quality);
            var costs = Measure(effects);
            yield return $"{"The valley",-12} {costs[0].Time,7:F1} ms a picture at the quality {quality}, {costs[0].Work:F0} ms of work"
                + string.Concat(effects.Select((effect, i) => $"; {effect.GetType().Name} {costs[i + 1].Time - costs[0].Time:+0.0;-0.0;0.0} and {costs[i + 1].Work - costs[0].Work:+0;-0;0}"))
                + $"; equal pictures differ by {Math.Abs(costs[^1].Time - costs[0].Time):0.0} and {Math.Abs(costs[^1].Work - costs[0].Work):0}";
        }
        SystemSetting.ShowQuality(before);
        Stage.Leave(world);

        // Those that the switch for all of them changes.
        List<PEBase> FindEffects(GameQuality quality)
        {
            var all = new List<PEBase>();
            valley.Loader.scene!.mainCamera!.Node.GetComponents(all);
            valley.Loader.scene.ActivePostEffect(quality, isOn: true);
            var allowed = all.Where(static effect => effect.Enabled).ToList();
            valley.Loader.scene.ActivePostEffect(quality, isOn: false);
            return [.. allowed.Where(static effect => !effect.Enabled)];
        }

        // A picture without effects, one with each, and one without again, which tells how far to trust the others; and so on in turns. The best of each
        // counts: others use the machine, too.
        (double Time, double Work)[] Measure(List<PEBase> effects)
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
                    var (time, work) = Draw();
                    best[i] = (Math.Min(best[i].Time, time), Math.Min(best[i].Work, work));
                    if (effect != null)
                        effect.Enabled = false;
                }
            }
            return best;
        }

        (double Time, double Work) Draw()
        {
            long start = Stopwatch.GetTimestamp();
            var worked = Environment.CpuUsage.TotalTime;
            world.Step(Frame);
            // Whoever reads a pixel waits for the picture.
            Pictures.CaptureScreen(new(0, 0, 1, 1));
            var result = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds);
            window.Present();
            return result;
        }
    }
}
