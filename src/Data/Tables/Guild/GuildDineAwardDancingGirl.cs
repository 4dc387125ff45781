namespace Orrin.Data.Tables;

public class GuildDineAwardDancingGirlTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int AwardType { get; set; }
    public int SpendType { get; set; }
    public string SpendValue { get; set; } = "";
    public int AddExpPercent { get; set; }

    public int GetKey() => AwardType;
}

/// <summary>The rewards for the dancers, and by how much each reward increases the experience for wine.</summary>
[Asset("GuildDineAwardDancingGirl")]
public class GuildDineAwardDancingGirlData : TemplateDict<int, GuildDineAwardDancingGirlTpl>
{
    public int GetAddPropByID(int id) => Find(id)?.AddExpPercent ?? -1;
}
