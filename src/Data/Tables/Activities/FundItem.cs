namespace Orrin.Data.Tables;

public class TplFundItem : ITemplate<int>
{
    public int ID { get; set; }
    public int Level { get; set; }
    public int Gold { get; set; }
    [RunTime] public int condition { get; set; }

    public int GetKey() => ID;
}

/// <summary>The steps in which a fund pays back.</summary>
[Asset("FundItem")]
public class FundItemData : TemplateDict<int, TplFundItem>;
