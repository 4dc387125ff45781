/*
 * Times searches between two fixed points, with roads and without, and reports the average total
 * and the 90th percentile of the slowest slice. A search is spread over several calls:
 * RequestPaths starts it, and Update continues it until pathFindEnd is set. Time wraps each of
 * these calls.
 */
using System.Diagnostics;
using System.Numerics;
using Orrin.Client.Movement;

namespace Orrin.Desktop;

/// <summary>How long it takes to find a path across the town, in total and in the slowest frame.</summary>
internal static class PathBenchmark
{
    private const int RunCount = 50;

    private static readonly Vector3 s_from = new(-200, 23, 0);
    private static readonly Vector3 s_to = new(104, 23, 108);

    public static string Run(MapPath finder)
    {
        // The first searches don't count, since their code is still being compiled.
        Measure(finder, usesRoads: true);
        Measure(finder, usesRoads: false);
        var (byRoad, longest, length) = Measure(finder, usesRoads: true);
        var (across, longestAcross, _) = Measure(finder, usesRoads: false);
        return $"{"A path",-12} {byRoad,7:F1} ms for {length:F0} m through the town, {longest:F1} ms in one frame at the 90th percentile; without roads {across:F1} and {longestAcross:F1} ms";
    }

    /// <summary>
    /// The total adds up over all runs and is divided at the end, while longest and length start
    /// again in each run. So the length returned is that of the last run.
    /// </summary>
    private static (double Whole, double Longest, float Length) Measure(MapPath finder, bool usesRoads)
    {
        double whole = 0, longest = 0;
        double[] frames = new double[RunCount];
        float length = 0;
        for (int i = 0; i < RunCount; i++)
        {
            length = 0;
            longest = 0;
            // The request counts as a slice of its own, so it can be the longest one.
            Time(() => finder.RequestPaths(s_from, s_to, 1, Add, usesRoads));
            while (!finder.pathFindEnd)
                Time(finder.Update);
            frames[i] = longest;
        }
        Array.Sort(frames);
        // In ascending order, entry 50 * 9 / 10 = 45 has four slower runs above it.
        return (whole / RunCount, frames[RunCount * 9 / 10], length);

        void Add(List<Vector3> points, bool isStep)
        {
            // Starts at 1 to pair each point with the one before it; a list with no point or a
            // single one adds nothing.
            for (int i = 1; i < points.Count; i++)
                length += Vector3.Distance(points[i - 1], points[i]);
        }

        void Time(Action search)
        {
            long start = Stopwatch.GetTimestamp();
            search();
            double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            whole += time;
            longest = Math.Max(longest, time);
        }
    }
}
