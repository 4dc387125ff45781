using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// The skills of players. A client shows its player's skill at once and reports the targets of each hit. The server only accepts what is
/// possible.
/// </summary>
internal sealed class Fighting : IFeature
{
    private const string PotionSkill = "10000";

    /// <summary>Each quality of the potion above the first heals this many percent more of the full health.</summary>
    private const int PotionBonusPercent = 10;

    /// <summary>
    /// Clients only show the gourd with potions after this quest. Every role has it from the start, so the quest counts as done.
    /// </summary>
    internal const int GourdQuest = 1501029;

    /// <summary>
    /// Metres that are added to the reach, since both sides may have moved before the report arrives. A hit can't push a monster farther
    /// than this.
    /// </summary>
    private const float ReachTolerance = 5;

    /// <summary>How near team members must be for a skill to heal them, in metres.</summary>
    private const float HealRange = 15;

    private static readonly TimeSpan s_reportTimeout = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_cooldownTolerance = TimeSpan.FromSeconds(0.2);
    private static readonly TimeSpan s_combatTimeout = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_protectionTime = TimeSpan.FromSeconds(5);

    public void Register(FeatureTable features)
    {
        features.OnEntering(player => player.Set(ObjPropDefine.PropFightState, player.State<CombatState>().IsActive ? 1 : 0));
        features.OnEntering(CompleteGourdQuest);

        // Also continues to heal players who went offline wounded.
        features.OnSceneLoaded(player => Recover(player, player.State<CombatState>()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, HandleUse);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, HandleHit);
    }

    public static bool IsFighting(Player player) => player.State<CombatState>().IsActive;

    /// <summary>The time between two steps of healing outside fights.</summary>
    internal static TimeSpan HealInterval { get; } = TimeSpan.FromSeconds(2);

    internal static void HealStep(Fighter fighter) => fighter.Heal(fighter.MaxHP / 20);

    /// <summary>
    /// Whether a player may use a potion from the bag: never in a duel, and in other fights one at a time, after the gourd's cooldown.
    /// </summary>
    public static bool CanUsePotion(Player player, int count) =>
        player.Duel is null && (!IsFighting(player) || (count == 1 && IsReady(player, PotionSkill)));

    /// <summary>Starts the gourd's cooldown after the player has used a potion from the bag in a fight.</summary>
    public static void StartPotionCooldown(Player player)
    {
        if (IsFighting(player))
            Cooldowns.Start(player, CategoryOf(player, PotionSkill),
                TimeSpan.FromSeconds(player.World.Rules.Get<SkillRules>().Of(PotionSkill).CoolDown));
    }

    public static bool IsInvulnerable(Fighter fighter) =>
        fighter is Player player && player.State<CombatState>().InvulnerableUntil > ServerLoop.Now;

    /// <summary>
    /// Ends a player's fight, and the effects that others have caused. Then the player can't be hit, for some seconds at most.
    /// </summary>
    public static void ProtectRevived(Player player)
    {
        Buffs.RemoveForeign(player);
        CombatState state = player.State<CombatState>();
        (state.InvulnerableUntil, state.IsActive) = (ServerLoop.Now + s_protectionTime, false);
        player.Set(ObjPropDefine.PropFightState, 0);
        player.StartSpawnProtection();
    }

    /// <summary>Starts or prolongs a player's fight. It ends some seconds after the last call at the latest.</summary>
    public static void EnterCombat(Player player)
    {
        CombatState state = player.State<CombatState>();
        state.LastHit = ServerLoop.Now;
        if (state.IsActive)
            return;
        state.IsActive = true;
        player.Set(ObjPropDefine.PropFightState, 1);
        player.World.After(s_combatTimeout, () => CheckCombatEnd(player, state));
    }

    private static void CompleteGourdQuest(Player player)
    {
        if (player.Record(TaskCompleteRecordId).Find(0, GourdQuest) < 0)
            player.Record(TaskCompleteRecordId).Add(GourdQuest);
    }

    private static void CheckCombatEnd(Player player, CombatState state)
    {
        TimeSpan remaining = state.LastHit + s_combatTimeout - ServerLoop.Now;
        if (remaining > TimeSpan.Zero && !player.IsDead)
        {
            player.World.After(remaining, () => CheckCombatEnd(player, state));
            return;
        }
        state.IsActive = false;
        player.Set(ObjPropDefine.PropFightState, 0);
        Recover(player, state);
    }

    private static void Recover(Player player, CombatState state)
    {
        if (state.IsRecovering || !CanRecover(player, state))
            return;
        state.IsRecovering = true;
        player.World.Every(HealInterval, () =>
        {
            state.IsRecovering = CanRecover(player, state);
            if (state.IsRecovering)
                HealStep(player);
            return state.IsRecovering;
        });
    }

    private static bool CanRecover(Player player, CombatState state) =>
        !state.IsActive && !player.IsDead && player.Scene is not null && player.HP < player.MaxHP;

    private static void HandleUse(Player player, Request request)
    {
        const int positionValueCount = 5;

        string id = request.Text();
        for (int skipped = 0; skipped < positionValueCount; skipped++)
            request.Float();
        Fighter? target = player.Scene!.FindFighter(request.Id());
        bool hasSprinted = request.Int() == 1;

        SkillRule rule = Skills.RuleOf(player, id);
        if (player.IsDead || !Knows(player, id) || !IsReady(player, id) || (rule.Item.Length > 0 && !Bag.TakeItems(player, rule.Item, 1))
            || (rule.Evades > 0 && !Dodges.TryUse(player)))
            return;

        if (rule.CoolDown > 0)
            Cooldowns.Start(player, CategoryOf(player, id),
                TimeSpan.FromSeconds(rule.CoolDown * (100 - player.Get(ObjPropDefine.ReduceCold, 0)) / 100));
        if (id == PotionSkill)
        {
            int quality = player.World.Tables.Get<VipRightData>().GetVipMaxTimes("potion_quality",
                player.Get(ObjPropDefine.PropVipLevel, 0));
            CombatActions.Heal(player, player.MaxHP * (rule.Heal + ((quality - 1) * PotionBonusPercent)) / 100);
            return;
        }

        player.EndCutsceneByAction();
        CombatState state = player.State<CombatState>();
        state.Casts.RemoveAll(cast => cast.Skill == id || cast.Time + s_reportTimeout < ServerLoop.Now);
        state.Casts.Add(new Cast(id, rule, CombatActions.StartSkill(player, id, target == player ? null : target, hasSprinted),
            ServerLoop.Now));
        state.InvulnerableUntil = ServerLoop.Now + TimeSpan.FromSeconds(rule.Evades);
        CombatActions.Heal(player, player.MaxHP * rule.Heal / 100);
        if (rule.TeamHeal > 0)
            HealTeam(player, rule.TeamHeal);
        if (rule.Buff.Length > 0)
            Buffs.Give(player, rule.Buff, player, rule.BuffSeconds);
    }

    private static void HealTeam(Player player, int percent)
    {
        foreach (Player member in Teams.Teams.Of(player)?.Players ?? [])
        {
            if (member != player && member.Scene == player.Scene && member.Position.DistanceTo(player.Position) <= HealRange)
                CombatActions.Heal(member, member.MaxHP * percent / 100);
        }
    }

    private static void HandleHit(Player player, Request request)
    {
        string id = request.Text();

        // The number of the cast as the client knows it. It isn't used, since the client may have sent the report before it got the latest
        // one.
        request.Long();
        int hit = request.Int() - 1;
        Cast? cast = player.State<CombatState>().Casts.Find(cast => cast.Skill == id && cast.Time + s_reportTimeout >= ServerLoop.Now);
        List<(Fighter Target, Position? PushedTo)> targets = ReadTargets(player, request);
        if (!player.IsDead && cast is not null && hit >= 0 && hit < cast.Rule.Blows && cast.Hits.Add(hit))
            Hit(player, cast, hit, targets);

        // The client already shows the monsters where it has pushed them. Those that aren't there would stay there until their next walk.
        // The dead don't walk, and would only jump while they fall.
        foreach ((Fighter target, Position? pushedTo) in targets)
        {
            if (target.IsDead || pushedTo is not { } shown || target.Position.DistanceTo(shown) == 0)
                continue;
            player.SendToClient(ServerMessages.Location(target));
            player.SendToClient(ServerMessages.Moving(target));
        }
    }

    private static void Hit(Player player, Cast cast, int hit, IEnumerable<(Fighter Target, Position? PushedTo)> targets)
    {
        SkillInfo skill = player.World.Tables.Get<SkillDataDict>().Find(cast.Skill)!;
        float reach = Math.Max(skill.AtkDistance, skill.SprintDis) + ReachTolerance;
        bool hasHit = false;
        foreach ((Fighter target, Position? pushedTo) in targets.DistinctBy(static entry => entry.Target).Take(skill.iHitCount))
        {
            if (!target.CanBeAttacked || !Sides.AreEnemies(player, target)
                || target.Position.DistanceTo(player.Position) - target.WallRadius > reach)
                continue;
            if (pushedTo is { } position)
                (target as Monster)?.Push(player, position.X, position.Z, ReachTolerance);
            EnterCombat(player);
            Prison.Crimes.CheckAttack(player, target);
            hasHit |= CombatActions.Hit(player, target, cast.Rule, cast.Number, hit);
        }
        if (hasHit)
            Equipment.Souls.TryAwaken(player);
    }

    /// <summary>
    /// Reads the targets of a hit. First come those that stay where they are, then those that are pushed back, with their new position and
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
    /// Whether the player can use a skill: one of the career that is unlocked, or one that comes with something that the player has, such
    /// as a mark or an office. At a ram, players can only use the ram's own.
    /// </summary>
    private static bool Knows(Player player, string id)
    {
        // Features return an empty id if the player has no such skill, so it must not count as known.
        if (id.Length == 0)
            return false;
        if (Battles.SiegeWeapons.SkillOf(player) is { Length: > 0 } siegeSkill
            && (id == siegeSkill || Battles.SiegeWeapons.IsAtRam(player)))
            return id == siegeSkill;
        if (id == PotionSkill || id == Marks.SkillOf(player) || id == Nations.Officials.SkillOf(player)
            || Companions.GrantedSkillLevel(player, id) > 0)
            return true;
        if (player.World.Tables.Get<SkillDataDict>().Find(id) is null
            || player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Career) is not { } career)
            return false;

        // Plunging attacks are known together with the skills that they belong to.
        string groundId = id.EndsWith("02", StringComparison.Ordinal) ? id[..^2] + "01" : id;
        return career.normalSkillList.Contains(groundId)
            || player.Container(SKILLVIEWID).Items.Any(skill => skill.Get(ObjPropDefine.PropConfig, "") == groundId);
    }

    private static int CategoryOf(Player player, string id) => player.World.Tables.Get<SkillDataDict>().Find(id)?.iCoolDownCategory ?? 0;

    private static bool IsReady(Player player, string id) => Cooldowns.Remaining(player, CategoryOf(player, id)) <= s_cooldownTolerance;

    /// <summary>A skill that the player has used, with the hits that the client has reported so far.</summary>
    private sealed record Cast(string Skill, SkillRule Rule, long Number, TimeSpan Time)
    {
        public HashSet<int> Hits { get; } = [];
    }

    /// <summary>The state of a player's fights. Duels are in <see cref="Fighter.Duel"/>.</summary>
    private sealed class CombatState
    {
        public List<Cast> Casts { get; } = [];

        public TimeSpan InvulnerableUntil { get; set; }

        public TimeSpan LastHit { get; set; }

        public bool IsActive { get; set; }

        /// <summary>Whether the player is being healed step by step.</summary>
        public bool IsRecovering { get; set; }
    }
}
