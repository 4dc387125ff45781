/*
 * Spreads iterator methods over frames. RoutineRunner.Start runs a routine up to its first wait
 * and lists it if it isn't finished; each Run then asks IsDue, which judges by the wait that
 * Resume left in CurrentWait. A routine that ends inside Resume resumes the one waiting for it in
 * the same call, without the runner.
 */
namespace Orrin.Engine;

/// <summary>A method that can run over several frames. Another routine may wait for its end.</summary>
public sealed class Routine : Wait
{
    private readonly Component _owner;
    private readonly IEnumerator<Wait?> _steps;
    /// <summary>
    /// Holds one routine. If a second one waits too, it takes the place of the first, which then
    /// goes on when Run finds IsOver true.
    /// </summary>
    private Routine? _waitingRoutine;
    private bool _isRunning;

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

    internal Wait? CurrentWait { get; private set; }

    /// <summary>The number of the frame in which it last ran.</summary>
    internal long LastFrame { get; private set; }

    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        _owner.Routines?.Remove(this);
        // An iterator can't be disposed from within its own step, so Resume does it afterwards.
        if (!_isRunning)
            _steps.Dispose();
    }

    internal void Resume()
    {
        if (IsDone || _isRunning)
            return;
        _isRunning = true;
        LastFrame = _owner.World.Clock.FrameCount;
        try
        {
            bool more;
            // A routine that is already done costs no frame: the iterator moves on at once, unless
            // the step has stopped this routine.
            do
            {
                more = _steps.MoveNext();
                CurrentWait = more ? _steps.Current : null;
            }
            while (!IsDone && CurrentWait is Routine { IsDone: true });

            if (CurrentWait is Routine awaited)
                awaited._waitingRoutine = this;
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
            _isRunning = false;
            if (IsDone)
                _steps.Dispose();
        }

        if (IsDone)
            _waitingRoutine?.Resume();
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

    /// <summary>
    /// Resumes the routines that wait for this moment. Without a moment, it resumes all other routines whose wait is over.
    /// </summary>
    public void Run(long frame, Wait? moment = null)
    {
        // Routines started during the loop are appended beyond this count; Start has already run
        // their first step.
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
        var wait = routine.CurrentWait;
        if (moment != null)
            return ReferenceEquals(wait, moment);
        if (ReferenceEquals(wait, Wait.EndOfFrame) || ReferenceEquals(wait, Wait.FixedStep))
            return false;
        try
        {
            // After a plain yield in frame 7, it is due from frame 8, even if an awaited routine
            // resumed it earlier in this pass.
            return wait is null ? routine.LastFrame < frame : wait.IsOver;
        }
        catch (Exception error)
        {
            Faults.Report(error, $"the wait of routine {routine.Name}");
            // Otherwise the same error would be reported at each check.
            routine.Stop();
            return false;
        }
    }
}
