/*
 * Handles scan requests and a repeating team update for players whose scene runs a battle. Both
 * paths end in TellPositions, which filters the players of the scene and sends their packed
 * positions in one message. The time of the next permitted scan is kept per player in ScanState,
 * which both the scan handler and TellCooldown read.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>In battles, shows players the positions of their team and, after a scan, of their enemies.</summary>
internal sealed class Scouts : IFeature
{
    private static readonly TimeSpan s_scanCooldown = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan s_teamPositionInterval = TimeSpan.FromSeconds(2);

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_MAP_SCAN,
            static (player, _) =>
            {
                // A request outside a battle or before ReadyAt is dropped without an answer; at
                // exactly ReadyAt it passes.
                if (player.Scene?.Run is not Battle || player.State<ScanState>().ReadyAt > ServerLoop.Now)
                    return;
                player.State<ScanState>().ReadyAt = ServerLoop.Now + s_scanCooldown;
                TellCooldown(player);
                TellPositions(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_OPPOSE, [1, 1],
                    other => other.Get(ObjPropDefine.PropCamp, 0) != player.Get(ObjPropDefine.PropCamp, 0));
            });
        features.OnSceneLoaded(static player =>
        {
            // The scene is captured here so that the timer below can notice when the player has
            // moved to another one.
            if (player.Scene is not { Run: Battle } scene)
                return;
            TellCooldown(player);
            player.World.Every(s_teamPositionInterval, () =>
            {
                // Read anew on each run, so a change of team shows at the next update. Without a
                // team, nothing is sent.
                int team = player.Get(ObjPropDefine.PropTeamID, 0);
                if (team > 0 && player.Scene == scene)
                    TellPositions(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LOCATION_TEAM, [],
                        other => other != player && other.Get(ObjPropDefine.PropTeamID, 0) == team);
                return player.Scene == scene;
            });
        });
    }

    /// <summary>
    /// Time left in milliseconds, never negative: 12 seconds left gives 12000, a past ReadyAt gives
    /// 0.
    /// </summary>
    private static void TellCooldown(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC,
        S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_SCAN_CD,
        (int)Math.Max(0, (player.State<ScanState>().ReadyAt - ServerLoop.Now).TotalMilliseconds));

    private static void TellPositions(Player player, S2C_Bat_Logic_Sub_Msg message, object[] values, Func<Player, bool> isShown)
    {
        object[] positions = [.. player.Scene!.Entities.OfType<Player>()
            .Where(other => !other.IsDead && isShown(other))
            .Select(static other => (object)AreaBattle.Pack(other.Position))];
        // The count precedes the positions. A scan that finds two living enemies sends the
        // message, 1, 1, 2 and then both positions.
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, [message, .. values, positions.Length, .. positions]);
    }

    private sealed class ScanState
    {
        public TimeSpan ReadyAt { get; set; }
    }
}
