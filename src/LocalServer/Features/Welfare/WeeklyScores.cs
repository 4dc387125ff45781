using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The weekly competition: activity points add up in groups of weekdays, and the steps of each group earn awards. At the end of the week,
/// unclaimed awards are sent by letter, and so are those for the best players and guilds.
/// </summary>
public sealed class WeeklyScores : IFeature
{
    private const string RankingName = RankDefine.WEEKLY_SCORE_RANK;
    private const int ScoreColumn = 1;
    private const int StateColumn = 3;
    private const int Sunday = 7;
    private const int DaysPerWeek = 7;

    /// <summary>Clients call it WeeklyScore.WeeklyScoreRwdState.</summary>
    private enum State
    {
        NotEarned,
        Claimable,
        Claimed,
    }

    /// <summary>The types of the weekly awards in the table of rank awards.</summary>
    private enum RankedGroup
    {
        Players = 3,
        Guilds = 4,
    }

    /// <summary>The current competition, by the number of its week.</summary>
    private sealed class Season
    {
        public int Week { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Initialize);
        features.OnEntering(UpdateSwitch);
        features.OnNewDay(UpdateSwitch);
        features.OnChanged(ObjPropDefine.PropLevel, UpdateSwitch);
        features.OnNewWeek(EndWeek);

        // OnNewWeek isn't raised for a new role.
        features.OnSceneLoaded(static player => SettleWeek(player.World));
        features.Rankings.Add(RankingName, PointsOf);
        features.Rankings.Add(RankDefine.GUILD_WEEKLY_SCORE_RANK, static world =>
            GuildBook.EachGuild(world)
                .Select(guild => Rankings.Entry(guild, guild.Roles(world).Sum(PointsOf)))
                .Where(static entry => entry.Score > 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_RECEIVE_RWD, ClaimAward);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_QUERY_RANK,
            static (player, _) => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_RANK, 2, 0,
                player.World.Features.Rankings.RankOf(player, RankingName), 1, GuildRankOf(player)));
    }

    /// <summary>Adds activity points to the score of today's group, until the competition closes in the evening.</summary>
    public static void Add(Player player, int points)
    {
        DateTimeOffset now = player.World.Now;
        int day = now.DayOfWeek == DayOfWeek.Sunday ? Sunday : (int)now.DayOfWeek;
        if (player.Get(ObjPropDefine.PropWeeklyScoreSwitch, 0) == 0
            || now.TimeOfDay.TotalSeconds > TemplateUtilTools.SecondsOfDay(ClosingTime(player.World))
            || player.World.Tables.Get<WeeklyScoreGroupData>().GetAll()
                .FirstOrDefault(group => group.MinWeekday <= day && day <= group.MaxWeekday) is not { } group)
            return;
        Record groups = player.Record(WeeklyScoreGroupRec);
        float score = groups.ValueOf(group.GroupType, ScoreColumn, 0f) + points;
        groups.Put(group.GroupType, score);
        player.Set(ObjPropDefine.PropTotalWeeklyScore, PointsOf(player) + points);
        foreach (TplWeeklyScoreReward step in Steps(player)
            .Where(step => step.GroupType == group.GroupType && step.MinScore <= score && StateOf(player, step) == State.NotEarned))
            SetState(player, step, State.Claimable);
    }

    private static float PointsOf(Player role) =>
        role.Traveller is null ? role.Get(ObjPropDefine.PropTotalWeeklyScore, 0f) : TravellerPoints(role);

    /// <summary>Travellers take part, too. Their points grow with their level and with each day of the week.</summary>
    private static int TravellerPoints(Player traveller)
    {
        GameWorld world = traveller.World;
        double days = world.Notes<Season>().Week == world.Week ? (world.Today % DaysPerWeek) + world.Now.TimeOfDay.TotalDays : DaysPerWeek;
        return (int)(Math.Max(0, traveller.Level - world.Constant("WeeklyScoreLevel")) * days / 2);
    }

    private static string ClosingTime(GameWorld world) =>
        world.Tables.Get<GameConfigData>().GetTemplate("WeeklyScoreCloseTime")?.Value ?? "";

    private static IReadOnlyList<TplWeeklyScoreReward> Steps(Player player) => player.World.Tables.Get<WeeklyScoreRewardData>().GetAll();

    private static State? StateOf(Player player, TplWeeklyScoreReward step)
        => player.Record(WeeklyScoreRewardRec).Find(0, step.RewardID) < 0 ? null
            : (State)player.Record(WeeklyScoreRewardRec).ValueOf(step.RewardID, StateColumn, 0);

    private static void SetState(Player player, TplWeeklyScoreReward step, State state)
        => player.Record(WeeklyScoreRewardRec).Put(step.RewardID, step.GroupType, step.ScoreStep, (int)state);

    private static void Initialize(Player player)
    {
        player.Set(ObjPropDefine.PropTotalWeeklyScore, 0f);
        foreach (TplWeeklyScoreGroup group in player.World.Tables.Get<WeeklyScoreGroupData>().GetAll())
            player.Record(WeeklyScoreGroupRec).Add(group.GroupType, 0f);
        foreach (TplWeeklyScoreReward step in Steps(player))
            SetState(player, step, State.NotEarned);
    }

    /// <summary>The competition is open from a certain level on, while its event is on.</summary>
    internal static void UpdateSwitch(Player player) => player.Set(ObjPropDefine.PropWeeklyScoreSwitch,
        player.Level >= player.World.Constant("WeeklyScoreLevel") && Events.IsOn(player.World, DynamicActType.DYNAMIC_ACT_TYPE_WEEKLY_SCORE)
            ? 1
            : 0);

    /// <summary>The first player in a new week ends the old one for all: sends the awards of the best, and resets the ranking.</summary>
    private static void SettleWeek(GameWorld world)
    {
        Season season = world.Notes<Season>();
        if (season.Week == world.Week)
            return;
        var ranked = world.Features.Rankings.RolesIn(world, RankingName).Index()
            .Where(static entry => entry.Item.Traveller is null)
            .Select(static entry => (entry.Item, entry.Index + 1, GuildRankOf(entry.Item)))
            .ToArray();
        season.Week = world.Week;
        foreach (var (player, rank, guildRank) in ranked)
        {
            SendRankAward(player, RankedGroup.Players, rank);
            SendRankAward(player, RankedGroup.Guilds, guildRank);
        }
        foreach (Player role in world.Roles)
            role.Set(ObjPropDefine.PropTotalWeeklyScore, 0f);
    }

    private static void SendRankAward(Player player, RankedGroup group, int rank)
    {
        if (player.World.Tables.Get<RankRewardData>().GetRankArrayByType((int)group)
            .Find(row => row.LowerRank <= rank && rank <= row.UpperRank) is { } row)
            Letters.Send(player, $"letter_week_{group}", $"letter_week_{group}_text,{rank}",
                string.Join(',', row.itemIDs.Zip(row.itemCnt, static (id, count) => $"{id}:{count}")));
    }

    private static void EndWeek(Player player)
    {
        SettleWeek(player.World);
        Letters.SendUncollected(player, "letter_week",
            Steps(player).Where(step => StateOf(player, step) == State.Claimable).Select(static step => step.Rewards));
        foreach (TplWeeklyScoreReward step in Steps(player))
            SetState(player, step, State.NotEarned);
        foreach (TplWeeklyScoreGroup group in player.World.Tables.Get<WeeklyScoreGroupData>().GetAll())
            player.Record(WeeklyScoreGroupRec).Put(group.GroupType, 0f);
    }

    /// <summary>Clients name a step by its group and number, as in "3_2".</summary>
    private static void ClaimAward(Player player, Request request)
    {
        if (player.World.Tables.Get<WeeklyScoreRewardData>().Find(request.Text()) is not { } step
            || StateOf(player, step) != State.Claimable
            || !Awards.TryGive(player, step.Rewards))
            return;
        SetState(player, step, State.Claimed);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE,
            S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_SHOW_REWARD, step.RewardID);
    }

    /// <summary>The guild's rank by the points of all its members, from 1 on; 0 without a guild or points.</summary>
    private static int GuildRankOf(Player player) =>
        player.World.Features.Rankings.Entries(player.World, RankDefine.GUILD_WEEKLY_SCORE_RANK)
            .Select(static guild => guild.Name).ToList().IndexOf(player.Guild) + 1;
}
