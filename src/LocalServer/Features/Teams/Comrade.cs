/*
 * Keeps a traveller near a captain and picks the foe it may strike. FindFoe and Act both ask the
 * captain delegate anew on each call, so a change of captain counts from the next call; without a
 * captain there is no foe and no move.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>A traveller who follows a player, and attacks the enemies of both.</summary>
internal sealed class Comrade(Player role, Func<Player?> captain) : Warrior(role)
{
    private const float StopDistance = 3;
    private const float StartDistance = 6;
    private const float TransferDistance = 40;

    /// <summary>How far from the captain it attacks enemies.</summary>
    private const float Leash = 16;

    public static void Begin(Player role, Func<Player?> captain) => new Comrade(role, captain).Begin();

    public override Player? Captain => captain();

    /// <summary>
    /// The captain's foe takes precedence over the role's own. Either must already be fighting and
    /// be within Leash of the captain, not of the role.
    /// </summary>
    protected override Fighter? FindFoe() => Captain is not { } captain ? null
        : ((Fighter?[])[captain.Foe, Role.Foe]).FirstOrDefault(enemy =>
        enemy is { CanBeStruck: true } && Sides.AreEnemies(Role, enemy) && enemy.Place.DistanceTo(captain.Place) <= Leash
        && enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    protected override void Act()
    {
        if (Captain is not { } captain)
            return;
        float distance = Role.Place.DistanceTo(captain.Place);
        if (captain.Scene != Role.Scene || distance > TransferDistance)
        {
            Role.Follow(captain);
            return;
        }
        if (distance <= StartDistance)
            return;
        Role.ChangeSpeed(Math.Max(Role.Traveller!.Speed, captain.Speed * 1.1f));
        // At distance 10 the factor is 1 - 3 / 10 = 0.7. The check above leaves only distances
        // over 6, so it stays above 0.5.
        Role.Walk(Role.Scene!.Around(Role.Place, Role.Place.Between(captain.Destination, 1 - (StopDistance / distance))));
    }
}
