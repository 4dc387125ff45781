using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Requests about a client and its role that belong to no other feature.</summary>
internal sealed class RoleRequests : IFeature
{
    private const int RedeemCode = 4;

    // Reports about the client, which this server doesn't need.
    private static readonly CustomHeader[] s_reports =
    [
        CustomHeader.CLIENT_CUSTOMMSG_TOKEN, CustomHeader.CLIENT_CUSTOMMSG_SET_VISUAL_PLAYERS,
        CustomHeader.CLIENT_CUSTOMMSG_CONTINUE_ON_READY,
    ];

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME, (player, _) => player.World.SendTime(player));
        foreach (CustomHeader report in s_reports)
            features.On(report, (_, _) => { });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CHECKED_SELECTROLE, (player, _) => player.ReturnToRoleList());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK, (player, _) => MoveStuckPlayer(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GMCC_MSG, (player, request) =>
        {
            if (request.Int() == RedeemCode)
                Notices.Show(player, "gift_code_unknown");
        });
    }

    /// <summary>
    /// Moves a stuck player to the start of the scene or, if the client hasn't loaded it, to the first scene of the game. This isn't
    /// possible during a fight.
    /// </summary>
    private static void MoveStuckPlayer(Player player)
    {
        if (player.Scene is not { } scene)
            return;
        if (Fighting.IsFighting(player))
        {
            Notices.Show(player, Refusals.Fighting);
            return;
        }
        if (player.HasLoadedScene)
            player.SetPosition(scene.Start);
        else if (Transfers.MayTravel(player, player.World.FirstScene))
            player.GoTo(player.World.FirstScene);
    }
}
