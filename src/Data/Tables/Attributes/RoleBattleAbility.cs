namespace Orrin.Data.Tables;

/// <summary>The power of one unit of a mark's attribute.</summary>
public class RoleBattleAbilityTpl : ITemplate<string>
{
    /// <summary>The attribute's name.</summary>
    public string id { get; set; } = "";
    public float rate { get; set; }

    public string GetKey() => id;
}

[Asset("PropPack/RoleBattleAbility")]
public class RoleBattleAbilityData : TemplateDict<string, RoleBattleAbilityTpl>;
