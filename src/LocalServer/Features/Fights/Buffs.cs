using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Temporary effects on fighters, good and bad. When a player goes offline, buffs from others end.</summary>
public sealed class Buffs : IFeature
{
    private const int Capacity = 50;
    private const int MillisecondsPerSecond = 1000;

    /// <summary><see cref="BuffRule.Drain"/> is in thousandths.</summary>
    private const int DrainDivisor = 1000;

    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player => player.Container(VIEWPORT_BUFFER, Capacity));
        features.OnLeaving(static player =>
        {
            player.State<OwnBuffs>().All = [.. player.Buffs.Where(buff => buff.Caster == player)];
            Clear(player);
        });
        features.OnEntering(static player =>
        {
            // If the server was killed, OnLeaving hasn't run.
            Clear(player);
            foreach (Buff buff in player.State<OwnBuffs>().All.Where(static buff => buff.EndTime > ServerLoop.Now))
                Give(player, buff.Rule.Id, player, (int)Math.Ceiling((buff.EndTime - ServerLoop.Now).TotalSeconds));
        });
        features.AddAttributes(player => player.Buffs.Select(buff => new PropPackNew
        {
            AttackRate = buff.Rule.AttackRate,
            DefendRate = buff.Rule.DefendRate,
            CritRate = buff.Rule.Critical,
        }), isTemporary: true);
    }

    /// <summary>Gives a buff. If the fighter has it already, it lasts until the later of the two ends.</summary>
    /// <param name="seconds">0 for the time in its row.</param>
    public static void Give(Fighter target, string id, Fighter caster, int seconds = 0)
    {
        if (target.World.Rules.Get<BuffRules>().Find(id) is not { } rule || !rule.WorksOn(target))
            return;
        if (seconds == 0)
            seconds = rule.Seconds;
        TimeSpan end = ServerLoop.Now + TimeSpan.FromSeconds(seconds);
        List<Buff> buffs = target.Buffs;
        if (buffs.Find(buff => buff.Rule == rule) is { } existing)
        {
            if (existing.EndTime >= end)
                return;
            buffs.Remove(existing);
        }
        var buff = new Buff(rule, caster, end);
        buffs.Add(buff);
        if (target is Player player)
            Show(player, buff, seconds);
        else if (target is Monster monster)
            Show(monster);
        target.World.Every(s_updateInterval, () => Update(target, buff));
    }

    /// <summary>Removes a buff early.</summary>
    public static void Remove(Player player, string id)
    {
        OwnBuffs ownBuffs = player.State<OwnBuffs>();
        ownBuffs.All = [.. ownBuffs.All.Where(buff => buff.Rule.Id != id)];
        if (player.Buffs.Find(buff => buff.Rule.Id == id) is { } existing)
            End(player, existing);
    }

    /// <summary>Removes the effects that others have put on a player. After a duel, for example, they mustn't do damage any more.</summary>
    public static void RemoveForeign(Player player)
    {
        foreach (Buff foreign in player.Buffs.Where(buff => buff.Caster != player).ToArray())
            End(player, foreign);
    }

    private static void Clear(Player player)
    {
        player.Container(VIEWPORT_BUFFER).Clear();
        if (player.Buffs.Count == 0)
            return;
        player.Buffs.Clear();
        Attributes.Recalculate(player);
    }

    private static void Show(Player player, Buff buff, int seconds)
    {
        Container buffs = player.Container(VIEWPORT_BUFFER);
        int slot = SlotOf(player, buff) is > 0 and var oldSlot ? oldSlot : buffs.FreeSlot();
        if (slot > 0)
            buffs.Put(slot,
                (ObjPropDefine.PropConfig, buff.Rule.Id), ("LifeTime", seconds * MillisecondsPerSecond),
                ("AddTime", SteadyClock.Milliseconds));
        Attributes.Recalculate(player);
    }

    private static void Show(Monster monster)
    {
        monster.SlowPercent = monster.Buffs.Select(buff => buff.Rule.Slow).DefaultIfEmpty().Max();
        monster.Set(ObjPropDefine.PropBuffDisplayID, monster.Buffs.LastOrDefault()?.Rule.Id ?? "");
    }

    private static int SlotOf(Player player, Buff buff)
        => player.Container(VIEWPORT_BUFFER).Items.FirstOrDefault(item => item.Get(ObjPropDefine.PropConfig, "") == buff.Rule.Id)?.Slot
            ?? 0;

    /// <summary>Runs every second until it returns false.</summary>
    private static bool Update(Fighter target, Buff buff)
    {
        // The buff was removed, or replaced by a longer one.
        if (!target.Buffs.Contains(buff))
            return false;
        if (!buff.Rule.WorksOn(target) || ServerLoop.Now >= buff.EndTime)
        {
            End(target, buff);
            return false;
        }

        // Fighters who are no longer in a scene take no damage.
        if (buff.Rule.Drain != 0 && target.Scene is not null)
            Drain(target, target.BaseMaxHP * buff.Rule.Drain / DrainDivisor, buff.Caster);
        return true;
    }

    private static void End(Fighter target, Buff buff)
    {
        target.Buffs.Remove(buff);
        if (target is Monster monster)
            Show(monster);
        if (target is not Player player)
            return;
        player.Container(VIEWPORT_BUFFER).Remove(SlotOf(player, buff));
        Attributes.Recalculate(player);
    }

    private static void Drain(Fighter target, long amount, Fighter caster)
    {
        if (amount < 0)
            CombatActions.Heal(target, -amount);
        else
            CombatActions.Damage(target, amount, caster);
    }

    /// <summary>The self-given buffs that the player had when going offline.</summary>
    private sealed class OwnBuffs
    {
        public Buff[] All { get; set; } = [];
    }
}
