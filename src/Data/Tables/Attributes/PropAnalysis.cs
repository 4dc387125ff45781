namespace Orrin.Data.Tables;

/// <summary>
/// A kind of attribute. An attribute can be one number: its kind times <see cref="AmountRange"/>, and how many units there are of it.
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
