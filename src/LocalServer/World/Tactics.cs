using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// Fights for a fighter that the server steers: moves into reach of the enemy, then uses the strongest skill that is in reach and not
/// cooling down. Monsters with <see cref="MonsterRow.HasRhythm"/> use their skills in turn instead. It walks in straight lines and only
/// avoids buildings, so it needs open ground.
/// </summary>
/// <param name="skills">The common skill first, the strongest last.</param>
/// <param name="isEnemy">Whom a skill with an area may hit.</param>
internal sealed class Tactics(Fighter fighter, SkillRule[] skills, Func<Fighter, bool> isEnemy)
{
    private const float PartOfReach = 0.75f;
    private const float GoalTolerance = 0.8f;

    /// <summary>Fighters who wait for their turn stand this much farther from the enemy.</summary>
    private const float WaitingDistance = 2.5f;

    /// <summary>Two fighters who are nearer to each other than this overlap.</summary>
    private const float OverlapDistance = 1;

    private static readonly TimeSpan s_betweenBlows = TimeSpan.FromSeconds(2);

    /// <summary>In a duel these fighters strike as fast as players do. Otherwise they would be too weak for their attributes.</summary>
    private static readonly TimeSpan s_betweenBlowsInDuel = TimeSpan.FromSeconds(0.8);
    private static readonly TimeSpan s_betweenSteps = TimeSpan.FromSeconds(1.6);

    private readonly Dictionary<string, TimeSpan> _rests = [];
    private readonly float _side = Random.Shared.Next(2) * 2 - 1;
    private TimeSpan _nextBlow;
    private TimeSpan _nextStep;
    private int _blows;
    private bool _hasPlace;

    /// <summary>Whether the last skill is still going on.</summary>
    public bool IsBusy => ServerLoop.Now < _nextBlow;

    /// <summary>Whether others attack at the moment, while this fighter circles at a distance.</summary>
    public bool IsWaiting { get; private set; }

    private MonsterRow? Row => (fighter as Monster)?.Row;

    private bool Leads => Row?.HasRhythm == true;

    /// <summary>Takes the next step against an enemy: moves, waits or strikes.</summary>
    public void Fight(Fighter enemy)
    {
        bool isInTurn = fighter is not Monster || enemy.Attackers.MayAttack(fighter, Leads);
        if (IsBusy)
            return;
        float distance = fighter.Position.DistanceTo(enemy.Position) - enemy.WallRadius;
        SkillRule next = Leads
            ? skills[_blows % skills.Length]
            : skills.LastOrDefault(skill => distance <= skill.Reach && IsReady(skill)) ?? skills[0];
        float radius = (next.Reach * PartOfReach) + (isInTurn ? 0 : WaitingDistance) + enemy.WallRadius;
        IsWaiting = !isInTurn && distance + enemy.WallRadius < radius + 1;
        if (!isInTurn)
            Circle(enemy, radius);
        else if (distance > next.Reach || !IsReady(next) || (!_hasPlace && IsCrowded(enemy)))
            Approach(enemy, radius);
        else
            Strike(enemy, next);
    }

    public bool IsReady(SkillRule skill) => _rests.GetValueOrDefault(skill.Id) <= ServerLoop.Now;

    /// <summary>Begins a skill and starts its cool-down. Returns the number of the cast, with which clients match its blows.</summary>
    public long StartSkill(SkillRule skill, Fighter? target)
    {
        _rests[skill.Id] = ServerLoop.Now + TimeSpan.FromSeconds(skill.CoolDown);
        TimeSpan lasts = TimeSpan.FromSeconds(skill.Lasts);
        if (Leads && skill.Times.Length > 0 && fighter.HP * 2 < fighter.MaxHP)
            lasts *= Row!.Fury;
        _nextBlow = ServerLoop.Now
            + (fighter is Player { Duel: not null } ? s_betweenBlowsInDuel : lasts > s_betweenBlows || Leads ? lasts : s_betweenBlows);
        fighter.Vulnerability = (_nextBlow, skill.Opens);
        return CombatActions.StartSkill(fighter, skill.Id, target);
    }

    private bool IsCrowded(Fighter enemy) => fighter.Position.DistanceTo(enemy.Position) < OverlapDistance
        || fighter.Scene!.Entities
            .Any(other => other is Fighter { IsDead: false } && other != fighter
                && other.Position.DistanceTo(fighter.Position) < OverlapDistance);

    private void Approach(Fighter enemy, float radius)
    {
        Position goal = PlaceBefore(enemy, radius);
        _hasPlace = true;
        if (fighter.Destination.DistanceTo(goal) > GoalTolerance)
            fighter.WalkTo(goal);
    }

    /// <summary>Walks a few steps around the enemy, stops to face him, and goes on.</summary>
    private void Circle(Fighter enemy, float radius)
    {
        bool stands = fighter.Position.DistanceTo(fighter.Destination) == 0;
        Position goal = PlaceBefore(enemy, radius);
        if (MathF.Abs(fighter.Position.DistanceTo(enemy.Position) - radius) > GoalTolerance)
        {
            if (fighter.Destination.DistanceTo(goal) > GoalTolerance)
                fighter.WalkTo(goal);
        }
        else if (stands && ServerLoop.Now >= _nextStep)
        {
            _nextStep = ServerLoop.Now + (s_betweenSteps * (1 + Random.Shared.NextDouble()));
            fighter.WalkTo(enemy.Attackers.FindPosition(fighter, radius, _side * 0.4f));
        }
        else if (stands && MathF.Abs(MathF.IEEERemainder(fighter.Position.Facing - goal.Facing, MathF.Tau)) > 0.5f)
        {
            fighter.SetPosition(fighter.Position.Towards(enemy.Position));
        }
    }

    private void Strike(Fighter enemy, SkillRule skill)
    {
        fighter.SetPosition(fighter.Position.Towards(enemy.Position));
        (Position from, Position to, long uid) = (fighter.Position, enemy.Position, StartSkill(skill, enemy));
        _blows++;
        _hasPlace = false;
        enemy.Attackers.CountAttack(fighter, Leads);
        foreach ((int blow, float time) in skill.Times.Index())
            fighter.World.After(TimeSpan.FromSeconds(time), () => Land(enemy, skill, from, uid, blow));
        if (skill.Rush > 0)
            fighter.World.After(TimeSpan.FromSeconds(skill.Times[0] - skill.RushBefore), () => Run(skill, from, to));
    }

    /// <summary>
    /// Runs to where the enemy stood when the skill began, but not past that place: there may be a wall behind it, and the server knows no
    /// walls.
    /// </summary>
    private void Run(SkillRule skill, Position from, Position to)
    {
        if (!fighter.CanBeAttacked)
            return;
        float way = Math.Min(ShapeOf(skill)?.HitRangeRectangular.iHeight ?? 0, from.DistanceTo(to));
        fighter.ChangeSpeed(skill.Rush);
        fighter.WalkTo(fighter.Scene!.AvoidBuildings(from, from.Ahead(way)));
    }

    private Position PlaceBefore(Fighter enemy, float radius) =>
        fighter.Scene!.AvoidBuildings(fighter.Position, enemy.Attackers.FindPosition(fighter, radius));

    /// <summary>Applies one blow to everybody who is still in its reach. Whoever has moved away in time isn't hit.</summary>
    private void Land(Fighter enemy, SkillRule skill, Position from, long uid, int blow)
    {
        if (!fighter.CanBeAttacked)
            return;
        SkillRangeInfo? shape = ShapeOf(skill);
        float reach = skill.Radius > 0 ? skill.Radius : skill.Reach + 1;
        IEnumerable<Fighter> struck = skill.Radius > 0 || shape is not null
            ? fighter.Scene!.Entities.OfType<Fighter>().Where(isEnemy)
            : [enemy];
        bool hasHit = false;
        foreach (Fighter one in struck.Where(one => one.Scene == fighter.Scene && one.CanBeAttacked
            && (shape is null ? one.Position.DistanceTo(fighter.Position) - one.WallRadius <= reach : IsWithin(shape, from, one)))
            .ToArray())
            hasHit |= CombatActions.Strike(fighter, one, skill, uid, blow);
        if (!hasHit && skill.Missed.Length > 0)
            StartSkill(fighter.World.Rules.Get<SkillRules>().Of(skill.Missed), null);
    }

    /// <summary>The area that clients mark on the ground for this skill; null if it only hits its target.</summary>
    private SkillRangeInfo? ShapeOf(SkillRule skill)
    {
        TableSource tables = fighter.World.Tables;
        return tables.Get<SkillDataDict>().Find(skill.Id) is { } row && tables.Get<PlayEffectInfoDict>().Find(row.Effect) is { } shown
            ? shown.Effects
                .Select(static step => step.skillRange)
                .FirstOrDefault(static range => range?.strHitRangeType is HitRangT.ForRectRange or HitRangT.ForCircleRadius)
            : null;
    }

    private static bool IsWithin(SkillRangeInfo shape, Position from, Fighter one)
    {
        Position position = one.Position;
        if (shape.strHitRangeType == HitRangT.ForCircleRadius)
            return from.DistanceTo(position) - one.WallRadius <= shape.iHitRangePosCylinder;
        HitRangeRectangular box = shape.HitRangeRectangular;
        (float sin, float cos) = MathF.SinCos(from.Facing);
        float ahead = ((position.X - from.X) * sin) + ((position.Z - from.Z) * cos),
            aside = ((position.X - from.X) * cos) - ((position.Z - from.Z) * sin);
        return MathF.Abs(ahead - box.fDistance) - one.WallRadius <= box.iHeight / 2f
            && MathF.Abs(aside) - one.WallRadius <= box.iWidth / 2f;
    }
}
