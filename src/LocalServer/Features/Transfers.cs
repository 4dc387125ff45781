using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Carries players to the scenes that they choose on the map, if their level is high enough.</summary>
internal sealed class Transfers : IFeature
{
    private const int SwitchScene = 1;

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_MAP, Carry);

    private static void Carry(Player player, Request request)
    {
        if (player.IsDead || request.Int() != SwitchScene || player.World.Scene(request.Int()) is not { } scene || scene == player.Scene)
            return;
        if (player.Get(ObjPropDefine.PropLevel, 1) >= player.World.Tables.Get<SceneClientData>().GetTemplate(scene.Number)!.LowLevel)
            player.GoTo(scene);
    }
}
