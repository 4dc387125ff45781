using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a role: it attacks its enemies, and otherwise does the task of the derived class. It follows the roads to distant enemies. The
/// controller stops when the role is removed or gets another <see cref="Entity.Controller"/>.
/// </summary>
internal abstract class CombatController
{
    private const float GoalTolerance = 0.8f;

    /// <summary>The maximum offset from a point of the road, along x and along z. It spreads the members of a troop.</summary>
    private const float MaxOffset = 1.6f;

    /// <summary>
    /// Within this distance, the role walks straight to its enemy. Along the roads, it could walk back and forth between two points of a
    /// crossing.
    /// </summary>
    private const float StraightDistance = 8;

    private static readonly TimeSpan s_thinkInterval = TimeSpan.FromSeconds(0.35);

    private readonly Tactics _tactics;
    private readonly (float X, float Z) _offset =
        (Random.Shared.NextSingle() * 2 * MaxOffset - MaxOffset, Random.Shared.NextSingle() * 2 * MaxOffset - MaxOffset);

    protected CombatController(Player role)
    {
        Role = role;
        _tactics = new Tactics(role, [role.World.Rules.Get<SkillRules>().Of($"{role.Career}1101")], other => Sides.AreEnemies(role, other));
    }

    public Player Role { get; }

    /// <summary>The player who gets the credit for the role's attacks; null for the role itself.</summary>
    public virtual Player? Captain => null;

    protected void TakeOver()
    {
        Role.Controller = this;
        Role.Set(ObjPropDefine.PropActivatedRide, "");
        if (Role.Traveller is { } row)
            Role.ChangeSpeed(row.Speed);

        // Members of a troop start at different moments. Otherwise they would all attack at once.
        Role.World.After(s_thinkInterval * Random.Shared.NextDouble(), () => Role.World.Every(s_thinkInterval, Think));
    }

    /// <summary>The enemy to fight now, or null.</summary>
    protected abstract Fighter? FindTarget();

    /// <summary>What the role does while there is no enemy.</summary>
    protected abstract void Act();

    protected void WalkAlongRoads(Position position)
    {
        Roads roads = Role.World.RoadsOf(Role.Scene!);
        Position next = roads.NextWaypoint(Role.Position, position);

        // If a building stands on this point of the road, goes to the next point instead.
        if (Role.Scene!.IsInsideBuilding(next))
            next = roads.NextWaypoint(next, position);
        next = Role.Scene!.AvoidBuildings(Role.Position, next with { X = next.X + _offset.X, Z = next.Z + _offset.Z });
        if (Role.Destination.DistanceTo(next) > GoalTolerance)
            Role.WalkTo(next);
    }

    private bool Think()
    {
        if (Role.Controller != this || Role.Scene is null)
            return false;
        if (Role.IsDead || _tactics.IsBusy)
            return true;
        Fighter? target = FindTarget();
        Role.Set(ObjPropDefine.PropFightState, target is null ? 0 : 1);
        if (target is null)
            Act();
        else if (target.Position.DistanceTo(Role.Position) < StraightDistance
            || Role.World.RoadsOf(Role.Scene).NextWaypoint(Role.Position, target.Position) == target.Position)
            _tactics.Fight(target);
        else
            WalkAlongRoads(target.Position);
        return true;
    }
}
