using System.Diagnostics;

namespace Orrin.Client.Util;

/// <summary>
/// Measures how fast a node of a window is found by its name among 2,000, compared with a search in an array of the same names. Creates
/// nodes in the current world, and destroys them afterwards.
/// </summary>
public static class LookUpBenchmark
{
    private const int Rows = 100;
    private const int NodesPerRow = 20;

    /// <param name="Found">Nodes found per second.</param>
    /// <param name="Scanned">Names found per second in the array.</param>
    /// <param name="AllocatedBytes">Bytes allocated for each look-up.</param>
    public readonly record struct Result(double Found, double Scanned, double AllocatedBytes)
    {
        public override string ToString() =>
            $"child look-up among 2,000 nodes: {1e6 / Found:0.00} µs, in a plain array {1e6 / Scanned:0.00} µs; {AllocatedBytes:0.##} bytes allocated";
    }

    public static Result Run(TimeSpan time)
    {
        var window = new Node("window");
        string[] names = Fill(window);
        try
        {
            Action<string> find = name => window.FindChild(name);
            Action<string> scan = name => Array.IndexOf(names, name);

            // A warm-up, so that the compiler optimises the code before it is measured.
            PerSecond(find, names, time / 2);
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            (double found, long count) = PerSecond(find, names, time);
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            return new Result(found, PerSecond(scan, names, time).Rate, (double)allocated / count);
        }
        finally
        {
            window.DestroyNow();
        }
    }

    /// <summary>Creates nested rows, as large windows have them.</summary>
    private static string[] Fill(Node window)
    {
        var names = new List<string>();
        for (int row = 0; row < Rows; row++)
        {
            Node parent = Add($"row{row}", window);
            for (int part = 1; part < NodesPerRow; part++)
            {
                Node node = Add($"row{row}_part{part}", parent);
                if (part % 6 == 0)
                    parent = node;
            }
        }
        return [.. names];

        Node Add(string name, Node parent)
        {
            names.Add(name);
            return new Node(name, parent);
        }
    }

    private static (double Rate, long Count) PerSecond(Action<string> find, string[] names, TimeSpan time)
    {
        long count = 0;
        long start = Stopwatch.GetTimestamp();
        TimeSpan elapsed;
        do
        {
            foreach (string name in names)
                find(name);
            count += names.Length;
            elapsed = Stopwatch.GetElapsedTime(start);
        }
        while (elapsed < time);
        return (count / elapsed.TotalSeconds, count);
    }
}
