namespace Orrin.Client.Combat;

/// <summary>The skills of the player's role.</summary>
public static partial class SkillControl
{
    /// <summary>Takes the mark off the target.</summary>
    public static void DestroyLockEffect() => Unbuilt.Here();
}
