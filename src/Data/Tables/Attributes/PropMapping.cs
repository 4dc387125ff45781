namespace Orrin.Data.Tables;

public class TplPropMapping : ITemplate<string>
{
    /// <summary>An attribute's name.</summary>
    public string ID { get; set; } = "";

    /// <summary>The first digits of the encoded attribute.</summary>
    public string Val { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("PropMapping")]
public class PropMappingData : TemplateDict<string, TplPropMapping>;
