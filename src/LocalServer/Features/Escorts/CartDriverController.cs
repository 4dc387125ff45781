/*
 * Makes one cart run as a chain of states: each Act call takes one step, chosen from whether a
 * trip exists, whether the role sits on the cart, and how far the gate is. _trip links the steps:
 * StartTrip fills it, BoardCart needs it, and FindTarget uses it to empty the cart when there is
 * an opponent.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>Steers a traveller who escorts a cart from the yard to the gate of Willow Ford. Others can rob the cart.</summary>
internal sealed class CartDriverController(Player role) : CombatController(role)
{
    private const float ArrivalDistance = 8;
    private const float MaxTargetDistance = 30;

    private Trip? _trip;

    public static void TakeOver(Player traveller) => new CartDriverController(traveller).TakeOver();

    protected override Fighter? FindTarget()
    {
        Fighter? opponent = Role.LastOpponent is { CanBeAttacked: true } target && target.Scene == Role.Scene
            && target.Position.DistanceTo(Role.Position) < MaxTargetDistance
            && Features.Fights.Sides.AreEnemies(Role, target) ? target : null;
        // Once the riders are off, Carries(Role) is false, so the next Act goes back to the cart
        // and boards it again before driving on.
        if (opponent is not null)
            _trip?.Cart.RemoveRiders();
        return opponent;
    }

    protected override void Act()
    {
        if (_trip is null)
            StartTrip();
        else if (!_trip.Cart.Carries(Role))
            BoardCart(_trip);
        else if (Role.Position.DistanceTo(Role.World.PositionOf("escort_gate")) > ArrivalDistance)
            WalkAlongRoads(Role.World.PositionOf("escort_gate"));
        else
            _trip.End(EscortStates.ESCORT_STATE_SUCCESS);
    }

    private void StartTrip()
    {
        Position yard = Role.World.PositionOf(Trip.Yard);
        // Farther than 8 from the yard, a call only walks. Without table row 1, _trip stays null
        // and the next Act tries again.
        if (Role.Position.DistanceTo(yard) > ArrivalDistance)
            WalkAlongRoads(yard);
        else if (Role.World.Tables.Get<EscortData>().Find(1) is { } row)
            _trip = new Trip(Role, row, []);
    }

    private void BoardCart(Trip trip)
    {
        if (Role.Position.DistanceTo(trip.Cart.Entity.Position) > ArrivalDistance)
            WalkAlongRoads(trip.Cart.Entity.Position);
        else
            trip.GetOn(Role);
    }
}
