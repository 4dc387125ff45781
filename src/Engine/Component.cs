using System.Runtime.CompilerServices;

namespace Orrin.Engine;

/// <summary>
/// A piece of behaviour on a node. Only hooks that a class overrides are called. An exception in a hook is logged, and everything else goes
/// on.
/// </summary>
public abstract class Component : EngineObject
{
    private bool _enabled = true;
    private bool _created;

    protected Component() : base("")
    {
        Name = GetType().Name;
        Hooks = HookTable.Of(GetType());
    }

    public Node Node { get; internal set; } = null!;

    public World World => Node.World;

    public bool Enabled
    {
        get => _enabled;
        set
        {
            _enabled = value;
            Refresh();
        }
    }

    /// <summary>Whether the component is enabled and its node is active in the tree. Only then its frame hooks are called.</summary>
    public bool IsLive { get; private set; }

    internal HookKinds Hooks { get; }

    internal bool HadFirstFrame { get; set; }

    internal List<Routine>? Routines { get; set; }

    /// <summary>
    /// Called once, when the node is active for the first time. That can be inside the call that adds the component or activates the node.
    /// </summary>
    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    /// <summary>Called once, in the first frame that finds the component live.</summary>
    protected internal virtual void OnFirstFrame() { }

    /// <summary>Called for every <see cref="Clock.StepLength"/> of game time, but only a few times in a long frame.</summary>
    protected internal virtual void OnFixedStep() { }

    protected internal virtual void OnFrame() { }

    /// <summary>Called after tweens and animations, before the frame is drawn.</summary>
    protected internal virtual void OnLateFrame() { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    protected internal virtual void OnPaused() { }

    protected internal virtual void OnResumed() { }

    protected internal virtual void OnQuitting() { }

    /// <summary>Removes the component. Its last hooks run inside this call.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        Node.Remove(this);
        End();
    }

    /// <summary>
    /// Starts a routine and runs it up to its first wait. It goes on while the node is inactive, and ends with the component.
    /// </summary>
    public Routine StartRoutine(IEnumerator<Wait?> steps, [CallerArgumentExpression(nameof(steps))] string name = "")
    {
        var routine = new Routine(this, steps, name.Split('(')[0].Trim());
        if (HasEnded)
            routine.Stop();
        else
            World.Routines.Start(routine);
        return routine;
    }

    /// <summary>Stops all routines that were started as a call of the named method.</summary>
    public void StopRoutine(string name)
    {
        for (int i = (Routines?.Count ?? 0) - 1; i >= 0; i--)
            if (Routines![i].Name == name)
                Routines[i].Stop();
    }

    public void StopRoutines()
    {
        while (Routines is { Count: > 0 } running)
            running[^1].Stop();
    }

    internal override bool HasEnded => IsDestroyed || (!ReferenceEquals(Node, null) && Node.HasEnded);

    internal void SetEnabledSilently(bool enabled) => _enabled = enabled;

    /// <summary>Calls the hooks that the current flags require. Hooks may call this themselves.</summary>
    internal void Refresh()
    {
        if (!_created)
        {
            if (IsDestroyed || !Node.ActiveInTree)
                return;
            _created = true;
            World.Register(this);
            Call(HookKinds.Created);
        }

        bool live = _enabled && !IsDestroyed && Node.ActiveInTree;
        if (live == IsLive)
            return;
        IsLive = live;
        if (live && !HadFirstFrame)
            World.AwaitFirstFrame(this);
        Call(live ? HookKinds.Enabled : HookKinds.Disabled);
    }

    /// <summary>Marks the component as destroyed and calls its last hooks.</summary>
    internal void End()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        Refresh();
        StopRoutines();
        if (!_created)
            return;
        Call(HookKinds.Destroyed);
        World.Unregister(this);
    }

    internal void Call(HookKinds hook)
    {
        if ((Hooks & hook) == 0)
            return;
        try
        {
            switch (hook)
            {
                case HookKinds.Created: OnCreated(); break;
                case HookKinds.Enabled: OnEnabled(); break;
                case HookKinds.FirstFrame: OnFirstFrame(); break;
                case HookKinds.FixedStep: OnFixedStep(); break;
                case HookKinds.Frame: OnFrame(); break;
                case HookKinds.LateFrame: OnLateFrame(); break;
                case HookKinds.Disabled: OnDisabled(); break;
                case HookKinds.Destroyed: OnDestroyed(); break;
                case HookKinds.Paused: OnPaused(); break;
                case HookKinds.Resumed: OnResumed(); break;
                case HookKinds.Quitting: OnQuitting(); break;
            }
        }
        catch (Exception error)
        {
            Faults.Report(error, $"{GetType().Name}.On{hook} on {Node.Path}");
        }
    }
}
