using System.Linq;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a role that fights at a place, such as a soldier in a battle. It attacks enemies in sight, and otherwise goes where it is ordered
/// to.
/// </summary>
internal sealed class SoldierController(Player role, Func<Position> order, bool prefersBuildings = false,
    bool avoidsMonsters = false) : CombatController(role)
{
    private const float Sight = 16;

    /// <summary>Where the soldier should go while it sees no enemy.</summary>
    public Func<Position> Order { get; set; } = order;

    /// <param name="prefersBuildings">Whether the soldier attacks buildings before people.</param>
    /// <param name="avoidsMonsters">Whether the soldier attacks people before monsters.</param>
    public static void TakeOver(Player role, Func<Position> order, bool prefersBuildings = false, bool avoidsMonsters = false) =>
        new SoldierController(role, order, prefersBuildings, avoidsMonsters).TakeOver();

    protected override Fighter? FindTarget() => Role.Scene!.Entities.OfType<Fighter>()
        .Where(other => other.CanBeAttacked && other.Position.DistanceTo(Role.Position) < Sight && Sides.AreEnemies(Role, other))
        .MinBy(other => (other is Building != prefersBuildings, avoidsMonsters && other is Monster,
            other.Position.DistanceTo(Role.Position)));

    protected override void Act() => WalkAlongRoads(Order());
}
