using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>The partner who fights beside a player.</summary>
public sealed class Companion : Fighter
{
    private readonly Action _fell;
    private CombatStats _might;

    /// <param name="fell">Called when the partner is defeated.</param>
    internal Companion(Player owner, PartnerMainTpl row, int level, CombatStats stats, int health, Action fell) : base(owner.World)
    {
        (Owner, _fell) = (owner, fell);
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

    public override CombatStats Stats => _might;

    internal override Player CreditedPlayer => Owner;

    internal void SetStats(int level, CombatStats stats, int health)
    {
        _might = stats;
        Set(ObjPropDefine.PropLevel, level);
        long left = Math.Max(1, HP + health - MaxHP);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, left);
    }

    private protected override void OnDied(Fighter? by) => _fell();
}

/// <summary>Steers a partner: he follows his master, on foot and on horseback, and attacks whoever fights one of the two.</summary>
internal sealed class CompanionController
{
    private const float Near = 2;
    private const float Behind = 3.5f;

    /// <summary>The distance behind a cart. It is longer than a horse, so the partner would walk inside it otherwise.</summary>
    private const float BehindCart = 6;
    private const float TooFar = 30;

    /// <summary>How far from his master he still attacks an enemy.</summary>
    private const float Leash = 14;
    private const float GoalTolerance = 0.7f;
    private const int Hurt = 60;

    /// <summary>So many seconds before he reaches a point of the trail, he already turns to the next one.</summary>
    private const float Ahead = 0.4f;

    private static readonly TimeSpan s_thought = TimeSpan.FromSeconds(0.3);
    private static readonly TimeSpan s_memory = TimeSpan.FromSeconds(8);

    private readonly Companion _companion;
    private readonly SkillRule[] _skills;
    private readonly Tactics _tactics;

    /// <summary>
    /// Where the master has walked since they were last together. The partner follows these points, so that he avoids walls and finds
    /// bridges.
    /// </summary>
    private readonly Queue<Position> _trail = [];
    private SkillRule? _cure;
    private Position _lastStep;
    private Fighter? _foe;

    private CompanionController(Companion companion, SkillRule stroke, SkillRule special)
    {
        _companion = companion;
        _skills = special.Heal > 0 ? [stroke] : [stroke, special];
        _cure = special.Heal > 0 ? special : null;
        _tactics = new Tactics(companion, _skills, one => Sides.AreEnemies(companion, one));
    }

    private Player Owner => _companion.Owner;

    private bool IsBehindCart => Owner.Get(ObjPropDefine.PropLinkNpc, ObjectID.zero) != ObjectID.zero;

    private float Gap => IsBehindCart ? BehindCart : Behind;

    /// <param name="special">His second skill: a stronger blow, or one that heals his master.</param>
    public static CompanionController Start(Companion companion, SkillRule stroke, SkillRule special)
    {
        var mind = new CompanionController(companion, stroke, special);
        companion.World.Every(s_thought, mind.Think);
        companion.World.Every(Fighting.HealInterval, mind.Recover);
        return mind;
    }

    /// <summary>Replaces the second skill after it was trained.</summary>
    public void SetSpecialSkill(SkillRule special)
    {
        if (_cure is not null)
            _cure = special;
        else
            _skills[^1] = special;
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

        if (Owner.Position.DistanceTo(_lastStep) > Near)
            _trail.Enqueue(_lastStep = Owner.Position);
        if (!_tactics.IsBusy)
            Act();
        return true;
    }

    /// <summary>He recovers health between fights, as fast as his master does.</summary>
    private bool Recover()
    {
        if (_companion.Scene is null || _companion.IsDead)
            return false;
        if (_companion.HP < _companion.MaxHP && _foe is null && !Fighting.IsFighting(Owner))
            Fighting.HealStep(_companion);
        return true;
    }

    private void Act()
    {
        float distance = _companion.Position.DistanceTo(Owner.Position);
        _foe = distance > Leash ? null : FindFoe();
        _companion.Set(ObjPropDefine.PropFightState, _foe is null ? 0 : 1);
        bool isTogether = distance <= Gap && _companion.Destination.DistanceTo(_companion.Position) == 0;
        if (_foe is not null || isTogether || distance > TooFar)
            _trail.Clear();
        if (_cure is not null && _tactics.IsReady(_cure) && !Owner.IsDead && Owner.HP * 100 < Owner.MaxHP * Hurt)
            Cure(_cure);
        else if (_foe is not null)
            _tactics.Fight(_foe);
        else if (!isTogether)
            Follow(distance);
    }

    private Fighter? FindFoe() => ((Fighter?[])[_foe, Owner.LastOpponent, _companion.LastOpponent]).FirstOrDefault(one =>
        one is { CanBeAttacked: true } && Sides.AreEnemies(_companion, one)
        && one.Position.DistanceTo(Owner.Position) <= Leash && IsStillAtIt(one));

    /// <summary>
    /// Whether an enemy still takes part in the fight. The partner stops attacking one who has given up, some seconds after the master's
    /// own last blow. Blows of partners don't count here, or two partners would fight for ever and keep their players in the fight.
    /// </summary>
    private bool IsStillAtIt(Fighter enemy) => HasStruck(Owner, enemy)
        || (enemy.CreditedPlayer is { } rival
            ? rival.Duel is not null || HasStruck(rival, Owner)
            : enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    private static bool HasStruck(Player one, Fighter other) =>
        one.LastAttack.Target == (other.CreditedPlayer ?? other) && Net.ServerLoop.Now - one.LastAttack.Time < s_memory;

    private void Cure(SkillRule skill)
    {
        _companion.SetPosition(_companion.Position.Towards(Owner.Position));
        _tactics.StartSkill(skill, null);
        CombatActions.Heal(Owner, Owner.MaxHP * skill.Heal / 100);
    }

    private void Follow(float distance)
    {
        if (distance > TooFar)
        {
            _companion.SetPosition(Beside(Owner.Position));
            return;
        }

        // He runs faster while he is far behind.
        _companion.ChangeSpeed(Owner.Speed * (distance > 2 * Behind ? 1.3f : 1));
        while (_trail.TryPeek(out Position passed) && passed.DistanceTo(_companion.Position) < _companion.Speed * Ahead)
            _trail.Dequeue();
        bool hasStep = _trail.TryPeek(out Position next) && next.DistanceTo(Owner.Position) > Gap;
        if (!hasStep && IsBehindCart)
            return;
        Position goal = hasStep ? next : Beside(Owner.Position);
        if (_companion.Destination.DistanceTo(goal) > GoalTolerance)
            _companion.WalkTo(goal);
    }

    /// <summary>A place to the left of this one and a little behind it.</summary>
    public static Position Beside(Position position)
    {
        (float x, float z) = (MathF.Sin(position.Facing), MathF.Cos(position.Facing));
        return position with { X = position.X - z - x, Z = position.Z + x - z };
    }
}
