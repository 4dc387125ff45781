using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>What every client asks for as soon as its role stands in a scene.</summary>
internal sealed class RoleRequests : IFeature
{
    private const int RedeemCode = 4;

    // What clients say of themselves. Nobody here needs it.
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
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK, (player, _) => Free(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GMCC_MSG, (player, request) =>
        {
            if (request.Int() == RedeemCode)
                Notices.Show(player, "gift_code_unknown");
        });
    }

    /// <summary>
    /// Who is stuck stands at the scene's start again, and whose client can't open the scene in the very first one. Nobody
    /// escapes from a fight like that.
    /// </summary>
    private static void Free(Player player)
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
