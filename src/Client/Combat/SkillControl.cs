namespace Orrin.Client.Combat;

/// <summary>The skills of the player's role.</summary>
public static partial class SkillControl
{
    /// <summary>Uses a skill as if its key were pressed.</summary>
    public static void PressSkill(string strSkillID) => Unbuilt.Here();

    /// <summary>Takes the mark off the target.</summary>
    public static void DestroyLockEffect() => Unbuilt.Here();
}
