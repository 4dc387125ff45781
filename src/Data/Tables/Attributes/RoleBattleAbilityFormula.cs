namespace Orrin.Data.Tables;

/// <summary>The power of a skill.</summary>
public class RoleBattleAbilityFormulaTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int CalType { get; set; }

    /// <summary>A formula in which P1 stands for the level.</summary>
    public string CalFormula { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("PropPack/RoleBattleAbilityFormula")]
public class RoleBattleAbilityFormulaData : TemplateDict<string, RoleBattleAbilityFormulaTpl>;
