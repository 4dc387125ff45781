namespace Orrin.Data.Tables;

public class GuildItem : ITemplate<int>
{
    public int ID { get; set; }
    public string RareItem_1 { get; set; } = "";
    public string RareItem_2 { get; set; } = "";
    public string GuildMoney { get; set; } = "";
    public string GuildRes_1 { get; set; } = "";
    public string GuildRes_2 { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The items that stand for a guild's treasures and money. The first row counts.</summary>
[Asset("GuildItems")]
public class GuildItemsData : TemplateDict<int, GuildItem>;
