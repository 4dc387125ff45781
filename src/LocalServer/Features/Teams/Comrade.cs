using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>A traveller who goes with somebody, and strikes whoever fights with one of them.</summary>
internal sealed class Comrade(Player role, Func<Player?> captain) : Warrior(role)
{
    private const float Near = 3;
    private const float Far = 6;
    private const float TooFar = 40;

    /// <summary>How far from him he follows an enemy.</summary>
    private const float Leash = 16;

    public static void Begin(Player role, Func<Player?> captain) => new Comrade(role, captain).Begin();

    public override Player? Captain => captain();

    protected override Fighter? FindFoe() => Captain is not { } captain ? null : ((Fighter?[])[captain.Foe, Role.Foe]).FirstOrDefault(one =>
        one is { CanBeStruck: true } && Sides.AreEnemies(Role, one) && one.Place.DistanceTo(captain.Place) <= Leash
        && one.Get(ObjPropDefine.PropFightState, 0) != 0);

    protected override void Act()
    {
        if (Captain is not { } captain)
            return;
        float way = Role.Place.DistanceTo(captain.Place);
        if (captain.Scene != Role.Scene || way > TooFar)
        {
            Role.Follow(captain);
            return;
        }
        if (way <= Far)
            return;
        Role.ChangeSpeed(Math.Max(Role.Traveller!.Speed, captain.Speed * 1.1f));
        Role.Walk(Role.Scene!.Around(Role.Place, Role.Place.Between(captain.Destination, 1 - (Near / way))));
    }
}
