using System.Linq;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// How somebody fights whom the server steers: he comes near enough, and uses the strongest skill that reaches and is rested. He walks straight, so he
/// belongs on open ground.
/// </summary>
/// <param name="skills">The common one first, the strongest last.</param>
/// <param name="isEnemy">Whom a skill hits that reaches all around.</param>
internal sealed class Blade(Fighter fighter, SkillRule[] skills, Func<Fighter, bool> isEnemy)
{
    private const float Near = 0.75f;
    private const float Restless = 0.8f;

    private static readonly TimeSpan BetweenBlows = TimeSpan.FromSeconds(2);

    private readonly Dictionary<SkillRule, TimeSpan> rests = [];
    private TimeSpan nextBlow;

    /// <summary>In the middle of a blow.</summary>
    public bool IsBusy => ServerLoop.Now < nextBlow;

    /// <summary>Does the next thing against an enemy.</summary>
    public void Fight(Fighter enemy)
    {
        if (IsBusy)
            return;
        float distance = fighter.Place.DistanceTo(enemy.Place);
        SkillRule? skill = skills.Reverse().FirstOrDefault(skill => distance <= skill.Reach && IsRested(skill));
        if (skill is null)
            Approach(enemy, distance);
        else
            Strike(enemy, skill);
    }

    public bool IsRested(SkillRule skill) => rests.GetValueOrDefault(skill) <= ServerLoop.Now;

    /// <summary>Begins a skill: it has to rest then, and so has he for a while. Answers the number under which its blows are told.</summary>
    public long Begin(SkillRule skill, Fighter? target)
    {
        rests[skill] = ServerLoop.Now + TimeSpan.FromSeconds(skill.CoolDown);
        TimeSpan lasts = TimeSpan.FromSeconds(skill.Lasts);
        nextBlow = ServerLoop.Now + (lasts > BetweenBlows ? lasts : BetweenBlows);
        return Blows.Begin(fighter, skill.Id, target);
    }

    private void Approach(Fighter enemy, float distance)
    {
        float reach = skills[0].Reach * Near;
        if (distance <= reach)
            return;
        Place goal = fighter.Place.Between(enemy.Place, 1 - (reach / distance)) with { Y = enemy.Place.Y };
        if (fighter.Destination.DistanceTo(goal) > Restless)
            fighter.Walk(goal);
    }

    private void Strike(Fighter enemy, SkillRule skill)
    {
        fighter.Stand(fighter.Place.Towards(enemy.Place));
        long uid = Begin(skill, enemy);
        foreach ((int blow, float time) in skill.Times.Index())
            fighter.World.After(TimeSpan.FromSeconds(time), () => Land(enemy, skill, uid, blow));
    }

    /// <summary>Whoever has stepped aside meanwhile isn't hit.</summary>
    private void Land(Fighter enemy, SkillRule skill, long uid, int blow)
    {
        if (!fighter.CanBeStruck)
            return;
        float reach = skill.Radius > 0 ? skill.Radius : skill.Reach + 1;
        Fighter[] struck = skill.Radius > 0 ? [.. fighter.Scene!.Bodies.OfType<Fighter>().Where(isEnemy)] : [enemy];
        foreach (Fighter one in struck.Where(one => one.Scene == fighter.Scene && one.CanBeStruck && one.Place.DistanceTo(fighter.Place) <= reach))
            Blows.Strike(fighter, one, skill, uid, blow);
    }
}
