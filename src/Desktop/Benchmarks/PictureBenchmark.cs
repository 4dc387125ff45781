using System.Diagnostics;
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Desktop;

/// <summary>
/// The cost of drawing the valley at each quality level, with the cost of each optional effect of that level. Also which objects in the
/// valley and in a busy town cost most. Costs are elapsed time and CPU time.
/// </summary>
internal sealed class PictureBenchmark : IDisposable
{
    private const int WarmUpFrames = 100;
    private const int Rounds = 6;

    private static readonly (string Name, int Layers)[] s_objectGroups =
    [
        ("the ground", GameLayer.Mask_Ground), ("grass", GameLayer.Mask_Plant),
        ("houses and trees", GameLayer.Mask_Builder | GameLayer.Mask_Builder_NO_Occlusion),
        ("woods and mountains", GameLayer.Mask_Default), ("people", GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Monster),
    ];

    private readonly BenchmarkGame _game = new(new("benchmark") { IsOffscreen = true, PrefersSpeed = true });
    private readonly PlaceStage _place;
    private readonly GameQuality _previousQuality = SystemSetting.ImageQuality;

    private PictureBenchmark(PlaceStage place)
    {
        _game.Painter.IsPaused = true;
        _place = place;
        place.Build();
        _game.StepUntil(() => place.IsOpen);
        _game.Step(WarmUpFrames);
        SystemSetting.ShowQuality(GameQuality.LOW);
        _game.Painter.IsPaused = false;
        for (int i = 0; i < WarmUpFrames; i++)
            Draw();
    }

    private GameScene Scene => _place.Loader.scene!;

    public static IEnumerable<string> Run()
    {
        using (var valley = new PictureBenchmark(new DawnStage()))
        {
            for (var quality = GameQuality.SUPER_LOW; quality <= GameQuality.HIGH; quality++)
                yield return $"{"The valley",-12} {valley.MeasureEffects(quality)}";
            yield return $"{"The valley",-12} {valley.MeasureObjectGroups()}";
        }

        using var town = new PictureBenchmark(new BusyTownStage());
        yield return $"{"A busy town",-12} {town.MeasureObjectGroups()}";
    }

    public void Dispose()
    {
        SystemSetting.ShowQuality(_previousQuality);
        _game.Dispose();
    }

    private static string Describe(string name, Cost more) => $"; {name} {more.Time:+0.0;-0.0;0.0} and {more.CpuTime:+0;-0;0}";

    private string MeasureEffects(GameQuality quality)
    {
        SetQuality(quality);
        var effects = FindEffects(quality);
        var costs = Measure([.. effects.Select(static effect => new Change(() => effect.Enabled = true, () => effect.Enabled = false))]);
        return $"{costs[0].Time,7:F1} ms a picture at the quality {quality}, {costs[0].CpuTime:F0} ms of work"
            + string.Concat(effects.Select((effect, i) => Describe(effect.GetType().Name, costs[i + 1] - costs[0])))
            + Describe("equal pictures differ by", costs[^1] - costs[0]);
    }

    /// <summary>Measures the groups of objects, at the quality for machines without a graphics card.</summary>
    private string MeasureObjectGroups()
    {
        SetQuality(GameQuality.LOW);
        var camera = Scene.mainCamera!;
        var costs = Measure([.. s_objectGroups
            .Select(group => new Change(() => camera.Override(this, MaskRule.Without, group.Layers), () => camera.EndOverride(this)))]);
        return $"{costs[0].Time,7:F1} ms a picture at the quality {GameQuality.LOW}, {costs[0].CpuTime:F0} ms of work"
            + string.Concat(s_objectGroups.Select((group, i) => Describe(group.Name, costs[0] - costs[i + 1])))
            + Describe("equal pictures differ by", costs[^1] - costs[0]);
    }

    /// <summary>The quality also changes the view distance, so the scene has to load again.</summary>
    private void SetQuality(GameQuality quality)
    {
        SystemSetting.ShowQuality(quality);
        _game.Painter.IsPaused = true;
        Scene.ResetLoad();
        _game.StepUntil(() => Scene.loadSceneComplate);
        _game.Painter.IsPaused = false;
        Draw();
    }

    /// <summary>The effects that <see cref="GameScene.ActivePostEffect"/> enables and disables.</summary>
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
    /// Measures a picture without changes, one with each change, and another one without. The two without changes show how precise the
    /// results are. This is repeated, and the lowest cost of each counts, since other programs use the machine, too.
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
                // The first picture after a change also draws the shadows again.
                Draw();
                var cost = Draw();
                best[i] = new(Math.Min(best[i].Time, cost.Time), Math.Min(best[i].CpuTime, cost.CpuTime));
                change?.End();
            }
        }

        return best;
    }

    private Cost Draw()
    {
        long start = Stopwatch.GetTimestamp();
        var cpuTimeBefore = Environment.CpuUsage.TotalTime;
        _game.World.Step(BenchmarkGame.FrameSeconds);
        // Reading a pixel waits until the picture is complete.
        Pictures.CaptureScreen(new(0, 0, 1, 1));
        var cost = new Cost(Stopwatch.GetElapsedTime(start).TotalMilliseconds,
            (Environment.CpuUsage.TotalTime - cpuTimeBefore).TotalMilliseconds);
        _game.Window.Present();
        return cost;
    }

    /// <summary>In milliseconds: the time until the picture is complete, and the CPU time of all cores.</summary>
    private readonly record struct Cost(double Time, double CpuTime)
    {
        public static Cost operator -(Cost one, Cost other) => new(one.Time - other.Time, one.CpuTime - other.CpuTime);
    }

    private sealed record Change(Action Begin, Action End);
}
