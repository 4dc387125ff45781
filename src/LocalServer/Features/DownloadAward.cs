/*
 * Gives a configured award on the client's request and marks the role with a flag, which starts at
 * 0 and becomes 1 once the award is given.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>The award for downloading all of the game's content, once for each role.</summary>
internal sealed class DownloadAward : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnNewRole(role => role.Set(ObjPropDefine.DlcAward, 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DLC_MODULE, MessageDefine.CSDLCAward.DLC_GET_AWARD, (player, _) => Give(player));
    }

    private static void Give(Player player)
    {
        string award = player.World.Tables.Get<GameConfigData>().GetTemplate("DLCAward")?.Value ?? "";
        // When the award can't be given now, the flag stays 0, so the player can ask again later.
        if (player.Get(ObjPropDefine.DlcAward, 0) != 0 || !Bag.CanGive(player, award))
            return;
        player.Set(ObjPropDefine.DlcAward, 1);
        Bag.Give(player, award);
    }
}
