using System.Linq;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a role that fights for a side in a battle. It attacks the nearest enemy in sight, people before buildings. Without an enemy it
/// goes where it is ordered to.
/// </summary>
internal sealed class SoldierController(Player role, Func<Position> order, bool prefersBuildings = false,
    bool avoidsMonsters = false) : CombatController(role)
{
    private const float Sight = 16;

    /// <summary>Where he should go: a place to hold or to take, or the place of somebody whom he follows.</summary>
    public Func<Position> Order { get; set; } = order;

    /// <param name="prefersBuildings">Whether he attacks buildings before people.</param>
    /// <param name="avoidsMonsters">Whether he only attacks monsters if there is nobody else.</param>
    public static void TakeOver(Player role, Func<Position> order, bool prefersBuildings = false, bool avoidsMonsters = false) =>
        new SoldierController(role, order, prefersBuildings, avoidsMonsters).TakeOver();

    protected override Fighter? FindTarget() => Role.Scene!.Entities.OfType<Fighter>()
        .Where(other => other.CanBeAttacked && other.Position.DistanceTo(Role.Position) < Sight && Sides.AreEnemies(Role, other))
        .MinBy(other => (other is Building != prefersBuildings, avoidsMonsters && other is Monster,
            other.Position.DistanceTo(Role.Position)));

    protected override void Act() => WalkAlongRoads(Order());
}
