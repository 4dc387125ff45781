namespace Orrin.Data.Tables;

/// <summary>A hint where the role can grow stronger.</summary>
public class PowerTipTpl : ITemplate<int>
{
    /// <summary>The red dot for the same hint.</summary>
    public int ID { get; set; }

    /// <summary>Where the hint leads.</summary>
    public string LinkID { get; set; } = "";
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("PowerTip")]
public class PowerTipData : TemplateDict<int, PowerTipTpl>;
