namespace Orrin.Data.Tables;

/// <summary>The weapon that is drawn for a role without a weapon, by career.</summary>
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
