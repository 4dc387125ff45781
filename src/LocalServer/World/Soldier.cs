using System.Linq;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// A traveller who fights for a side: he strikes the nearest enemy in sight, then what they hold, else he goes where he is ordered to.
/// </summary>
internal sealed class Soldier(Player role, Func<Place> order, bool breaks = false, bool wantsPeople = false) : Warrior(role)
{
    private const float Sight = 16;

    /// <summary>Where he is wanted: a place to hold or to take, or somebody whom he follows.</summary>
    public Func<Place> Order { get; set; } = order;

    /// <param name="breaks">He strikes what they hold first.</param>
    /// <param name="wantsPeople">He leaves beasts be while there is anybody else to fight.</param>
    public static void Begin(Player role, Func<Place> order, bool breaks = false, bool wantsPeople = false) =>
        new Soldier(role, order, breaks, wantsPeople).Begin();

    protected override Fighter? FindFoe() => Role.Scene!.Bodies.OfType<Fighter>()
        .Where(other => other.CanBeStruck && other.Place.DistanceTo(Role.Place) < Sight && Sides.AreEnemies(Role, other))
        .MinBy(other => (other is Building != breaks, wantsPeople && other is Monster, other.Place.DistanceTo(Role.Place)));

    protected override void Act() => Head(Order());
}
