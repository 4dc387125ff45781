namespace Orrin.Data.Tables;

/// <summary>The power of one unit of an attribute, for each career.</summary>
public class RoleBattleAbilityValueTpl : ITemplate<string>
{
    /// <summary>The attribute's name.</summary>
    public string ID { get; set; } = "";
    public float Rate1 { get; set; }
    public float Rate2 { get; set; }
    public float Rate3 { get; set; }

    public string GetKey() => ID;
}

[Asset("PropPack/RoleBattleAbilityValue")]
public class RoleBattleAbilityValueData : TemplateDict<string, RoleBattleAbilityValueTpl>;
