namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    /// <summary>Takes the next enemy nearby for the target.</summary>
    public static void ChangeSkillTarget() => Unbuilt.HereForPress();

    /// <summary>Seconds until a skill can be cast again; 0 or less when it is ready.</summary>
    public static float GetSkillCD(string skillID) => Unbuilt.Here(0f);

    public static void CastSkill(string skillID) => Unbuilt.Here();
}
