using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The hour of the world. It can be moved on, never back, and keeps every appointment on its way.</summary>
internal sealed class Clock
{
    private static readonly TimeSpan Beat = TimeSpan.FromSeconds(1);

    /// <summary>After so long without a beat the machine has slept.</summary>
    private static readonly TimeSpan Nap = TimeSpan.FromMinutes(1);

    /// <summary>What was due longer ago isn't made up for.</summary>
    private static readonly TimeSpan LongestAbsence = TimeSpan.FromDays(7);

    private readonly ServerLoop loop;
    private readonly Action<DateTimeOffset> wake;
    private readonly PriorityQueue<Action, (DateTimeOffset Time, long Order)> appointments = new();
    private TimeSpan ahead;
    private DateTimeOffset? stands;
    private DateTimeOffset lastBeat;
    private long made;

    /// <param name="wake">Runs when the machine wakes up, and hears since when it has slept.</param>
    public Clock(ServerLoop loop, Action<DateTimeOffset> wake)
    {
        (this.loop, this.wake, lastBeat) = (loop, wake, Calendar);
        loop.Post(Tick);
    }

    /// <summary>When the server was started, or the machine woke up, as long as it still catches up with that.</summary>
    public DateTimeOffset Present { get; private set; }

    /// <summary>Until the first beat after a sleep it still shows when the machine fell asleep, so that nothing ends unseen.</summary>
    public DateTimeOffset Now => stands ?? (HasSlept ? lastBeat : Calendar);

    private DateTimeOffset Calendar => (SteadyClock.Source.GetUtcNow() + ahead).ToLocalTime();

    private bool HasSlept => Calendar > lastBeat + Nap;

    public void At(DateTimeOffset time, Action act) => appointments.Enqueue(act, (time, made++));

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
        TimeSpan distance = ahead;
        Present = Now;
        if (since < Present - LongestAbsence)
            since = Present - LongestAbsence;
        if (since < Present)
            (ahead, stands) = (ahead - (Present - since), since);
        begin();
        stands = null;
        MoveOn(Present);
        ahead = distance;
    }

    public void MoveOn(DateTimeOffset time)
    {
        while (appointments.TryPeek(out Action? act, out var due) && due.Time <= time)
        {
            appointments.Dequeue();
            Reach(due.Time);
            loop.Run(act);
        }
        Reach(time);
    }

    private void Reach(DateTimeOffset time)
    {
        if (time > Now)
            ahead = time - SteadyClock.Source.GetUtcNow();
        lastBeat = Calendar;
    }

    private void Tick()
    {
        loop.After(Beat, Tick);
        if (HasSlept)
        {
            DateTimeOffset since = lastBeat;
            lastBeat = Calendar;
            wake(since);
        }
        else
            MoveOn(Now);
    }
}
