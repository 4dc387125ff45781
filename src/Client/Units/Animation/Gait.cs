using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>Keeps feet from sliding, at whatever speed the server lets somebody go.</summary>
public static class Gait
{
    private const string Run = "RunT0";
    private const string Walk = "Walk";

    /// <summary>Beyond this multiple of its own speed a walk looks hurried.</summary>
    private const float BriskWalk = 1.75f;

    /// <summary>Lets a body walk or run, and as fast as it goes.</summary>
    /// <param name="speed">Metres a second, for a body of the size in which it was made.</param>
    public static void Match(Animator animator, float speed)
    {
        if (Find(animator, Run) is not { GroundSpeed: > 0 } gait || speed <= 0)
            return;
        if (Find(animator, Walk) is { } walk && walk.GroundSpeed < gait.GroundSpeed)
        {
            gait = speed <= walk.GroundSpeed * BriskWalk ? walk : gait;
            animator.ReplaceClip(Run, gait);
        }
        animator.SetFloat(ActionName.RunSpeed, speed / gait.GroundSpeed);
    }

    /// <summary>Lets a body run again, for whoever gets it next.</summary>
    public static void Reset(Animator animator) => animator.ReplaceClip(Run, null);

    [LiveResult]
    private static AnimationClip? Find(Animator animator, string name) =>
        animator.Controller.OrNull()?.Clips.Find(clip => clip.Name == name).OrNull();
}
