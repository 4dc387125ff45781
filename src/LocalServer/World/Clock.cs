using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The hour of the world. It can be moved on, never back, and keeps every appointment on its way.</summary>
internal sealed class Clock
{
    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(1);

    /// <summary>After so long without a beat the machine has slept.</summary>
    private static readonly TimeSpan s_nap = TimeSpan.FromMinutes(1);

    /// <summary>What was due longer ago isn't made up for.</summary>
    private static readonly TimeSpan s_longestAbsence = TimeSpan.FromDays(7);

    private readonly ServerLoop _loop;
    private readonly Action<DateTimeOffset> _wake;
    private readonly PriorityQueue<Action, (DateTimeOffset Time, long Order)> _appointments = new();
    private TimeSpan _ahead;
    private DateTimeOffset? _stands;
    private DateTimeOffset _lastBeat;
    private long _made;

    /// <param name="wake">Runs when the machine wakes up, and hears since when it has slept.</param>
    public Clock(ServerLoop loop, Action<DateTimeOffset> wake)
    {
        (_loop, _wake, _lastBeat) = (loop, wake, Calendar);
        loop.Post(Tick);
    }

    /// <summary>When the server was started, or the machine woke up, as long as it still catches up with that.</summary>
    public DateTimeOffset Present { get; private set; }

    /// <summary>Until the first beat after a sleep it still shows when the machine fell asleep, so that nothing ends unseen.</summary>
    public DateTimeOffset Now => _stands ?? (HasSlept ? _lastBeat : Calendar);

    private DateTimeOffset Calendar => (SteadyClock.Source.GetUtcNow() + _ahead).ToLocalTime();

    private bool HasSlept => Calendar > _lastBeat + s_nap;

    public void At(DateTimeOffset time, Action act) => _appointments.Enqueue(act, (time, _made++));

    public void EveryDay(TimeOnly hour, Action act) => At(Next(hour), () =>
    {
        EveryDay(hour, act);
        act();
    });

    /// <summary>When it will be that hour, today or tomorrow.</summary>
    public DateTimeOffset Next(TimeOnly hour)
    {
        DateTimeOffset now = Now;
        DateTime today = now.Date + hour.ToTimeSpan();
        return today > now.DateTime ? today : today.AddDays(1);
    }

    /// <summary>
    /// Begins at a time that is over, and goes on from there to the present. It stands while features make their appointments, so
    /// that none comes too late.
    /// </summary>
    public void Resume(DateTimeOffset since, Action begin)
    {
        TimeSpan distance = _ahead;
        Present = Now;
        if (since < Present - s_longestAbsence)
            since = Present - s_longestAbsence;
        if (since < Present)
            (_ahead, _stands) = (_ahead - (Present - since), since);
        begin();
        _stands = null;
        MoveOn(Present);
        _ahead = distance;
    }

    public void MoveOn(DateTimeOffset time)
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
            MoveOn(Now);
    }
}
