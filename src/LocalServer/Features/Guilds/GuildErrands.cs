using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>Somebody behind the hall pays for people of the other nation, who walk on the mountain road.</summary>
public sealed class GuildErrands : IFeature
{
    /// <summary>The quest. Its award grows with whom the player brings.</summary>
    public const int Errand = 2319;

    private const int Mountain = 13;
    private const int Contribution = 30;
    private const int Capital = 500;
    private const int Ranks = 3;
    private const float AtHand = 10;
    private const float Fast = Player.SpeedOnFoot * 1.5f;

    /// <summary>So long after somebody has been carried off, the next one comes by.</summary>
    private static readonly TimeSpan s_nextComes = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan s_haste = TimeSpan.FromSeconds(8), s_betweenHastes = TimeSpan.FromSeconds(25);

    /// <summary>Who waits for players of which nation.</summary>
    private static readonly (string Config, int For, float X, float Z)[] s_victims =
        [("Offline_merchant", 1, 44, -108), ("Offline_scholar", 2, 50, -104)];

    public void Register(FeatureTable features)
    {
        features.OnArriving(SlowDown);
        features.OnReady(static player => ShowVictims(player.World, player.Scene));
        features.OnChange(ObjPropDefine.PropGuildName, static player =>
        {
            // Its people speak to him no more, and nobody else would take the work from him.
            if (player.Guild.Length > 0)
                return;
            Quests.Quests.GiveUp(player, TaskType.Type.QUEST_TYPE_GUILD, TaskType.Type.QUEST_TYPE_KIDNAP);
            player.Set(ObjPropDefine.PropKidnap, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_PANEL,
            static (player, _) => Offer(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_ACCEPT, static (player, _) =>
        {
            if (MayTake(player) && player.Scene?.Run is Hall && Quests.Quests.IsAt(player, "npc_guild_kidnapper"))
                Quests.Quests.Entrust(player, Errand);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_SPEEDUP,
            static (player, _) => Hasten(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_GIVEUP, static (player, request) =>
        {
            if (request.Int() == Errand)
                player.Set(ObjPropDefine.PropKidnap, 0);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_KIDNAP, static (player, request) =>
        {
            int quest = request.Int();
            if (quest == Errand)
                Seize(player, request.Text());
        });
    }

    /// <summary>The one whom he has brought is paid for.</summary>
    public static void Finish(Player player)
    {
        Escorts.Pay.Give(player, $"bangpiao_{player.Get(ObjPropDefine.PropKidnap, 0)}", 1, 0);
        player.Set(ObjPropDefine.PropKidnap, 0);

        // Clients offer the errand until the number is above the limit.
        int done = player.Get(ObjPropDefine.UsedKidnapNum, 0) + 1, most = player.World.Constant("MaxKidnapperTimes");
        player.Set(ObjPropDefine.UsedKidnapNum, done < most ? done : most + 1);
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_KIDNAP);
        if (GuildBook.Of(player) is not { } guild)
            return;
        GameWorld world = player.World;
        Purse.Gain(player, Contribution, Currency.Guild);
        guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, Capital);
        GuildBuildings.Hasten(world, guild,
            world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.Kidnapper)?.Acceleratetime ?? 0);
        guild.Note(world.Seconds, GuildLogType.GUILD_LOG_ACTIVITY_EVENT, 0, player.Name, $"task_{Errand}");
    }

    /// <summary>Whoever has done all of today's hears how long the day still lasts.</summary>
    private static void Offer(Player player)
    {
        if (HasErrand(player))
        {
            Notices.Tell(player, "guild_hostage_one");
            return;
        }
        bool isFree = MayTake(player);
        int rest = isFree ? 0 : (int)(player.World.Next(TimeOnly.MinValue) - player.World.Now).TotalSeconds;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SHOW_PANEL, 0, isFree, rest);
    }

    private static bool HasErrand(Player player) => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, Errand) >= 0;

    private static bool MayTake(Player player) => GuildBook.Of(player) is not null && !HasErrand(player)
        && player.Get(ObjPropDefine.UsedKidnapNum, 0) <= player.World.Constant("MaxKidnapperTimes");

    private static void ShowVictims(GameWorld world, Scene? place)
    {
        if (place is not { Number: Mountain, Run: null } scene)
            return;
        foreach ((string config, int nation, float x, float z) in s_victims)
            if (!scene.Bodies.Any(body => body.Get(ObjPropDefine.PropConfig, "") == config))
                world.Summon(config, scene, new Place(x, 0, z, 0)).Set(ObjPropDefine.PropNation, 3 - nation);
    }

    /// <summary>With somebody on his back a player can run for a while.</summary>
    private static void Hasten(Player player)
    {
        Rest rest = player.State<Rest>();
        if (player.Get(ObjPropDefine.PropKidnap, 0) < 1 || player.Speed != Player.SpeedOnFoot || ServerLoop.Now < rest.End)
            return;
        rest.End = ServerLoop.Now + s_betweenHastes;
        player.ChangeSpeed(Fast);
        player.World.After(s_haste, () => SlowDown(player));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP,
            S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SPEEDUP_CD, (int)s_betweenHastes.TotalSeconds);
    }

    private static void SlowDown(Player player)
    {
        if (player.Speed == Fast)
            player.ChangeSpeed(Player.SpeedOnFoot);
    }

    private static void Seize(Player player, string config)
    {
        if (player.Get(ObjPropDefine.PropKidnap, 0) > 0 || player.Scene is not { Number: Mountain } scene
            || Quests.Quests.Running(player).FirstOrDefault(static quest => quest.ID == Errand) is not { } errand
            || scene.Bodies.FirstOrDefault(
                body => body.Get(ObjPropDefine.PropConfig, "") == config && body.Place.DistanceTo(player.Place) <= AtHand) is not { } victim
            || victim.Get(ObjPropDefine.PropNation, player.Nation) == player.Nation)
        {
            Notices.Tell(player, "guild_nobody_there");
            return;
        }
        scene.Remove(victim);
        player.World.After(s_nextComes, () => ShowVictims(player.World, scene));
        player.Set(ObjPropDefine.PropKidnap, Random.Shared.Next(1, Ranks + 1));
        Quests.Quests.Advance(player, errand);
    }

    private sealed class Rest
    {
        public TimeSpan End { get; set; }
    }
}
