namespace Orrin.Data.Tables;

public class GuildDonateTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Cost { get; set; }
    public int Contrib { get; set; }
    public int Exp { get; set; }
    public int GuildDonate { get; set; }
    public string DonateIcon { get; set; } = "";
    [RunTime] public bool bGuildDonate { get; set; }

    public int GetKey() => ID;
}

/// <summary>The kinds of donations to the guild. The window shows the first three.</summary>
[Asset("GuildDonate")]
public class GuildDonateData : TemplateDict<int, GuildDonateTpl>;
