using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Battles;
using Orrin.LocalServer.Features.Dungeons;
using Orrin.LocalServer.Features.GuildWars;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Lets dead players revive. They choose between the place of their death, which costs gold from a certain level on, and the start of the
/// scene. After some time without an answer they revive at the start.
/// </summary>
internal sealed class Deaths : IFeature
{
    private const string Choices = "0,1";
    private const int Here = 0;
    private const int ByMonster = 1;
    private const int ByPlayer = 2;
    private const int Cost = 20;

    /// <summary>The first value of this message has to be its own id, followed by the place of the death.</summary>
    private const float MarkOfKill = CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI;

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(45);
    private static readonly TimeSpan s_faint = TimeSpan.FromSeconds(8);

    public void Register(FeatureTable features)
    {
        // The number of free revives is counted for each day.
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.DailyDeadTimes, 0);
            player.Notes<FreeRevives>().Used = 0;
        });

        // A player who went offline while he was dead revives without being asked.
        features.OnEntering(player =>
        {
            if (player.IsDead)
                Revive(player, isHere: false);
        });

        // The question is lost when the scene changes, so the player revives at once.
        features.OnSceneLoaded(player =>
        {
            if (player.IsDead)
                GetUp(player, isHere: true);
        });
        features.On(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, Answer);
    }

    /// <summary>
    /// Handles a player's death. Usually he is asked where to revive. In most battles, and if he isn't online, he revives after a few
    /// seconds.
    /// </summary>
    public static void HandleDeath(Player player, Fighter? by)
    {
        if (player.Scene is { } scene && by?.CreditedPlayer is { } killer && killer != player)
        {
            foreach (Player witness in scene.Players)
                witness.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, MarkOfKill, player.Position.X, player.Position.Y,
                    player.Position.Z);
            if (scene.Run is null)
            {
                Foes.AddCulprit(player, killer);
                player.World.Features.PlayerKilled(player, killer);
            }
        }

        // In battles the player isn't asked, or only for the price, so he is told here who has killed him.
        if (player is { IsOnline: true, Scene.Run: Battle } && by is not null && by != player)
            Notices.Show(player, "DeadPrompt_killed2",
                by.CreditedPlayer is { } striker ? new WideStr(striker.Name) : by.Get(ObjPropDefine.PropConfig, ""));
        if (player.IsOnline && !RisesAlone(player))
        {
            Ask(player, by);
            return;
        }

        // He may have revived and died again before the time is over. Then the count differs.
        int death = ++player.State<Questions>().Count;
        if (player is { IsOnline: true, Scene.Run: Battle and not (PlunderBattle or GreatFight) })
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR,
                S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_DEATH, (int)s_faint.TotalMilliseconds);
        player.World.After(s_faint, () =>
        {
            if (player.IsDead && player.State<Questions>().Count == death)
                Revive(player, isHere: player.Scene?.Run is not (Battle or TowerRun));
        });
    }

    /// <summary>Whether the player revives without being asked, as in the tower and in most battles.</summary>
    private static bool RisesAlone(Player player) => player.Scene?.Run is (Battle and not MeleeBattle) or TowerRun;

    private static void Ask(Player player, Fighter? by)
    {
        object[] killer = by is Player other
            ? [ByPlayer, new WideStr(other.Name), other.Get(ObjPropDefine.PropNation, 0), other.Get(ObjPropDefine.PKModel, 0)]
            : [ByMonster, by?.Get(ObjPropDefine.PropConfig, "") ?? ""];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER,
            [Choices, player.World.UnixTime, .. killer, (long)CostFor(player), player.Notes<FreeRevives>().Used]);
        if (!AlwaysCosts(player))
            player.Set(ObjPropDefine.DailyDeadTimes, player.Get(ObjPropDefine.DailyDeadTimes, 0) + 1);
        int question = ++player.State<Questions>().Count;
        player.World.After(s_patience, () =>
        {
            if (player.IsDead && player.Scene is not null && player.State<Questions>().Count == question)
                GetUp(player, isHere: false);
        });
    }

    /// <summary>
    /// The price in gold for reviving at the place of death. Free for low levels, except in the melee, where the place matters for
    /// everybody.
    /// </summary>
    private static int CostFor(Player player) =>
        player.Scene?.Run is MeleeBattle || player.Level > player.World.Constant("ReviveLevel") ? Cost : 0;

    /// <summary>
    /// In dungeons and in the melee, the free revives of the day can't be used, and a death there doesn't count for them. Clients have the
    /// same rule.
    /// </summary>
    private static bool AlwaysCosts(Player player) => player.Scene?.Run is DungeonRun or Teams.ZoneRun or MeleeBattle;

    /// <summary>Whether the player still has a free revive today.</summary>
    private static bool IsFree(Player player) => !AlwaysCosts(player) && player.Notes<FreeRevives>().Used
        < player.World.Tables.Get<VipRightData>().GetVipMaxTimes("free_revive_times", player.Get(ObjPropDefine.PropVipLevel, 0));

    private static void Answer(Player player, Request request)
    {
        bool isHere = request.Int() == Here;
        if (!player.IsDead || RisesAlone(player) || (isHere && !Pay(player)))
            return;
        GetUp(player, isHere);
    }

    /// <summary>Takes the price, or a free revive if there is one. If the revive costs nothing anyway, none is used up.</summary>
    private static bool Pay(Player player)
    {
        int cost = CostFor(player);
        if (cost == 0)
            return true;
        if (!IsFree(player))
            return Purse.PayGold(player, cost);
        player.Notes<FreeRevives>().Used++;
        return true;
    }

    /// <summary>Revives the player at the place of his death for a price, without waiting.</summary>
    public static void BuyRevive(Player player, long gold)
    {
        if (player.IsDead && Purse.PayGold(player, gold))
            GetUp(player, isHere: true);
    }

    /// <summary>Revives the player at the start of his side.</summary>
    public static void ReviveAtStart(Player player)
    {
        if (player.IsDead)
            GetUp(player, isHere: false);
    }

    /// <summary>Revives everybody in the scene when a run has been won or its time is over. Questions to them end.</summary>
    public static void ReviveAll(Scene scene)
    {
        foreach (Player fallen in scene.Players.Where(static one => one.IsDead).ToArray())
            GetUp(fallen, isHere: true);
    }

    private static void GetUp(Player player, bool isHere)
    {
        Revive(player, isHere);
        Fighting.ProtectRevived(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RELIVE_TIPS, 1);
    }

    private static void Revive(Player player, bool isHere)
    {
        if (player.LastScene is { } scene)
            player.SetPosition(isHere ? player.Position : scene.Run?.StartPositionOf(player) ?? scene.Start);

        // This must come last: it tells the player's team his health and his place.
        player.Revive();
    }

    /// <summary>The number used today.</summary>
    private sealed class FreeRevives
    {
        public int Used { get; set; }
    }

    /// <summary>Counts the player's deaths, so that a timer for an earlier one has no effect on a later one.</summary>
    private sealed class Questions
    {
        public int Count { get; set; }
    }
}
