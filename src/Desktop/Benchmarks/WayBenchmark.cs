/*
 * Times one fixed search for a way, with roads and without, and sums it up in a line of text. Run
 * measures each kind twice and keeps only the second pair of results. Measure repeats the search
 * and drives the finder by hand: one request, then updates until the finder reports its end, with
 * each call timed by itself.
 */
using System.Diagnostics;
using System.Numerics;
using Orrin.Client.Movement;

namespace Orrin.Desktop;

/// <summary>How long the search of a way right across the town takes, and how much of that at most one frame waits for.</summary>
internal static class WayBenchmark
{
    private const int Times = 50;

    private static readonly Vector3 s_from = new(-200, 23, 0);
    private static readonly Vector3 s_to = new(104, 23, 108);

    public static string Run(MapPath finder)
    {
        // Warm, as in a game that has been on for a while.
        Measure(finder, usesRoads: true);
        Measure(finder, usesRoads: false);
        var (byRoad, longest, length) = Measure(finder, usesRoads: true);
        var (across, longestAcross, _) = Measure(finder, usesRoads: false);
        return $"{"A way",-12} {byRoad,7:F1} ms for {length:F0} m through the town, {longest:F1} ms in one frame at worst but for a tenth; without roads {across:F1} and {longestAcross:F1} ms";
    }

    private static (double Whole, double Longest, float Length) Measure(MapPath finder, bool usesRoads)
    {
        double whole = 0, longest = 0;
        double[] frames = new double[Times];
        float length = 0;
        for (int i = 0; i < Times; i++)
        {
            // Starts again for each search, so the length returned is that of the last way and not
            // a sum of all.
            length = 0;
            longest = 0;
            Time(() => finder.RequestPaths(s_from, s_to, 1, Add, usesRoads));
            while (!finder.pathFindEnd)
                Time(finder.Update);
            frames[i] = longest;
        }
        Array.Sort(frames);
        // In sorted order, index 50 * 9 / 10 = 45 leaves four values above it, so a few stray
        // pauses don't set the result.
        return (whole / Times, frames[Times * 9 / 10], length);

        void Add(List<Vector3> points, bool isStep)
        {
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
