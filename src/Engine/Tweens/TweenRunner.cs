namespace Orrin.Engine.Tweens;

/// <summary>Advances the tweens of a world, in the order of their creation.</summary>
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
            if (tween.Changes(target))
                tween.Stop();
    }

    /// <summary>
    /// Stops the tweens of a node that returns to its pool, and of those below it, so that they don't change it for its next owner. Endless
    /// ones go on: they count as part of the node.
    /// </summary>
    public void StopBelow(Node top)
    {
        foreach (var tween in _running)
            if (tween.IsRunning && !double.IsInfinity(tween.Length) && tween.TargetNode is { } node && node.IsBelow(top))
                tween.Stop();
    }

    /// <summary>
    /// Stops the tweens that a newly started one replaces. Sequences, turns and paths aren't replaced: code that starts another one for the
    /// same object must stop the first.
    /// </summary>
    public void StopOthersOn(Tween newer)
    {
        foreach (var tween in _running)
            if (tween.IsRunning && tween.HasStarted && !ReferenceEquals(tween, newer) && tween.ChangesSameValue(newer))
                tween.StopForNewer();
    }

    public bool IsTweening(EngineObject target)
    {
        foreach (var tween in _running)
            if (tween is { IsRunning: true, IsPart: false } && tween.Changes(target))
                return true;
        return false;
    }

    private void Run()
    {
        // Tweens that callbacks add start in the next frame.
        int count = _running.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var tween = _running[i];
            if (tween.IsPart)
                continue;
            if (tween.IsRunning && tween.HasTarget)
                Advance(tween);
            else
                tween.Stop();
            if (tween.IsRunning)
                _running[kept++] = tween;
        }

        _running.RemoveRange(kept, count - kept);
    }

    private void Advance(Tween tween)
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
