using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a fighter against an enemy: moves it into reach, then uses the strongest skill that is in reach and not cooling down. Monsters
/// with <see cref="MonsterRow.HasRhythm"/> use their skills in turn instead. The server knows no walls, so the fighter needs open ground.
/// </summary>
/// <param name="skills">The common skill first, the strongest last.</param>
/// <param name="isEnemy">Whom a skill with an area may hit.</param>
internal sealed class Tactics(Fighter fighter, SkillRule[] skills, Func<Fighter, bool> isEnemy)
{
    private const float AttackDistancePerReach = 0.75f;
    private const float GoalTolerance = 0.8f;

    /// <summary>Fighters who wait for their turn stand this much farther from the enemy.</summary>
    private const float WaitingDistance = 2.5f;

    /// <summary>Two fighters who are nearer to each other than this overlap.</summary>
    private const float OverlapDistance = 1;

    private static readonly TimeSpan s_minSkillInterval = TimeSpan.FromSeconds(2);

    /// <summary>In a duel, roles attack faster. Otherwise they would be too weak for their attributes.</summary>
    private static readonly TimeSpan s_skillIntervalInDuel = TimeSpan.FromSeconds(0.8);
    private static readonly TimeSpan s_minCircleInterval = TimeSpan.FromSeconds(1.6);

    private readonly Dictionary<string, TimeSpan> _readyTimes = [];
    private readonly float _circleDirection = Random.Shared.Next(2) * 2 - 1;
    private TimeSpan _busyUntil;
    private TimeSpan _nextCircleStep;
    private int _skillCount;
    private bool _isInPosition;

    /// <summary>Whether the last skill, or the pause after it, is still going on.</summary>
    public bool IsBusy => ServerLoop.Now < _busyUntil;

    /// <summary>Whether others attack at the moment, while this fighter circles at a distance.</summary>
    public bool IsWaiting { get; private set; }

    private MonsterRow? Row => (fighter as Monster)?.Row;

    private bool HasRhythm => Row?.HasRhythm == true;

    /// <summary>Takes the next step against an enemy: moves, waits or attacks.</summary>
    public void Fight(Fighter enemy)
    {
        bool isInTurn = fighter is not Monster || enemy.Attackers.MayAttack(fighter, HasRhythm);
        if (IsBusy)
            return;
        float distance = fighter.Position.DistanceTo(enemy.Position) - enemy.WallRadius;
        SkillRule next = HasRhythm
            ? skills[_skillCount % skills.Length]
            : skills.LastOrDefault(skill => distance <= skill.Reach && IsReady(skill)) ?? skills[0];
        float radius = (next.Reach * AttackDistancePerReach) + (isInTurn ? 0 : WaitingDistance) + enemy.WallRadius;
        IsWaiting = !isInTurn && distance + enemy.WallRadius < radius + 1;
        if (!isInTurn)
            Circle(enemy, radius);
        else if (distance > next.Reach || !IsReady(next) || (!_isInPosition && IsCrowded(enemy)))
            Approach(enemy, radius);
        else
            UseSkill(enemy, next);
    }

    public bool IsReady(SkillRule skill) => _readyTimes.GetValueOrDefault(skill.Id) <= ServerLoop.Now;

    /// <summary>Begins a skill and starts its cooldown. Returns the number of the cast, with which clients match its hits.</summary>
    public long StartSkill(SkillRule skill, Fighter? target)
    {
        _readyTimes[skill.Id] = ServerLoop.Now + TimeSpan.FromSeconds(skill.CoolDown);
        TimeSpan duration = TimeSpan.FromSeconds(skill.Lasts);
        if (HasRhythm && skill.Times.Length > 0 && fighter.HP * 2 < fighter.MaxHP)
            duration *= Row!.Fury;
        _busyUntil = ServerLoop.Now
            + (fighter is Player { Duel: not null } ? s_skillIntervalInDuel
                : duration > s_minSkillInterval || HasRhythm ? duration : s_minSkillInterval);
        fighter.Vulnerability = (_busyUntil, skill.Opens);
        return CombatActions.StartSkill(fighter, skill.Id, target);
    }

    private bool IsCrowded(Fighter enemy) => fighter.Position.DistanceTo(enemy.Position) < OverlapDistance
        || fighter.Scene!.Entities
            .Any(other => other is Fighter { IsDead: false } && other != fighter
                && other.Position.DistanceTo(fighter.Position) < OverlapDistance);

    private void Approach(Fighter enemy, float radius)
    {
        Position goal = FindPosition(enemy, radius);
        _isInPosition = true;
        if (fighter.Destination.DistanceTo(goal) > GoalTolerance)
            fighter.WalkTo(goal);
    }

    /// <summary>Walks a few steps around the enemy, stops to face it, and goes on.</summary>
    private void Circle(Fighter enemy, float radius)
    {
        bool isStanding = fighter.Position.DistanceTo(fighter.Destination) == 0;
        Position goal = FindPosition(enemy, radius);
        if (MathF.Abs(fighter.Position.DistanceTo(enemy.Position) - radius) > GoalTolerance)
        {
            if (fighter.Destination.DistanceTo(goal) > GoalTolerance)
                fighter.WalkTo(goal);
        }
        else if (isStanding && ServerLoop.Now >= _nextCircleStep)
        {
            _nextCircleStep = ServerLoop.Now + (s_minCircleInterval * (1 + Random.Shared.NextDouble()));
            fighter.WalkTo(enemy.Attackers.FindPosition(fighter, radius, _circleDirection * 0.4f));
        }
        else if (isStanding && MathF.Abs(MathF.IEEERemainder(fighter.Position.Facing - goal.Facing, MathF.Tau)) > 0.5f)
        {
            fighter.SetPosition(fighter.Position.Towards(enemy.Position));
        }
    }

    private void UseSkill(Fighter enemy, SkillRule skill)
    {
        fighter.SetPosition(fighter.Position.Towards(enemy.Position));
        (Position from, Position to, long cast) = (fighter.Position, enemy.Position, StartSkill(skill, enemy));
        _skillCount++;
        _isInPosition = false;
        enemy.Attackers.CountAttack(fighter, HasRhythm);
        foreach ((int hit, float time) in skill.Times.Index())
            fighter.World.After(TimeSpan.FromSeconds(time), () => ApplyHit(enemy, skill, from, cast, hit));
        if (skill.Rush > 0)
            fighter.World.After(TimeSpan.FromSeconds(skill.Times[0] - skill.RushBefore), () => RunForward(skill, from, to));
    }

    /// <summary>
    /// Runs towards where the enemy stood when the skill began, but not past that position: there may be a wall behind it, and the server
    /// knows no walls.
    /// </summary>
    private void RunForward(SkillRule skill, Position from, Position to)
    {
        if (!fighter.CanBeAttacked)
            return;
        float distance = Math.Min(AreaOf(skill)?.HitRangeRectangular.iHeight ?? 0, from.DistanceTo(to));
        fighter.ChangeSpeed(skill.Rush);
        fighter.WalkTo(fighter.Scene!.AvoidBuildings(from, from.Ahead(distance)));
    }

    private Position FindPosition(Fighter enemy, float radius) =>
        fighter.Scene!.AvoidBuildings(fighter.Position, enemy.Attackers.FindPosition(fighter, radius));

    /// <summary>Applies one hit to all targets that are still in reach.</summary>
    private void ApplyHit(Fighter enemy, SkillRule skill, Position from, long cast, int hit)
    {
        if (!fighter.CanBeAttacked)
            return;
        SkillRangeInfo? area = AreaOf(skill);
        float reach = skill.Radius > 0 ? skill.Radius : skill.Reach + 1;
        IEnumerable<Fighter> candidates = skill.Radius > 0 || area is not null
            ? fighter.Scene!.Entities.OfType<Fighter>().Where(isEnemy)
            : [enemy];
        bool hasHit = false;
        foreach (Fighter target in candidates.Where(target => target.Scene == fighter.Scene && target.CanBeAttacked
            && (area is null ? target.Position.DistanceTo(fighter.Position) - target.WallRadius <= reach : IsWithin(area, from, target)))
            .ToArray())
            hasHit |= CombatActions.Hit(fighter, target, skill, cast, hit);
        if (!hasHit && skill.Missed.Length > 0)
            StartSkill(fighter.World.Rules.Get<SkillRules>().Of(skill.Missed), null);
    }

    /// <summary>The rectangle or circle that the skill hits, from the game's table "PlayEffect"; null if it has none there.</summary>
    private SkillRangeInfo? AreaOf(SkillRule skill)
    {
        TableSource tables = fighter.World.Tables;
        return tables.Get<SkillDataDict>().Find(skill.Id) is { } row && tables.Get<PlayEffectInfoDict>().Find(row.Effect) is { } effect
            ? effect.Effects
                .Select(static step => step.skillRange)
                .FirstOrDefault(static range => range?.strHitRangeType is HitRangT.ForRectRange or HitRangT.ForCircleRadius)
            : null;
    }

    private static bool IsWithin(SkillRangeInfo area, Position from, Fighter target)
    {
        Position position = target.Position;
        if (area.strHitRangeType == HitRangT.ForCircleRadius)
            return from.DistanceTo(position) - target.WallRadius <= area.iHitRangePosCylinder;
        HitRangeRectangular box = area.HitRangeRectangular;
        (float sin, float cos) = MathF.SinCos(from.Facing);
        float ahead = ((position.X - from.X) * sin) + ((position.Z - from.Z) * cos),
            sideways = ((position.X - from.X) * cos) - ((position.Z - from.Z) * sin);
        return MathF.Abs(ahead - box.fDistance) - target.WallRadius <= box.iHeight / 2f
            && MathF.Abs(sideways) - target.WallRadius <= box.iWidth / 2f;
    }
}
