namespace Orrin.Data.Tables;

/// <summary>The main attribute of a career, and the texts that explain the attributes to its players.</summary>
public class RolePropByJobTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The attribute that adds more attack for this career than for others: "SNH", "Agile" or "PNY".</summary>
    public string MainProp { get; set; } = "";
    public string SNHDesc { get; set; } = "";
    public string AgileDesc { get; set; } = "";
    public string PNYDesc { get; set; } = "";
    public string TotalDesc { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("PropPack/RolePropByJob")]
public class RolePropByJobData : TemplateDict<int, RolePropByJobTpl>;
