namespace Orrin.Data.Tables;

/// <summary>A kind of attribute within encoded ids, which are the kind times 100000 plus a number of units.</summary>
public class PropAnalysisTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string PropName { get; set; } = "";

    /// <summary>The amount of one unit.</summary>
    public int Step { get; set; }

    public int GetKey() => ID;
}

[Asset("PropPack/PropAnalysis")]
public class PropAnalysisData : TemplateDict<int, PropAnalysisTpl>;
