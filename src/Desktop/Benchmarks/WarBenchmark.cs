/*
 * Measures fights of growing size in two passes, with a new game for each number of fighters. The
 * first pass skips drawing and reports CPU time, allocations and the cost of each group of parts;
 * the second draws and reports pictures a second. In both, Open loads a war and warms it up, and
 * Step sends the attacks before it advances the game. The lines are produced lazily, so a game is
 * disposed of only when the caller asks for the next line.
 */
using System.Diagnostics;
using System.IO;
using System.Linq;
using Orrin.Client.Combat.Stages;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>
/// The CPU time of the game's main thread in a frame while 10, 50, 100 and 200 characters fight. The graphics card's work is left out,
/// except for the frame rates at the end.
/// </summary>
internal static class WarBenchmark
{
    private const int WarmUpFrames = 300;
    private const int Frames = 400;
    private const int Pictures = 60;

    private static readonly int[] s_fighterCounts = [10, 50, 100, 200];

    /// <summary>Groups of engine parts and component classes, with their names in the report.</summary>
    private static readonly (string Name, string[] Parts)[] s_groups =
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
        foreach (int count in s_fighterCounts)
        {
            using var game = new BenchmarkGame();
            var war = Open(game, count);
            yield return Measure(game, war);
        }

        foreach (int count in s_fighterCounts)
        {
            using var game = new BenchmarkGame(new("benchmark") { IsOffscreen = true, PrefersSpeed = true });
            // No pictures are painted while the war loads and warms up; painting starts again just
            // before the clock does.
            game.Painter.IsPaused = true;
            var war = Open(game, count);
            game.Painter.IsPaused = false;
            var since = Stopwatch.StartNew();
            for (int i = 0; i < Pictures; i++)
                Step(game, war);
            yield return $"{count + " fight",-12} {Pictures / since.Elapsed.TotalSeconds,7:F1} pictures a second at {Screen.Width} x {Screen.Height}; load {Load}";
        }
    }

    /// <summary>
    /// The first field is the load average over one minute, which tells how busy the machine was.
    /// Without that file the report says unknown.
    /// </summary>
    private static string Load => File.Exists("/proc/loadavg") ? File.ReadAllText("/proc/loadavg").Split(' ')[0] : "unknown";

    private static WarStage Open(BenchmarkGame game, int count)
    {
        var war = new WarStage { IsPaused = true, Count = count };
        war.Build();
        game.StepUntil(() => war.IsLoaded);
        for (int i = 0; i < WarmUpFrames; i++)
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
        double[] cpuTimes = new double[Frames];
        long messageBytes = 0, messages = 0, messagesBefore = war.Messages;
        long bytes = BenchmarkGame.Measure(Frames, i =>
        {
            // Both counters are read before the attacks are sent. So the frame's CPU time includes
            // the messages, whose own share is summed up as well.
            long start = FrameCosts.CpuNanoseconds, before = GC.GetAllocatedBytesForCurrentThread();
            war.SendAttacks();
            messages += FrameCosts.CpuNanoseconds - start;
            messageBytes += GC.GetAllocatedBytesForCurrentThread() - before;
            game.Step();
            cpuTimes[i] = (FrameCosts.CpuNanoseconds - start) / 1e6;
        }).Bytes;
        Array.Sort(cpuTimes);

        // In separate frames, since measuring the parts takes time itself.
        FrameCosts.Clear();
        FrameCosts.IsOn = true;
        for (int i = 0; i < Frames; i++)
            Step(game, war);
        FrameCosts.IsOn = false;
        // Turns the nanoseconds of all frames into milliseconds a frame: 800,000,000 ns in 400
        // frames are 2 ms. The messages were timed in the first loop, but over as many frames, so
        // they can be ranked among the groups.
        var costs = s_groups
            .Select(static group =>
                (group.Name, Time: group.Parts.Sum(static part => FrameCosts.Parts.GetValueOrDefault(part).Nanoseconds / 1e6 / Frames)))
            .Append(("messages", messages / 1e6 / Frames)).OrderByDescending(static group => group.Item2);

        // The message count spans both loops, which is 800 frames or 800 / 60 seconds. So the rate
        // is the count * 60 / 800, shortened to * 30 / 400: 4,000 messages are 300 a second. The
        // bytes were counted in the first loop alone, so they are divided by 400, and the
        // messages' share is taken off the total.
        return $"{war.Count + " fight",-12} {cpuTimes[Frames / 2],7:F2} ms of work a frame, {cpuTimes[Frames * 9 / 10]:F2} ms at the 90th percentile; {game.Painter.CallCount} draw calls, "
            + $"{bytes - messageBytes / Frames} B allocated, and {messageBytes / Frames} B by {(war.Messages - messagesBefore) * 30 / Frames} messages a second; {GC.GetTotalMemory(true) / 1e6:F0} MB of objects; load {Load}"
            + string.Concat(costs.Select(static group => $"\n{"",-12} {group.Item2,7:F2} ms {group.Item1}"));
    }
}
