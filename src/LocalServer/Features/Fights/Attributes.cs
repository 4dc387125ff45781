using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Calculates a player's attributes, with what features add by <see cref="FeatureTable.AddAttributes"/>.</summary>
internal sealed class Attributes : IFeature
{
    private const int BaseHP = 280;
    private const int HPPerStamina = 60;
    private const int AttackPerStrength = 2;
    private const int BaseGuard = 100;

    public void Register(FeatureTable features)
    {
        features.OnEntering(Recalculate);
        features.OnChanged(ObjPropDefine.PropLevel, Recalculate);
        features.AddAttributes(player => player.Container(RoleEquipDataViewId).Items.Select(item => PackOf(player, item))
            .OfType<PropPackNew>());
    }

    /// <summary>Calculates all attributes again. Call this when something was added or removed that gives attributes.</summary>
    public static void Recalculate(Player player)
    {
        if (player.State<Recalculation>().IsPostponed
            || player.World.Tables.Get<LevelPropData>().GetTemplate(player.Level) is not { } level)
            return;
        var sum = new PropPackNew { Str = level.Strength, Dex = level.Dex, Sta = level.Sta };
        foreach (PropPackNew pack in player.World.Features.AttributesOf(player, isTemporary: false))
            sum.Add(pack);
        int power = CalculatePower(player, sum);
        foreach (PropPackNew pack in player.World.Features.AttributesOf(player, isTemporary: true))
            sum.Add(pack);
        CombatStats stats = CalculateStats(player, sum);
        int maxHP = AddPercent(BaseHP + (sum.Sta * HPPerStamina) + sum.HPAdd, sum.HPRate);
        long oldMaxHP = Math.Max(1, player.MaxHP), hp = Math.Min(oldMaxHP, player.HP) * maxHP / oldMaxHP;
        player.SetStats(stats);

        player.Set(ObjPropDefine.PropStr, sum.Str);
        player.Set(ObjPropDefine.PropDex, sum.Dex);
        player.Set(ObjPropDefine.PropSta, sum.Sta);
        player.Set(ObjPropDefine.PropMinAttack, stats.MinAttack);
        player.Set(ObjPropDefine.PropMaxAttack, stats.MaxAttack);
        player.Set(ObjPropDefine.PropDefend, stats.Defence);

        // Players see percentages instead of points, calculated against a monster of their own level.
        CombatStats baseStats = CombatFormulas.BaseStats(player.Level);
        player.Set(ObjPropDefine.PropHit, Percent(1 - CombatFormulas.MissChance(stats, baseStats)));
        player.Set(ObjPropDefine.PropMiss, Percent(CombatFormulas.MissChance(baseStats, stats)));
        player.Set(ObjPropDefine.PropCrit, Percent(CombatFormulas.CriticalChance(stats, baseStats)));
        player.Set(ObjPropDefine.PropToug, Percent(CombatFormulas.Share(stats.Toughness, player.Level)));
        player.Set(ObjPropDefine.SuckBlood, sum.SuckBlood);
        player.Set(ObjPropDefine.IncreaseInjure, sum.IncreaseInjure);
        player.Set(ObjPropDefine.ReduceInjure, sum.ReduceInjure);
        player.Set(ObjPropDefine.VersoInjure, sum.VersoInjure);
        player.Set(ObjPropDefine.IncreaseBlood, sum.IncreaseBlood);
        player.Set(ObjPropDefine.ReduceCold, sum.ReduceCold);
        player.Set(ObjPropDefine.CritBaseHarm, sum.CritBaseHarm);
        player.Set(ObjPropDefine.IncreaseSkillLevel, sum.IncreaseSkillLevel);
        player.Set(ObjPropDefine.PropMaxGaintVal, BaseGuard + sum.GaintValAdd);
        player.Set(ObjPropDefine.PropGaintDecHurtRate, SmeltLevelPropData.GuardOf(player.Get(ObjPropDefine.PropSmeltLevel, 0)));
        player.Set(ObjPropDefine.PropMaxHP, maxHP);

        // The share of health stays the same. Otherwise players could heal by taking their equipment off and on again.
        player.Set(ObjPropDefine.PropHP, player.IsDead ? 0 : Math.Max(1, hp));

        // Achievements read the highest power when the current one changes.
        player.Set(ObjPropDefine.PropHighestBattleAbility, Math.Max(power, player.Get(ObjPropDefine.PropHighestBattleAbility, 0)));
        player.Set(ObjPropDefine.PropBattleAbility, power);

        static int Percent(double share) => (int)Math.Round(share * 100);
    }

    /// <summary>Runs an action and then recalculates once, even if the action would do that many times.</summary>
    public static void RecalculateAfter(Player player, Action action)
    {
        Recalculation recalculation = player.State<Recalculation>();
        recalculation.IsPostponed = true;
        try
        {
            action();
        }
        finally
        {
            recalculation.IsPostponed = false;
        }
        Recalculate(player);
    }

    /// <summary>The attributes that a piece of equipment has by its kind and quality.</summary>
    public static PropPackNew? PackOf(Player player, Item item)
    {
        TableSource tables = player.World.Tables;
        return tables.Get<EquipClientData>().KindOf(Bag.IdOf(item)) is { } piece
            ? tables.Get<EquipBasePackData>().PackOf(piece, item.Get("ColorLevel", 0))
            : null;
    }

    /// <summary>
    /// The attribute that a number stands for: its kind times 100,000, plus the number of units. Null for an unknown kind.
    /// </summary>
    public static PropPackNew? PackOf(Player player, int encoded)
    {
        if (player.World.Tables.Get<PropAnalysisData>().Find(encoded / PropAnalysisTpl.AmountRange) is not { } kind)
            return null;
        var pack = new PropPackNew();
        pack.SetAmount(kind.PropName, kind.Step * (encoded % PropAnalysisTpl.AmountRange));
        return pack;
    }

    /// <summary>
    /// Strength adds to the attack and stamina to the defence. Agility adds to accuracy, evasion and critical hits. Each career also gets
    /// attack from its main attribute.
    /// </summary>
    private static CombatStats CalculateStats(Player player, PropPackNew sum)
    {
        int mainAttribute = player.World.Tables.Get<RolePropByJobData>().Find(player.Career)?.MainProp switch
        {
            "SNH" => sum.Str,
            "PNY" => sum.Sta,
            _ => sum.Dex
        };
        int attack = (sum.Str * AttackPerStrength) + mainAttribute + sum.AttackAdd;
        return new CombatStats(
            player.Level, AddPercent(attack + sum.MinAttackAdd, sum.AttackRate), AddPercent(attack + sum.MaxAttackAdd, sum.AttackRate),
            AddPercent(sum.Sta + sum.DefendAdd, sum.DefendRate),
            sum.Dex + sum.HitAdd, sum.Dex + sum.MissAdd, sum.Dex + sum.CritAdd, CombatFormulas.BasePoints(player.Level) + sum.TougAdd)
        {
            CriticalChance = sum.CritRate,
            LifeSteal = sum.SuckBlood,
            DamageBonus = sum.IncreaseInjure,
            CriticalDamage = sum.CritBaseHarm,
            DamageReduction = sum.ReduceInjure,
            Thorns = sum.VersoInjure,
            HealingBonus = sum.IncreaseBlood,
        };
    }

    private static int AddPercent(int value, int percent) => value * (100 + percent) / 100;

    /// <summary>
    /// The power that clients show. One more level in each skill counts as much as equipment that raises all skills by one.
    /// </summary>
    private static int CalculatePower(Player player, PropPackNew sum)
    {
        TableSource tables = player.World.Tables;
        float power = tables.Get<RoleBattleAbilityValueData>().GetAll()
            .Sum(row => sum.GetAmount(row.ID) * player.Career switch { 1 => row.Rate1, 2 => row.Rate2, _ => row.Rate3 });
        if (tables.Get<RoleBattleAbilityRateData>().Find(player.Level) is { } rates)
            power += sum.GetPropsList().Sum(entry => entry.Value * (rates.GetRate(entry.Key) ?? 0))
                + (rates.IncreaseSkillLevel * Skills.CountTrainedLevels(player) / Skills.Count);
        return (int)power;
    }

    private sealed class Recalculation
    {
        public bool IsPostponed { get; set; }
    }
}
