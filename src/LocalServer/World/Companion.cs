using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>The partner who fights beside a player.</summary>
public sealed class Companion : Fighter
{
    private readonly Action _onDefeated;
    private CombatStats _stats;

    internal Companion(Player owner, PartnerMainTpl row, int level, CombatStats stats, int health, Action onDefeated) : base(owner.World)
    {
        (Owner, _onDefeated) = (owner, onDefeated);
        Set(ObjPropDefine.PropType, EntityKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, row.npcID);
        Set(ObjPropDefine.PropMaster, owner.Id);
        Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptPetNpc);
        SetStats(level, stats, health);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropFightState, 0);
        Set(ObjPropDefine.PropMoveSpeed, owner.Speed);
    }

    public Player Owner { get; }

    public override CombatStats Stats => _stats;

    internal override Player CreditedPlayer => Owner;

    internal void SetStats(int level, CombatStats stats, int health)
    {
        _stats = stats;
        Set(ObjPropDefine.PropLevel, level);

        // The share of health stays the same. Otherwise a nearly dead partner would heal when its strength falls and rises again.
        long newHP = MaxHP == 0 ? health : Math.Max(1, HP * health / MaxHP);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, newHP);
    }

    private protected override void OnDied(Fighter? attacker) => _onDefeated();
}

/// <summary>Steers a partner, who follows the owner, even a mounted one, and attacks the opponents of both.</summary>
internal sealed class CompanionController
{
    private const float TrailSpacing = 2;
    private const float FollowDistance = 3.5f;

    /// <summary>The distance behind a cart. A cart is longer than a horse, so the partner would otherwise walk inside it.</summary>
    private const float CartFollowDistance = 6;
    private const float TeleportDistance = 30;

    /// <summary>In metres from the owner. The partner doesn't fight if it or its target is farther away.</summary>
    private const float MaxFightDistance = 14;
    private const float GoalTolerance = 0.7f;
    private const int HealBelowPercent = 60;

    /// <summary>This many seconds before the partner reaches a point of the trail, it turns to the next one.</summary>
    private const float TurnAheadSeconds = 0.4f;

    private static readonly TimeSpan s_thinkInterval = TimeSpan.FromSeconds(0.3);
    private static readonly TimeSpan s_fightMemory = TimeSpan.FromSeconds(8);

    private readonly Companion _companion;
    private readonly SkillRule[] _skills;
    private readonly Tactics _tactics;

    /// <summary>
    /// Where the owner has walked lately. The partner follows these points to avoid walls and to find bridges.
    /// </summary>
    private readonly Queue<Position> _trail = [];
    private SkillRule? _healSkill;
    private Position _lastTrailPoint;
    private Fighter? _target;

    private CompanionController(Companion companion, SkillRule basicSkill, SkillRule specialSkill)
    {
        _companion = companion;
        _skills = specialSkill.Heal > 0 ? [basicSkill] : [basicSkill, specialSkill];
        _healSkill = specialSkill.Heal > 0 ? specialSkill : null;
        _tactics = new Tactics(companion, _skills, enemy => Sides.AreEnemies(companion, enemy));
    }

    private Player Owner => _companion.Owner;

    private bool IsBehindCart => Owner.Get(ObjPropDefine.PropLinkNpc, ObjectID.zero) != ObjectID.zero;

    private float CurrentFollowDistance => IsBehindCart ? CartFollowDistance : FollowDistance;

    /// <param name="specialSkill">The second skill: a stronger attack, or one that heals the owner.</param>
    public static CompanionController Start(Companion companion, SkillRule basicSkill, SkillRule specialSkill)
    {
        var controller = new CompanionController(companion, basicSkill, specialSkill);
        companion.World.Every(s_thinkInterval, controller.Think);
        companion.World.Every(Fighting.HealInterval, controller.Recover);
        return controller;
    }

    /// <summary>Replaces the second skill, for example after it was trained.</summary>
    public void SetSpecialSkill(SkillRule specialSkill)
    {
        if (_healSkill is not null)
            _healSkill = specialSkill;
        else
            _skills[^1] = specialSkill;
    }

    private bool Think()
    {
        if (_companion.Scene is not { } scene || _companion.IsDead)
            return false;
        if (Owner.Scene != scene)
        {
            scene.Remove(_companion);
            return false;
        }

        if (Owner.Position.DistanceTo(_lastTrailPoint) > TrailSpacing)
            _trail.Enqueue(_lastTrailPoint = Owner.Position);
        if (!_tactics.IsBusy)
            Act();
        return true;
    }

    /// <summary>Restores health between fights, as fast as the owner recovers.</summary>
    private bool Recover()
    {
        if (_companion.Scene is null || _companion.IsDead)
            return false;
        if (_companion.HP < _companion.MaxHP && _target is null && !Fighting.IsFighting(Owner))
            Fighting.HealStep(_companion);
        return true;
    }

    private void Act()
    {
        float distance = _companion.Position.DistanceTo(Owner.Position);
        _target = distance > MaxFightDistance ? null : FindTarget();
        _companion.Set(ObjPropDefine.PropFightState, _target is null ? 0 : 1);
        bool isTogether = distance <= CurrentFollowDistance && _companion.Destination.DistanceTo(_companion.Position) == 0;
        if (_target is not null || isTogether || distance > TeleportDistance)
            _trail.Clear();
        if (_healSkill is not null && _tactics.IsReady(_healSkill) && !Owner.IsDead && Owner.HP * 100 < Owner.MaxHP * HealBelowPercent)
            HealOwner(_healSkill);
        else if (_target is not null)
            _tactics.Fight(_target);
        else if (!isTogether)
            Follow(distance);
    }

    private Fighter? FindTarget() => ((Fighter?[])[_target, Owner.LastOpponent, _companion.LastOpponent]).FirstOrDefault(enemy =>
        enemy is { CanBeAttacked: true } && Sides.AreEnemies(_companion, enemy)
        && enemy.Position.DistanceTo(Owner.Position) <= MaxFightDistance && IsStillFighting(enemy));

    /// <summary>
    /// Whether an enemy still takes part in the fight. The partner stops attacking one that has given up, some seconds after the owner's
    /// own last attack. Attacks of partners don't count here, or two partners would fight for ever and keep their players in the fight.
    /// </summary>
    private bool IsStillFighting(Fighter enemy) => HasAttacked(Owner, enemy)
        || (enemy.CreditedPlayer is { } rival
            ? rival.Duel is not null || HasAttacked(rival, Owner)
            : enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    private static bool HasAttacked(Player attacker, Fighter target) =>
        attacker.LastAttack.Target == (target.CreditedPlayer ?? target) && Net.ServerLoop.Now - attacker.LastAttack.Time < s_fightMemory;

    private void HealOwner(SkillRule skill)
    {
        _companion.SetPosition(_companion.Position.Towards(Owner.Position));
        _tactics.StartSkill(skill, null);
        CombatActions.Heal(Owner, Owner.MaxHP * skill.Heal / 100);
    }

    private void Follow(float distance)
    {
        if (distance > TeleportDistance)
        {
            _companion.SetPosition(Beside(Owner.Position));
            return;
        }

        // The partner runs faster while it is far behind.
        _companion.ChangeSpeed(Owner.Speed * (distance > 2 * FollowDistance ? 1.3f : 1));
        while (_trail.TryPeek(out Position reached) && reached.DistanceTo(_companion.Position) < _companion.Speed * TurnAheadSeconds)
            _trail.Dequeue();
        bool hasTrailPoint = _trail.TryPeek(out Position next) && next.DistanceTo(Owner.Position) > CurrentFollowDistance;
        if (!hasTrailPoint && IsBehindCart)
            return;
        Position goal = hasTrailPoint ? next : Beside(Owner.Position);
        if (_companion.Destination.DistanceTo(goal) > GoalTolerance)
            _companion.WalkTo(goal);
    }

    /// <summary>A position to the left of this one and a little behind it.</summary>
    public static Position Beside(Position position)
    {
        (float x, float z) = (MathF.Sin(position.Facing), MathF.Cos(position.Facing));
        return position with { X = position.X - z - x, Z = position.Z + x - z };
    }
}
