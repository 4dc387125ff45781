namespace Orrin.Engine.Animation;

/// <summary>Code that belongs to a state of an animator. Each animator creates its own instance.</summary>
public abstract class StateBehaviour
{
    public virtual void OnEnter(Animator animator, in StateInfo state, int layer) { }

    public virtual void OnUpdate(Animator animator, in StateInfo state, int layer) { }

    public virtual void OnExit(Animator animator, in StateInfo state, int layer) { }
}

/// <summary>What an animator says about a state.</summary>
/// <param name="Time">In clip lengths: 0.5 is the middle of the clip, 2.5 that of its third loop.</param>
/// <param name="Length">Seconds of the clip.</param>
public readonly record struct StateInfo(string Name, string Tag, float Time, float Length);
