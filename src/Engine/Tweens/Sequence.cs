namespace Orrin.Engine.Tweens;

/// <summary>
/// Tweens, pauses and calls one after the other, or side by side. It is a tween itself: it can loop, wait and be stopped.
/// </summary>
public sealed class Sequence : Tween
{
    private readonly List<(double Start, Tween Tween)> _parts = [];
    private double _lastStart;
    private double _lastTime;

    /// <param name="target">The sequence ends when this object, or the target of a part that hasn't ended, is destroyed.</param>
    public Sequence(EngineObject? target = null) : base(target, 0) => WithEase(Ease.Linear);

    internal override bool HasTarget => base.HasTarget && _parts.TrueForAll(static part => !part.Tween.IsRunning || part.Tween.HasTarget);

    /// <summary>Callbacks can't be undone, so a sequence never runs backwards.</summary>
    private protected override bool CanReverse => false;

    /// <summary>Starts a tween when everything before it has ended.</summary>
    public Sequence Then(Tween tween) => Insert(Duration, tween);

    /// <summary>Starts a tween together with the one added last.</summary>
    public Sequence With(Tween tween) => Insert(_lastStart, tween);

    public Sequence Wait(double seconds) => Then(Tween.Wait(seconds));

    public Sequence Then(Action call) => Then(Tween.Wait(0).OnEnd(call));

    internal override void Rewind()
    {
        RewindParts();
        base.Rewind();
    }

    private protected override void Apply(double progress)
    {
        double time = progress * Duration;
        if (time < _lastTime)
        {
            AdvanceParts(Duration);
            RewindParts();
        }

        _lastTime = time;
        AdvanceParts(time);
    }

    internal override bool Changes(EngineObject target) => base.Changes(target) || _parts.Exists(part => part.Tween.Changes(target));

    private void AdvanceParts(double time)
    {
        foreach (var (start, part) in _parts)
            if (IsRunning && part.IsRunning && time >= start)
                part.GoTo(time - start);
    }

    private Sequence Insert(double start, Tween tween)
    {
        if (double.IsInfinity(tween.Length))
            throw new ArgumentException("A tween without end can't be part of a sequence.", nameof(tween));
        tween.IsPart = true;
        _parts.Add((start, tween));
        _lastStart = start;
        Duration = Math.Max(Duration, start + tween.Length);
        return this;
    }

    private void RewindParts()
    {
        for (int i = _parts.Count - 1; i >= 0; i--)
            _parts[i].Tween.Rewind();
        _lastTime = 0;
    }
}
