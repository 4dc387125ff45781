namespace Orrin.Data.Tables;

/// <summary>A cart for roles within a range of levels.</summary>
public class Escort : ITemplate<int>
{
    public int ID { get; set; }
    public int LowerLvl { get; set; }
    public int UpperLvl { get; set; }

    /// <summary>Its quality. Carts of quality 4 are escorted by groups.</summary>
    public int EscortColor { get; set; }
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string EscortNpc { get; set; } = "";

    /// <summary>The award of players who help the owner.</summary>
    [KeyOf(typeof(EscortRewardData))] public string HelpReward { get; set; } = "";

    /// <summary>The token that starting it takes, as "id:count".</summary>
    [ItemKey] public string EscortToken { get; set; } = "";
    [ItemKey] public string EscortDeposit { get; set; } = "";
    [KeyOf(typeof(EscortRewardData))] public string SucceedReward { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("Escort")]
public class EscortData : TemplateDict<int, Escort>;
