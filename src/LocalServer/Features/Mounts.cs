using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>Every role has a horse, on which it rides faster.</summary>
internal sealed class Mounts : IFeature
{
    private const int Capacity = 20;

    // Every answer has a second value that clients pass over.
    private const int Unread = 0;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(GiveHorse);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_SKIN_MSG_REQ, (player, _) => ListSkins(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_CHANGE_SKIN, ChangeSkin);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, Ride);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG, (player, request) => player.State<Stable>().Seen.Add(request.Text()));
    }

    /// <summary>How the player's mount looks.</summary>
    public static string SkinOf(Player player) => player.State<Stable>().Skin;

    private static void GiveHorse(Player player)
    {
        if (player.World.Tables.Get<MountClientData>().GetAll().FirstOrDefault() is not { } mount)
            return;
        player.Container(DataViewRecordNameDefine.MOUNT, Capacity).Put(1,
            (ObjPropDefine.PropConfig, mount.id), (ObjPropDefine.PropScript, mount.script), (ObjPropDefine.PropRideActived, 1),
            (ObjPropDefine.PropRideLevel, mount.defaultLevel), (ObjPropDefine.PropRideStep, mount.defaultStep), (ObjPropDefine.PropRideStar, 0),
            (ObjPropDefine.PropUpgradeFeeding, 100));
        player.State<Stable>().Skin = Skins(player).First(skin => skin.mountID == mount.id).id;
    }

    private static IEnumerable<MountSkinClientTpl> Skins(Player player) => player.World.Tables.Get<MountSkinClientData>().GetAll();

    private static void ListSkins(Player player)
    {
        Stable stable = player.State<Stable>();
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES, Unread, 1, stable.Skin, MountSkinState.Using,
            stable.Seen.Contains(stable.Skin) ? 1 : 0);
    }

    private static void ChangeSkin(Player player, Request request)
    {
        bool isOwned = request.Text() == player.State<Stable>().Skin;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_CHANGE_SKIN, Unread,
            isOwned ? MountOptResult.MountOpt_Success : MountOptResult.MountOpt_Failed);
    }

    private static void Ride(Player player, Request request)
    {
        Stable stable = player.State<Stable>();
        bool getsOn = request.Int() == 0;
        bool rides = player.Get(ObjPropDefine.PropActivatedRide, "").Length > 0;
        if (getsOn == rides || stable.Skin.Length == 0)
            return;

        float faster = 1 + (Skins(player).First(skin => skin.id == stable.Skin).speedAdd / 100f);
        player.Set(ObjPropDefine.PropMoveSpeed, getsOn ? player.Speed * faster : player.Speed / faster);
        player.Set(ObjPropDefine.PropActivatedRide, getsOn ? stable.Skin : "");
    }

    private sealed class Stable
    {
        public string Skin { get; set; } = "";

        /// <summary>The skins that the player has looked at.</summary>
        public HashSet<string> Seen { get; } = [];
    }
}
