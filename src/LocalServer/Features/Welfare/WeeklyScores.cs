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
/// The week's competition: the points that activities bring count together in groups of days, whose steps earn awards. What nobody has
/// fetched when the week ends comes as a letter, and so does what the best and their guilds get.
/// </summary>
public sealed class WeeklyScores : IFeature
{
    private const string List = RankDefine.WEEKLY_SCORE_RANK;
    private const int ScoreColumn = 1;
    private const int StateColumn = 3;
    private const int Sunday = 7;
    private const int DaysOfWeek = 7;

    /// <summary>Clients call it WeeklyScore.WeeklyScoreRwdState.</summary>
    private enum State
    {
        NotEarned,
        Waits,
        Taken,
    }

    /// <summary>What the table of ranks pays for.</summary>
    private enum Best
    {
        Players = 3,
        Guilds = 4,
    }

    /// <summary>The competition that goes on, by the number of its week.</summary>
    private sealed class Season
    {
        public int Week { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnArriving(Switch);
        features.OnNewDay(Switch);
        features.OnChange(ObjPropDefine.PropLevel, Switch);
        features.OnNewWeek(End);

        // A new role has no week to end.
        features.OnReady(static player => Settle(player.World));
        features.Ranks.Declare(List, PointsOf);
        features.Ranks.Declare(RankDefine.GUILD_WEEKLY_SCORE_RANK, static world =>
            GuildBook.EachGuild(world)
                .Select(guild => Ranks.Entry(guild, guild.Roles(world).Sum(PointsOf)))
                .Where(static entry => entry.Score > 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_RECEIVE_RWD, Take);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_QUERY_RANK,
            static (player, _) => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_RANK, 2, 0,
                player.World.Features.Ranks.PlaceOf(player, List), 1, PlaceOfGuild(player)));
    }

    /// <summary>Somebody has earned activity points. They count for the group of the day, until it closes in the evening.</summary>
    public static void Add(Player player, int points)
    {
        DateTimeOffset now = player.World.Now;
        int day = now.DayOfWeek == DayOfWeek.Sunday ? Sunday : (int)now.DayOfWeek;
        if (player.Get(ObjPropDefine.PropWeeklyScoreSwitch, 0) == 0
            || now.TimeOfDay.TotalSeconds > TemplateUtilTools.SecondsOfDay(ClosesAt(player.World))
            || player.World.Tables.Get<WeeklyScoreGroupData>().GetAll()
                .FirstOrDefault(group => group.MinWeekday <= day && day <= group.MaxWeekday) is not { } group)
            return;
        Record groups = player.Record(WeeklyScoreGroupRec);
        float score = groups.Of(group.GroupType, ScoreColumn, 0f) + points;
        groups.Put(group.GroupType, score);
        player.Set(ObjPropDefine.PropTotalWeeklyScore, PointsOf(player) + points);
        foreach (TplWeeklyScoreReward step in Steps(player)
            .Where(step => step.GroupType == group.GroupType && step.MinScore <= score && StateOf(player, step) == State.NotEarned))
            SetState(player, step, State.Waits);
    }

    private static float PointsOf(Player role) =>
        role.Traveller is null ? role.Get(ObjPropDefine.PropTotalWeeklyScore, 0f) : EarnedBy(role);

    /// <summary>Travellers take part, too: the stronger they are, the more they do each day.</summary>
    private static int EarnedBy(Player traveller)
    {
        GameWorld world = traveller.World;
        double days = world.Notes<Season>().Week == world.Week ? (world.Today % DaysOfWeek) + world.Now.TimeOfDay.TotalDays : DaysOfWeek;
        return (int)(Math.Max(0, traveller.Level - world.Constant("WeeklyScoreLevel")) * days / 2);
    }

    private static string ClosesAt(GameWorld world) => world.Tables.Get<GameConfigData>().GetTemplate("WeeklyScoreCloseTime")?.Value ?? "";

    private static IReadOnlyList<TplWeeklyScoreReward> Steps(Player player) => player.World.Tables.Get<WeeklyScoreRewardData>().GetAll();

    private static State? StateOf(Player player, TplWeeklyScoreReward step)
        => player.Record(WeeklyScoreRewardRec).Find(0, step.RewardID) < 0 ? null
            : (State)player.Record(WeeklyScoreRewardRec).Of(step.RewardID, StateColumn, 0);

    private static void SetState(Player player, TplWeeklyScoreReward step, State state)
        => player.Record(WeeklyScoreRewardRec).Put(step.RewardID, step.GroupType, step.ScoreStep, (int)state);

    private static void Begin(Player player)
    {
        player.Set(ObjPropDefine.PropTotalWeeklyScore, 0f);
        foreach (TplWeeklyScoreGroup group in player.World.Tables.Get<WeeklyScoreGroupData>().GetAll())
            player.Record(WeeklyScoreGroupRec).Add(group.GroupType, 0f);
        foreach (TplWeeklyScoreReward step in Steps(player))
            SetState(player, step, State.NotEarned);
    }

    /// <summary>It is for those who have grown a little, while its event is on.</summary>
    internal static void Switch(Player player) => player.Set(ObjPropDefine.PropWeeklyScoreSwitch,
        player.Level >= player.World.Constant("WeeklyScoreLevel") && Events.IsOn(player.World, DynamicActType.DYNAMIC_ACT_TYPE_WEEKLY_SCORE)
            ? 1
            : 0);

    /// <summary>
    /// Whoever comes first into another week ends the old one for all: the best are paid, and everybody begins with nothing.
    /// </summary>
    private static void Settle(GameWorld world)
    {
        Season season = world.Notes<Season>();
        if (season.Week == world.Week)
            return;
        var best = world.Features.Ranks.Of(world, List).Index()
            .Where(static one => one.Item.Traveller is null)
            .Select(static one => (one.Item, one.Index + 1, PlaceOfGuild(one.Item)))
            .ToArray();
        season.Week = world.Week;
        foreach (var (player, place, guild) in best)
        {
            Pay(player, Best.Players, place);
            Pay(player, Best.Guilds, guild);
        }
        foreach (Player role in world.Roles)
            role.Set(ObjPropDefine.PropTotalWeeklyScore, 0f);
    }

    private static void Pay(Player player, Best whom, int place)
    {
        if (player.World.Tables.Get<RankRewardData>().GetRankArrayByType((int)whom)
            .Find(row => row.LowerRank <= place && place <= row.UpperRank) is { } row)
            Letters.Send(player, $"letter_week_{whom}", $"letter_week_{whom}_text,{place}",
                string.Join(',', row.itemIDs.Zip(row.itemCnt, static (id, count) => $"{id}:{count}")));
    }

    private static void End(Player player)
    {
        Settle(player.World);
        Letters.SendLeft(player, "letter_week",
            Steps(player).Where(step => StateOf(player, step) == State.Waits).Select(static step => step.Rewards));
        foreach (TplWeeklyScoreReward step in Steps(player))
            SetState(player, step, State.NotEarned);
        foreach (TplWeeklyScoreGroup group in player.World.Tables.Get<WeeklyScoreGroupData>().GetAll())
            player.Record(WeeklyScoreGroupRec).Put(group.GroupType, 0f);
    }

    /// <summary>Clients name a step by its group and number, as in "3_2".</summary>
    private static void Take(Player player, Request request)
    {
        if (player.World.Tables.Get<WeeklyScoreRewardData>().Find(request.Text()) is not { } step || StateOf(player, step) != State.Waits
            || !Awards.TryGive(player, step.Rewards))
            return;
        SetState(player, step, State.Taken);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE,
            S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_SHOW_REWARD, step.RewardID);
    }

    /// <summary>A guild has the points of all its members. From 1; 0 without any.</summary>
    private static int PlaceOfGuild(Player player) =>
        player.World.Features.Ranks.Entries(player.World, RankDefine.GUILD_WEEKLY_SCORE_RANK)
            .Select(static guild => guild.Name).ToList().IndexOf(player.Guild) + 1;
}
