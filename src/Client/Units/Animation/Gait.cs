using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>Matches the walk and run animations to the speed, so that feet don't slide.</summary>
public static class Gait
{
    private const string RunClip = "RunT0";
    private const string WalkClip = "Walk";

    /// <summary>The highest multiple of its own speed at which the walk still looks natural.</summary>
    private const float MaxWalkFactor = 1.75f;

    /// <summary>Chooses walk or run, and sets the animation's speed.</summary>
    /// <param name="speed">Metres per second, at the model's original size.</param>
    public static void Match(Animator animator, float speed)
    {
        if (Find(animator, RunClip) is not { GroundSpeed: > 0 } gait || speed <= 0)
            return;
        if (Find(animator, WalkClip) is { } walk && walk.GroundSpeed < gait.GroundSpeed)
        {
            gait = speed <= walk.GroundSpeed * MaxWalkFactor ? walk : gait;
            animator.ReplaceClip(RunClip, gait);
        }
        animator.SetFloat(ActionName.RunSpeed, speed / gait.GroundSpeed);
    }

    /// <summary>Restores the run animation before the model is reused.</summary>
    public static void Reset(Animator animator) => animator.ReplaceClip(RunClip, null);

    [LiveResult]
    private static AnimationClip? Find(Animator animator, string name) =>
        animator.Controller.OrNull()?.Clips.Find(clip => clip.Name == name).OrNull();
}
