namespace Orrin.Client.Features;

/// <summary>A passive skill that the role has learned.</summary>
public sealed class PassiveSkillInfo(PassiveSkill passiveSkill)
{
    public readonly PassiveSkill passiveSkill = passiveSkill;
    public int historyMaxLv;
    public int level;
    public int prevLv;
    public int source;

    /// <summary>The key of its level in <see cref="PassiveSkillLvUpData"/>.</summary>
    public string GetPassiveSkillUpId() => $"{passiveSkill.id}{level:000}";
}
