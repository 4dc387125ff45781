using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>Twice a day a boss comes against whom all fight together.</summary>
internal sealed class WorldBosses : IFeature
{
    private const ActivityKind Kind = ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS;
    private const int IsComing = 0, IsNear = 1, IsThere = 2;

    internal sealed class Fame
    {
        public string Killer { get; set; } = "";

        /// <summary>The end of the hours in which he was beaten: he doesn't come twice, even if the server stops meanwhile.</summary>
        public long GoneUntil { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnOpens(Kind, Begin, CallOff);
        features.OnReady(static player =>
        {
            if (Admits(player))
                Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN);

            // Clients know the hours, but not that he has been beaten.
            else if (Hours.IsOpen(player.World, Kind) && !IsOn(player.World))
                Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE);
        });
        features.OnCommand("boss", "boss              leads him to the boss of the world, once \"open 33\" has called it",
            static (player, _) =>
            {
                Enter(player);
                return player.Scene?.Run is WorldBossRun ? "There it is." : "It isn't there.";
            });
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, Enter);
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE, static player =>
        {
            if (player.Scene?.Run is WorldBossRun)
                player.GoBack();
        });
        On(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO, TellBase);

        void On(CS_WORLD_BOSS_MSG about, Action<Player> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, about, (player, _) => answer(player));
    }

    public static void Tell(Player player, SC_WORLD_BOSS_MSG about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, [about, .. values]);

    /// <summary>Those who wait before him hear that he is near: then clients show how he comes.</summary>
    public static void TellBase(Player player) => Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO,
        1, player.World.Constant("WorldBossScene"), new WideStr(player.World.Notes<Fame>().Killer),
        !IsOn(player.World) ? IsComing : player.Scene?.Run is WorldBossRun { IsWalled: true } ? IsNear : IsThere);

    /// <summary>He has been beaten, or his time is over.</summary>
    public static void Finish(GameWorld world)
    {
        world.Notes<Fame>().GoneUntil = NextChange(world);
        CallOff(world);
    }

    private static void CallOff(GameWorld world)
    {
        foreach (Player player in world.Players)
            Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE);
    }

    private static TimeSpan TimeLeft(GameWorld world) =>
        world.Tables.Get<ActivityTimeDownData>().NextChange((int)Kind, world.Now.DateTime) - world.Now.DateTime ?? TimeSpan.Zero;

    /// <summary>While his hours go on, it is when they end.</summary>
    private static long NextChange(GameWorld world) => (long)Math.Round((world.Now + TimeLeft(world)).ToUnixTimeMilliseconds() / 1000.0);

    /// <summary>He is gone only for those hours: a clock that was wrong by days doesn't keep him away until then.</summary>
    private static bool IsOn(GameWorld world) => Hours.IsOpen(world, Kind) && world.Notes<Fame>().GoneUntil != NextChange(world);

    private static void Begin(GameWorld world)
    {
        foreach (Player player in world.Players)
        {
            if (!Admits(player))
                continue;
            Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN);
            if (player.Scene is { Run: null } && !Prison.Yard.Holds(player))
                Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_SHOW_ENTRY_PANEL);
        }
    }

    /// <summary>Whether somebody is old enough to fight him, and he is there.</summary>
    internal static bool Admits(Player player) => player.Level >= Days.LevelFor(player.World, Kind) && IsOn(player.World);

    private static void Enter(Player player)
    {
        if (!Admits(player))
            Notices.Tell(player, "world_boss_away");
        else if (Transfers.MayLeave(player))
            player.World.Find(Kind, () => new WorldBossRun(player.World, player.World.Open(player.World.Constant("WorldBossScene"))!,
                TimeLeft(player.World))).Enter(player);
    }
}
