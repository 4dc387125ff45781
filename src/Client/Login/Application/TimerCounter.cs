namespace Orrin.Client.Login;

/// <summary>An action that is repeated at a fixed interval.</summary>
public interface ICounter
{
    void OnBegin();

    void OnTick(int nTick);

    void OnEnd();
}

/// <summary>Ticks counters by frame time. Each ticks at most once per frame; the rest of a long frame counts for the next.</summary>
public sealed class TimerCounter
{
    private readonly List<CounterInfo> _counters = [];

    /// <summary>Adds a counter with an interval in milliseconds. Returns false for null or a known counter.</summary>
    /// <param name="bImmed">Calls its OnBegin now, and not in the next tick.</param>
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

    /// <summary>Removes a counter, and ends it at once.</summary>
    public bool RemoveCounter(ICounter? pCounter)
    {
        if (pCounter is null)
            return false;
        if (Find(pCounter) is { } info)
            info.IsRemoved = true;
        pCounter.OnEnd();
        return true;
    }

    /// <summary>Called once per frame, with its duration in milliseconds.</summary>
    public void Tick(int nTicks)
    {
        // Counters that are added meanwhile aren't ticked before the next call.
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
        if (!info.HasStarted && !info.IsRemoved)
            Begin(info);
        info.Elapsed += nTicks;
        if (info.IsRemoved || info.Elapsed < info.Interval)
            return;
        info.Elapsed -= info.Interval;
        info.Counter.OnTick((int)info.Interval);
    }

    private static void Begin(CounterInfo info)
    {
        info.HasStarted = true;
        info.Counter.OnBegin();
    }

    private CounterInfo? Find(ICounter counter) => _counters.Find(info => !info.IsRemoved && ReferenceEquals(info.Counter, counter));

    private sealed class CounterInfo(ICounter counter, long interval)
    {
        public ICounter Counter { get; } = counter;

        public long Interval { get; } = interval;

        public long Elapsed { get; set; }

        public bool HasStarted { get; set; }

        public bool IsRemoved { get; set; }
    }
}
