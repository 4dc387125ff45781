using System.Diagnostics;
using System.IO;
using System.Linq;
using Orrin.Client.Combat.Stages;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>
/// What a frame costs while 10, 50, 100 and 200 people fight: the work of the game's own thread, so that a busy machine changes little. The
/// graphics card's work is left out, but for the pictures a second at the end.
/// </summary>
internal static class WarBenchmark
{
    private const int WarmUp = 300;
    private const int Frames = 400;
    private const int Pictures = 60;

    private static readonly int[] s_counts = [10, 50, 100, 200];

    /// <summary>Parts of the engine and classes of components, under the names that people use. What is in no row is "the rest".</summary>
    private static readonly (string Name, string[] Parts)[] s_shares =
    [
        ("drawing calls", ["calls for the picture", "calls for the shadow", "constants sent"]),
        ("drawing lists", ["lists of the picture", "lists of the shadow", "order and bones"]),
        ("animation", ["Animation"]),
        ("objects", ["LoadScene", "StepBlend", "FixedSteps", "ObjectFlash", "ModelBlurEffect", "CharacterCombineControl", "MoveOnGrass"]),
        ("names", ["PlayerHeadPanel", "BossStatusUI"]),
        ("numbers", ["HurtTextPanel", "HurtInfoItem", "Layout", "Tweens"]),
        ("effects", ["Ribbon", "ParticleSystem", "OneShot", "DestroyForTime", "SpawnPool"]),
        ("sound", ["End", "SoundControl", "AudioSource"]),
    ];

    public static IEnumerable<string> Run()
    {
        foreach (int count in s_counts)
        {
            using var game = new BenchmarkGame();
            var war = Open(game, count);
            yield return Measure(game, war);
        }

        foreach (int count in s_counts)
        {
            using var game = new BenchmarkGame(new("benchmark") { IsOffscreen = true, PrefersSpeed = true });
            game.Painter.IsPaused = true;
            var war = Open(game, count);
            game.Painter.IsPaused = false;
            var since = Stopwatch.StartNew();
            for (int i = 0; i < Pictures; i++)
                Step(game, war);
            yield return $"{count + " fight",-12} {Pictures / since.Elapsed.TotalSeconds,7:F1} pictures a second at {Screen.Width} x {Screen.Height}; load {Load}";
        }
    }

    private static string Load => File.Exists("/proc/loadavg") ? File.ReadAllText("/proc/loadavg").Split(' ')[0] : "unknown";

    private static WarStage Open(BenchmarkGame game, int count)
    {
        var war = new WarStage { IsPaused = true, Count = count };
        war.Build();
        game.StepUntil(() => war.IsLoaded);
        for (int i = 0; i < WarmUp; i++)
            Step(game, war);
        return war;
    }

    private static void Step(BenchmarkGame game, WarStage war)
    {
        war.SendAttacks();
        game.Step();
    }

    private static string Measure(BenchmarkGame game, WarStage war)
    {
        double[] works = new double[Frames];
        long said = 0, messages = 0, messagesBefore = war.Messages;
        long bytes = BenchmarkGame.Measure(Frames, i =>
        {
            long start = FrameCosts.CpuNanoseconds, before = GC.GetAllocatedBytesForCurrentThread();
            war.SendAttacks();
            messages += FrameCosts.CpuNanoseconds - start;
            said += GC.GetAllocatedBytesForCurrentThread() - before;
            game.Step();
            works[i] = (FrameCosts.CpuNanoseconds - start) / 1e6;
        }).Bytes;
        Array.Sort(works);

        // Apart, since it costs something itself.
        FrameCosts.Clear();
        FrameCosts.IsOn = true;
        for (int i = 0; i < Frames; i++)
            Step(game, war);
        FrameCosts.IsOn = false;
        var shares = s_shares
            .Select(static share =>
                (share.Name, Time: share.Parts.Sum(static part => FrameCosts.Parts.GetValueOrDefault(part).Nanoseconds / 1e6 / Frames)))
            .Append(("messages", messages / 1e6 / Frames)).OrderByDescending(static share => share.Item2);

        return $"{war.Count + " fight",-12} {works[Frames / 2],7:F2} ms of work a frame, {works[Frames * 9 / 10]:F2} ms at worst but for a tenth; {game.Painter.CallCount} draw calls, "
            + $"{bytes - said / Frames} B allocated, and {said / Frames} B by {(war.Messages - messagesBefore) * 30 / Frames} messages a second; {GC.GetTotalMemory(true) / 1e6:F0} MB of objects; load {Load}"
            + string.Concat(shares.Select(static share => $"\n{"",-12} {share.Item2,7:F2} ms {share.Item1}"));
    }
}
