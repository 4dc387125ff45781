namespace Orrin.Data.Tables;

public class TplCumulativeAwards : ITemplate<int>
{
    public int ID { get; set; }
    public string Award { get; set; } = "";
    public int NeedDay { get; set; }

    public int GetKey() => ID;
}

/// <summary>The awards for signing in on a number of days. Not used.</summary>
[Asset("CumulativeAwards")]
public class CumulativeAwardsData : TemplateDict<int, TplCumulativeAwards>;
