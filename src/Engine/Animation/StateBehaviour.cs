namespace Orrin.Engine.Animation;

/// <summary>Code on a state of an animator. Each animator makes its own.</summary>
public abstract class StateBehaviour
{
    public virtual void OnEnter(Animator animator, in StateInfo state, int layer) { }

    public virtual void OnUpdate(Animator animator, in StateInfo state, int layer) { }

    public virtual void OnExit(Animator animator, in StateInfo state, int layer) { }
}

/// <summary>What an animator says about a state.</summary>
/// <param name="Time">Times the clip has run: 0.5 is its middle, 2.5 the middle of the third round.</param>
/// <param name="Length">Seconds of the clip.</param>
public readonly record struct StateInfo(string Name, string Tag, float Time, float Length);
