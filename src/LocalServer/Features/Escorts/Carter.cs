using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>A traveller who brings a cart of his own to Herongate, by the roads. Others can take it from him.</summary>
internal sealed class Carter(Player role) : Warrior(role)
{
    private const float There = 8;
    private const float TooFar = 30;

    private Trip? _trip;

    public static void Begin(Player traveller) => new Carter(traveller).Begin();

    protected override Fighter? FindFoe()
    {
        Fighter? foe = Role.Foe is { CanBeStruck: true } one && one.Scene == Role.Scene && one.Place.DistanceTo(Role.Place) < TooFar
            && Features.Fights.Sides.AreEnemies(Role, one) ? one : null;
        if (foe is not null)
            _trip?.Cart.Empty();
        return foe;
    }

    protected override void Act()
    {
        if (_trip is null)
            GoToYard();
        else if (!_trip.Cart.Carries(Role))
            GetOn(_trip);
        else if (Role.Place.DistanceTo(Role.World.PlaceOf("escort_gate")) > There)
            Head(Role.World.PlaceOf("escort_gate"));
        else
            _trip.End(EscortStates.ESCORT_STATE_SUCCESS);
    }

    private void GoToYard()
    {
        Place yard = Role.World.PlaceOf(Trip.Yard);
        if (Role.Place.DistanceTo(yard) > There)
            Head(yard);
        else if (Role.World.Tables.Get<EscortData>().Find(1) is { } row)
            _trip = new Trip(Role, row, []);
    }

    private void GetOn(Trip own)
    {
        if (Role.Place.DistanceTo(own.Cart.Body.Place) > There)
            Head(own.Cart.Body.Place);
        else
            own.GetOn(Role);
    }
}
