namespace Orrin.Engine;

/// <summary>What a routine yields to be resumed later. Null stands for the next frame.</summary>
public abstract class Wait
{
    /// <summary>For the moment when the picture is finished.</summary>
    public static Wait EndOfFrame { get; } = new Moment();

    /// <summary>For the next fixed step.</summary>
    public static Wait FixedStep { get; } = new Moment();

    /// <summary>Whether the routine may go on.</summary>
    protected internal abstract bool IsOver { get; }

    /// <summary>For some seconds of game time.</summary>
    public static Wait Seconds(double seconds) => new Delay(World.Current.Clock, seconds);

    /// <summary>Until the test holds; it runs once a frame.</summary>
    public static Wait Until(Func<bool> test) => new Condition(test);

    private sealed class Moment : Wait
    {
        protected internal override bool IsOver => true;
    }

    private sealed class Delay(Clock clock, double seconds) : Wait
    {
        private readonly double _end = clock.Time + seconds;

        protected internal override bool IsOver => clock.Time >= _end;
    }

    private sealed class Condition(Func<bool> test) : Wait
    {
        protected internal override bool IsOver => test();
    }
}
