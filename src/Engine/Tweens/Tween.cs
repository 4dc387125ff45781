namespace Orrin.Engine.Tweens;

/// <summary>
/// Something that changes over time, and the handle to it. It starts by itself, after the frame hooks of the frame that made it, runs on
/// while its node is hidden, and ends silently with its target.
/// </summary>
public abstract partial class Tween
{
    /// <summary>For <see cref="Loop"/>: until somebody stops it.</summary>
    public const int Endless = -1;

    private double _delay;
    private int _runs = 1;
    private bool _turnsBack;
    private Func<float, float>? _curve;
    private Ease _ease = Ease.QuadOut;
    private Action? _started;
    private Action? _stepped;
    private Action? _ended;
    private bool _hasBegun;

    private protected Tween(EngineObject? target, double duration)
    {
        Target = target;
        Duration = Math.Max(0, duration);
        TweenRunner.Current.Add(this);
    }

    /// <summary>What it changes; null for free values.</summary>
    public EngineObject? Target { get; }

    /// <summary>Until it has ended or was stopped, its delay included.</summary>
    public bool IsRunning { get; internal set; } = true;

    /// <summary>Runs in real time, whatever the game's time scale.</summary>
    public bool IgnoresTimeScale { get; private set; }

    /// <summary>From the start to the end of all runs, the delay included; infinite when there is no end.</summary>
    internal double Length => _delay + (_runs == Endless ? double.PositiveInfinity : Duration * _runs);

    /// <summary>Of one run.</summary>
    private protected double Duration { get; set; }

    private protected virtual bool CanTurnBack => true;

    internal double Time { get; private set; }

    /// <summary>Its target is there still, or it never had one.</summary>
    internal virtual bool HasTarget => Target is null || !Target.HasEnded;

    [LiveResult]
    internal Node? TargetNode => Target is null || Target.IsDestroyed ? null : NodeOf(Target);

    /// <summary>Whether both change the same value of the same object.</summary>
    internal virtual bool ChangesSame(Tween other) => false;

    /// <summary>A newer one takes the value over.</summary>
    internal virtual void GiveWay() => Stop();

    internal virtual bool Moves(EngineObject target) => ReferenceEquals(Target, target);

    /// <summary>A sequence moves it on.</summary>
    internal bool IsPart { get; set; }

    internal bool HasStarted { get; private set; }

    public Tween WithEase(Ease ease)
    {
        (_ease, _curve) = (ease, null);
        return this;
    }

    /// <summary>Follows an authored curve, from 0 to 1 in time and value.</summary>
    public Tween WithCurve(Func<float, float> curve)
    {
        _curve = curve;
        return this;
    }

    public Tween WithDelay(double seconds)
    {
        _delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Runs several times, or <see cref="Endless"/>: from the start each time, or back and forth.</summary>
    public Tween Loop(int runs = Endless, bool backAndForth = false)
    {
        _runs = runs < 0 ? Endless : Math.Max(1, runs);
        _turnsBack = backAndForth;
        return this;
    }

    /// <summary>Jumps to the end value at once and comes back from there to the present one.</summary>
    public virtual Tween From() => this;

    public Tween InRealTime()
    {
        IgnoresTimeScale = true;
        return this;
    }

    /// <summary>Called when the delay is over.</summary>
    public Tween OnStart(Action action)
    {
        _started += action;
        return this;
    }

    /// <summary>Called after every change.</summary>
    public Tween OnStep(Action action)
    {
        _stepped += action;
        return this;
    }

    /// <summary>Called when it has run to its end, never when it is stopped.</summary>
    public Tween OnEnd(Action action)
    {
        _ended += action;
        return this;
    }

    /// <summary>Leaves everything as it is now and tells nobody.</summary>
    public void Stop() => IsRunning = false;

    /// <summary>Goes to the time, in seconds since it was made; what lies between happens on the way.</summary>
    internal void GoTo(double time)
    {
        Time = time;
        if (time < _delay && !HasStarted)
            return;
        if (!HasStarted)
        {
            HasStarted = true;
            TweenRunner.Current.StopOthersOn(this);
            if (!_hasBegun)
                Begin();
            _hasBegun = true;
            Call(_started);
        }

        if (!IsRunning)
            return;
        Show(ProgressAt(Math.Max(0, time - _delay)));
        Call(_stepped);
        if (!IsRunning || time < Length)
            return;
        IsRunning = false;
        Call(_ended);
    }

    /// <summary>Goes back to where it began, to run once more inside a sequence that starts again.</summary>
    internal virtual void Rewind()
    {
        if (_hasBegun && HasTarget)
            Show(ProgressAt(0));
        IsRunning = true;
        HasStarted = false;
        Time = 0;
    }

    /// <summary>Remembers where it starts.</summary>
    private protected virtual void Begin() { }

    /// <summary>Sets the value: 0 is the start, 1 the end; some eases go beyond.</summary>
    private protected abstract void Show(double progress);

    private static Node? NodeOf(EngineObject target)
    {
        var component = target as Component;
        return ReferenceEquals(component, null) ? target as Node : component.Node;
    }

    private double ProgressAt(double time)
    {
        double run = Duration <= 0 ? 1 : time / Duration;
        bool isOver = Duration <= 0 || (_runs != Endless && run >= _runs);
        double whole = isOver ? Math.Max(1, _runs) - 1 : Math.Floor(run);
        double part = isOver ? 1 : run - whole;
        if (_turnsBack && CanTurnBack && whole % 2 == 1)
            part = 1 - part;
        if (_curve != null)
            return _curve((float)part);
        return _ease == Ease.Linear ? part : _ease.At((float)part);
    }

    private void Call(Action? action)
    {
        try
        {
            action?.Invoke();
        }
        catch (Exception error)
        {
            Faults.Report(error, $"a tween of {Target?.ToString() ?? "a value"}");
        }
    }
}
