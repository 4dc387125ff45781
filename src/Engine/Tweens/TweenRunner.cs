namespace Orrin.Engine.Tweens;

/// <summary>Moves the tweens of a world on, in the order in which they were made.</summary>
internal sealed class TweenRunner
{
    private readonly World _world;
    private readonly List<Tween> _running = [];

    public TweenRunner(World world)
    {
        _world = world;
        world.At(FrameStage.Tweens, Run);
    }

    public static TweenRunner Current => World.Current.Service(static world => new TweenRunner(world));

    public void Add(Tween tween) => _running.Add(tween);

    public void Stop(EngineObject target)
    {
        foreach (var tween in _running)
            if (tween.Moves(target))
                tween.Stop();
    }

    /// <summary>
    /// A copy that goes back to its pool must not be moved for its next owner. What never ends belongs to the copy itself.
    /// </summary>
    public void StopBelow(Node top)
    {
        foreach (var tween in _running)
            if (tween.IsRunning && !double.IsInfinity(tween.Length) && tween.TargetNode is { } node && node.IsBelow(top))
                tween.Stop();
    }

    /// <summary>
    /// The newer of two tweens on one value wins. A sequence goes on: whoever begins another on the same object stops the first.
    /// </summary>
    public void StopOthersOn(Tween newer)
    {
        foreach (var tween in _running)
            if (tween.IsRunning && tween.HasStarted && !ReferenceEquals(tween, newer) && tween.ChangesSame(newer))
                tween.GiveWay();
    }

    public bool IsTweening(EngineObject target)
    {
        foreach (var tween in _running)
            if (tween is { IsRunning: true, IsPart: false } && tween.Moves(target))
                return true;
        return false;
    }

    private void Run()
    {
        // What a callback adds starts in the next frame.
        int count = _running.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var tween = _running[i];
            if (tween.IsPart)
                continue;
            if (tween.IsRunning && tween.HasTarget)
                MoveOn(tween);
            else
                tween.Stop();
            if (tween.IsRunning)
                _running[kept++] = tween;
        }

        _running.RemoveRange(kept, count - kept);
    }

    private void MoveOn(Tween tween)
    {
        try
        {
            tween.GoTo(tween.Time + (tween.IgnoresTimeScale ? _world.Clock.RealFrameTime : _world.Clock.FrameTime));
        }
        catch (Exception error)
        {
            tween.Stop();
            Faults.Report(error, $"a tween of {tween.Target?.ToString() ?? "a value"}");
        }
    }
}
