using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// What a monster does: it goes its ways, comes for a player whom it sees, strikes him, turns back where it is too far from home, and dies.
/// </summary>
internal sealed class MonsterMind
{
    /// <summary>Metres a second of somebody who waits for his turn.</summary>
    private const float Stalk = 1.8f;

    /// <summary>So near its home, whoever strikes it on its way there has it turn round.</summary>
    private const float Ground = 18;

    private static readonly TimeSpan Thought = TimeSpan.FromSeconds(0.35);
    private static readonly TimeSpan Fall = TimeSpan.FromSeconds(3);

    private readonly GameWorld world;
    private readonly Monster monster;
    private readonly Inhabitant inhabitant;
    private readonly Scene scene;
    private readonly Blade blade;
    private Fighter? target;
    private bool goesHome;
    private int point;
    private TimeSpan idleUntil;

    private MonsterMind(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        (this.world, this.monster, this.inhabitant, this.scene) = (world, monster, inhabitant, scene);
        blade = new Blade(monster, [.. monster.Row.Skills.Select(world.Rules.Get<SkillRules>().Of)], one => Sides.AreEnemies(monster, one));
        monster.Struck = OnStruck;
    }

    private Place Home => inhabitant.Way[point].Place;

    /// <summary>Gives a monster that has just come into a scene a mind of its own.</summary>
    public static void Wake(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        monster.ChangeSpeed(inhabitant.Speed);
        var mind = new MonsterMind(world, monster, inhabitant, scene);

        // A whole pack that thinks at the same moment would strike at the same moment.
        world.After(Thought * Random.Shared.NextDouble(), () => world.Every(Thought, mind.Think));
    }

    private bool Think()
    {
        if (monster.Scene != scene)
            return false;
        if (monster.IsDead)
        {
            Die();
            return false;
        }

        if (!blade.IsBusy)
            monster.ChangeSpeed((target is null && !goesHome ? inhabitant.Speed
                : target is not null && blade.Waits ? Stalk
                : monster.Row.Chase) * (100 - monster.Slowness) / 100);
        if (goesHome)
            GoHome();
        else if (IsLost(target))
            TurnAway();
        else if (target is not null)
            blade.Fight(target);
        else if (Find() is { } prey)
            Attack(prey);
        else
            Stroll();
        return true;
    }

    private void OnStruck(Fighter by)
    {
        if (target is null && Sides.AreEnemies(monster, by) && monster.Row.Skills.Length > 0
            && (!goesHome || monster.Place.DistanceTo(Home) < Ground))
            Attack(by);
    }

    private void Attack(Fighter enemy)
    {
        (target, goesHome) = (enemy, false);
        monster.Set(ObjPropDefine.PropFightState, 1);
    }

    private bool IsLost(Fighter? enemy) => enemy is not null
        && (enemy.Scene != scene || enemy.IsDead || enemy is Player { IsLeftAlone: true } || scene.IsSafe(enemy.Place)
            || monster.Place.DistanceTo(Home) > monster.Row.Leash);

    private Fighter? Find() => monster.Row.Skills.Length == 0 ? null : scene.Bodies.OfType<Fighter>()
        .Where(one => (one is Player { IsLeftAlone: false, LooksAround: false } or Ward) && !one.IsDead
            && one.Place.DistanceTo(monster.Place) <= monster.Row.Sight && !scene.IsSafe(one.Place)
            && Sides.AreEnemies(monster, one)
            && !(monster.Row.Spares > 0 && one is Player player && Features.Quests.Quests.HasLeft(player, monster.Row.Spares)))
        .MinBy(one => one.Place.DistanceTo(monster.Place));

    /// <summary>Whoever fell wasn't alone: the fight goes on with the next one.</summary>
    private void TurnAway()
    {
        if (monster.Place.DistanceTo(Home) <= monster.Row.Leash && Find() is { } next)
            Attack(next);
        else
            Leave();
    }

    /// <summary>Gives up, goes home and is well again.</summary>
    private void Leave()
    {
        target = null;
        monster.Set(ObjPropDefine.PropFightState, 0);
        monster.Heal(monster.MaxHP);
        goesHome = true;
        GoHome();
    }

    /// <summary>A blow on the way may have pushed it aside, where it would stand for good.</summary>
    private void GoHome()
    {
        goesHome = monster.Place.DistanceTo(Home) > 1;
        if (goesHome && monster.Destination.DistanceTo(Home) > 0.1f)
            monster.Walk(Home);
    }

    private void Stroll()
    {
        if (ServerLoop.Now < idleUntil)
            return;
        point = (point + 1) % inhabitant.Way.Length;
        idleUntil = ServerLoop.Now + inhabitant.Way[point].Time;
        if (monster.Place.DistanceTo(Home) > 0.1f)
            idleUntil += monster.Walk(Home);
    }

    private void Die()
    {
        world.After(Fall, () => scene.Remove(monster));
        if (inhabitant.Returns)
            world.After(TimeSpan.FromSeconds(monster.Row.Return), () => Walker.Settle(world, scene, inhabitant));
    }
}
