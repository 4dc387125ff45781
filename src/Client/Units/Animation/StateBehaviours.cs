/*
 * Reacts to a model's animator entering, playing and leaving its states. Most of the classes
 * forward these moments to callbacks that other components set on them, while some also drive the
 * animator's speed or parameters themselves. If the callback is missing on entry, the idle and
 * mounting states send "InitAnimState" to the animator's node, so that its owner can fill it in.
 * Flags and timers are reset in OnEnter, because a behaviour can be entered again.
 */
using Orrin.Engine.Animation;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

public delegate void AnimatorEnter();

public delegate void AnimatorUpdate();

public delegate void AnimatorExit();

public class IdleBehaviour : StateBehaviour
{
    public AnimatorEnter? OnAnimatorIdleEnter;
    public AnimatorUpdate? OnAnimatorIdleUpdate;
    public AnimatorExit? OnAnimatorIdleExit;

    /// <summary>Resets all triggers and bools, since previous requests are obsolete.</summary>
    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        animator.Speed = 1;
        // The component that receives the model's events sets these callbacks.
        if (OnAnimatorIdleEnter == null)
            animator.Node.Send("InitAnimState");
        // Read again after the message, so a callback that was set in response already runs for
        // this entry.
        OnAnimatorIdleEnter?.Invoke();
        // Comes after the callback, so triggers and bools that the callback sets are cleared too.
        animator.ResetSwitches();
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer) => OnAnimatorIdleUpdate?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer) => OnAnimatorIdleExit?.Invoke();
}

/// <summary>
/// Reports a death to callAction late in the animation and again when the state is left, so the
/// callback must tolerate two calls. AnimatorProxy.Rewind clears it before it makes the model
/// stand, or leaving the state would report a death.
/// </summary>
public class DeadBehaviour : StateBehaviour
{
    private const float CallbackProgress = 0.9f;

    public bool bStopCheck;
    public Action? callAction;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        bStopCheck = false;
        animator.Speed = 1;
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer)
    {
        if (bStopCheck || state.Time <= CallbackProgress)
            return;
        // Set before the call, so that later updates of the same state don't repeat it.
        bStopCheck = true;
        callAction?.Invoke();
    }

    public override void OnExit(Animator animator, in StateInfo state, int layer) => callAction?.Invoke();
}

/// <summary>Lets an NPC vary its idle animation: after some seconds, the parameter "Time" is no longer 0.</summary>
public class NpcIdleBehaviour : StateBehaviour
{
    private static readonly int s_time = Animator.Hash("Time");

    /// <summary>Seconds to stand still.</summary>
    public float IdleTime;

    public float ctime;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        ctime = 0;
        // The upper bound is exclusive: 10 to 19 whole seconds, drawn anew on each entry so that
        // NPCs don't move in unison.
        IdleTime = Random.Shared.Next(10, 20);
        animator.SetFloat(s_time, 0);
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer)
    {
        ctime += (float)World.Current!.Clock.FrameTime;
        // With an IdleTime of 12, "Time" stays 0 for 12 seconds, then follows the growing ctime
        // until the state is entered again.
        if (ctime > IdleTime)
            animator.SetFloat(s_time, ctime);
    }
}

/// <summary>For the states in which a rider mounts.</summary>
public class RideUpBehaviour : StateBehaviour
{
    public AnimatorExit? ae;
    public bool rideEnd;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        rideEnd = false;
        if (ae == null)
            animator.Node.Send("InitAnimState");
    }
}

public class RunBehaviour : StateBehaviour
{
    public bool bOpenDustEff = true;
    public bool bMyRole;
    public Action? animatorEnter;
    public Action? animatorExit;
    public Action? animatorUpdate;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        // The two flags only limit the enter callback; those for update and exit run for other
        // units too.
        if (bMyRole && bOpenDustEff)
            animatorEnter?.Invoke();
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer) => animatorUpdate?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer)
    {
        // No exit is reported while the animator's current state is still named "Run".
        if (animator.GetState().Name != "Run")
            animatorExit?.Invoke();
    }
}

/// <summary>For the gathering state.</summary>
public class CollectionBehaviour : StateBehaviour
{
    public Action? Enter;
    public Action? Exit;

    public override void OnEnter(Animator animator, in StateInfo state, int layer) => Enter?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer) => Exit?.Invoke();
}

/// <summary>For attack states: a curve may change the speed of the attack.</summary>
public class AttackBehaviour : StateBehaviour
{
    public Curve? ac;

    /// <summary>The last speed from the curve.</summary>
    public float speed;

    public bool bEvaluate;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        animator.Speed = 1;
        bEvaluate = true;
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer)
    {
        if (ac == null || !bEvaluate)
        {
            animator.Speed = 1;
            return;
        }

        bEvaluate = state.Time < 1;
        // Also stores the curve's value in the field: 1.4 at time 0.5 sets both speeds to 1.4.
        // From time 1 on, the animator returns to 1 and the field keeps its last value.
        animator.Speed = bEvaluate ? speed = ac.Evaluate(state.Time) : 1;
    }

    public override void OnExit(Animator animator, in StateInfo state, int layer) => animator.Speed = 1;

    /// <summary>
    /// The argument is the new value of bEvaluate: false stops the curve, and the next update sets
    /// the speed to 1; true resumes it.
    /// </summary>
    public void StopEvaluateSpeed(bool val) => bEvaluate = val;
}
