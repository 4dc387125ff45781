using Orrin.Engine.Animation;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>Called when a state of a body's animation begins.</summary>
public delegate void AnimatorEnter();

/// <summary>Called in every frame of a state.</summary>
public delegate void AnimatorUpdate();

/// <summary>Called when a state is left.</summary>
public delegate void AnimatorExit();

/// <summary>On the states in which a body stands.</summary>
public class IdleBehaviour : StateBehaviour
{
    public AnimatorEnter? OnAnimatorIdleEnter;
    public AnimatorUpdate? OnAnimatorIdleUpdate;
    public AnimatorExit? OnAnimatorIdleExit;

    /// <summary>Whatever was asked for before is over: all triggers and bools go back.</summary>
    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        animator.Speed = 1;
        // The receiver of the model's events sets the calls.
        if (OnAnimatorIdleEnter == null)
            animator.Node.Send("InitAnimState");
        OnAnimatorIdleEnter?.Invoke();
        animator.ResetSwitches();
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer) => OnAnimatorIdleUpdate?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer) => OnAnimatorIdleExit?.Invoke();
}

/// <summary>On the state in which a body dies.</summary>
public class DeadBehaviour : StateBehaviour
{
    private const float NearlyOver = 0.9f;

    public bool bStopCheck;
    public Action? callAction;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        bStopCheck = false;
        animator.Speed = 1;
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer)
    {
        if (bStopCheck || state.Time <= NearlyOver)
            return;
        bStopCheck = true;
        callAction?.Invoke();
    }

    public override void OnExit(Animator animator, in StateInfo state, int layer) => callAction?.Invoke();
}

/// <summary>Lets townsfolk do something else now and then: after some seconds the parameter "Time" begins to grow.</summary>
public class NpcIdleBehaviour : StateBehaviour
{
    private static readonly int s_time = Animator.Hash("Time");

    /// <summary>Seconds to stand still.</summary>
    public float IdleTime;

    public float ctime;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        ctime = 0;
        IdleTime = Random.Shared.Next(10, 20);
        animator.SetFloat(s_time, 0);
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer)
    {
        ctime += (float)World.Current!.Clock.FrameTime;
        if (ctime > IdleTime)
            animator.SetFloat(s_time, ctime);
    }
}

/// <summary>On the states in which a rider gets on.</summary>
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

/// <summary>On the state in which a body runs.</summary>
public class RunBehaviour : StateBehaviour
{
    public bool bOpenDustEff = true;
    public bool bMyRole;
    public Action? animatorEnter;
    public Action? animatorExit;
    public Action? animatorUpdate;

    public override void OnEnter(Animator animator, in StateInfo state, int layer)
    {
        if (bMyRole && bOpenDustEff)
            animatorEnter?.Invoke();
    }

    public override void OnUpdate(Animator animator, in StateInfo state, int layer) => animatorUpdate?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer)
    {
        if (animator.GetState().Name != "Run")
            animatorExit?.Invoke();
    }
}

/// <summary>On the state in which a body gathers.</summary>
public class CollectionBehaviour : StateBehaviour
{
    public Action? Enter;
    public Action? Exit;

    public override void OnEnter(Animator animator, in StateInfo state, int layer) => Enter?.Invoke();

    public override void OnExit(Animator animator, in StateInfo state, int layer) => Exit?.Invoke();
}

/// <summary>On the states in which a body strikes: a curve may slow the blow down and speed it up.</summary>
public class AttackBehaviour : StateBehaviour
{
    public Curve? ac;

    /// <summary>The last speed that the curve gave.</summary>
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
        animator.Speed = bEvaluate ? speed = ac.Evaluate(state.Time) : 1;
    }

    public override void OnExit(Animator animator, in StateInfo state, int layer) => animator.Speed = 1;

    public void StopEvaluateSpeed(bool val) => bEvaluate = val;
}
