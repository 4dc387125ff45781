/*
 * Looks up a skill's icon by the skill's id alone, so the levels of a skill share one row and one
 * icon.
 */
namespace Orrin.Data.Tables;

/// <summary>The icon of a partner's skill.</summary>
public class PartnerSkillInfoTpl : ITemplate<string>
{
    public string skillID { get; set; } = "";
    public string Icon { get; set; } = "";

    public string GetKey() => skillID;
}

[Asset("PartnerSkillInfo")]
public class PartnerSkillInfoData : TemplateDict<string, PartnerSkillInfoTpl>
{
    public PartnerSkillInfoTpl? GetSkillInfoByID(string skillId) => Find(skillId);
}
