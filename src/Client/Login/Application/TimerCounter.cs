namespace Orrin.Client.Login;

/// <summary>Something that is done again and again after the same time.</summary>
public interface ICounter
{
    void OnBegin();

    void OnTick(int nTick);

    void OnEnd();
}

/// <summary>
/// Ticks counters by the time of the frames. Each ticks once a frame at most; what is left of a long frame counts for the next.
/// </summary>
public sealed class TimerCounter
{
    private readonly List<CounterInfo> _counters = [];

    /// <summary>Has a counter ticked every so many milliseconds, from the next frame on or at once. False when it is already.</summary>
    public bool AddCounter(ICounter? pCounter, long nInterval, bool bImmed)
    {
        if (pCounter is null || Find(pCounter) != null)
            return false;
        var info = new CounterInfo(pCounter, nInterval);
        _counters.Add(info);
        if (bImmed)
            Begin(info);
        return true;
    }

    /// <summary>Ends a counter, inside the call.</summary>
    public bool RemoveCounter(ICounter? pCounter)
    {
        if (pCounter is null)
            return false;
        if (Find(pCounter) is { } info)
            info.IsRemoved = true;
        pCounter.OnEnd();
        return true;
    }

    /// <summary>Once a frame, with its length in milliseconds.</summary>
    public void Tick(int nTicks)
    {
        // What the counters add meanwhile waits for the next frame.
        int count = _counters.Count;
        for (int i = 0; i < count; i++)
        {
            try
            {
                Tick(_counters[i], nTicks);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"counter {_counters[i].Counter}");
            }
        }

        _counters.RemoveAll(static info => info.IsRemoved);
    }

    private static void Tick(CounterInfo info, int nTicks)
    {
        if (!info.HasBegun && !info.IsRemoved)
            Begin(info);
        info.Elapsed += nTicks;
        if (info.IsRemoved || info.Elapsed < info.Interval)
            return;
        info.Elapsed -= info.Interval;
        info.Counter.OnTick((int)info.Interval);
    }

    private static void Begin(CounterInfo info)
    {
        info.HasBegun = true;
        info.Counter.OnBegin();
    }

    private CounterInfo? Find(ICounter counter) => _counters.Find(info => !info.IsRemoved && ReferenceEquals(info.Counter, counter));

    private sealed class CounterInfo(ICounter counter, long interval)
    {
        public ICounter Counter { get; } = counter;

        public long Interval { get; } = interval;

        public long Elapsed { get; set; }

        public bool HasBegun { get; set; }

        public bool IsRemoved { get; set; }
    }
}
