namespace Orrin.Data.Tables;

/// <summary>What a role without a weapon holds, by career.</summary>
public class GuideModel : ITemplate<string>
{
    /// <summary>The career.</summary>
    public string ID { get; set; } = "";
    public string Cloth { get; set; } = "";
    public string Weapon { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("GuideModel")]
public class GuideModelData : TemplateDict<string, GuideModel>;
