namespace Orrin.Client.Login;

/// <summary>Ticks with the game's frames.</summary>
public interface ICounter
{
    void OnBegin();

    void OnTick(long nTick);

    void OnEnd();
}

/// <summary>Calls each of its counters once in its interval. A long frame calls it once, and the rest of the time counts for the next call.</summary>
public sealed class TimerCounter
{
    private readonly List<CounterInfo> m_lstCounter = [];
    private readonly List<(ICounter Counter, long Interval)> m_lstPending = [];
    private bool m_bRunning;

    private sealed class CounterInfo(ICounter counter, long interval)
    {
        public readonly ICounter Intance = counter;
        public readonly long Interval = interval;
        public long Elapsed;
        public bool Removed;
    }

    public bool Start() => m_bRunning = true;

    public void Stop() => m_bRunning = false;

    /// <summary>False when the counter is there already.</summary>
    /// <param name="nInterval">Milliseconds.</param>
    /// <param name="bImmed">Begins now, not with the next frame.</param>
    public bool AddCounter(ICounter? pCounter, long nInterval, bool bImmed)
    {
        if (pCounter == null || m_lstCounter.Exists(info => info.Intance == pCounter) || m_lstPending.Exists(info => info.Counter == pCounter))
            return false;
        if (bImmed)
            Begin(pCounter, nInterval);
        else
            m_lstPending.Add((pCounter, nInterval));
        return true;
    }

    public bool RemoveCounter(ICounter? pCounter)
    {
        if (pCounter == null)
            return false;
        m_lstPending.RemoveAll(info => info.Counter == pCounter);
        if (m_lstCounter.Find(info => info.Intance == pCounter) is { } known)
            known.Removed = true;
        pCounter.OnEnd();
        return true;
    }

    public void Tick(long nTicks)
    {
        if (!m_bRunning)
            return;
        var pending = m_lstPending.ToArray();
        m_lstPending.Clear();
        foreach (var (counter, interval) in pending)
            Begin(counter, interval);

        int count = m_lstCounter.Count;
        for (int i = 0; i < count; i++)
            Advance(m_lstCounter[i], nTicks);
        m_lstCounter.RemoveAll(info => info.Removed);
    }

    private static void Advance(CounterInfo info, long ticks)
    {
        if (info.Removed)
            return;
        info.Elapsed += ticks;
        if (info.Elapsed < info.Interval)
            return;
        info.Elapsed -= info.Interval;
        info.Intance.OnTick(info.Interval);
    }

    private void Begin(ICounter counter, long interval)
    {
        m_lstCounter.Add(new(counter, interval));
        counter.OnBegin();
    }
}
