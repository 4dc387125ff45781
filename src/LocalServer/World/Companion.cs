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
    private Might _might;

    /// <param name="fell">Called when the partner is defeated.</param>
    internal Companion(Player master, PartnerMainTpl row, int level, Might strength, int health, Action fell) : base(master.World)
    {
        (Master, _fell) = (master, fell);
        Set(ObjPropDefine.PropType, BodyKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, row.npcID);
        Set(ObjPropDefine.PropMaster, master.Id);
        Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptPetNpc);
        Grow(level, strength, health);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropFightState, 0);
        Set(ObjPropDefine.PropMoveSpeed, master.Speed);
    }

    public Player Master { get; }

    public override Might Might => _might;

    internal override Player Credited => Master;

    internal void Grow(int level, Might strength, int health)
    {
        _might = strength;
        Set(ObjPropDefine.PropLevel, level);
        long left = Math.Max(1, HP + health - MaxHP);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, left);
    }

    private protected override void OnDied(Fighter? by) => _fell();
}

/// <summary>Steers a partner: he follows his master, on foot and on horseback, and attacks whoever fights one of the two.</summary>
internal sealed class CompanionMind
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
    private readonly Queue<Place> _trail = [];
    private SkillRule? _cure;
    private Place _lastStep;
    private Fighter? _foe;

    private CompanionMind(Companion companion, SkillRule stroke, SkillRule special)
    {
        _companion = companion;
        _skills = special.Heal > 0 ? [stroke] : [stroke, special];
        _cure = special.Heal > 0 ? special : null;
        _tactics = new Tactics(companion, _skills, one => Sides.AreEnemies(companion, one));
    }

    private Player Master => _companion.Master;

    private bool IsBehindCart => Master.Get(ObjPropDefine.PropLinkNpc, ObjectID.zero) != ObjectID.zero;

    private float Gap => IsBehindCart ? BehindCart : Behind;

    /// <param name="special">His second skill: a stronger blow, or one that heals his master.</param>
    public static CompanionMind Wake(Companion companion, SkillRule stroke, SkillRule special)
    {
        var mind = new CompanionMind(companion, stroke, special);
        companion.World.Every(s_thought, mind.Think);
        companion.World.Every(Fighting.Breath, mind.Recover);
        return mind;
    }

    /// <summary>Replaces the second skill after it was trained.</summary>
    public void Learn(SkillRule special)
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
        if (Master.Scene != scene)
        {
            scene.Remove(_companion);
            return false;
        }

        if (Master.Place.DistanceTo(_lastStep) > Near)
            _trail.Enqueue(_lastStep = Master.Place);
        if (!_tactics.IsBusy)
            Act();
        return true;
    }

    /// <summary>He recovers health between fights, as fast as his master does.</summary>
    private bool Recover()
    {
        if (_companion.Scene is null || _companion.IsDead)
            return false;
        if (_companion.HP < _companion.MaxHP && _foe is null && !Fighting.IsFighting(Master))
            Fighting.CatchBreath(_companion);
        return true;
    }

    private void Act()
    {
        float distance = _companion.Place.DistanceTo(Master.Place);
        _foe = distance > Leash ? null : FindFoe();
        _companion.Set(ObjPropDefine.PropFightState, _foe is null ? 0 : 1);
        bool isTogether = distance <= Gap && _companion.Destination.DistanceTo(_companion.Place) == 0;
        if (_foe is not null || isTogether || distance > TooFar)
            _trail.Clear();
        if (_cure is not null && _tactics.IsRested(_cure) && !Master.IsDead && Master.HP * 100 < Master.MaxHP * Hurt)
            Cure(_cure);
        else if (_foe is not null)
            _tactics.Fight(_foe);
        else if (!isTogether)
            Follow(distance);
    }

    private Fighter? FindFoe() => ((Fighter?[])[_foe, Master.Foe, _companion.Foe]).FirstOrDefault(one =>
        one is { CanBeStruck: true } && Sides.AreEnemies(_companion, one)
        && one.Place.DistanceTo(Master.Place) <= Leash && IsStillAtIt(one));

    /// <summary>
    /// Whether an enemy still takes part in the fight. The partner stops attacking one who has given up, some seconds after the master's
    /// own last blow. Blows of partners don't count here, or two partners would fight for ever and keep their players in the fight.
    /// </summary>
    private bool IsStillAtIt(Fighter enemy) => HasStruck(Master, enemy)
        || (enemy.Credited is { } rival
            ? rival.Bout is not null || HasStruck(rival, Master)
            : enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    private static bool HasStruck(Player one, Fighter other) =>
        one.LastBlow.At == (other.Credited ?? other) && Net.ServerLoop.Now - one.LastBlow.Time < s_memory;

    private void Cure(SkillRule skill)
    {
        _companion.Stand(_companion.Place.Towards(Master.Place));
        _tactics.Begin(skill, null);
        Blows.Heal(Master, Master.MaxHP * skill.Heal / 100);
    }

    private void Follow(float distance)
    {
        if (distance > TooFar)
        {
            _companion.Stand(Beside(Master.Place));
            return;
        }

        // He runs faster while he is far behind.
        _companion.ChangeSpeed(Master.Speed * (distance > 2 * Behind ? 1.3f : 1));
        while (_trail.TryPeek(out Place passed) && passed.DistanceTo(_companion.Place) < _companion.Speed * Ahead)
            _trail.Dequeue();
        bool hasStep = _trail.TryPeek(out Place next) && next.DistanceTo(Master.Place) > Gap;
        if (!hasStep && IsBehindCart)
            return;
        Place goal = hasStep ? next : Beside(Master.Place);
        if (_companion.Destination.DistanceTo(goal) > GoalTolerance)
            _companion.Walk(goal);
    }

    /// <summary>A place to the left of this one and a little behind it.</summary>
    public static Place Beside(Place place)
    {
        (float x, float z) = (MathF.Sin(place.Facing), MathF.Cos(place.Facing));
        return place with { X = place.X - z - x, Z = place.Z + x - z };
    }
}
