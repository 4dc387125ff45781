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
/// Lets dead players revive. Usually they choose between the place of their death, which may cost gold, and the start of the scene. After
/// some time without an answer they revive at the start.
/// </summary>
internal sealed class Deaths : IFeature
{
    /// <summary>To revive at the place of death, and at the start of the scene.</summary>
    private const string Choices = "0,1";
    private const int ReviveHere = 0;
    private const int KilledByMonster = 1;
    private const int KilledByPlayer = 2;
    private const int GoldPerRevive = 20;

    /// <summary>The message that shows the place of a death on the minimap must have its own id as its first value.</summary>
    private const float KillMessageId = CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI;

    private static readonly TimeSpan s_answerTimeout = TimeSpan.FromSeconds(45);
    private static readonly TimeSpan s_reviveDelay = TimeSpan.FromSeconds(8);

    public void Register(FeatureTable features)
    {
        // Deaths and free revives are counted for each day.
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.DailyDeadTimes, 0);
            player.Notes<FreeRevives>().Used = 0;
        });

        // A player who went offline while dead revives without being asked.
        features.OnEntering(player =>
        {
            if (player.IsDead)
                Revive(player, isHere: false);
        });

        // The question is lost when the scene changes, so the player revives at once.
        features.OnSceneLoaded(player =>
        {
            if (player.IsDead)
                ReviveProtected(player, isHere: true);
        });
        features.On(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, Answer);
    }

    /// <summary>
    /// Handles a player's death. Usually the player is asked where to revive. In most battles, in the tower, and if the role is offline, it
    /// revives after a few seconds.
    /// </summary>
    public static void HandleDeath(Player player, Fighter? attacker)
    {
        if (player.Scene is { } scene && attacker?.CreditedPlayer is { } killer && killer != player)
        {
            foreach (Player witness in scene.Players)
                witness.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, KillMessageId, player.Position.X, player.Position.Y,
                    player.Position.Z);
            if (scene.Run is null)
            {
                Foes.AddEnemy(player, killer);
                player.World.Features.PlayerKilled(player, killer);
            }
        }

        // In battles, no question to the player names the killer, so this notice does.
        if (player is { IsOnline: true, Scene.Run: Battle } && attacker is not null && attacker != player)
            Notices.Show(player, "DeadPrompt_killed2",
                attacker.CreditedPlayer is { } killerPlayer ? new WideStr(killerPlayer.Name) : attacker.Get(ObjPropDefine.PropConfig, ""));
        if (player.IsOnline && !RevivesWithoutAnswer(player))
        {
            Ask(player, attacker);
            return;
        }

        // The player may have revived and died again before the time is over. Then the count differs.
        int death = ++player.State<DeathCounter>().Count;
        if (player is { IsOnline: true, Scene.Run: Battle and not (PlunderBattle or GreatFight) })
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR,
                S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_DEATH, (int)s_reviveDelay.TotalMilliseconds);
        player.World.After(s_reviveDelay, () =>
        {
            if (player.IsDead && player.State<DeathCounter>().Count == death)
                Revive(player, isHere: player.Scene?.Run is not (Battle or TowerRun));
        });
    }

    /// <summary>In the tower and in most battles, players revive after a few seconds, even without an answer.</summary>
    private static bool RevivesWithoutAnswer(Player player) => player.Scene?.Run is (Battle and not MeleeBattle) or TowerRun;

    private static void Ask(Player player, Fighter? attacker)
    {
        object[] killer = attacker?.CreditedPlayer is { } other
            ? [KilledByPlayer, new WideStr(other.Name), other.Get(ObjPropDefine.PropNation, 0), other.Get(ObjPropDefine.PKModel, 0)]
            : [KilledByMonster, attacker?.Get(ObjPropDefine.PropConfig, "") ?? ""];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER,
            [Choices, player.World.UnixTime, .. killer, (long)CostFor(player), player.Notes<FreeRevives>().Used]);
        if (!IgnoresFreeRevives(player))
            player.Set(ObjPropDefine.DailyDeadTimes, player.Get(ObjPropDefine.DailyDeadTimes, 0) + 1);
        int question = ++player.State<DeathCounter>().Count;
        player.World.After(s_answerTimeout, () =>
        {
            if (player.IsDead && player.Scene is not null && player.State<DeathCounter>().Count == question)
                ReviveProtected(player, isHere: false);
        });
    }

    /// <summary>
    /// The price in gold for reviving at the place of death. Free for low levels, except in the melee, where the place matters for all
    /// players.
    /// </summary>
    private static int CostFor(Player player) =>
        player.Scene?.Run is MeleeBattle || player.Level > player.World.Constant("ReviveLevel") ? GoldPerRevive : 0;

    /// <summary>
    /// In dungeons and in the melee, the free revives of the day can't be used, and deaths there aren't counted. Clients have the same
    /// rule.
    /// </summary>
    private static bool IgnoresFreeRevives(Player player) => player.Scene?.Run is DungeonRun or Teams.ZoneRun or MeleeBattle;

    /// <summary>Whether the player has a free revive left and can use it here.</summary>
    private static bool HasFreeRevive(Player player) => !IgnoresFreeRevives(player) && player.Notes<FreeRevives>().Used
        < player.World.Tables.Get<VipRightData>().GetVipMaxTimes("free_revive_times", player.Get(ObjPropDefine.PropVipLevel, 0));

    private static void Answer(Player player, Request request)
    {
        bool isHere = request.Int() == ReviveHere;
        if (!player.IsDead || RevivesWithoutAnswer(player) || (isHere && !Pay(player)))
            return;
        ReviveProtected(player, isHere);
    }

    /// <summary>Takes the price, or a free revive if there is one. If the revive costs nothing anyway, none is used up.</summary>
    private static bool Pay(Player player)
    {
        int cost = CostFor(player);
        if (cost == 0)
            return true;
        if (!HasFreeRevive(player))
            return Purse.PayGold(player, cost);
        player.Notes<FreeRevives>().Used++;
        return true;
    }

    /// <summary>Revives the player at the place of death for a price, without waiting.</summary>
    public static void BuyRevive(Player player, long gold)
    {
        if (player.IsDead && Purse.PayGold(player, gold))
            ReviveProtected(player, isHere: true);
    }

    /// <summary>Revives the player at the start of the scene. In a battle, each side has its own start.</summary>
    public static void ReviveAtStart(Player player)
    {
        if (player.IsDead)
            ReviveProtected(player, isHere: false);
    }

    /// <summary>Revives all dead players in the scene at once. Questions to them end.</summary>
    public static void ReviveAll(Scene scene)
    {
        foreach (Player dead in scene.Players.Where(static player => player.IsDead).ToArray())
            ReviveProtected(dead, isHere: true);
    }

    private static void ReviveProtected(Player player, bool isHere)
    {
        Revive(player, isHere);
        Fighting.ProtectRevived(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RELIVE_TIPS, 1);
    }

    private static void Revive(Player player, bool isHere)
    {
        if (player.LastScene is { } scene)
            player.SetPosition(isHere ? player.Position : scene.Run?.StartPositionOf(player) ?? scene.Start);

        // This must come last: it sends the player's health and position to the team.
        player.Revive();
    }

    /// <summary>The free revives that the player has used today.</summary>
    private sealed class FreeRevives
    {
        public int Used { get; set; }
    }

    /// <summary>Counts the player's deaths, so that a timer for an earlier one has no effect on a later one.</summary>
    private sealed class DeathCounter
    {
        public int Count { get; set; }
    }
}
