using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Temporary effects on fighters, good and bad. Clients show a player his own. If the connection is lost, the player keeps what he has
/// given himself and loses what others have given him.
/// </summary>
public sealed class Buffs : IFeature
{
    private const int Capacity = 50;
    private const int Thousand = 1000;

    private static readonly TimeSpan s_second = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player => player.Container(VIEWPORT_BUFFER, Capacity));
        features.OnLeaving(static player =>
        {
            player.State<Blessings>().All = [.. player.Buffs.Where(buff => buff.Caster == player)];
            Forget(player);
        });
        features.OnEntering(static player =>
        {
            // If the server was killed, OnLeaving hasn't run.
            Forget(player);
            foreach (Buff blessing in player.State<Blessings>().All.Where(static buff => buff.EndTime > ServerLoop.Now))
                Give(player, blessing.Rule.Id, player, (int)Math.Ceiling((blessing.EndTime - ServerLoop.Now).TotalSeconds));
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
    public static void Give(Fighter target, string id, Fighter by, int seconds = 0)
    {
        if (target.World.Rules.Get<BuffRules>().Find(id) is not { } rule || !rule.WorksOn(target))
            return;
        if (seconds == 0)
            seconds = rule.Seconds;
        TimeSpan end = ServerLoop.Now + TimeSpan.FromSeconds(seconds);
        List<Buff> known = target.Buffs;
        if (known.Find(buff => buff.Rule == rule) is { } same)
        {
            if (same.EndTime >= end)
                return;
            known.Remove(same);
        }
        var buff = new Buff(rule, by, end);
        known.Add(buff);
        if (target is Player player)
            Show(player, buff, seconds);
        else if (target is Monster monster)
            Show(monster);
        target.World.Every(s_second, () => Last(target, buff));
    }

    /// <summary>Removes a buff early.</summary>
    public static void Remove(Player player, string id)
    {
        Blessings kept = player.State<Blessings>();
        kept.All = [.. kept.All.Where(buff => buff.Rule.Id != id)];
        if (player.Buffs.Find(buff => buff.Rule.Id == id) is { } known)
            End(player, known);
    }

    /// <summary>Removes the effects that others have put on a player. After a duel, for example, they mustn't hurt him any more.</summary>
    public static void RemoveForeign(Player player)
    {
        foreach (Buff curse in player.Buffs.Where(buff => buff.Caster != player).ToArray())
            End(player, curse);
    }

    /// <summary>Removes all buffs. They have no effect while the player is offline.</summary>
    private static void Forget(Player player)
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
        int slot = SlotOf(player, buff) is > 0 and var old ? old : buffs.FreeSlot();
        if (slot > 0)
            buffs.Put(slot,
                (ObjPropDefine.PropConfig, buff.Rule.Id), ("LifeTime", seconds * Thousand), ("AddTime", SteadyClock.Milliseconds));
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

    /// <summary>Runs every second. False ends the buff.</summary>
    private static bool Last(Fighter target, Buff buff)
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
            Drain(target, target.BaseMaxHP * buff.Rule.Drain / Thousand, buff.Caster);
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

    private static void Drain(Fighter target, long amount, Fighter by)
    {
        if (amount < 0)
            CombatActions.Heal(target, -amount);
        else
            CombatActions.Damage(target, amount, by);
    }

    /// <summary>The buffs that a player had given himself when he went offline.</summary>
    private sealed class Blessings
    {
        public Buff[] All { get; set; } = [];
    }
}
