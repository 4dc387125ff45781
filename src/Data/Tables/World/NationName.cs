namespace Orrin.Data.Tables;

/// <summary>The name of a nation and the regions that bear it.</summary>
public class NationNameTemplate : ITemplate<string>
{
    public string id { get; set; } = "";

    /// <summary>The first region that no longer belongs to it. The rows are sorted by this number.</summary>
    public string regionID { get; set; } = "";
    [KeyOf(typeof(NameStringData))] public string name { get; set; } = "";

    public string GetKey() => regionID;
}

[Asset("NationName")]
public class NationNameData : TemplateDict<string, NationNameTemplate>;
