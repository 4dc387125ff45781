using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Works out a player's attributes from his level and from everything that features add with <see cref="FeatureTable.AddAttributes"/>.
/// </summary>
internal sealed class Attributes : IFeature
{
    private const int FirstHP = 280;
    private const int HPOfStamina = 60;
    private const int AttackOfStrength = 2;
    private const int MostGuard = 100;

    public void Register(FeatureTable features)
    {
        features.OnEntering(Recalculate);
        features.OnChanged(ObjPropDefine.PropLevel, Recalculate);
        features.AddAttributes(player => player.Container(RoleEquipDataViewId).Items.Select(item => PackOf(player, item))
            .OfType<PropPackNew>());
    }

    /// <summary>Works out all attributes again. Call this when something was added or removed that gives attributes.</summary>
    public static void Recalculate(Player player)
    {
        if (player.State<Counting>().IsPutOff || player.World.Tables.Get<LevelPropData>().GetTemplate(player.Level) is not { } level)
            return;
        var sum = new PropPackNew { Str = level.Strength, Dex = level.Dex, Sta = level.Sta };
        foreach (PropPackNew pack in player.World.Features.AttributesOf(player, isTemporary: false))
            sum.Add(pack);
        int power = Worth(player, sum);
        foreach (PropPackNew pack in player.World.Features.AttributesOf(player, isTemporary: true))
            sum.Add(pack);
        CombatStats stats = MightOf(player, sum);
        int mostHP = Raised(FirstHP + (sum.Sta * HPOfStamina) + sum.HPAdd, sum.HPRate);
        long missing = Math.Max(0, player.MaxHP - player.HP);
        player.SetStats(stats);

        player.Set(ObjPropDefine.PropStr, sum.Str);
        player.Set(ObjPropDefine.PropDex, sum.Dex);
        player.Set(ObjPropDefine.PropSta, sum.Sta);
        player.Set(ObjPropDefine.PropMinAttack, stats.MinAttack);
        player.Set(ObjPropDefine.PropMaxAttack, stats.MaxAttack);
        player.Set(ObjPropDefine.PropDefend, stats.Defence);

        // Players see a percentage instead of points. It is the chance against a monster of their own level.
        CombatStats like = CombatFormulas.BaseStats(player.Level);
        player.Set(ObjPropDefine.PropHit, Percent(1 - CombatFormulas.MissChance(stats, like)));
        player.Set(ObjPropDefine.PropMiss, Percent(CombatFormulas.MissChance(like, stats)));
        player.Set(ObjPropDefine.PropCrit, Percent(CombatFormulas.CriticalChance(stats, like)));
        player.Set(ObjPropDefine.PropToug, Percent(CombatFormulas.Share(stats.Toughness, player.Level)));
        player.Set(ObjPropDefine.SuckBlood, sum.SuckBlood);
        player.Set(ObjPropDefine.IncreaseInjure, sum.IncreaseInjure);
        player.Set(ObjPropDefine.ReduceInjure, sum.ReduceInjure);
        player.Set(ObjPropDefine.VersoInjure, sum.VersoInjure);
        player.Set(ObjPropDefine.IncreaseBlood, sum.IncreaseBlood);
        player.Set(ObjPropDefine.ReduceCold, sum.ReduceCold);
        player.Set(ObjPropDefine.CritBaseHarm, sum.CritBaseHarm);
        player.Set(ObjPropDefine.IncreaseSkillLevel, sum.IncreaseSkillLevel);
        player.Set(ObjPropDefine.PropMaxGaintVal, MostGuard + sum.GaintValAdd);
        player.Set(ObjPropDefine.PropGaintDecHurtRate, SmeltLevelPropData.GuardOf(player.Get(ObjPropDefine.PropSmeltLevel, 0)));
        player.Set(ObjPropDefine.PropMaxHP, mostHP);

        // The missing health stays the same. Otherwise a player could heal himself by taking his equipment off and on again.
        player.Set(ObjPropDefine.PropHP, player.IsDead ? 0 : Math.Max(1, mostHP - missing));
        player.Set(ObjPropDefine.PropBattleAbility, power);
        player.Set(ObjPropDefine.PropHighestBattleAbility, Math.Max(player.Power, player.Get(ObjPropDefine.PropHighestBattleAbility, 0)));

        static int Percent(double share) => (int)Math.Round(share * 100);
    }

    /// <summary>Runs an action and then counts once, even if the action would count many times.</summary>
    public static void RecalculateAfter(Player player, Action action)
    {
        Counting counting = player.State<Counting>();
        counting.IsPutOff = true;
        try
        {
            action();
        }
        finally
        {
            counting.IsPutOff = false;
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
    /// Strength adds to the attack and stamina to the defence. Agility changes the chances to hit and to evade. Each career also gets
    /// attack from its main attribute.
    /// </summary>
    private static CombatStats MightOf(Player player, PropPackNew sum)
    {
        int main = player.World.Tables.Get<RolePropByJobData>().Find(player.Job)?.MainProp switch
        {
            "SNH" => sum.Str,
            "PNY" => sum.Sta,
            _ => sum.Dex
        };
        int attack = (sum.Str * AttackOfStrength) + main + sum.AttackAdd;
        return new CombatStats(
            player.Level, Raised(attack + sum.MinAttackAdd, sum.AttackRate), Raised(attack + sum.MaxAttackAdd, sum.AttackRate),
            Raised(sum.Sta + sum.DefendAdd, sum.DefendRate),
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

    private static int Raised(int value, int percent) => value * (100 + percent) / 100;

    /// <summary>The battle power that clients show. A level of a single skill counts as much as equipment that raises all skills.</summary>
    private static int Worth(Player player, PropPackNew sum)
    {
        TableSource tables = player.World.Tables;
        float power = tables.Get<RoleBattleAbilityValueData>().GetAll()
            .Sum(row => sum.GetAmount(row.ID) * player.Job switch { 1 => row.Rate1, 2 => row.Rate2, _ => row.Rate3 });
        if (tables.Get<RoleBattleAbilityRateData>().Find(player.Level) is { } rates)
            power += sum.GetPropsList().Sum(attribute => attribute.Value * (rates.GetRate(attribute.Key) ?? 0))
                + (rates.IncreaseSkillLevel * Skills.Trained(player) / Skills.Count);
        return (int)power;
    }

    private sealed class Counting
    {
        public bool IsPutOff { get; set; }
    }
}
