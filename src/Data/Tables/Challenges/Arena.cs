namespace Orrin.Data.Tables;

/// <summary>The rules of the arena.</summary>
public class ArenaTpl : ITemplate<int>
{
    /// <summary>The prices of further challenges. The last one holds for all that follow.</summary>
    [Derived] public string[] chanceFeeArray { get; set; } = [];
    public int ID { get; set; }

    /// <summary>How many challenges can be bought without VIP rights.</summary>
    public int BuyChanceLimit { get; set; }
    public int FreeChance { get; set; }

    /// <summary>The price for skipping the cooldown.</summary>
    public int ClearCDFee { get; set; }
    [Source] public string ChanceFee { get; set; } = "";
    public int RankRewardTime { get; set; }

    public int GetKey() => ID;

    public void Init() => chanceFeeArray = TemplateUtilTools.FormatStringDot(ChanceFee);
}

/// <summary>Only the row 1 counts.</summary>
[Asset("Arena")]
public class ArenaData : TemplateDict<int, ArenaTpl>;
