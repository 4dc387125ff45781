using System.Numerics;

namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    /// <summary>Plays a skill that somebody uses on a target and at a place.</summary>
    public static void PlaySkill(string strSkillName, CGameObject cObj, CGameObject? target, Vector3 dest) => Unbuilt.Here();

    /// <summary>Null for an unknown skill.</summary>
    public static SkillInfo? GetSkillInfo(string skill) => Unbuilt.Here<SkillInfo?>(null);
}
