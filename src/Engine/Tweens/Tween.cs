namespace Orrin.Engine.Tweens;

/// <summary>
/// A change over time, and the handle to it. Unless it is part of a <see cref="Sequence"/>, it starts by itself in the next
/// <see cref="FrameStage.Tweens"/>. It runs on while its node is hidden, and ends without callbacks when its target is destroyed.
/// </summary>
public abstract partial class Tween
{
    /// <summary>For <see cref="Loop"/>: until it is stopped.</summary>
    public const int Endless = -1;

    private double _delay;
    private int _runs = 1;
    private bool _isBackAndForth;
    private Func<float, float>? _curve;
    private Ease _ease = Ease.QuadOut;
    private Action? _onStart;
    private Action? _onStep;
    private Action? _onEnd;
    private bool _isPrepared;

    private protected Tween(EngineObject? target, double duration)
    {
        Target = target;
        Duration = Math.Max(0, duration);
        TweenRunner.Current.Add(this);
    }

    /// <summary>The tween ends when this object is destroyed.</summary>
    public EngineObject? Target { get; }

    /// <summary>Also true during its delay.</summary>
    public bool IsRunning { get; internal set; } = true;

    /// <summary>Runs in real time, whatever the game's time scale. A sequence decides this for its parts.</summary>
    public bool IgnoresTimeScale { get; private set; }

    /// <summary>The seconds from the start to the end of all runs, including the delay; infinite if it has no end.</summary>
    internal double Length => _delay + (_runs == Endless ? double.PositiveInfinity : Duration * _runs);

    /// <summary>The seconds of one run.</summary>
    private protected double Duration { get; set; }

    private protected virtual bool CanReverse => true;

    internal double Time { get; private set; }

    /// <summary>Whether its target still exists, or it has none.</summary>
    internal virtual bool HasTarget => Target is null || !Target.HasEnded;

    [LiveResult]
    internal Node? TargetNode => Target is null || Target.IsDestroyed ? null : NodeOf(Target);

    /// <summary>Whether a newer tween replaces this one, because both change the same value.</summary>
    internal virtual bool ChangesSameValue(Tween other) => false;

    /// <summary>Stops because a newer tween changes the same value.</summary>
    internal virtual void StopForNewer() => Stop();

    internal virtual bool Changes(EngineObject target) => ReferenceEquals(Target, target);

    /// <summary>Whether it is part of a sequence, which advances it.</summary>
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

    /// <summary>
    /// Runs several times, or <see cref="Endless"/>: from the start each time, or back and forth. Sequences can only run from the start.
    /// </summary>
    public Tween Loop(int runs = Endless, bool backAndForth = false)
    {
        _runs = runs < 0 ? Endless : Math.Max(1, runs);
        _isBackAndForth = backAndForth;
        return this;
    }

    /// <summary>
    /// Reverses the tween: it jumps to the end value and returns to the present one. Turns, paths, shakes and sequences ignore this.
    /// </summary>
    public virtual Tween From() => this;

    public Tween InRealTime()
    {
        IgnoresTimeScale = true;
        return this;
    }

    /// <summary>Called when the delay is over.</summary>
    public Tween OnStart(Action action)
    {
        _onStart += action;
        return this;
    }

    /// <summary>Called after each step.</summary>
    public Tween OnStep(Action action)
    {
        _onStep += action;
        return this;
    }

    /// <summary>Called when it has run to its end, never when it is stopped.</summary>
    public Tween OnEnd(Action action)
    {
        _onEnd += action;
        return this;
    }

    /// <summary>Stops at the present value, without callbacks.</summary>
    public void Stop() => IsRunning = false;

    /// <summary>Sets the time, in seconds from the start of the delay, and calls the callbacks that are due.</summary>
    internal void GoTo(double time)
    {
        Time = time;
        if (time < _delay && !HasStarted)
            return;
        if (!HasStarted)
        {
            HasStarted = true;
            TweenRunner.Current.StopOthersOn(this);
            if (!_isPrepared)
                Prepare();
            _isPrepared = true;
            Call(_onStart);
        }

        if (!IsRunning)
            return;
        Apply(ProgressAt(Math.Max(0, time - _delay)));
        Call(_onStep);
        if (!IsRunning || time < Length)
            return;
        IsRunning = false;
        Call(_onEnd);
    }

    /// <summary>Returns to the start, for a sequence that runs again.</summary>
    internal virtual void Rewind()
    {
        if (_isPrepared && HasTarget)
            Apply(ProgressAt(0));
        IsRunning = true;
        HasStarted = false;
        Time = 0;
    }

    /// <summary>Stores the start value.</summary>
    private protected virtual void Prepare() { }

    /// <summary>Sets the value: 0 is the start, 1 the end; some eases go beyond.</summary>
    private protected abstract void Apply(double progress);

    private static Node? NodeOf(EngineObject target)
    {
        var component = target as Component;
        return ReferenceEquals(component, null) ? target as Node : component.Node;
    }

    private double ProgressAt(double time)
    {
        double run = Duration <= 0 ? 1 : time / Duration;
        bool isOver = Duration <= 0 || (_runs != Endless && run >= _runs);
        double finishedRuns = isOver ? Math.Max(1, _runs) - 1 : Math.Floor(run);
        double progress = isOver ? 1 : run - finishedRuns;
        if (_isBackAndForth && CanReverse && finishedRuns % 2 == 1)
            progress = 1 - progress;
        if (_curve != null)
            return _curve((float)progress);
        return _ease == Ease.Linear ? progress : _ease.At((float)progress);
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
