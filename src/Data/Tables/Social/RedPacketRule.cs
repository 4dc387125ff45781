namespace Orrin.Data.Tables;

public class RedPacketRuleTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string NumList { get; set; } = "";
    public int Step { get; set; }

    public int GetKey() => ID;
}

/// <summary>The limits of a red packet's money, and of the number of its shares.</summary>
[Asset("RedPacketRule")]
public class RedPacketRuleData : TemplateDict<int, RedPacketRuleTpl>;
