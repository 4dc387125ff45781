namespace Orrin.Engine;

/// <summary>A method that runs over several frames. Another routine may wait for its end.</summary>
public sealed class Routine : Wait
{
    private readonly Component _owner;
    private readonly IEnumerator<Wait?> _steps;
    private Routine? _follower;
    private bool _running;

    internal Routine(Component owner, IEnumerator<Wait?> steps, string name)
    {
        _owner = owner;
        _steps = steps;
        Name = name;
        (owner.Routines ??= []).Add(this);
    }

    public string Name { get; }

    public bool IsDone { get; private set; }

    protected internal override bool IsOver => IsDone;

    internal Wait? Waiting { get; private set; }

    /// <summary>The frame that last ran it.</summary>
    internal long Frame { get; private set; }

    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        _owner.Routines?.Remove(this);
        if (!_running)
            _steps.Dispose();
    }

    internal void Resume()
    {
        if (IsDone || _running)
            return;
        _running = true;
        Frame = _owner.World.Clock.FrameCount;
        try
        {
            bool more;
            do
            {
                more = _steps.MoveNext();
                Waiting = more ? _steps.Current : null;
            }
            while (!IsDone && Waiting is Routine { IsDone: true });

            if (Waiting is Routine other)
                other._follower = this;
            if (!more)
                Stop();
        }
        catch (Exception error)
        {
            Faults.Report(error, $"routine {Name} of {_owner}");
            Stop();
        }
        finally
        {
            _running = false;
            if (IsDone)
                _steps.Dispose();
        }

        if (IsDone)
            _follower?.Resume();
    }
}

/// <summary>Resumes the routines of a world at the moments they wait for.</summary>
internal sealed class RoutineRunner
{
    private readonly List<Routine> _routines = [];

    public void Start(Routine routine)
    {
        routine.Resume();
        if (routine.IsDone)
            return;
        _routines.Add(routine);
    }

    /// <summary>Resumes those that wait for the moment or, without one, those whose wait is over.</summary>
    public void Run(long frame, Wait? moment = null)
    {
        int count = _routines.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = _routines[i];
            if (!routine.IsDone && IsDue(routine, frame, moment))
                routine.Resume();
        }

        if (moment == null)
            _routines.RemoveAll(static routine => routine.IsDone);
    }

    private static bool IsDue(Routine routine, long frame, Wait? moment)
    {
        var waiting = routine.Waiting;
        if (moment != null)
            return ReferenceEquals(waiting, moment);
        if (ReferenceEquals(waiting, Wait.EndOfFrame) || ReferenceEquals(waiting, Wait.FixedStep))
            return false;
        try
        {
            return waiting is null ? routine.Frame < frame : waiting.IsOver;
        }
        catch (Exception error)
        {
            Faults.Report(error, $"the wait of routine {routine.Name}");
            routine.Stop();
            return false;
        }
    }
}
