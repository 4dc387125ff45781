using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Benchmarks;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Desktop;

/// <summary>All measurements, each beside the bare work in the same run.</summary>
internal static class Benchmarks
{
    /// <summary>So many that it doesn't count how slowly the first ones go.</summary>
    private const int Lists = 1_000_000;

    private static readonly TimeSpan s_time = TimeSpan.FromSeconds(1);

    public static IEnumerable<string> Run()
    {
        yield return StartBenchmark.Run();

        // The game warns of each sample player that it sends away, since no scene knows them.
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
        yield return LookUpBenchmark.Run(s_time).ToString();
        yield return DecodeBenchmark.Run(s_time).ToString();
        yield return $"list of nine values: {new ValueListTest().Run(Lists)}";
        yield return $"list of nine values that converts: {new VarListTest().Run(Lists)}";
    }
}
