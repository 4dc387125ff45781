/*
 * Gives the power that a unit of an attribute is worth, in a row keyed by role level. GetRate
 * finds the column by reflection from the exact, case-sensitive name, so renaming a property makes
 * its lookup return null.
 */
namespace Orrin.Data.Tables;

/// <summary>The power of one unit of these attributes at a role level.</summary>
public class RoleBattleAbilityRateTpl : ITemplate<int>
{
    /// <summary>The role level.</summary>
    public int ID { get; set; }
    /// <summary>
    /// These names match properties of PropPackNew. The columns must stay float: GetRate's cast
    /// turns a value of another type into null, as it does for the int ID.
    /// </summary>
    public float AttackRate { get; set; }
    public float DefendRate { get; set; }
    public float BreakDefendRate { get; set; }
    public float HPRate { get; set; }
    public float HitRate { get; set; }
    public float MissRate { get; set; }
    public float CritRate { get; set; }
    public float TougRate { get; set; }
    public float SuckBlood { get; set; }
    public float VersoInjure { get; set; }
    public float IncreaseInjure { get; set; }
    public float ReduceInjure { get; set; }
    public float IncreaseBlood { get; set; }
    public float ReduceCold { get; set; }
    public float IncreaseSkillLevel { get; set; }
    public float CritBaseHarm { get; set; }

    public int GetKey() => ID;

    /// <summary>The column of an attribute, or null.</summary>
    public float? GetRate(string attribute) => GetType().GetProperty(attribute)?.GetValue(this) as float?;
}

[Asset("PropPack/RoleBattleAbilityRate")]
public class RoleBattleAbilityRateData : TemplateDict<int, RoleBattleAbilityRateTpl>;
