using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// What a monster does: it goes its ways, comes for a player whom it sees, strikes him, turns back where it is too far from home, and dies. It walks
/// straight, so it belongs on open ground.
/// </summary>
internal sealed class MonsterMind
{
    private const float Leash = 25;
    private const float Near = 0.75f;
    private const float Restless = 0.8f;

    private static readonly TimeSpan Thought = TimeSpan.FromSeconds(0.35);
    private static readonly TimeSpan BetweenBlows = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan Fall = TimeSpan.FromSeconds(3);

    private readonly GameWorld world;
    private readonly Monster monster;
    private readonly Inhabitant inhabitant;
    private readonly Scene scene;
    private readonly Action think;
    private readonly Dictionary<string, TimeSpan> rests = [];
    private Player? target;
    private bool goesHome;
    private int point;
    private TimeSpan idleUntil;
    private TimeSpan nextBlow;

    private MonsterMind(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        (this.world, this.monster, this.inhabitant, this.scene, think) = (world, monster, inhabitant, scene, Think);
        monster.Struck = OnStruck;
    }

    private Place Home => inhabitant.Way[point].Place;

    /// <summary>Gives a monster that has just come into a scene a mind of its own.</summary>
    public static void Wake(GameWorld world, Monster monster, Inhabitant inhabitant, Scene scene)
    {
        monster.ChangeSpeed(inhabitant.Speed);
        var mind = new MonsterMind(world, monster, inhabitant, scene);

        // A whole pack that thinks at the same moment would strike at the same moment.
        world.After(Thought * (0.5 + Random.Shared.NextDouble()), mind.think);
    }

    private void Think()
    {
        if (monster.Scene != scene)
            return;
        if (monster.IsDead)
        {
            Die();
            return;
        }

        monster.ChangeSpeed((target is null && !goesHome ? inhabitant.Speed : monster.Row.Chase) * (100 - monster.Slowness) / 100);
        if (goesHome)
            GoHome();
        else if (IsLost(target))
            Leave();
        else if (target is not null)
            Fight(target);
        else if (Find() is { } prey)
            Attack(prey);
        else
            Stroll();
        world.After(Thought, think);
    }

    private void OnStruck(Fighter by)
    {
        if (target is not null || goesHome || by is not Player player || monster.Row.Skills.Length == 0)
            return;
        Attack(player);
    }

    private void Attack(Player player)
    {
        target = player;
        monster.Set(ObjPropDefine.PropFightState, 1);
    }

    private bool IsLost(Player? player)
        => player is not null && (player.Scene != scene || player.IsDead || !player.SeesOthers || scene.IsSafe(player.Place) || monster.Place.DistanceTo(Home) > Leash);

    private Player? Find() => monster.Row.Skills.Length == 0 ? null : scene.Players
        .Where(player => player.SeesOthers && !player.IsDead && player.Place.DistanceTo(monster.Place) <= monster.Row.Sight && !scene.IsSafe(player.Place))
        .MinBy(player => player.Place.DistanceTo(monster.Place));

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

    private void Fight(Player enemy)
    {
        if (ServerLoop.Now < nextBlow)
            return;
        float distance = monster.Place.DistanceTo(enemy.Place);
        SkillRule? skill = monster.Row.Skills.Reverse().Select(world.Rules.Get<SkillRules>().Of)
            .FirstOrDefault(skill => distance <= skill.Reach && rests.GetValueOrDefault(skill.Id) <= ServerLoop.Now);
        if (skill is null)
            Approach(enemy, distance);
        else
            Strike(enemy, skill);
    }

    private void Approach(Player enemy, float distance)
    {
        float reach = world.Rules.Get<SkillRules>().Of(monster.Row.Skills[0]).Reach * Near;
        if (distance <= reach)
            return;
        Place goal = monster.Place.Between(enemy.Place, 1 - (reach / distance)) with { Y = enemy.Place.Y };
        if (monster.Destination.DistanceTo(goal) > Restless)
            monster.Walk(goal);
    }

    private void Strike(Player enemy, SkillRule skill)
    {
        monster.Stand(monster.Place.Towards(enemy.Place));
        long uid = Blows.Begin(monster, skill.Id, enemy);
        rests[skill.Id] = ServerLoop.Now + TimeSpan.FromSeconds(skill.CoolDown);
        TimeSpan lasts = TimeSpan.FromSeconds(skill.Lasts);
        nextBlow = ServerLoop.Now + (lasts > BetweenBlows ? lasts : BetweenBlows);
        foreach ((int blow, float time) in skill.Times.Index())
            world.After(TimeSpan.FromSeconds(time), () => Land(enemy, skill, uid, blow));
    }

    /// <summary>Whoever has stepped aside meanwhile isn't hit.</summary>
    private void Land(Player enemy, SkillRule skill, long uid, int blow)
    {
        if (!monster.CanBeStruck)
            return;
        float reach = skill.Radius > 0 ? skill.Radius : skill.Reach + 1;
        IEnumerable<Player> struck = skill.Radius > 0 ? scene.Players : [enemy];
        foreach (Player player in struck.Where(player => player.Scene == scene && player.CanBeStruck && player.Place.DistanceTo(monster.Place) <= reach))
            Blows.Strike(monster, player, skill, uid, blow);
    }

    private void Die()
    {
        monster.Stand(monster.Place);
        world.After(Fall, () => scene.Remove(monster));
        if (inhabitant.Returns)
            world.After(TimeSpan.FromSeconds(monster.Row.Return), () => Walker.Settle(world, scene, inhabitant));
    }
}
