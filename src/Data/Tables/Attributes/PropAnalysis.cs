namespace Orrin.Data.Tables;

/// <summary>
/// A kind of attribute. An attribute can be encoded as one number: the kind's id times <see cref="AmountRange"/>, plus the amount in units
/// of <see cref="Step"/>.
/// </summary>
public class PropAnalysisTpl : ITemplate<int>
{
    public const int AmountRange = 100_000;

    public int ID { get; set; }
    public string PropName { get; set; } = "";

    /// <summary>The amount of one unit.</summary>
    public int Step { get; set; }

    public int GetKey() => ID;
}

[Asset("PropPack/PropAnalysis")]
public class PropAnalysisData : TemplateDict<int, PropAnalysisTpl>;
