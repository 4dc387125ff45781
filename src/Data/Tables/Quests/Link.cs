namespace Orrin.Data.Tables;

/// <summary>A link that opens a window or starts an action.</summary>
public class LinkTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string ConfigID { get; set; } = "";
    [TextKey] public string Des { get; set; } = "";
    [KeyOf(typeof(FuncRecData))] public string UIPanel { get; set; } = "";
    public string Params { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("Link")]
public class LinkData : TemplateDict<string, LinkTpl>;
