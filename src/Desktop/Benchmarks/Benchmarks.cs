using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Benchmarks;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Desktop;

/// <summary>Runs all benchmarks, and returns the lines of their reports.</summary>
internal static class Benchmarks
{
    /// <summary>Enough lists that the slow first ones don't matter.</summary>
    private const int ListCount = 1_000_000;

    private static readonly TimeSpan s_measuringTime = TimeSpan.FromSeconds(1);

    public static IEnumerable<string> Run()
    {
        yield return StartBenchmark.Run();

        // The game would log a warning for each sample player that it removes, since they belong to no scene.
        LogSystem.mDebugLevel = EnumLogLevel.Error;
        foreach (string line in WarBenchmark.Run())
            yield return line;
        foreach (string line in DrawingBenchmark.Run())
            yield return line;
        yield return HookBenchmark.Run();
        foreach (string line in TownBenchmark.Run())
            yield return line;
        foreach (string line in PictureBenchmark.Run())
            yield return line;
        foreach (string line in FightBenchmark.Run())
            yield return line;
        yield return BagBenchmark.Run();
        yield return ChatBenchmark.Run();
        yield return RedDotBenchmark.Run();
        foreach (string line in EnteringBenchmark.Run())
            yield return line;
        _ = new World();
        yield return LookUpBenchmark.Run(s_measuringTime).ToString();
        yield return DecodeBenchmark.Run(s_measuringTime).ToString();
        yield return $"list of nine values: {new ValueListTest().Run(ListCount)}";
        yield return $"list of nine values that converts: {new VarListTest().Run(ListCount)}";
    }
}
