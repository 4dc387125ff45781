using System.Diagnostics;
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Desktop;

/// <summary>
/// What a picture of the valley costs at each quality level, with what each effect adds that the level allows, and which things in the
/// valley and in a busy town cost most: in time, and in work of all cores, which is most of it where no graphics card draws.
/// </summary>
internal sealed class PictureBenchmark : IDisposable
{
    private const int WarmUp = 100;
    private const int Rounds = 6;

    private static readonly (string Name, int Layers)[] s_things =
    [
        ("the ground", GameLayer.Mask_Ground), ("grass", GameLayer.Mask_Plant),
        ("houses and trees", GameLayer.Mask_Builder | GameLayer.Mask_Builder_NO_Occlusion),
        ("woods and mountains", GameLayer.Mask_Default), ("people", GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Monster),
    ];

    private readonly BenchmarkGame _game = new(new("benchmark") { IsOffscreen = true, PrefersSpeed = true });
    private readonly PlaceStage _place;
    private readonly GameQuality _before = SystemSetting.ImageQuality;

    private PictureBenchmark(PlaceStage place)
    {
        _game.Painter.IsPaused = true;
        _place = place;
        place.Build();
        _game.StepUntil(() => place.IsOpen);
        _game.Step(WarmUp);
        SystemSetting.ShowQuality(GameQuality.LOW);
        _game.Painter.IsPaused = false;
        for (int i = 0; i < WarmUp; i++)
            Draw();
    }

    private GameScene Scene => _place.Loader.scene!;

    public static IEnumerable<string> Run()
    {
        using (var valley = new PictureBenchmark(new DawnStage()))
        {
            for (var quality = GameQuality.SUPER_LOW; quality <= GameQuality.HIGH; quality++)
                yield return $"{"The valley",-12} {valley.MeasureEffects(quality)}";
            yield return $"{"The valley",-12} {valley.MeasureThings()}";
        }

        using var town = new PictureBenchmark(new BusyTownStage());
        yield return $"{"A busy town",-12} {town.MeasureThings()}";
    }

    public void Dispose()
    {
        SystemSetting.ShowQuality(_before);
        _game.Dispose();
    }

    private static string Describe(string name, Cost more) => $"; {name} {more.Time:+0.0;-0.0;0.0} and {more.Work:+0;-0;0}";

    private string MeasureEffects(GameQuality quality)
    {
        Show(quality);
        var effects = FindEffects(quality);
        var costs = Measure([.. effects.Select(static effect => new Change(() => effect.Enabled = true, () => effect.Enabled = false))]);
        return $"{costs[0].Time,7:F1} ms a picture at the quality {quality}, {costs[0].Work:F0} ms of work"
            + string.Concat(effects.Select((effect, i) => Describe(effect.GetType().Name, costs[i + 1] - costs[0])))
            + Describe("equal pictures differ by", costs[^1] - costs[0]);
    }

    /// <summary>At the quality for machines without a graphics card.</summary>
    private string MeasureThings()
    {
        Show(GameQuality.LOW);
        var camera = Scene.mainCamera!;
        var costs = Measure([.. s_things
            .Select(things => new Change(() => camera.Override(this, MaskRule.Without, things.Layers), () => camera.EndOverride(this)))]);
        return $"{costs[0].Time,7:F1} ms a picture at the quality {GameQuality.LOW}, {costs[0].Work:F0} ms of work"
            + string.Concat(s_things.Select((things, i) => Describe(things.Name, costs[0] - costs[i + 1])))
            + Describe("equal pictures differ by", costs[^1] - costs[0]);
    }

    /// <summary>Also how far one sees depends on the quality.</summary>
    private void Show(GameQuality quality)
    {
        SystemSetting.ShowQuality(quality);
        _game.Painter.IsPaused = true;
        Scene.ResetLoad();
        _game.StepUntil(() => Scene.loadSceneComplate);
        _game.Painter.IsPaused = false;
        Draw();
    }

    /// <summary>Those that the switch for all of them changes.</summary>
    private List<PEBase> FindEffects(GameQuality quality)
    {
        var all = new List<PEBase>();
        Scene.mainCamera!.Node.GetComponents(all);
        Scene.ActivePostEffect(quality, isOn: true);
        var allowed = all.Where(static effect => effect.Enabled).ToList();
        Scene.ActivePostEffect(quality, isOn: false);
        return [.. allowed.Where(static effect => !effect.Enabled)];
    }

    /// <summary>
    /// A picture without changes, one with each, and one without again, which tells how far to trust the others; and so on in turns. The
    /// best of each counts: others use the machine, too.
    /// </summary>
    private Cost[] Measure(Change[] changes)
    {
        var best = new Cost[changes.Length + 2];
        Array.Fill(best, new(double.MaxValue, double.MaxValue));
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < best.Length; i++)
            {
                var change = changes.ElementAtOrDefault(i - 1);
                change?.Begin();
                // The first one draws the shadows anew.
                Draw();
                var cost = Draw();
                best[i] = new(Math.Min(best[i].Time, cost.Time), Math.Min(best[i].Work, cost.Work));
                change?.End();
            }
        }

        return best;
    }

    private Cost Draw()
    {
        long start = Stopwatch.GetTimestamp();
        var worked = Environment.CpuUsage.TotalTime;
        _game.World.Step(BenchmarkGame.Frame);
        // Whoever reads a pixel waits for the picture.
        Pictures.CaptureScreen(new(0, 0, 1, 1));
        var cost = new Cost(Stopwatch.GetElapsedTime(start).TotalMilliseconds, (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds);
        _game.Window.Present();
        return cost;
    }

    /// <summary>Milliseconds: until the picture is there, and of all cores together.</summary>
    private readonly record struct Cost(double Time, double Work)
    {
        public static Cost operator -(Cost one, Cost other) => new(one.Time - other.Time, one.Work - other.Work);
    }

    private sealed record Change(Action Begin, Action End);
}
