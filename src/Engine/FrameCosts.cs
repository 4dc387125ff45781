using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Orrin.Engine;

/// <summary>What frames cost in total, by parts of the engine and component classes. It is only measured for benchmarks.</summary>
public static unsafe class FrameCosts
{
    private const int ThreadCpuClockId = 3;

    private static readonly Dictionary<string, Cost> s_parts = [];

    public static bool IsOn { get; set; }

    public static IReadOnlyDictionary<string, Cost> Parts => s_parts;

    /// <summary>
    /// The CPU time of this thread in nanoseconds. Other programs hardly affect it. On systems other than Linux it is the elapsed time.
    /// </summary>
    public static long CpuNanoseconds
    {
        get
        {
            if (!OperatingSystem.IsLinux())
                return (long)(Stopwatch.GetTimestamp() * (1e9 / Stopwatch.Frequency));
            long* time = stackalloc long[2];
            _ = ClockGetTime(ThreadCpuClockId, time);
            return time[0] * 1_000_000_000 + time[1];
        }
    }

    public static void Clear() => s_parts.Clear();

    internal static Lap Begin() => IsOn ? new(CpuNanoseconds, GC.GetAllocatedBytesForCurrentThread()) : default;

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int ClockGetTime(int clock, long* time);

    public readonly record struct Cost(long Nanoseconds, long Bytes, int Calls);

    /// <summary>Measures several parts, one after the other.</summary>
    internal struct Lap(long start, long bytes)
    {
        public void End(string part)
        {
            if (!IsOn)
                return;
            ref var sum = ref CollectionsMarshal.GetValueRefOrAddDefault(s_parts, part, out _);
            sum = new(sum.Nanoseconds + CpuNanoseconds - start, sum.Bytes + GC.GetAllocatedBytesForCurrentThread() - bytes, sum.Calls + 1);
            (start, bytes) = (CpuNanoseconds, GC.GetAllocatedBytesForCurrentThread());
        }
    }
}
