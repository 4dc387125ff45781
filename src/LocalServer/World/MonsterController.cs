/*
 * Runs one monster as a state machine on a repeating timer. Start schedules Think, and each tick
 * takes one action according to two fields: _goesHome means walking back, _target means fighting,
 * and neither means looking for enemies or strolling. The two are never set together, since Attack
 * clears _goesHome and GiveUp clears _target. Hits arrive through the monster's Attacked callback,
 * which at most sets a target for the next tick to act on. Think returns false to end the steering
 * once the monster is dead or has left its scene.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>Steers a monster: its walks and fights, and its removal after its death.</summary>
internal sealed class MonsterController
{
    /// <summary>The speed of a monster that waits for its turn to attack, in metres per second.</summary>
    private const float WaitingSpeed = 1.8f;

    /// <summary>On its way home, a monster ignores attackers until it is this near its home, in metres.</summary>
    private const float HomeRadius = 18;

    private static readonly TimeSpan s_thinkInterval = TimeSpan.FromSeconds(0.35);
    private static readonly TimeSpan s_removalDelay = TimeSpan.FromSeconds(3);

    private readonly GameWorld _world;
    private readonly Monster _monster;
    private readonly Inhabitant _inhabitant;
    private readonly Scene _scene;
    private readonly Tactics _tactics;
    private Fighter? _target;
    private bool _goesHome;
    private int _stop;
    private TimeSpan _idleUntil;

    private MonsterController(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        (_world, _monster, _inhabitant, _scene) = (world, monster, inhabitant, scene);
        _tactics = new Tactics(
            monster, [.. monster.Row.Skills.Select(world.Rules.Get<SkillRules>().Of)], fighter => Sides.AreEnemies(monster, fighter));
        // Assigning replaces any earlier handler, so a monster can have only one controller
        // listening.
        monster.Attacked = OnAttacked;
    }

    /// <summary>
    /// The stop it last set out for, not a fixed spawn point. Leash and return are measured from
    /// here, and only Stroll moves it on.
    /// </summary>
    private Position Home => _inhabitant.Route[_stop].Position;

    /// <summary>Starts to steer a monster that was just added to a scene.</summary>
    public static void Start(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        monster.ChangeSpeed(inhabitant.Speed);
        var controller = new MonsterController(world, monster, inhabitant, scene);

        // Monsters of a group start at different moments, so that they don't move in step.
        world.After(s_thinkInterval * Random.Shared.NextDouble(), () => world.Every(s_thinkInterval, controller.Think));
    }

    private bool Think()
    {
        // Checked before death, so a monster already taken out of the scene is neither removed nor
        // replaced from here.
        if (_monster.Scene != _scene)
            return false;
        if (_monster.IsDead)
        {
            Die();
            return false;
        }

        // Slowing applies to whichever speed is chosen: a chase of 5.5 slowed by 30 percent gives
        // 3.85 metres per second.
        if (!_tactics.IsBusy)
            _monster.ChangeSpeed((_target is null && !_goesHome ? _inhabitant.Speed
                : _target is not null && _tactics.IsWaiting ? WaitingSpeed
                : _monster.Row.Chase) * (100 - _monster.SlowPercent) / 100);
        if (_goesHome)
            GoHome();
        else if (IsLost(_target))
            ChangeTarget();
        else if (_target is not null)
            _tactics.Fight(_target);
        else if (FindTarget() is { } enemy)
            Attack(enemy);
        else
            Stroll();
        return true;
    }

    private void OnAttacked(Fighter attacker)
    {
        if (_target is null && Sides.AreEnemies(_monster, attacker) && _monster.Row.Skills.Length > 0
            && (!_goesHome || _monster.Position.DistanceTo(Home) < HomeRadius))
            Attack(attacker);
    }

    private void Attack(Fighter enemy)
    {
        (_target, _goesHome) = (enemy, false);
        _monster.Set(ObjPropDefine.PropFightState, 1);
    }

    /// <summary>
    /// Without an enemy this is false, so an idle monster gets past ChangeTarget to the search. The
    /// leash limits the monster's own distance, not the enemy's.
    /// </summary>
    private bool IsLost(Fighter? enemy) => enemy is not null
        && (enemy.Scene != _scene || enemy.IsDead || enemy is Player { IsUntargetable: true } || _scene.IsSafe(enemy.Position)
            || _monster.Position.DistanceTo(Home) > _monster.Row.Leash);

    /// <summary>
    /// Spawn protection and Spares only keep the monster from starting a fight. OnAttacked checks
    /// neither, so such a player who hits it is fought all the same.
    /// </summary>
    private Fighter? FindTarget() => _monster.Row.Skills.Length == 0 ? null : _scene.Entities.OfType<Fighter>()
        .Where(fighter => (fighter is Player { IsUntargetable: false, HasSpawnProtection: false } or EscortedNpc) && !fighter.IsDead
            && CanSee(fighter.Position) && !_scene.IsSafe(fighter.Position)
            && Sides.AreEnemies(_monster, fighter)
            && !(_monster.Row.Spares > 0 && fighter is Player player && Features.Quests.Quests.IsGoalReached(player, _monster.Row.Spares)))
        .MinBy(fighter => fighter.Position.DistanceTo(_monster.Position));

    private bool CanSee(Position position)
    {
        Position own = _monster.Position;
        if (own.DistanceTo(position) > _monster.Row.Sight)
            return false;
        // The remainder wraps the difference to between -π and π. Facing 3.0 with an enemy at -3.0
        // gives about 0.28, or 16 degrees, rather than 344.
        float angle = MathF.IEEERemainder(own.Towards(position).Facing - own.Facing, MathF.Tau);
        return _inhabitant.Route.Length == 1 || MathF.Abs(angle) * 360 / MathF.Tau <= _monster.Row.SightAngle / 2;
    }

    private void ChangeTarget()
    {
        // Beyond the leash a new target would be lost again on the next tick, so it turns back
        // instead.
        if (_monster.Position.DistanceTo(Home) <= _monster.Row.Leash && FindTarget() is { } next)
            Attack(next);
        else
            GiveUp();
    }

    private void GiveUp()
    {
        _target = null;
        _monster.Set(ObjPropDefine.PropFightState, 0);
        if (!_monster.KeepsDamage)
            _monster.Heal(_monster.MaxHP);
        _goesHome = true;
        GoHome();
    }

    /// <summary>Walks home. Called until the monster is there, since a hit may stop it.</summary>
    private void GoHome()
    {
        _goesHome = _monster.Position.DistanceTo(Home) > 1;
        // Skips the call while it is already heading home, so the walk isn't restarted on every
        // tick.
        if (_goesHome && _monster.Destination.DistanceTo(Home) > 0.1f)
            _monster.WalkTo(Home);
    }

    private void Stroll()
    {
        if (ServerLoop.Now < _idleUntil)
            return;
        // A path A, B, C has the route A, B, C, B, so index 3 is followed by 0.
        _stop = (_stop + 1) % _inhabitant.Route.Length;
        _idleUntil = ServerLoop.Now + _inhabitant.Route[_stop].Pause;
        // Adding the walking time makes the pause start on arrival: a 6 second walk to a 4 second
        // stop keeps it idle for 10.
        if (_monster.Position.DistanceTo(Home) > 0.1f)
            _idleUntil += _monster.WalkTo(Home);
    }

    private void Die()
    {
        // Both delays count from death, so with a Return of 15 the new monster appears 12 seconds
        // after the body is gone.
        _world.After(s_removalDelay, () => _scene.Remove(_monster));
        if (_inhabitant.Returns)
            _world.After(TimeSpan.FromSeconds(_monster.Row.Return), () => Walker.Spawn(_world, _scene, _inhabitant));
    }
}
