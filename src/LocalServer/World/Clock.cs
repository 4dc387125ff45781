using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The hour of the world. It can be moved on, never back, and keeps every appointment on its way.</summary>
internal sealed class Clock
{
    private static readonly TimeSpan Beat = TimeSpan.FromSeconds(1);

    /// <summary>After so long without a beat the machine has slept.</summary>
    private static readonly TimeSpan Nap = TimeSpan.FromMinutes(1);

    private readonly ServerLoop loop;
    private readonly Action<TimeSpan> wake;
    private readonly PriorityQueue<Action, (DateTimeOffset Time, long Order)> appointments = new();
    private TimeSpan ahead;
    private DateTimeOffset? stands;
    private DateTimeOffset? lastBeat;
    private long made;

    /// <param name="wake">Told how long the machine has slept, before what was due meanwhile happens.</param>
    public Clock(ServerLoop loop, Action<TimeSpan> wake)
    {
        (this.loop, this.wake) = (loop, wake);
        loop.Post(Tick);
    }

    /// <summary>When the server was started, or the machine woke up, as long as it still catches up with that.</summary>
    public DateTimeOffset Present { get; private set; }

    public DateTimeOffset Now => stands ?? (SteadyClock.Source.GetUtcNow() + ahead).ToLocalTime();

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
        lastBeat = Now;
    }

    private void Reach(DateTimeOffset time)
    {
        if (time > Now)
            ahead = time - SteadyClock.Source.GetUtcNow();
    }

    private void Tick()
    {
        loop.After(Beat, Tick);

        // What was due while the machine slept happens at its own hour, on each day, as after a time without a server.
        if (lastBeat is { } beat && Now > beat + Nap)
        {
            wake(Now - beat);
            Resume(beat, static () => { });
        }
        else
            MoveOn(Now);
    }
}
