using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Tools;

public sealed class TimerTests : IDisposable
{
    private readonly List<string> _heard = [];
    private double _now;

    public TimerTests()
    {
        TimerManager.ClearTimer();
        Step(0);
    }

    public void Dispose() => TimerManager.ClearTimer();

    private void Step(double seconds) => TimerManager.Update(_now += seconds);

    private void Hear(object?[] args) => _heard.Add((string)args[0]!);

    [Fact]
    public void FiresOnceWhenItsTimeIsOver()
    {
        TimerManager.AddTimer("once", 2, Hear, "once");
        TimerManager.AddDelayTimer("delay", 2, Hear, "delay");
        TimerManager.AddTimer("soon", 0, Hear, "soon");

        Step(0.1);
        Assert.Equal(["soon"], _heard);
        Step(2);
        Step(5);

        Assert.Equal(["soon", "delay", "once"], _heard);
        Assert.False(TimerManager.IsRunning("once"));
    }

    [Fact]
    public void KeepsTheTimeLeftWhenTheClockStartsAnew()
    {
        Step(100);
        TimerManager.AddTimerRepeat("frames", 0, Hear, "frame");
        TimerManager.AddTimer("once", 2, Hear, "once");
        Step(1);
        Step(-101);
        _heard.Clear();
        Step(0.5);
        Assert.Equal(["frame"], _heard);
        Step(0.6);
        Assert.Equal(["frame", "frame", "once"], _heard);
    }

    [Fact]
    public void RepeatsWithoutCatchingUp()
    {
        TimerManager.AddTimerRepeat("tick", 1, Hear, "tick");

        Step(1);
        Step(0.5);
        Step(3.5);
        Step(0.5);

        Assert.Equal(["tick", "tick"], _heard);
    }

    [Fact]
    public void CountsDownWholeSeconds()
    {
        var counts = new List<int>();
        TimerManager.AddTimerCount("count", 3, (count, args) => counts.Add(count + (int)args[0]!), 100);

        for (int i = 0; i < 60; i++)
            Step(0.1);

        Assert.Equal([103, 102, 101, 100], counts);
        Assert.False(TimerManager.IsHaveTimer("count"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHandlerMayStartItsTimerAgain(bool delayed)
    {
        int fired = 0;
        Start();

        for (int i = 0; i < 5; i++)
            Step(1.5);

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
    public void AStartReplacesAndADestroyEnds()
    {
        TimerManager.AddTimer("a", 1, Hear, "old a");
        TimerManager.AddTimer("b", 1, Hear, "b");
        TimerManager.AddTimer("c", 1, Hear, "old c");
        Step(0.5);

        TimerManager.AddTimer("a", 1, Hear, "new a");
        TimerManager.Destroy("b");
        TimerManager.Destroy("c");
        TimerManager.AddTimer("c", 1, Hear, "new c");

        Assert.False(TimerManager.IsHaveTimer("b"));
        Assert.True(TimerManager.IsHaveTimer("c"));
        Step(2);
        Assert.Equal(["new a", "new c"], _heard);
    }

    [Fact]
    public void AFailingHandlerEndsOnlyItsOwnTimer()
    {
        using var log = new LogCapture();
        TimerManager.AddTimerRepeat("bad", 1, _ => throw new InvalidOperationException("broken"));
        TimerManager.AddTimerRepeat("good", 1, Hear, "good");

        Step(1);
        Step(1);

        Assert.Equal(["good", "good"], _heard);
        Assert.Contains("broken", Assert.Single(log.Errors));
    }

    [Fact]
    public void AHandlerMayClearAllTimers()
    {
        TimerManager.AddTimer("clear", 1, _ => TimerManager.ClearTimer());
        TimerManager.AddTimer("never", 1, Hear, "never");

        Step(1);
        Step(1);

        Assert.Empty(_heard);
    }

    [Fact]
    public void AFamilyEndsByItsPrefix()
    {
        TimerManager.AddTimer("TeamA", 1, Hear, "TeamA");
        TimerManager.AddTimer("Mail", 1, Hear, "Mail");
        Step(0);
        TimerManager.AddTimer("TeamB", 1, Hear, "TeamB");

        TimerManager.ClearTimerWithPrefix("Team");
        Step(1);
        Step(1);

        Assert.Equal(["Mail", "TeamB"], _heard);
    }

    [Fact]
    public void RefusesWhatCannotRun()
    {
        Assert.False(TimerManager.AddTimer("", 1, Hear));
        Assert.False(TimerManager.AddTimerRepeat("k", -1, Hear));
        Assert.True(TimerManager.AddDelayTimer("k", -1, Hear, "now"));
        Assert.Equal(["now"], _heard);
    }
}
