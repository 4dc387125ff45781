using System.Globalization;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

/// <summary>A benchmark of a list with one value of each type. Each test returns the elapsed ticks.</summary>
public abstract class ListTest<T>
{
    protected const string Text = "ABCDEFGH";

    protected static readonly byte[] s_bytes = new byte[10];

    /// <summary>The time per round of each test, and the bytes that a round of all three allocates.</summary>
    public string Run(int rounds)
    {
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        double ticks = (double)rounds * TimeSpan.TicksPerMicrosecond;
        var (created, read, written) = (TestCreate(rounds) / ticks, TestRead(rounds) / ticks, TestWrite(rounds) / ticks);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        return string.Create(CultureInfo.InvariantCulture,
            $"filled in {created:0.00} µs, read in {read:0.00}, written in {written:0.00}; allocates {allocated / rounds} bytes");
    }

    /// <summary>Takes a list out of its pool, fills it, and gives it back.</summary>
    public long TestCreate(int rounds) => Time(rounds, () => Release(Create()));

    public long TestRead(int rounds)
    {
        T list = Create();
        return Time(rounds, () => Read(list));
    }

    public long TestWrite(int rounds)
    {
        T list = Create();
        return Time(rounds, () => Write(list));
    }

    protected abstract T Create();

    protected abstract void Release(T list);

    protected abstract void Read(T list);

    protected abstract void Write(T list);

    private static long Time(int rounds, Action work)
    {
        var counter = new PerformanceCounter();
        counter.Start();
        for (int i = 0; i < rounds; i++)
            work();
        return counter.Reset();
    }
}
