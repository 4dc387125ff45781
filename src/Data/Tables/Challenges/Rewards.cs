namespace Orrin.Data.Tables;

/// <summary>An award of currencies, experience and items.</summary>
public class Reward : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string RewardID { get; set; } = "";

    /// <summary>Currencies as "id:count,id:count".</summary>
    [ItemKey] public string Capitals { get; set; } = "";

    /// <summary>The experience, as a number; empty or "0" for none.</summary>
    public string Exp { get; set; } = "";
    [ItemKey] public string Items { get; set; } = "";

    public string GetKey() => ID;
}

/// <summary>The awards of the tower's floors.</summary>
[Asset("TowerAward")]
public class TowerAwardData : TemplateDict<string, Reward>;

/// <summary>The awards of escorts and kidnappings.</summary>
[Asset("EscortReward")]
public class EscortRewardData : TemplateDict<string, Reward>;

/// <summary>The awards of battles.</summary>
[Asset("BattleReward")]
public class BattleRewardData : TemplateDict<string, Reward>;
