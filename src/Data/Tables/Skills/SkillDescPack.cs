namespace Orrin.Data.Tables;

/// <summary>The numbers in a skill's description: one skill at one level.</summary>
public class SkillDescPack : ITemplate<string>
{
    /// <summary>For a passive skill its id, "_" and the level.</summary>
    public string Id { get; set; } = "";
    public string strA { get; set; } = "";
    public string strB { get; set; } = "";

    public string GetKey() => Id;
}

[Asset("PropPack/SkillDescPack")]
public class SkillDescPackData : TemplateDict<string, SkillDescPack>;
