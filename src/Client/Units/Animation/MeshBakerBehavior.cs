using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>Has the things of a group that show the same animation do so in step, whenever each one appears.</summary>
public sealed class MeshBakerBehavior : Component
{
    private const double Delay = 0.5;

    /// <summary>The state in which they all are.</summary>
    public string showAnimStateName { get; set; } = "";

    /// <summary>Seconds of one round of it.</summary>
    public float showTime { get; set; } = 5;

    protected override void OnEnabled()
    {
        if (showAnimStateName.Length > 0)
            StartRoutine(JoinIn());
    }

    private IEnumerator<Wait?> JoinIn()
    {
        yield return Wait.Seconds(Delay);
        var animators = new List<Animator>();
        Node.GetComponentsBelow(animators, includeInactive: true);
        float round = (float)(World.Clock.RealTime % showTime / showTime);
        foreach (var animator in animators)
            animator.Play(Animator.Hash(showAnimStateName), time: round);
    }
}
