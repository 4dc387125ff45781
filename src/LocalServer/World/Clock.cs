using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// The calendar time of the world, with the actions that are planned for it. It can be moved forward, and every action on the way then runs
/// in its turn. It goes back to make up for what was missed.
/// </summary>
internal sealed class Clock
{
    private static readonly TimeSpan s_tickInterval = TimeSpan.FromSeconds(1);

    /// <summary>If no tick came for this long, the computer counts as having slept.</summary>
    private static readonly TimeSpan s_sleepThreshold = TimeSpan.FromMinutes(1);

    /// <summary>To make up for what was missed, the clock goes back by this time at most.</summary>
    private static readonly TimeSpan s_maxCatchUp = TimeSpan.FromDays(7);

    private readonly ServerLoop _loop;
    private readonly Action<DateTimeOffset> _onWake;
    private readonly PriorityQueue<Action, (DateTimeOffset Time, long Order)> _plannedActions = new();
    private TimeSpan _offset;
    private DateTimeOffset? _frozenTime;
    private DateTimeOffset _lastTick;
    private long _nextOrder;

    /// <param name="onWake">Runs when the computer wakes up. Gets the time at which it fell asleep.</param>
    public Clock(ServerLoop loop, Action<DateTimeOffset> onWake)
    {
        (_loop, _onWake, _lastTick) = (loop, onWake, Calendar);
        loop.Post(Tick);
    }

    /// <summary>When the server was started, or the computer last woke up.</summary>
    public DateTimeOffset ResumedAt { get; private set; }

    /// <summary>
    /// The calendar time. After a sleep it still shows when the computer fell asleep, until the next tick begins to make up for what was
    /// missed.
    /// </summary>
    public DateTimeOffset Now => _frozenTime ?? (HasSlept ? _lastTick : Calendar);

    private DateTimeOffset Calendar => (SteadyClock.Source.GetUtcNow() + _offset).ToLocalTime();

    private bool HasSlept => Calendar > _lastTick + s_sleepThreshold;

    public void At(DateTimeOffset time, Action action) => _plannedActions.Enqueue(action, (time, _nextOrder++));

    public void EveryDay(TimeOnly hour, Action action) => At(NextTimeAt(hour), () =>
    {
        EveryDay(hour, action);
        action();
    });

    /// <summary>The next time at which the clock shows this hour, today or tomorrow.</summary>
    public DateTimeOffset NextTimeAt(TimeOnly hour)
    {
        DateTimeOffset now = Now;
        DateTime today = now.Date + hour.ToTimeSpan();
        return today > now.DateTime ? today : today.AddDays(1);
    }

    /// <summary>
    /// Sets the clock back to a time in the past and runs everything that was due since then. It stands still while
    /// <paramref name="planActions"/> runs, so that features can still plan actions for that time.
    /// </summary>
    public void CatchUp(DateTimeOffset since, Action planActions)
    {
        TimeSpan offset = _offset;
        ResumedAt = Now;
        if (since < ResumedAt - s_maxCatchUp)
            since = ResumedAt - s_maxCatchUp;
        if (since < ResumedAt)
            (_offset, _frozenTime) = (_offset - (ResumedAt - since), since);
        planActions();
        _frozenTime = null;
        AdvanceTo(ResumedAt);
        _offset = offset;
    }

    public void AdvanceTo(DateTimeOffset time)
    {
        while (_plannedActions.TryPeek(out Action? action, out var due) && due.Time <= time)
        {
            _plannedActions.Dequeue();
            SetTime(due.Time);
            _loop.Run(action);
        }
        SetTime(time);
    }

    private void SetTime(DateTimeOffset time)
    {
        if (time > Now)
            _offset = time - SteadyClock.Source.GetUtcNow();
        _lastTick = Calendar;
    }

    private void Tick()
    {
        _loop.After(s_tickInterval, Tick);
        if (HasSlept)
        {
            DateTimeOffset since = _lastTick;
            _lastTick = Calendar;
            _onWake(since);
        }
        else
            AdvanceTo(Now);
    }
}
