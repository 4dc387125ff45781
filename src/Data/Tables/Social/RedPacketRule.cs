namespace Orrin.Data.Tables;

public class RedPacketRuleTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string NumList { get; set; } = "";
    public int Step { get; set; }

    public int GetKey() => ID;
}

/// <summary>How the money of a red packet may be divided.</summary>
[Asset("RedPacketRule")]
public class RedPacketRuleData : TemplateDict<int, RedPacketRuleTpl>;
