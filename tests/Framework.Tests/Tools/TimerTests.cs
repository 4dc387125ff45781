/*
 * Drives the static TimerManager with a clock of its own, so that no test has to wait for real
 * time. Advance adds to _now and passes the sum to TimerManager.Update, which runs the handlers
 * that are due; Record notes the name each handler was given. The tests then compare the order and
 * number of these names. As the manager is shared by the whole process, timers are cleared before
 * and after each test.
 */
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Tools;

public sealed class TimerTests : IDisposable
{
    private readonly List<string> _calls = [];
    private double _now;

    /// <summary>
    /// xUnit creates a new instance for each test, so _now begins at 0. The update with 0 brings
    /// the manager's clock back there too, after an earlier test has moved it on.
    /// </summary>
    public TimerTests()
    {
        TimerManager.ClearTimer();
        Advance(0);
    }

    public void Dispose() => TimerManager.ClearTimer();

    private void Advance(double seconds) => TimerManager.Update(_now += seconds);

    private void Record(object?[] args) => _calls.Add((string)args[0]!);

    [Fact]
    public void RunsOnceAfterItsTime()
    {
        TimerManager.AddTimer("once", 2, Record, "once");
        TimerManager.AddDelayTimer("delay", 2, Record, "delay");
        TimerManager.AddTimer("soon", 0, Record, "soon");

        Advance(0.1);
        Assert.Equal(["soon"], _calls);
        Advance(2);
        Advance(5);

        // Both are due in the same update, at 2.1. The delay timer comes first although it was
        // added second.
        Assert.Equal(["soon", "delay", "once"], _calls);
        Assert.False(TimerManager.IsRunning("once"));
    }

    [Fact]
    public void KeepsTheRemainingTimeWhenTheClockIsReset()
    {
        Advance(100);
        TimerManager.AddTimerRepeat("frames", 0, Record, "frame");
        TimerManager.AddTimer("once", 2, Record, "once");
        TimerManager.AddTimerCount("count", 3, (count, _) => _calls.Add($"{count}"));
        Advance(1);
        // Sets the clock from 101 back to 0. One second of "once" is left, so it must fire in the
        // update at 1.1, not at the old due time of 102. The countdown likewise goes on with 1.
        Advance(-101);
        _calls.Clear();
        Advance(0.5);
        Assert.Equal(["frame"], _calls);
        Advance(0.6);
        Assert.Equal(["frame", "frame", "once", "1"], _calls);
    }

    [Fact]
    public void SkipsMissedRepetitions()
    {
        TimerManager.AddTimerRepeat("tick", 1, Record, "tick");

        Advance(1);
        Advance(0.5);
        // From 1.5 to 5 the seconds 2, 3, 4 and 5 pass, yet the handler runs just once. The next
        // run is counted anew, so nothing fires at 5.5.
        Advance(3.5);
        Advance(0.5);

        Assert.Equal(["tick", "tick"], _calls);
    }

    [Fact]
    public void CountsDownWholeSeconds()
    {
        var counts = new List<int>();
        // The extra argument 100 reaches the handler next to the count, which makes the calls 103
        // down to 100. The countdown reports its start value and 0, then removes itself.
        TimerManager.AddTimerCount("count", 3, (count, args) => counts.Add(count + (int)args[0]!), 100);

        for (int i = 0; i < 60; i++)
            Advance(0.1);

        Assert.Equal([103, 102, 101, 100], counts);
        Assert.False(TimerManager.IsHaveTimer("count"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHandlerCanRestartItsTimer(bool delayed)
    {
        int fired = 0;
        // The handler starts a timer under the name of the one that is running it. Cleaning up the
        // finished timer must not remove the new one, and the new one must wait for a later
        // update: five updates, five calls.
        Start();

        for (int i = 0; i < 5; i++)
            Advance(1.5);

        Assert.Equal(5, fired);

        void Start()
        {
            _ = delayed
                ? TimerManager.AddDelayTimer("again", 1, Again)
                : TimerManager.AddTimer("again", 1, Again);
        }

        void Again(object?[] args)
        {
            fired++;
            Start();
        }
    }

    [Fact]
    public void StartingReplacesATimerAndDestroyingEndsIt()
    {
        TimerManager.AddTimer("a", 1, Record, "old a");
        TimerManager.AddTimer("b", 1, Record, "b");
        TimerManager.AddTimer("c", 1, Record, "old c");
        Advance(0.5);

        TimerManager.AddTimer("a", 1, Record, "new a");
        TimerManager.Destroy("b");
        TimerManager.Destroy("c");
        TimerManager.AddTimer("c", 1, Record, "new c");

        // Destroying takes effect at once, before any update, and the name can be used again
        // straight away.
        Assert.False(TimerManager.IsHaveTimer("b"));
        Assert.True(TimerManager.IsHaveTimer("c"));
        Advance(2);
        Assert.Equal(["new a", "new c"], _calls);
    }

    [Fact]
    public void AFailingHandlerEndsOnlyItsOwnTimer()
    {
        using var log = new LogCapture();
        TimerManager.AddTimerRepeat("bad", 1, _ => throw new InvalidOperationException("broken"));
        TimerManager.AddTimerRepeat("good", 1, Record, "good");

        Advance(1);
        Advance(1);

        Assert.Equal(["good", "good"], _calls);
        // A single error after two updates shows that the throwing timer was removed at its first
        // failure.
        Assert.Contains("broken", Assert.Single(log.Errors));
    }

    [Fact]
    public void AHandlerCanClearAllTimers()
    {
        TimerManager.AddTimer("clear", 1, _ => TimerManager.ClearTimer());
        // Due in the same update as "clear", but added after it, so clearing must also stop
        // handlers that are still to run in that update.
        TimerManager.AddTimer("never", 1, Record, "never");

        Advance(1);
        Advance(1);

        Assert.Empty(_calls);
    }

    [Fact]
    public void ClearsTimersByPrefix()
    {
        TimerManager.AddTimer("TeamA", 1, Record, "TeamA");
        TimerManager.AddTimer("Mail", 1, Record, "Mail");
        // TeamA and Mail go through an update before the prefix is cleared. TeamB is added after
        // it and survives, although its name matches.
        Advance(0);
        TimerManager.AddTimer("TeamB", 1, Record, "TeamB");

        TimerManager.ClearTimerWithPrefix("Team");
        Advance(1);
        Advance(1);

        Assert.Equal(["Mail", "TeamB"], _calls);
    }

    [Fact]
    public void RefusesInvalidTimers()
    {
        Assert.False(TimerManager.AddTimer("", 1, Record));
        Assert.False(TimerManager.AddTimerRepeat("k", -1, Record));
        // A negative delay is accepted and runs the handler inside the call, without any update. A
        // repeating timer with a negative interval is refused.
        Assert.True(TimerManager.AddDelayTimer("k", -1, Record, "now"));
        Assert.Equal(["now"], _calls);
    }
}
