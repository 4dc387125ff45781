/*
 * Plays one cart run step by step: Act looks at the trip, the seat and the distance to the gate
 * anew on each call, so an interrupted run resumes at the step that fits. StartTrip sets _trip,
 * which the later steps and FindFoe share.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>A traveller who escorts a cart to Herongate by road. Others can rob it.</summary>
internal sealed class Carter(Player role) : Warrior(role)
{
    private const float ArrivalDistance = 8;
    private const float MaxTargetDistance = 30;

    private Trip? _trip;

    public static void Begin(Player traveller) => new Carter(traveller).Begin();

    protected override Fighter? FindFoe()
    {
        // A foe counts only in the same scene, nearer than 30 and on an enemy side; otherwise the
        // result is null and the riders keep their seats.
        Fighter? foe = Role.Foe is { CanBeStruck: true } target && target.Scene == Role.Scene
            && target.Place.DistanceTo(Role.Place) < MaxTargetDistance
            && Features.Fights.Sides.AreEnemies(Role, target) ? target : null;
        if (foe is not null)
            _trip?.Cart.RemoveRiders();
        return foe;
    }

    protected override void Act()
    {
        // The order matters: boarding needs a trip, and the gate counts as reached only while the
        // role is on the cart.
        if (_trip is null)
            StartTrip();
        else if (!_trip.Cart.Carries(Role))
            BoardCart(_trip);
        else if (Role.Place.DistanceTo(Role.World.PlaceOf("escort_gate")) > ArrivalDistance)
            Head(Role.World.PlaceOf("escort_gate"));
        else
            _trip.End(EscortStates.ESCORT_STATE_SUCCESS);
    }

    private void StartTrip()
    {
        Place yard = Role.World.PlaceOf(Trip.Yard);
        if (Role.Place.DistanceTo(yard) > ArrivalDistance)
            Head(yard);
        else if (Role.World.Tables.Get<EscortData>().Find(1) is { } row)
            _trip = new Trip(Role, row, []);
    }

    private void BoardCart(Trip trip)
    {
        if (Role.Place.DistanceTo(trip.Cart.Body.Place) > ArrivalDistance)
            Head(trip.Cart.Body.Place);
        else
            trip.GetOn(Role);
    }
}
