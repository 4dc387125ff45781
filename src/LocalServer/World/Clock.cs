using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// The calendar time of the world, with the actions that are planned for it. It can be moved forward, and every action on the way then runs
/// in its turn. It only goes back to make up for what was missed.
/// </summary>
internal sealed class Clock
{
    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(1);

    /// <summary>If no tick came for this long, the computer was asleep.</summary>
    private static readonly TimeSpan s_nap = TimeSpan.FromMinutes(1);

    /// <summary>Actions that were due earlier than this aren't made up for.</summary>
    private static readonly TimeSpan s_longestAbsence = TimeSpan.FromDays(7);

    private readonly ServerLoop _loop;
    private readonly Action<DateTimeOffset> _wake;
    private readonly PriorityQueue<Action, (DateTimeOffset Time, long Order)> _appointments = new();
    private TimeSpan _ahead;
    private DateTimeOffset? _stands;
    private DateTimeOffset _lastBeat;
    private long _made;

    /// <param name="wake">Runs when the computer wakes up. Gets the time at which it fell asleep.</param>
    public Clock(ServerLoop loop, Action<DateTimeOffset> wake)
    {
        (_loop, _wake, _lastBeat) = (loop, wake, Calendar);
        loop.Post(Tick);
    }

    /// <summary>
    /// When the server was started, or the computer woke up. Fixed while the clock catches up with the actions that were missed.
    /// </summary>
    public DateTimeOffset ResumedAt { get; private set; }

    /// <summary>
    /// The calendar time. After a sleep it still shows when the computer fell asleep, until the first tick has made up for what was missed.
    /// </summary>
    public DateTimeOffset Now => _stands ?? (HasSlept ? _lastBeat : Calendar);

    private DateTimeOffset Calendar => (SteadyClock.Source.GetUtcNow() + _ahead).ToLocalTime();

    private bool HasSlept => Calendar > _lastBeat + s_nap;

    public void At(DateTimeOffset time, Action act) => _appointments.Enqueue(act, (time, _made++));

    public void EveryDay(TimeOnly hour, Action act) => At(NextTimeAt(hour), () =>
    {
        EveryDay(hour, act);
        act();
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
    /// <paramref name="begin"/> runs, so that features can still plan actions for that time.
    /// </summary>
    public void CatchUp(DateTimeOffset since, Action begin)
    {
        TimeSpan distance = _ahead;
        ResumedAt = Now;
        if (since < ResumedAt - s_longestAbsence)
            since = ResumedAt - s_longestAbsence;
        if (since < ResumedAt)
            (_ahead, _stands) = (_ahead - (ResumedAt - since), since);
        begin();
        _stands = null;
        AdvanceTo(ResumedAt);
        _ahead = distance;
    }

    public void AdvanceTo(DateTimeOffset time)
    {
        while (_appointments.TryPeek(out Action? act, out var due) && due.Time <= time)
        {
            _appointments.Dequeue();
            Reach(due.Time);
            _loop.Run(act);
        }
        Reach(time);
    }

    private void Reach(DateTimeOffset time)
    {
        if (time > Now)
            _ahead = time - SteadyClock.Source.GetUtcNow();
        _lastBeat = Calendar;
    }

    private void Tick()
    {
        _loop.After(s_beat, Tick);
        if (HasSlept)
        {
            DateTimeOffset since = _lastBeat;
            _lastBeat = Calendar;
            _wake(since);
        }
        else
            AdvanceTo(Now);
    }
}
