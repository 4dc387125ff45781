using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// The skills of players. A client shows its player's skill at once and reports whom each blow has hit. The server checks the report: the
/// player must know the skill and have just used it, the numbers of blows and targets must be possible, and the targets must be near
/// enough.
/// </summary>
internal sealed class Fighting : IFeature
{
    private const string Potion = "10000";

    /// <summary>Each quality of the potion above the first heals this many percent more of the full health.</summary>
    private const int MoreOfPotion = 10;

    /// <summary>
    /// Clients only show the gourd with potions after this quest. Every role has it from the start, so the quest counts as done.
    /// </summary>
    internal const int GourdQuest = 1501029;

    /// <summary>Metres that are added to the reach, since everybody may have moved before the report arrives.</summary>
    private const float Slack = 5;

    /// <summary>The reach of healing skills, in metres.</summary>
    private const float Near = 15;

    private static readonly TimeSpan s_late = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_early = TimeSpan.FromSeconds(0.2);
    private static readonly TimeSpan s_calm = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_mercy = TimeSpan.FromSeconds(5);

    public void Register(FeatureTable features)
    {
        features.OnEntering(player => player.Set(ObjPropDefine.PropFightState, player.State<Fray>().IsOn ? 1 : 0));
        features.OnEntering(CarryGourd);

        // Also goes on healing players who went offline with wounds.
        features.OnSceneLoaded(player => Recover(player, player.State<Fray>()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Use);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Hit);
    }

    /// <summary>Whether a player has hit somebody or was hit in the last seconds.</summary>
    public static bool IsFighting(Player player) => player.State<Fray>().IsOn;

    /// <summary>The time between two steps of healing outside fights.</summary>
    internal static TimeSpan HealInterval { get; } = TimeSpan.FromSeconds(2);

    internal static void HealStep(Fighter fighter) => fighter.Heal(fighter.MaxHP / 20);

    /// <summary>
    /// Whether a player may use a potion from his bag. Never in a duel, and in other fights only with the cool-down of his gourd.
    /// </summary>
    public static bool CanUsePotion(Player player, int count) =>
        player.Duel is null && (!IsFighting(player) || (count == 1 && IsRested(player, Potion)));

    /// <summary>Starts the cool-down after the player has used a potion from his bag.</summary>
    public static void StartPotionCoolDown(Player player)
    {
        if (IsFighting(player))
            CoolDowns.Start(player, CategoryOf(player, Potion),
                TimeSpan.FromSeconds(player.World.Rules.Get<SkillRules>().Of(Potion).CoolDown));
    }

    /// <summary>Whether a fighter can't be hit at the moment, because he dodges or has just revived.</summary>
    public static bool IsInvulnerable(Fighter fighter) => fighter is Player player && player.State<Fray>().EvadesUntil > ServerLoop.Now;

    /// <summary>
    /// Protects a player who has just revived: his last fight and its effects end, and for some seconds nobody can hit him.
    /// </summary>
    public static void ProtectRevived(Player player)
    {
        Buffs.RemoveForeign(player);
        Fray fray = player.State<Fray>();
        (fray.EvadesUntil, fray.IsOn) = (ServerLoop.Now + s_mercy, false);
        player.Set(ObjPropDefine.PropFightState, 0);
        player.StartSpawnProtection();
    }

    /// <summary>
    /// Called when a player hits somebody or is hit. Some seconds after the last time the fight is over, and he begins to heal.
    /// </summary>
    public static void EnterCombat(Player player)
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
        player.World.Every(HealInterval, () =>
        {
            fray.Recovers = CanRecover(player, fray);
            if (fray.Recovers)
                HealStep(player);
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
        Fighter? target = player.Scene!.FindFighter(request.Id());
        bool hasSprinted = request.Int() == 1;

        SkillRule rule = Skills.RuleOf(player, id);
        if (player.IsDead || !Knows(player, id) || !IsRested(player, id) || (rule.Item.Length > 0 && !Bag.TakeItems(player, rule.Item, 1))
            || (rule.Evades > 0 && !Dodges.TryUse(player)))
            return;

        if (rule.CoolDown > 0)
            CoolDowns.Start(player, CategoryOf(player, id),
                TimeSpan.FromSeconds(rule.CoolDown * (100 - player.Get(ObjPropDefine.ReduceCold, 0)) / 100));
        if (id == Potion)
        {
            int quality = player.World.Tables.Get<VipRightData>().GetVipMaxTimes("potion_quality",
                player.Get(ObjPropDefine.PropVipLevel, 0));
            CombatActions.Heal(player, player.MaxHP * (rule.Heal + ((quality - 1) * MoreOfPotion)) / 100);
            return;
        }

        player.EndCutsceneByAction();
        Fray fray = player.State<Fray>();
        fray.Casts.RemoveAll(cast => cast.Skill == id || cast.Time + s_late < ServerLoop.Now);
        fray.Casts.Add(new Cast(id, rule, CombatActions.StartSkill(player, id, target == player ? null : target, hasSprinted),
            ServerLoop.Now));
        fray.EvadesUntil = ServerLoop.Now + TimeSpan.FromSeconds(rule.Evades);
        CombatActions.Heal(player, player.MaxHP * rule.Heal / 100);
        if (rule.TeamHeal > 0)
            HealTeam(player, rule.TeamHeal);
        if (rule.Buff.Length > 0)
            Buffs.Give(player, rule.Buff, player, rule.BuffSeconds);
    }

    private static void HealTeam(Player player, int percent)
    {
        foreach (Player friend in Teams.Teams.Of(player)?.Players ?? [])
        {
            if (friend != player && friend.Scene == player.Scene && friend.Position.DistanceTo(player.Position) <= Near)
                CombatActions.Heal(friend, friend.MaxHP * percent / 100);
        }
    }

    private static void Hit(Player player, Request request)
    {
        string id = request.Text();

        // The number of the cast as the client knows it. It isn't used, since the client may have sent the report before it got the latest
        // one.
        request.Long();
        int blow = request.Int() - 1;
        Cast? cast = player.State<Fray>().Casts.Find(cast => cast.Skill == id && cast.Time + s_late >= ServerLoop.Now);
        if (player.IsDead || cast is null || blow < 0 || blow >= cast.Rule.Blows || !cast.Blows.Add(blow))
            return;

        SkillInfo skill = player.World.Tables.Get<SkillDataDict>().Find(id)!;
        float reach = Math.Max(skill.AtkDistance, skill.SprintDis) + Slack;
        bool hasHit = false;
        foreach ((Fighter target, Position? pushedTo) in ReadTargets(player, request)
            .DistinctBy(static one => one.Target).Take(skill.iHitCount))
        {
            if (!target.CanBeAttacked || !Sides.AreEnemies(player, target)
                || target.Position.DistanceTo(player.Position) - target.WallRadius > reach)
                continue;
            if (pushedTo is { } position)
                (target as Monster)?.Push(player, position.X, position.Z, Slack);
            EnterCombat(player);
            Prison.Crimes.CheckAttack(player, target);
            hasHit |= CombatActions.Strike(player, target, cast.Rule, cast.Number, blow);
        }
        if (hasHit)
            Equipment.Souls.TryAwaken(player);
    }

    /// <summary>
    /// Reads the targets of a blow. First come those who stay where they are, then those who are pushed back, with their new place and
    /// speed.
    /// </summary>
    private static List<(Fighter Target, Position? PushedTo)> ReadTargets(Player player, Request request)
    {
        var targets = new List<(Fighter, Position?)>();
        for (int count = request.Int(); count > 0; count--)
        {
            if (player.Scene!.FindFighter(request.Id()) is { } target)
                targets.Add((target, null));
        }
        for (int count = request.Int(); count > 0; count--)
        {
            Fighter? pushed = player.Scene!.FindFighter(request.Id());
            (float x, float z) = (request.Float(), request.Float());
            request.Float();
            if (pushed is not null)
                targets.Add((pushed, pushed.Position with { X = x, Z = z }));
        }
        return targets;
    }

    /// <summary>
    /// Whether the player can use a skill. Plain strokes are known from the start, others must be learned. The form of a skill that is used
    /// in the air has an id of its own.
    /// </summary>
    private static bool Knows(Player player, string id)
    {
        // Features return an empty id if the player has no such skill, so it must not count as known.
        if (id.Length == 0)
            return false;
        if (Battles.SiegeWeapons.SkillOf(player) is { Length: > 0 } work && (id == work || Battles.SiegeWeapons.IsAtRam(player)))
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

    private static bool IsRested(Player player, string id) => CoolDowns.Remaining(player, CategoryOf(player, id)) <= s_early;

    /// <summary>A skill that the player has used, with the blows that the client has reported so far.</summary>
    private sealed record Cast(string Skill, SkillRule Rule, long Number, TimeSpan Time)
    {
        public HashSet<int> Blows { get; } = [];
    }

    /// <summary>The state of a player's fights. Duels are in <see cref="Fighter.Duel"/>.</summary>
    private sealed class Fray
    {
        public List<Cast> Casts { get; } = [];

        public TimeSpan EvadesUntil { get; set; }

        public TimeSpan Last { get; set; }

        public bool IsOn { get; set; }

        /// <summary>Whether the player is being healed step by step.</summary>
        public bool Recovers { get; set; }
    }
}
