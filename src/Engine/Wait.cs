namespace Orrin.Engine;

/// <summary>What a routine yields to be resumed later. Null stands for the next frame.</summary>
public abstract class Wait
{
    /// <summary>Waits until the frame has been drawn.</summary>
    public static Wait EndOfFrame { get; } = new Moment();

    /// <summary>Waits for the next fixed step.</summary>
    public static Wait FixedStep { get; } = new Moment();

    /// <summary>Whether the routine may go on.</summary>
    protected internal abstract bool IsOver { get; }

    /// <summary>Waits for some seconds of game time.</summary>
    public static Wait Seconds(double seconds) => new Delay(World.Current.Clock, seconds);

    /// <summary>Waits until a condition is true. It is checked once per frame.</summary>
    public static Wait Until(Func<bool> condition) => new Condition(condition);

    private sealed class Moment : Wait
    {
        protected internal override bool IsOver => true;
    }

    private sealed class Delay(Clock clock, double seconds) : Wait
    {
        private readonly double _end = clock.Time + seconds;

        protected internal override bool IsOver => clock.Time >= _end;
    }

    private sealed class Condition(Func<bool> condition) : Wait
    {
        protected internal override bool IsOver => condition();
    }
}
