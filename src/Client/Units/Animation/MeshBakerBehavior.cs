using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>Synchronizes the animations of a group of objects, even if they appear at different times.</summary>
public sealed class MeshBakerBehavior : Component
{
    private const double DelaySeconds = 0.5;

    /// <summary>The animation state that they all play.</summary>
    public string showAnimStateName { get; set; } = "";

    /// <summary>The length of one cycle in seconds.</summary>
    public float showTime { get; set; } = 5;

    protected override void OnEnabled()
    {
        if (showAnimStateName.Length > 0)
            StartRoutine(Synchronize());
    }

    private IEnumerator<Wait?> Synchronize()
    {
        yield return Wait.Seconds(DelaySeconds);
        var animators = new List<Animator>();
        Node.GetComponentsBelow(animators, includeInactive: true);
        float phase = (float)(World.Clock.RealTime % showTime / showTime);
        foreach (var animator in animators)
            animator.Play(Animator.Hash(showAnimStateName), time: phase);
    }
}
