using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Players' skills. Clients show their own at once and report whom they hit; that is a claim, which must fit a skill that the player knows
/// and has just used, its number of blows and of targets, and where everybody stands.
/// </summary>
internal sealed class Fighting : IFeature
{
    private const string Potion = "10000";

    /// <summary>Percent of the health that each better quality of it gives back besides.</summary>
    private const int MoreOfPotion = 10;

    /// <summary>The quest with which clients show the gourd. Here every role carries one from the start.</summary>
    internal const int GourdQuest = 1501029;

    /// <summary>Everybody moves on while a report is on its way, and monsters are pushed about.</summary>
    private const float Slack = 5;

    /// <summary>So far a cure reaches.</summary>
    private const float Near = 15;

    private static readonly TimeSpan s_late = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_early = TimeSpan.FromSeconds(0.2);
    private static readonly TimeSpan s_calm = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_mercy = TimeSpan.FromSeconds(5);

    public void Register(FeatureTable features)
    {
        features.OnArriving(player => player.Set(ObjPropDefine.PropFightState, player.State<Fray>().IsOn ? 1 : 0));
        features.OnArriving(CarryGourd);

        // Who left the game with wounds gets his breath back once he returns.
        features.OnReady(player => Recover(player, player.State<Fray>()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Use);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Hit);
    }

    /// <summary>Whether a player has given or taken a blow a moment ago.</summary>
    public static bool IsFighting(Player player) => player.State<Fray>().IsOn;

    /// <summary>So often whoever has no fight recovers a little.</summary>
    internal static TimeSpan Breath { get; } = TimeSpan.FromSeconds(2);

    internal static void CatchBreath(Fighter fighter) => fighter.Heal(fighter.MaxHP / 20);

    /// <summary>
    /// Whether a player may drink something out of his bag: never in a fight on which both agreed, and in others only as
    /// often as from his gourd.
    /// </summary>
    public static bool MayDrink(Player player, int count) =>
        player.Bout is null && (!IsFighting(player) || (count == 1 && IsRested(player, Potion)));

    /// <summary>He has drunk something out of his bag.</summary>
    public static void Drink(Player player)
    {
        if (IsFighting(player))
            CoolDowns.Start(player, CategoryOf(player, Potion),
                TimeSpan.FromSeconds(player.World.Rules.Get<SkillRules>().Of(Potion).CoolDown));
    }

    /// <summary>Whether somebody is dodging, so that nothing hits him.</summary>
    public static bool Evades(Fighter fighter) => fighter is Player player && player.State<Fray>().EvadesUntil > ServerLoop.Now;

    /// <summary>
    /// Nothing hits somebody who has risen for a moment, until he strikes himself, and his last fight is over, its wounds as well.
    /// </summary>
    public static void Spare(Player player)
    {
        Buffs.EndCurses(player);
        Fray fray = player.State<Fray>();
        (fray.EvadesUntil, fray.IsOn) = (ServerLoop.Now + s_mercy, false);
        player.Set(ObjPropDefine.PropFightState, 0);
        player.LookAround();
    }

    /// <summary>A player gives or takes a blow. Some time after the last one he is at peace, and gets his breath back.</summary>
    public static void Engage(Player player)
    {
        Fray fray = player.State<Fray>();
        fray.Last = ServerLoop.Now;
        if (fray.IsOn)
            return;
        fray.IsOn = true;
        player.Set(ObjPropDefine.PropFightState, 1);
        player.World.After(s_calm, () => CalmDown(player, fray));
    }

    private static void CarryGourd(Player player)
    {
        if (player.Record(TaskCompleteRecordId).Find(0, GourdQuest) < 0)
            player.Record(TaskCompleteRecordId).Add(GourdQuest);
    }

    private static void CalmDown(Player player, Fray fray)
    {
        TimeSpan left = fray.Last + s_calm - ServerLoop.Now;
        if (left > TimeSpan.Zero && !player.IsDead)
        {
            player.World.After(left, () => CalmDown(player, fray));
            return;
        }
        fray.IsOn = false;
        player.Set(ObjPropDefine.PropFightState, 0);
        Recover(player, fray);
    }

    private static void Recover(Player player, Fray fray)
    {
        if (fray.Recovers || !CanRecover(player, fray))
            return;
        fray.Recovers = true;
        player.World.Every(Breath, () =>
        {
            fray.Recovers = CanRecover(player, fray);
            if (fray.Recovers)
                CatchBreath(player);
            return fray.Recovers;
        });
    }

    private static bool CanRecover(Player player, Fray fray) =>
        !fray.IsOn && !player.IsDead && player.Scene is not null && player.HP < player.MaxHP;

    private static void Use(Player player, Request request)
    {
        const int valuesOfPlace = 5;

        string id = request.Text();
        for (int skipped = 0; skipped < valuesOfPlace; skipped++)
            request.Float();
        Fighter? target = player.Scene!.Find(request.Id());
        bool hasSprinted = request.Int() == 1;

        SkillRule rule = Skills.RuleOf(player, id);
        if (player.IsDead || !Knows(player, id) || !IsRested(player, id) || (rule.Item.Length > 0 && !Bag.TakeKind(player, rule.Item, 1))
            || (rule.Evades > 0 && !Dodges.Take(player)))
            return;

        if (rule.CoolDown > 0)
            CoolDowns.Start(player, CategoryOf(player, id),
                TimeSpan.FromSeconds(rule.CoolDown * (100 - player.Get(ObjPropDefine.ReduceCold, 0)) / 100));
        if (id == Potion)
        {
            int quality = player.World.Tables.Get<VipRightData>().GetVipMaxTimes("potion_quality",
                player.Get(ObjPropDefine.PropVipLevel, 0));
            Blows.Heal(player, player.MaxHP * (rule.Heal + ((quality - 1) * MoreOfPotion)) / 100);
            return;
        }

        player.ActInFilm();
        Fray fray = player.State<Fray>();
        fray.Casts.RemoveAll(cast => cast.Skill == id || cast.Time + s_late < ServerLoop.Now);
        fray.Casts.Add(new Cast(id, rule, Blows.Begin(player, id, target == player ? null : target, hasSprinted), ServerLoop.Now));
        fray.EvadesUntil = ServerLoop.Now + TimeSpan.FromSeconds(rule.Evades);
        Blows.Heal(player, player.MaxHP * rule.Heal / 100);
        if (rule.TeamHeal > 0)
            HealTeam(player, rule.TeamHeal);
        if (rule.Buff.Length > 0)
            Buffs.Give(player, rule.Buff, player, rule.BuffSeconds);
    }

    private static void HealTeam(Player player, int percent)
    {
        foreach (Player friend in Teams.Teams.Of(player)?.Players ?? [])
        {
            if (friend != player && friend.Scene == player.Scene && friend.Place.DistanceTo(player.Place) <= Near)
                Blows.Heal(friend, friend.MaxHP * percent / 100);
        }
    }

    private static void Hit(Player player, Request request)
    {
        string id = request.Text();

        // The number of the latest skill that the client has heard of, which may be another one by now.
        request.Long();
        int blow = request.Int() - 1;
        Cast? cast = player.State<Fray>().Casts.Find(cast => cast.Skill == id && cast.Time + s_late >= ServerLoop.Now);
        if (player.IsDead || cast is null || blow < 0 || blow >= cast.Rule.Blows || !cast.Blows.Add(blow))
            return;

        SkillInfo skill = player.World.Tables.Get<SkillDataDict>().Find(id)!;
        float reach = Math.Max(skill.AtkDistance, skill.SprintDis) + Slack;
        bool hasHit = false;
        foreach ((Fighter target, Place? pushedTo) in ReadTargets(player, request)
            .DistinctBy(static one => one.Target).Take(skill.iHitCount))
        {
            if (!target.CanBeStruck || !Sides.AreEnemies(player, target) || target.Place.DistanceTo(player.Place) - target.Walls > reach)
                continue;
            if (pushedTo is { } place)
                (target as Monster)?.Push(player, place.X, place.Z, Slack);
            Engage(player);
            Prison.Crimes.Judge(player, target);
            hasHit |= Blows.Strike(player, target, cast.Rule, cast.Number, blow);
        }
        if (hasHit)
            Equipment.Souls.Call(player);
    }

    /// <summary>First those who stand fast, then those who are pushed back, with where to and how fast.</summary>
    private static List<(Fighter Target, Place? PushedTo)> ReadTargets(Player player, Request request)
    {
        var targets = new List<(Fighter, Place?)>();
        for (int count = request.Int(); count > 0; count--)
        {
            if (player.Scene!.Find(request.Id()) is { } target)
                targets.Add((target, null));
        }
        for (int count = request.Int(); count > 0; count--)
        {
            Fighter? pushed = player.Scene!.Find(request.Id());
            (float x, float z) = (request.Float(), request.Float());
            request.Float();
            if (pushed is not null)
                targets.Add((pushed, pushed.Place with { X = x, Z = z }));
        }
        return targets;
    }

    /// <summary>Strokes are known from the start, others once they are learned. All of them can also be done out of flight.</summary>
    private static bool Knows(Player player, string id)
    {
        // Who has no skill of some kind has an empty one.
        if (id.Length == 0)
            return false;
        if (Battles.SiegeWorks.SkillOf(player) is { Length: > 0 } work && (id == work || Battles.SiegeWorks.IsAtRam(player)))
            return id == work;
        if (id == Potion || id == Marks.SkillOf(player) || id == Nations.Officials.SkillOf(player)
            || Companions.LevelOfBlessing(player, id) > 0)
            return true;
        if (player.World.Tables.Get<SkillDataDict>().Find(id) is null
            || player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Job) is not { } job)
            return false;
        string onFoot = id.EndsWith("02", StringComparison.Ordinal) ? id[..^2] + "01" : id;
        return job.normalSkillList.Contains(onFoot)
            || player.Container(SKILLVIEWID).Items.Any(skill => skill.Get(ObjPropDefine.PropConfig, "") == onFoot);
    }

    private static int CategoryOf(Player player, string id) => player.World.Tables.Get<SkillDataDict>().Find(id)?.iCoolDownCategory ?? 0;

    private static bool IsRested(Player player, string id) => CoolDowns.Left(player, CategoryOf(player, id)) <= s_early;

    /// <summary>A skill in use, with those of its blows that have been reported.</summary>
    private sealed record Cast(string Skill, SkillRule Rule, long Number, TimeSpan Time)
    {
        public HashSet<int> Blows { get; } = [];
    }

    /// <summary>How somebody stands with all whom he fights. What two have agreed on is a <see cref="Fighter.Bout"/>.</summary>
    private sealed class Fray
    {
        public List<Cast> Casts { get; } = [];

        public TimeSpan EvadesUntil { get; set; }

        public TimeSpan Last { get; set; }

        public bool IsOn { get; set; }

        /// <summary>The next breath is on its way.</summary>
        public bool Recovers { get; set; }
    }
}
