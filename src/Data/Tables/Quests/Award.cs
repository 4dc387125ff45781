namespace Orrin.Data.Tables;

/// <summary>An award of currencies, experience and items.</summary>
public class Award : ITemplate<string>
{
    public string ID { get; set; } = "";

    /// <summary>Currencies by their codes, as "code:amount,code:amount". Only guild quests give them.</summary>
    public string Capitals { get; set; } = "";
    public int CapitalCopper { get; set; }
    public int CapitalSilver { get; set; }
    public int Exp { get; set; }
    public int CapitalSmelt { get; set; }

    /// <summary>Merit, in spite of the name.</summary>
    public int CapitalHonor { get; set; }

    /// <summary>What the guild gets, as "code:amount,code:amount": 1 funds, 3 prosperity.</summary>
    public string CapitalGuildGongxian { get; set; } = "";
    [ItemKey] public string ItemList { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("Award")]
public class AwardData : TemplateDict<string, Award>;
