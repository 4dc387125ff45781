/*
 * Runs a daily quest in which a guild member seizes an NPC of the other nation and is paid by the
 * victim's rank. Register ties client messages and world events to the handlers: an accepted offer
 * gives the quest, SeizeVictim removes the NPC and advances the quest, and Finish pays out and
 * counts it. PropKidnap on the player carries the state between these steps: 0 means no victim, 1
 * to 3 is the victim's rank. The set _kidnapped is shared by all players and holds a seized NPC
 * back until its respawn timer has run.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A daily quest of the guild: the player kidnaps an NPC of the other nation on the mountain road.</summary>
public sealed class GuildErrands : IFeature
{
    /// <summary>The id of the quest. Its award depends on the victim's rank.</summary>
    public const int QuestId = 2319;

    private const int MountainScene = 13;
    private const int ContributionAward = 30;
    private const int CapitalAward = 500;
    private const int MaxVictimRank = 3;
    private const float MaxSeizeDistance = 10;
    /// <summary>
    /// StopRunning recognises a runner by exactly this value, so a mount or another effect must not
    /// use the same speed.
    /// </summary>
    private const float RunSpeed = Player.SpeedOnFoot * 1.5f;

    private static readonly TimeSpan s_respawnDelay = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan s_runDuration = TimeSpan.FromSeconds(8), s_runCooldown = TimeSpan.FromSeconds(25);

    /// <summary>The victims for the players of each nation.</summary>
    private static readonly (string Config, int Nation, float X, float Z)[] s_victims =
        [("Offline_merchant", 1, 44, -108), ("Offline_scholar", 2, 50, -104)];

    /// <summary>The victims who haven't respawned yet.</summary>
    private readonly HashSet<string> _kidnapped = [];

    public void Register(FeatureTable features)
    {
        // Ends a run on entering, without waiting for the timer that StartRunning has set.
        features.OnEntering(StopRunning);
        features.OnSceneLoaded(player => SpawnVictims(player.World, player.Scene));
        features.OnChanged(ObjPropDefine.PropGuildName, static player =>
        {
            // The quest is only for members of a guild.
            if (player.Guild.Length > 0)
                return;
            Quests.Quests.GiveUp(player, TaskType.Type.QUEST_TYPE_GUILD, TaskType.Type.QUEST_TYPE_KIDNAP);
            // A rank left above 0 would make SeizeVictim refuse the player's next attempt.
            player.Set(ObjPropDefine.PropKidnap, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_PANEL,
            static (player, _) => ShowOffer(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_ACCEPT, static (player, _) =>
        {
            // Checks the conditions again, because the panel may have been open since before the
            // quest was taken or the limit reached.
            if (CanTakeQuest(player) && player.Scene?.Run is Hall && Quests.Quests.IsAt(player, "npc_guild_kidnapper"))
                Quests.Quests.GiveAndLead(player, QuestId);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_SPEEDUP,
            static (player, _) => StartRunning(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_GIVEUP, static (player, request) =>
        {
            // Other quests are given up with the same message and must not cost the player the
            // victim.
            if (request.Int() == QuestId)
                player.Set(ObjPropDefine.PropKidnap, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_KIDNAP, (player, request) =>
        {
            int quest = request.Int();
            if (quest == QuestId)
                SeizeVictim(player, request.Text());
        });
    }

    /// <summary>Gives the award for the victim and counts the quest.</summary>
    public static void Finish(Player player)
    {
        // The rank is part of the award's key, so this must run before the reset below: rank 2
        // gives "bangpiao_2".
        Escorts.Pay.GiveAward(player, $"bangpiao_{player.Get(ObjPropDefine.PropKidnap, 0)}", 1, 0);
        player.Set(ObjPropDefine.PropKidnap, 0);

        // Clients offer the quest until the number is above the limit.
        int done = player.Get(ObjPropDefine.UsedKidnapNum, 0) + 1, max = player.World.Constant("MaxKidnapperTimes");
        // With a limit of 3, the first two quests store 1 and 2, and the third stores 4 instead of
        // 3. CanTakeQuest accepts numbers up to and including the limit, so a stored 3 would allow
        // a fourth quest.
        player.Set(ObjPropDefine.UsedKidnapNum, done < max ? done : max + 1);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_KIDNAP);
        // Without a guild, the player still has the award and the count, but the guild's share
        // below is skipped.
        if (GuildBook.Of(player) is not { } guild)
            return;
        GameWorld world = player.World;
        Purse.Gain(player, ContributionAward, Currency.Guild);
        guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, CapitalAward);
        GuildBuildings.SpeedUp(world, guild,
            world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.Kidnapper)?.Acceleratetime ?? 0);
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_ACTIVITY_EVENT,
            GuildLogActivityEventType.GUILD_LOG_ACTIVITY_EVENT_TYPE_KIDNAP, player.Name, $"task_{QuestId}");
    }

    /// <summary>After the day's last quest, shows the time until midnight.</summary>
    private static void ShowOffer(Player player)
    {
        if (HasQuest(player))
        {
            Notices.Show(player, "guild_hostage_one");
            return;
        }
        bool canTake = CanTakeQuest(player);
        // A player without a guild can't take the quest either and also gets the seconds until
        // midnight.
        int seconds = canTake ? 0 : (int)(player.World.NextTimeAt(TimeOnly.MinValue) - player.World.Now).TotalSeconds;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SHOW_PANEL, 0, canTake, seconds);
    }

    private static bool HasQuest(Player player) => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, QuestId) >= 0;

    private static bool CanTakeQuest(Player player) => GuildBook.Of(player) is not null && !HasQuest(player)
        && player.Get(ObjPropDefine.UsedKidnapNum, 0) <= player.World.Constant("MaxKidnapperTimes");

    private void SpawnVictims(GameWorld world, Scene? loadedScene)
    {
        // Accepts just the shared mountain scene: a null scene, another number or a scene with a
        // run gets no victims.
        if (loadedScene is not { Number: MountainScene, Run: null } scene)
            return;
        // Both checks make repeated calls harmless, since this runs whenever a player loads the
        // scene. A victim who still stands there isn't doubled, and one in _kidnapped doesn't come
        // back early. Nations are 1 and 2, so 3 - nation gives the other one: the victim for
        // nation 1 belongs to nation 2.
        foreach ((string config, int nation, float x, float z) in s_victims)
            if (!_kidnapped.Contains(config) && !scene.Entities.Any(entity => entity.Get(ObjPropDefine.PropConfig, "") == config))
                world.Spawn(config, scene, new Position(x, 0, z, 0)).Set(ObjPropDefine.PropNation, 3 - nation);
    }

    /// <summary>Lets a player with a victim run for a while.</summary>
    private static void StartRunning(Player player)
    {
        RunCooldown cooldown = player.State<RunCooldown>();
        // Running needs a victim and the plain speed on foot, so a mounted player or one who
        // already runs is refused and the cooldown isn't touched.
        if (player.Get(ObjPropDefine.PropKidnap, 0) < 1 || player.Speed != Player.SpeedOnFoot || ServerLoop.Now < cooldown.End)
            return;
        // The cooldown counts from the start of the run: a run begun at second 100 ends at 108,
        // and the next may begin at 125. As the run is shorter than the cooldown, its timer has
        // fired before another run starts.
        cooldown.End = ServerLoop.Now + s_runCooldown;
        player.ChangeSpeed(RunSpeed);
        player.World.After(s_runDuration, () => StopRunning(player));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP,
            S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SPEEDUP_CD, (int)s_runCooldown.TotalSeconds);
    }

    private static void StopRunning(Player player)
    {
        // Leaves other speeds alone, so a late timer doesn't slow a player who has mounted in the
        // meantime.
        if (player.Speed == RunSpeed)
            player.ChangeSpeed(Player.SpeedOnFoot);
    }

    private void SeizeVictim(Player player, string config)
    {
        // The name comes from the client, so it must be one of s_victims and belong to an entity
        // within reach. The quest must be running, and no other victim may be held. A victim
        // without a nation falls back to the player's own and is refused like a compatriot.
        if (player.Get(ObjPropDefine.PropKidnap, 0) > 0 || player.Scene is not { Number: MountainScene } scene
            || !s_victims.Any(victim => victim.Config == config)
            || Quests.Quests.Running(player).FirstOrDefault(static quest => quest.ID == QuestId) is not { } quest
            || scene.Entities.FirstOrDefault(
                entity => entity.Get(ObjPropDefine.PropConfig, "") == config
                    && entity.Position.DistanceTo(player.Position) <= MaxSeizeDistance) is not { } victim
            || victim.Get(ObjPropDefine.PropNation, player.Nation) == player.Nation)
        {
            Notices.Show(player, "guild_nobody_there");
            return;
        }
        scene.Remove(victim);
        // Must be set before anyone else loads the scene, or SpawnVictims would put the victim
        // back at once.
        _kidnapped.Add(config);
        player.World.After(s_respawnDelay, () =>
        {
            // Has to come before SpawnVictims, which skips names that are still in the set.
            _kidnapped.Remove(config);
            SpawnVictims(player.World, scene);
        });
        // The upper bound of Next is exclusive, hence the + 1 for ranks 1 to 3. The rank is stored
        // before the quest advances, because Finish builds the award's key from it.
        player.Set(ObjPropDefine.PropKidnap, Random.Shared.Next(1, MaxVictimRank + 1));
        Quests.Quests.Advance(player, quest);
    }

    private sealed class RunCooldown
    {
        /// <summary>
        /// The moment on the server's clock from which the player may run again. It starts at zero,
        /// so the first run doesn't wait.
        /// </summary>
        public TimeSpan End { get; set; }
    }
}
