using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The progress of a partner.</summary>
public readonly record struct PartnerGrowth(string PartnerId, int Level, int Step, int Star);

/// <summary>The attributes of partners, and the bonus for the role while they fight or help. Missing rows add nothing.</summary>
public sealed class PartnerPackages(
    PartnerLevelData levels, PartnerOrderData steps, PartnerStarData stars, PartnerFightPackageData own,
    PartnerAddPackageData granted, PassiveSkillLvUpData weapons)
{
    private const int WeaponAttackIndex = 0;
    private const int WeaponCriticalIndex = 1;

    /// <summary>The attributes of the role that partners change while they fight, and while they help.</summary>
    private static readonly string[] s_fightAttributes = ["Str", "Ing", "Dex", "Sta", "HPAdd"];
    private static readonly string[] s_helpAttributes = ["Str", "Dex", "Sta", "HPAdd"];

    /// <summary>The bonus for the role while the partner fights. Stars multiply only the bonus of the level.</summary>
    public PropPackNew Fight(PartnerGrowth partner)
    {
        float ratio = StarOf(partner)?.FightAPRadio ?? 1;
        return Sum(s_fightAttributes, (LevelOf(partner)?.FightAP, ratio), (StepOf(partner)?.FightAP, 1));
    }

    /// <summary>The bonus for the role while the partner helps.</summary>
    public PropPackNew Help(PartnerGrowth partner) =>
        Sum(s_helpAttributes, (LevelOf(partner)?.HelpAP, 1), (StepOf(partner)?.HelpAP, 1), (StarOf(partner)?.HelpAP, 1));

    /// <summary>The partner's own attack and critical hits.</summary>
    /// <param name="weaponLevel">0 before the weapon has awakened.</param>
    public PropPackNew Own(PartnerGrowth partner, int weapon, int weaponLevel)
    {
        (PartnerFightPackageTpl level, PartnerFightPackageTpl step) = (OwnOf(LevelOf(partner)?.ThisAP), OwnOf(StepOf(partner)?.ThisAP));
        float ratio = StarOf(partner)?.ThisAPRadio ?? 1;
        List<int> extra = weaponLevel < 1 ? [] : weapons.GetPassivitySkillGradeInfo(weapon, weaponLevel)?.attrValues ?? [];
        return new()
        {
            AttackAdd = (int)MathF.Floor(extra.ElementAtOrDefault(WeaponAttackIndex) + step.MinAttack + (level.MinAttack * ratio)),
            CritAdd = (int)MathF.Floor(extra.ElementAtOrDefault(WeaponCriticalIndex) + step.Crit + (level.Crit * ratio)),
        };
    }

    public (int Health, int Defence) Toughness(PartnerGrowth partner)
    {
        (PartnerFightPackageTpl level, PartnerFightPackageTpl step) = (OwnOf(LevelOf(partner)?.ThisAP), OwnOf(StepOf(partner)?.ThisAP));
        return (level.MaxHP + step.MaxHP, level.Defend + step.Defend);
    }

    private PartnerLevelTpl? LevelOf(PartnerGrowth partner) => levels.GetLevelInfoByIDAndLevel(partner.PartnerId, partner.Level);

    private PartnerOrderTpl? StepOf(PartnerGrowth partner) => steps.GetStepsInfoByIDAndStepsLevel(partner.PartnerId, partner.Step);

    private PartnerStarTpl? StarOf(PartnerGrowth partner) => stars.GetStarInfoByIDAndStarLevel(partner.PartnerId, partner.Star);

    private PartnerFightPackageTpl OwnOf(int? id) => own.Find(id ?? 0) ?? new();

    private PropPackNew Sum(string[] attributes, params ReadOnlySpan<(int? Id, float Ratio)> packs)
    {
        var sum = new PropPackNew();
        foreach (string attribute in attributes)
        {
            float amount = 0;
            foreach ((int? id, float ratio) in packs)
                amount += MathF.Floor((granted.Find(id ?? 0)?.GetAmount(attribute) ?? 0) * ratio);
            sum.SetAmount(attribute, amount);
        }
        return sum;
    }
}
