using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Blessings and curses that last for a while. A player sees his own; they end with his visit.</summary>
internal sealed class Buffs : IFeature
{
    private const int Capacity = 50;
    private const int Thousand = 1000;

    private static readonly TimeSpan Second = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player => player.Container(VIEWPORT_BUFFER, Capacity));
        features.OnArriving(player => player.Container(VIEWPORT_BUFFER).Clear());
        features.OnCount(player => player.Container(VIEWPORT_BUFFER).Items.Select(PackOf(player)));
    }

    /// <summary>Gives a buff; one that is there already begins anew.</summary>
    public static void Give(Fighter target, string id, Fighter by)
    {
        if (target.IsDead || target.World.Rules.Get<BuffRules>().Find(id) is not { } rule)
            return;
        var buff = new Buff(target, by, rule, ServerLoop.Now + TimeSpan.FromSeconds(rule.Seconds));
        if (target is Player player)
            Show(player, buff);
        target.World.After(Second, () => Last(buff));
    }

    private static void Show(Player player, Buff buff)
    {
        Container buffs = player.Container(VIEWPORT_BUFFER);
        int slot = buffs.Items.FirstOrDefault(other => other.Get(ObjPropDefine.PropConfig, "") == buff.Rule.Id)?.Slot ?? buffs.FreeSlot();
        if (slot == 0)
            return;
        buff.Item = buffs.Put(slot, (ObjPropDefine.PropConfig, buff.Rule.Id), ("LifeTime", buff.Rule.Seconds * Thousand), ("AddTime", Environment.TickCount64));
        Attributes.Count(player);
    }

    /// <summary>A buff that was given anew, or taken away, has another item by now, or none.</summary>
    private static void Last(Buff buff)
    {
        if (buff.Target.IsDead || (buff.Target is Player && buff.Item?.Container is null))
            return;
        if (ServerLoop.Now >= buff.End)
        {
            if (buff.Item is { Container: { } shown })
                shown.Remove(buff.Item.Slot);
            if (buff.Target is Player player)
                Attributes.Count(player);
            return;
        }
        if (buff.Rule.Drain != 0)
            Drain(buff.Target, buff.Target.MaxHP * buff.Rule.Drain / Thousand, buff.By);
        buff.Target.World.After(Second, () => Last(buff));
    }

    private static void Drain(Fighter target, long amount, Fighter by)
    {
        if (amount < 0)
        {
            Blows.Heal(target, -amount);
            return;
        }
        target.Tell(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY,
            [MessageDefine.CustomDisplayType.CUSTOM_DEC_HP_WITH_EFFECT, target.Id, (int)amount]));
        target.Hurt(amount, by);
    }

    private static Func<Item, PropPackNew> PackOf(Player player) => item =>
        player.World.Rules.Get<BuffRules>().Find(item.Get(ObjPropDefine.PropConfig, "")) is { } rule
            ? new PropPackNew { AttackRate = rule.AttackRate, DefendRate = rule.DefendRate, CritAdd = rule.Critical }
            : new PropPackNew();

    private sealed record Buff(Fighter Target, Fighter By, BuffRule Rule, TimeSpan End)
    {
        public Item? Item { get; set; }
    }
}
