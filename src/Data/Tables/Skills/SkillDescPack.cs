namespace Orrin.Data.Tables;

/// <summary>The numbers in the description of a skill at one level, or of a partner's talent.</summary>
public class SkillDescPack : ITemplate<string>
{
    /// <summary>The skill's id, "_" and the level, or the id of a partner's talent.</summary>
    public string Id { get; set; } = "";
    public string strA { get; set; } = "";
    public string strB { get; set; } = "";

    public string GetKey() => Id;
}

[Asset("PropPack/SkillDescPack")]
public class SkillDescPackData : TemplateDict<string, SkillDescPack>;
