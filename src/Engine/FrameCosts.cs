using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Orrin.Engine;

/// <summary>
/// Where the work of a frame goes, by the parts of the engine and the classes of components, while a benchmark asks for it.
/// </summary>
public static unsafe class FrameCosts
{
    private const int ThreadsWork = 3;

    private static readonly Dictionary<string, Cost> s_parts = [];

    public static bool IsOn { get; set; }

    public static IReadOnlyDictionary<string, Cost> Parts => s_parts;

    /// <summary>Nanoseconds that this thread has worked, where the system tells: what others do on the machine doesn't count.</summary>
    public static long Work
    {
        get
        {
            if (!OperatingSystem.IsLinux())
                return (long)(Stopwatch.GetTimestamp() * (1e9 / Stopwatch.Frequency));
            long* time = stackalloc long[2];
            _ = ClockGetTime(ThreadsWork, time);
            return time[0] * 1_000_000_000 + time[1];
        }
    }

    public static void Clear() => s_parts.Clear();

    internal static Lap Begin() => IsOn ? new(Work, GC.GetAllocatedBytesForCurrentThread()) : default;

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int ClockGetTime(int clock, long* time);

    public readonly record struct Cost(long Nanoseconds, long Bytes, int Calls);

    /// <summary>Measures one part after the other.</summary>
    internal struct Lap(long since, long bytes)
    {
        public void End(string part)
        {
            if (!IsOn)
                return;
            ref var sum = ref CollectionsMarshal.GetValueRefOrAddDefault(s_parts, part, out _);
            sum = new(sum.Nanoseconds + Work - since, sum.Bytes + GC.GetAllocatedBytesForCurrentThread() - bytes, sum.Calls + 1);
            (since, bytes) = (Work, GC.GetAllocatedBytesForCurrentThread());
        }
    }
}
