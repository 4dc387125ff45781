namespace Orrin.Data.Tables;

/// <summary>How often a role of a VIP level gains a skill point for its partners.</summary>
public class PartnerSkillPointTpl : ITemplate<int>
{
    public int vipLevel { get; set; }

    /// <summary>Milliseconds.</summary>
    public int timeInterval { get; set; }

    public int GetKey() => vipLevel;
}

[Asset("PartnerSkillPoint")]
public class PartnerSkillPointData : TemplateDict<int, PartnerSkillPointTpl>
{
    public PartnerSkillPointTpl? GetSkillPointInfoByVipLevel(int vipLevel) => GetTemplate(vipLevel);
}
