using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Calculates the results of hits, and shows them to all players in the scene.</summary>
public static class CombatActions
{
    private const int CriticalDamagePercent = 180;

    private static long s_lastCast;

    /// <summary>
    /// Shows that a fighter begins a skill, with a target or straight ahead. Returns the number of the cast, with which clients match its
    /// hits.
    /// </summary>
    public static long StartSkill(Fighter caster, string skill, Fighter? target, bool hasSprinted = false)
    {
        long cast = ++s_lastCast;
        ESkillStageTargetType targetType = target is null
            ? ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_NONE
            : ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET;
        caster.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
            [ESkillStageType.SKILL_STAGE_TYPE_BEGIN, Pack((int)targetType, hasSprinted ? 1 : 0), cast, skill, caster.Id,
                target is null ? caster.Position.Facing : target.Id]));
        return cast;
    }

    /// <summary>Applies one hit of a skill to a target.</summary>
    /// <param name="hit">The number of the hit within the cast, from 0.</param>
    /// <returns>False if it misses.</returns>
    public static bool Hit(Fighter attacker, Fighter target, SkillRule skill, long cast, int hit)
    {
        if (attacker is Player player)
            player.LastAttack = (target.CreditedPlayer ?? target, ServerLoop.Now);
        (CombatStats attackerStats, CombatStats targetStats) = (attacker.StatsAgainst(target), target.Stats);
        if (Fighting.IsInvulnerable(target) || Random.Shared.NextDouble() < CombatFormulas.MissChance(attackerStats, targetStats))
        {
            SendEffect(target, cast, ESkillStageEffectType.eSkillStageEffectType_Miss, attacker.Id);
            return false;
        }

        bool isCritical = Random.Shared.NextDouble() < CombatFormulas.CriticalChance(attackerStats, targetStats);
        double attack = Random.Shared.Next(attackerStats.MinAttack, Math.Max(attackerStats.MinAttack, attackerStats.MaxAttack) + 1)
            * skill.Percent / 100.0;
        if (target is Building)
            attack *= skill.Siege / 100.0;
        if (ServerLoop.Now < target.Vulnerability.End)
            attack *= 1 + (target.Vulnerability.Percent / 100.0);
        attack *= (100 + attackerStats.DamageBonus) * Math.Max(0, 100 - targetStats.DamageReduction) / 10_000.0;
        int damage = Math.Max(1,
            (int)(attack * (isCritical ? CriticalDamagePercent + attackerStats.CriticalDamage : 100) / 100
                * CombatFormulas.DamageShare(attackerStats, targetStats)));
        if (target is Player guardedPlayer && Guards.ReduceDamage(guardedPlayer, ref damage))
            SendEffect(target, cast, ESkillStageEffectType.eSkillStageEffectType_Gaint);
        SendEffect(target, cast, isCritical ? ESkillStageEffectType.eSkillStageEffectType_VA
            : ESkillStageEffectType.eSkillStageEffectType_DecHP,
            damage, attacker.Id, (hit << 16) | 1);
        IDuel? duel = target.Duel;
        target.TakeDamage(damage, attacker);

        // After the hit that decides a duel, nobody is hurt any more.
        if (target.Duel != duel)
            return true;
        Heal(attacker, (long)damage * attackerStats.LifeSteal / 100);
        Damage(attacker, (long)damage * targetStats.Thorns / 100, target);
        if (skill.Curse.Length > 0)
            Buffs.Give(target, skill.Curse, attacker, skill.CurseSeconds);
        return true;
    }

    /// <summary>Heals a fighter and shows the amount.</summary>
    public static void Heal(Fighter fighter, long amount)
    {
        amount = Math.Min(amount * (100 + fighter.Stats.HealingBonus) / 100, fighter.MaxHP - fighter.HP);
        if (amount <= 0 || fighter.IsDead)
            return;
        fighter.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY,
            [CustomDisplayType.CUSTOM_ADD_HP, fighter.Id, (int)amount]));
        fighter.Heal(amount);
    }

    /// <summary>Takes health away without a hit, and shows the amount.</summary>
    public static void Damage(Fighter fighter, long amount, Fighter attacker)
    {
        if (amount <= 0)
            return;
        fighter.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY,
            [CustomDisplayType.CUSTOM_DEC_HP_WITH_EFFECT, fighter.Id, (int)amount]));
        fighter.TakeDamage(amount, attacker);
    }

    private static void SendEffect(Fighter target, long cast, ESkillStageEffectType effect, params object[] values)
        => target.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_SKILL,
            [ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
                Pack((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)effect), cast, target.Id, .. values]));

    /// <summary>Puts two numbers into the upper bytes of one, as clients expect them.</summary>
    private static int Pack(int first, int second) => (first << 24) | (second << 16);
}
