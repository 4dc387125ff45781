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
/// A player who dies chooses where to get up again: where he lies, which costs something later in the game, or at the start of the scene.
/// There he also finds himself when he doesn't choose.
/// </summary>
internal sealed class Deaths : IFeature
{
    private const string Choices = "0,1";
    private const int Here = 0;
    private const int ByMonster = 1;
    private const int ByPlayer = 2;
    private const int Cost = 20;

    /// <summary>Before the place where a player was killed, the message names itself.</summary>
    private const float MarkOfKill = CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI;

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(45);
    private static readonly TimeSpan s_faint = TimeSpan.FromSeconds(8);

    public void Register(FeatureTable features)
    {
        // Each day has its own free revives.
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.DailyDeadTimes, 0);
            player.Notes<FreeRevives>().Used = 0;
        });

        // Who left the game while he lay there is asked no more.
        features.OnArriving(player =>
        {
            if (player.IsDead)
                Revive(player, isHere: false);
        });

        // The question ends with the scene in which it was asked.
        features.OnReady(player =>
        {
            if (player.IsDead)
                GetUp(player, isHere: true);
        });
        features.On(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, Answer);
    }

    /// <summary>Asks a player who has just died. In battles, and where there is nobody to ask, one gets up after a while.</summary>
    public static void Fall(Player player, Fighter? by)
    {
        if (player.Scene is { } scene && by?.Credited is { } killer && killer != player)
        {
            foreach (Player witness in scene.Players)
                witness.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, MarkOfKill, player.Place.X, player.Place.Y, player.Place.Z);
            if (scene.Run is null)
            {
                Foes.Remember(player, killer);
                player.World.Features.Fell(player, killer);
            }
        }

        // The question names him, too, but nobody is asked in a battle, or only about the price.
        if (player is { IsPlayed: true, Scene.Run: Battle } && by is not null && by != player)
            Notices.Tell(player, "DeadPrompt_killed2",
                by.Credited is { } striker ? new WideStr(striker.Name) : by.Get(ObjPropDefine.PropConfig, ""));
        if (player.IsPlayed && !RisesAlone(player))
        {
            Ask(player, by);
            return;
        }

        // Who has paid for it, or has come into another scene, has risen before. He may even have fallen again.
        int death = ++player.State<Questions>().Count;
        if (player is { IsPlayed: true, Scene.Run: Battle and not (PlunderBattle or GreatFight) })
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR,
                S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_DEATH, (int)s_faint.TotalMilliseconds);
        player.World.After(s_faint, () =>
        {
            if (player.IsDead && player.State<Questions>().Count == death)
                Revive(player, isHere: player.Scene?.Run is not (Battle or TowerRun));
        });
    }

    /// <summary>In the tower and in most battles nobody chooses.</summary>
    private static bool RisesAlone(Player player) => player.Scene?.Run is (Battle and not MeleeBattle) or TowerRun;

    private static void Ask(Player player, Fighter? by)
    {
        object[] killer = by is Player other
            ? [ByPlayer, new WideStr(other.Name), other.Get(ObjPropDefine.PropNation, 0), other.Get(ObjPropDefine.PKModel, 0)]
            : [ByMonster, by?.Get(ObjPropDefine.PropConfig, "") ?? ""];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER,
            [Choices, player.World.Seconds, .. killer, (long)CostFor(player), player.Notes<FreeRevives>().Used]);
        if (!AlwaysCosts(player))
            player.Set(ObjPropDefine.DailyDeadTimes, player.Get(ObjPropDefine.DailyDeadTimes, 0) + 1);
        int question = ++player.State<Questions>().Count;
        player.World.After(s_patience, () =>
        {
            if (player.IsDead && player.Scene is not null && player.State<Questions>().Count == question)
                GetUp(player, isHere: false);
        });
    }

    /// <summary>Beginners pay nothing, but where others fight for a place, everybody pays for staying there.</summary>
    private static int CostFor(Player player) =>
        player.Scene?.Run is MeleeBattle || player.Level > player.World.Constant("ReviveLevel") ? Cost : 0;

    /// <summary>In dungeons and in the melee no revive is free, and none counts for those of the day: clients say so, too.</summary>
    private static bool AlwaysCosts(Player player) => player.Scene?.Run is DungeonRun or Teams.ZoneRun or MeleeBattle;

    /// <summary>Some revives a day are free.</summary>
    private static bool IsFree(Player player) => !AlwaysCosts(player) && player.Notes<FreeRevives>().Used
        < player.World.Tables.Get<VipRightData>().GetVipMaxTimes("free_revive_times", player.Get(ObjPropDefine.PropVipLevel, 0));

    private static void Answer(Player player, Request request)
    {
        bool isHere = request.Int() == Here;
        if (!player.IsDead || RisesAlone(player) || (isHere && !Pay(player)))
            return;
        GetUp(player, isHere);
    }

    /// <summary>A free revive is used up only where getting up would have cost something.</summary>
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

    /// <summary>Whoever pays for it gets up where he lies, without waiting.</summary>
    public static void BuyBack(Player player, long gold)
    {
        if (player.IsDead && Purse.PayGold(player, gold))
            GetUp(player, isHere: true);
    }

    /// <summary>Whoever doesn't pay for it gets up where his side begins.</summary>
    public static void FallBack(Player player)
    {
        if (player.IsDead)
            GetUp(player, isHere: false);
    }

    /// <summary>All is won, or the hour of all is over: those who lie there get up at once, and nobody is asked any more.</summary>
    public static void RaiseAll(Scene scene)
    {
        foreach (Player fallen in scene.Players.Where(static one => one.IsDead).ToArray())
            GetUp(fallen, isHere: true);
    }

    private static void GetUp(Player player, bool isHere)
    {
        Revive(player, isHere);
        Fighting.Spare(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RELIVE_TIPS, 1);
    }

    private static void Revive(Player player, bool isHere)
    {
        if (player.Home is { } scene)
            player.Stand(isHere ? player.Place : scene.Run?.StartOf(player) ?? scene.Start);

        // Last, for with his health his team hears where he is.
        player.Rise();
    }

    /// <summary>Those of today.</summary>
    private sealed class FreeRevives
    {
        public int Used { get; set; }
    }

    /// <summary>How often a player has fallen, so that the time of one fall doesn't end another.</summary>
    private sealed class Questions
    {
        public int Count { get; set; }
    }
}
