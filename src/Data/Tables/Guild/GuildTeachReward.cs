namespace Orrin.Data.Tables;

public class GuildTeachRewardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string SendReward { get; set; } = "";
    public string GetReward { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The awards for giving and for getting a lesson, by the player's level.</summary>
[Asset("GuildTeachReward")]
public class GuildTeachRewardData : TemplateDict<int, GuildTeachRewardTpl>
{
    public GuildTeachRewardTpl? GetTpl(int level) => Find(level);
}
