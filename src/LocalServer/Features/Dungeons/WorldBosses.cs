using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>The world boss, who appears twice a day and is fought by many players together.</summary>
internal sealed class WorldBosses : IFeature
{
    private const ActivityKind Kind = ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS;
    private const int ComingState = 0, NearState = 1, SpawnedState = 2;

    internal sealed class Fame
    {
        public string Killer { get; set; } = "";

        /// <summary>Until when a beaten boss stays away, even after a restart of the server.</summary>
        public long GoneUntil { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnActivityHours(Kind, Announce, AnnounceEnd);
        features.OnSceneLoaded(static player =>
        {
            if (CanFight(player))
            {
                // After this message, clients assume that all elites are alive.
                Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN);
                (player.Scene?.Run as WorldBossRun)?.SendElites(player);
            }

            // Clients know the hours, but not that the boss has been beaten.
            else if (ActivityHours.IsOpen(player.World, Kind) && !IsActive(player.World))
            {
                Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE);
            }
        });
        features.OnCommand("boss", "boss              takes the player to the world boss; \"open 33\" starts its hours",
            static (player, _) =>
            {
                Enter(player);
                return player.Scene?.Run is WorldBossRun ? "The boss is there." : "The boss isn't there.";
            });
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, Enter);
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE, static player =>
        {
            if (player.Scene?.Run is WorldBossRun)
                player.ReturnFromRun();
        });
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO, SendState);

        void On(CS_WORLD_BOSS_MSG message, Action<Player> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, message, (player, _) => handler(player));
    }

    public static void Send(Player player, SC_WORLD_BOSS_MSG message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, [message, .. values]);

    /// <summary>Players who wait at the wall get NearState. Clients play the boss's cutscene only in this state.</summary>
    public static void SendState(Player player) => Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO,
        1, player.World.Constant("WorldBossScene"), new WideStr(player.World.Notes<Fame>().Killer),
        !IsActive(player.World) ? ComingState : player.Scene?.Run is WorldBossRun { IsBehindWall: true } ? NearState : SpawnedState);

    /// <summary>Called when the boss was beaten, or the time is over.</summary>
    public static void Finish(GameWorld world)
    {
        world.Notes<Fame>().GoneUntil = NextChange(world);
        AnnounceEnd(world);
    }

    private static void AnnounceEnd(GameWorld world)
    {
        foreach (Player player in world.Players)
            Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE);
    }

    private static TimeSpan TimeUntilChange(GameWorld world, DateTimeOffset now) =>
        world.Tables.Get<ActivityTimeDownData>().NextChange((int)Kind, now.DateTime) - now.DateTime ?? TimeSpan.Zero;

    /// <summary>The end of the current hours, or else the start of the next ones.</summary>
    private static long NextChange(GameWorld world)
    {
        DateTimeOffset now = world.Now;
        return (long)Math.Round((now + TimeUntilChange(world, now)).ToUnixTimeMilliseconds() / 1000.0);
    }

    /// <summary>
    /// Compares the times for equality, so that a time that was stored while the clock was wrong doesn't keep the boss away for days.
    /// </summary>
    private static bool IsActive(GameWorld world) =>
        ActivityHours.IsOpen(world, Kind) && world.Notes<Fame>().GoneUntil != NextChange(world);

    private static void Announce(GameWorld world)
    {
        foreach (Player player in world.Players)
        {
            if (!CanFight(player))
                continue;
            Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN);
            if (player.Scene is { Run: null } && !Prison.JailTerms.IsJailed(player))
                Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_SHOW_ENTRY_PANEL);
        }
    }

    /// <summary>Whether the boss is there, and the player has the level to fight it.</summary>
    internal static bool CanFight(Player player) =>
        player.Level >= DailyProgress.RequiredLevel(player.World, Kind) && IsActive(player.World);

    private static void Enter(Player player)
    {
        if (!CanFight(player))
            Notices.Show(player, "world_boss_away");
        else if (Transfers.MayLeave(player))
            player.World.FindOrOpenRun(Kind, () => new WorldBossRun(player.World,
                player.World.OpenCopy(player.World.Constant("WorldBossScene"))!,
                TimeUntilChange(player.World, player.World.Now))).Enter(player);
    }
}
