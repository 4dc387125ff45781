/*
 * Steers a traveller beside a captain: FindTarget chooses whom to attack, and Act closes the gap
 * by walking or, when it is too wide, through GoToPlayer. The static TakeOver creates the
 * controller and starts it with the inherited method of that name.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Steers a traveller who follows a player, and fights at the player's side.</summary>
internal sealed class TeammateController(Player role, Func<Player?> captain) : CombatController(role)
{
    private const float FollowEndDistance = 3;
    private const float FollowStartDistance = 6;
    private const float TransferDistance = 40;

    /// <summary>How far from the captain it attacks enemies.</summary>
    private const float Leash = 16;

    public static void TakeOver(Player role, Func<Player?> captain) => new TeammateController(role, captain).TakeOver();

    public override Player? Captain => captain();

    protected override Fighter? FindTarget() => Captain is not { } captain ? null
        : ((Fighter?[])[captain.LastOpponent, Role.LastOpponent]).FirstOrDefault(enemy =>
        enemy is { CanBeAttacked: true } && Sides.AreEnemies(Role, enemy) && enemy.Position.DistanceTo(captain.Position) <= Leash
        && enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    protected override void Act()
    {
        if (Captain is not { } captain)
            return;
        float distance = Role.Position.DistanceTo(captain.Position);
        // The scenes are compared too, since a distance between positions in different scenes says
        // nothing about how near the captain is.
        if (captain.Scene != Role.Scene || distance > TransferDistance)
        {
            Role.GoToPlayer(captain);
            return;
        }
        // Starting beyond 6 but aiming for 3 leaves some slack, so the captain's small steps don't
        // set the role walking each time.
        if (distance <= FollowStartDistance)
            return;
        // A tenth faster than the captain, so that the gap shrinks, or the traveller's own speed
        // if that is higher.
        Role.ChangeSpeed(Math.Max(Role.Traveller!.Speed, captain.Speed * 1.1f));
        Role.WalkTo(Role.Scene!.AvoidBuildings(Role.Position, Role.Position.Lerp(captain.Destination, 1 - (FollowEndDistance / distance))));
    }
}
