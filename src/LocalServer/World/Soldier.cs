using System.Linq;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a role that fights for a side in a battle. It attacks the nearest enemy in sight, people before buildings. Without an enemy it
/// goes where it is ordered to.
/// </summary>
internal sealed class Soldier(Player role, Func<Place> order, bool breaks = false, bool wantsPeople = false) : Warrior(role)
{
    private const float Sight = 16;

    /// <summary>Where he should go: a place to hold or to take, or the place of somebody whom he follows.</summary>
    public Func<Place> Order { get; set; } = order;

    /// <param name="breaks">Whether he attacks buildings before people.</param>
    /// <param name="wantsPeople">Whether he only attacks monsters if there is nobody else.</param>
    public static void Begin(Player role, Func<Place> order, bool breaks = false, bool wantsPeople = false) =>
        new Soldier(role, order, breaks, wantsPeople).Begin();

    protected override Fighter? FindFoe() => Role.Scene!.Bodies.OfType<Fighter>()
        .Where(other => other.CanBeStruck && other.Place.DistanceTo(Role.Place) < Sight && Sides.AreEnemies(Role, other))
        .MinBy(other => (other is Building != breaks, wantsPeople && other is Monster, other.Place.DistanceTo(Role.Place)));

    protected override void Act() => Head(Order());
}
