namespace Orrin.Data.Tables;

/// <summary>A rule of the bounty board by its name.</summary>
public class WantedConfigTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Value { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("WantedConfig")]
public class WantedConfigData : TemplateDict<string, WantedConfigTpl>
{
    /// <summary>The value, or an empty text.</summary>
    public string GetConfig(string id) => Find(id)?.Value ?? "";

    public int GetIntConfig(string id, int defaultValue) => TemplateUtilTools.IntParse(GetConfig(id), defaultValue);

    public float GetFloatConfig(string id, float defaultValue) => TemplateUtilTools.FloatParse(GetConfig(id), defaultValue);
}
