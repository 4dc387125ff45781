using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// How strong a player is: his level, and the packs of attributes that features say he has (<see cref="FeatureTable.OnCount"/>).
/// </summary>
internal sealed class Attributes : IFeature
{
    private const int FirstHP = 280;
    private const int HPOfStamina = 60;
    private const int AttackOfStrength = 3;
    private const int DefenceOfAgility = 2;
    private const int QualityStep = 1000;
    private const int AmountRange = 100_000;

    public void Register(FeatureTable features)
    {
        features.OnArriving(Count);
        features.OnChange(ObjPropDefine.PropLevel, Count);
        features.OnCount(player => player.Container(RoleEquipDataViewId).Items.Select(item => PackOf(player, item)).OfType<PropPackNew>());
    }

    /// <summary>Sums all up again, after something has come or gone that grants attributes.</summary>
    public static void Count(Player player)
    {
        if (player.World.Tables.Get<LevelPropData>().GetTemplate(player.Level) is not { } level)
            return;
        PropPackNew[] packs = [.. player.World.Features.Count(player)];
        int strength = level.Strength + Sum(pack => pack.Str), agility = level.Dex + Sum(pack => pack.Dex), stamina = level.Sta + Sum(pack => pack.Sta);
        int attack = (strength * AttackOfStrength) + Sum(pack => pack.AttackAdd);
        int mostHP = Raised(FirstHP + (stamina * HPOfStamina) + Sum(pack => pack.HPAdd), pack => pack.HPRate);
        long missing = Math.Max(0, player.MaxHP - player.HP);

        player.Set(ObjPropDefine.PropStr, strength);
        player.Set(ObjPropDefine.PropDex, agility);
        player.Set(ObjPropDefine.PropSta, stamina);
        player.Set(ObjPropDefine.PropMinAttack, Raised(attack + Sum(pack => pack.MinAttackAdd), pack => pack.AttackRate));
        player.Set(ObjPropDefine.PropMaxAttack, Raised(attack + Sum(pack => pack.MaxAttackAdd), pack => pack.AttackRate));
        player.Set(ObjPropDefine.PropDefend, Raised((agility * DefenceOfAgility) + Sum(pack => pack.DefendAdd), pack => pack.DefendRate));
        player.Set(ObjPropDefine.PropHit, 95 + Sum(pack => pack.HitAdd));
        player.Set(ObjPropDefine.PropMiss, 5 + Sum(pack => pack.MissAdd));
        player.Set(ObjPropDefine.PropCrit, 5 + Sum(pack => pack.CritAdd));
        player.Set(ObjPropDefine.PropToug, 5 + Sum(pack => pack.TougAdd));
        player.Set(ObjPropDefine.SuckBlood, Sum(pack => pack.SuckBlood));
        player.Set(ObjPropDefine.IncreaseInjure, Sum(pack => pack.IncreaseInjure));
        player.Set(ObjPropDefine.ReduceInjure, Sum(pack => pack.ReduceInjure));
        player.Set(ObjPropDefine.CritBaseHarm, Sum(pack => pack.CritBaseHarm));
        player.Set(ObjPropDefine.IncreaseSkillLevel, Sum(pack => pack.IncreaseSkillLevel));
        player.Set(ObjPropDefine.PropMaxHP, mostHP);

        // Whoever takes his clothes off and on again is as hurt as before.
        player.Set(ObjPropDefine.PropHP, player.IsDead ? 0 : Math.Max(1, mostHP - missing));
        player.Set(ObjPropDefine.PropBattleAbility, Worth(player, packs, level));
        player.Set(ObjPropDefine.PropHighestBattleAbility, Math.Max(player.Power, player.Get(ObjPropDefine.PropHighestBattleAbility, 0)));

        int Sum(Func<PropPackNew, int> amount) => packs.Sum(amount);

        int Raised(int value, Func<PropPackNew, int> percent) => value * (100 + Sum(percent)) / 100;
    }

    /// <summary>What a piece of equipment grants by its kind and quality.</summary>
    public static PropPackNew? PackOf(Player player, Item item)
    {
        TableSource tables = player.World.Tables;
        return tables.Get<EquipClientData>().GetEquipItemInfo(item.Get(ObjPropDefine.PropConfig, "")) is { } piece && int.TryParse(piece.strBasePackage, out int pack)
            ? tables.Get<EquipBasePackData>().GetTemplate(pack + (item.Get("ColorLevel", 0) * QualityStep))
            : null;
    }

    /// <summary>What an encoded attribute grants: its kind times 100000 plus a number of units. Null for an unknown kind.</summary>
    public static PropPackNew? PackOf(Player player, int encoded)
    {
        if (player.World.Tables.Get<PropAnalysisData>().Find(encoded / AmountRange) is not { } kind)
            return null;
        var pack = new PropPackNew();
        pack.SetAmount(kind.PropName, kind.Step * (encoded % AmountRange));
        return pack;
    }

    /// <summary>The fighting power that the game shows.</summary>
    private static int Worth(Player player, PropPackNew[] packs, LevelProp level)
    {
        var rates = player.World.Tables.Get<RoleBattleAbilityValueData>();
        double granted = packs.SelectMany(pack => pack.GetPropsList()).Sum(amount => amount.Value * RateOf(amount.Key));
        return (int)(granted + (level.Strength * RateOf("Str")) + (level.Dex * RateOf("Dex")) + (level.Sta * RateOf("Sta")));

        float RateOf(string attribute) => rates.Find(attribute) is not { } row ? 0 : player.Job switch { 1 => row.Rate1, 2 => row.Rate2, _ => row.Rate3 };
    }
}
