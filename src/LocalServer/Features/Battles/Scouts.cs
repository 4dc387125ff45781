using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>In all battles: where one's team is, and, when somebody looks around, where the enemies are.</summary>
internal sealed class Scouts : IFeature
{
    private static readonly TimeSpan s_rest = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(2);

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_MAP_SCAN,
            static (player, _) =>
            {
                if (player.Scene?.Run is not Battle || player.State<Look>().Next > ServerLoop.Now)
                    return;
                player.State<Look>().Next = ServerLoop.Now + s_rest;
                TellRest(player);
                Tell(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_OPPOSE, [1, 1],
                    one => one.Get(ObjPropDefine.PropCamp, 0) != player.Get(ObjPropDefine.PropCamp, 0));
            });
        features.OnReady(static player =>
        {
            if (player.Scene is not { Run: Battle } scene)
                return;
            TellRest(player);
            player.World.Every(s_beat, () =>
            {
                int team = player.Get(ObjPropDefine.PropTeamID, 0);
                if (team > 0 && player.Scene == scene)
                    Tell(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_TEAM, [],
                        one => one != player && one.Get(ObjPropDefine.PropTeamID, 0) == team);
                return player.Scene == scene;
            });
        });
    }

    private static void TellRest(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC,
        S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_SCAN_CD,
        (int)Math.Max(0, (player.State<Look>().Next - ServerLoop.Now).TotalMilliseconds));

    private static void Tell(Player player, S2C_Bat_Logic_Sub_Msg what, object[] head, Func<Player, bool> isMeant)
    {
        object[] places = [.. player.Scene!.Bodies.OfType<Player>()
            .Where(one => !one.IsDead && isMeant(one))
            .Select(static one => (object)AreaBattle.Pack(one.Place))];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, [what, .. head, places.Length, .. places]);
    }

    private sealed class Look
    {
        public TimeSpan Next { get; set; }
    }
}
