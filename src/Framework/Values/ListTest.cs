using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

/// <summary>Times the work of a list with one value of each kind. Every test answers the ticks that its rounds took.</summary>
public abstract class ListTest<T>
{
    protected const string Text = "ABCDEFGH";

    protected static readonly byte[] s_bytes = new byte[10];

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
