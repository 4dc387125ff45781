using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The week's competition: the points that activities bring count together in groups of days, whose steps earn awards. What nobody has fetched when the week
/// ends comes as a letter.
/// </summary>
public sealed class WeeklyScores : IFeature
{
    private const string List = "weekly_score_rank_list";
    private const int ScoreColumn = 1;
    private const int StateColumn = 3;
    private const int Sunday = 7;

    private enum State
    {
        NotEarned,
        Waits,
        Taken,
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnArriving(Switch);
        features.OnNewDay(Switch);
        features.OnChange(ObjPropDefine.PropLevel, Switch);
        features.OnNewWeek(End);
        features.Ranks.Declare(List, static role => role.Get(ObjPropDefine.PropTotalWeeklyScore, 0f));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_RECEIVE_RWD, Take);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_QUERY_RANK, static (player, _) => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_RANK, 2, 0, player.World.Features.Ranks.PlaceOf(player, List), 1, PlaceOfGuild(player)));
    }

    /// <summary>Somebody has earned activity points. They count for the group of the day, until it closes in the evening.</summary>
    public static void Add(Player player, int points)
    {
        DateTimeOffset now = player.World.Now;
        int day = now.DayOfWeek == DayOfWeek.Sunday ? Sunday : (int)now.DayOfWeek;
        if (player.Get(ObjPropDefine.PropWeeklyScoreSwitch, 0) == 0 || now.TimeOfDay.TotalSeconds > TemplateUtilTools.SecondsOfDay(ClosesAt(player.World))
            || player.World.Tables.Get<WeeklyScoreGroupData>().GetAll().FirstOrDefault(group => group.MinWeekday <= day && day <= group.MaxWeekday) is not { } group)
            return;
        Record groups = player.Record(WeeklyScoreGroupRec);
        float score = groups.Of(group.GroupType, ScoreColumn, 0f) + points;
        groups.Put(group.GroupType, score);
        player.Set(ObjPropDefine.PropTotalWeeklyScore, player.Get(ObjPropDefine.PropTotalWeeklyScore, 0f) + points);
        foreach (TplWeeklyScoreReward step in Steps(player).Where(step => step.GroupType == group.GroupType && step.MinScore <= score && StateOf(player, step) == State.NotEarned))
            SetState(player, step, State.Waits);
    }

    private static string ClosesAt(GameWorld world) => world.Tables.Get<GameConfigData>().GetTemplate("WeeklyScoreCloseTime")?.Value ?? "";

    private static IReadOnlyList<TplWeeklyScoreReward> Steps(Player player) => player.World.Tables.Get<WeeklyScoreRewardData>().GetAll();

    private static State? StateOf(Player player, TplWeeklyScoreReward step)
        => player.Record(WeeklyScoreRewardRec).Find(0, step.RewardID) < 0 ? null : (State)player.Record(WeeklyScoreRewardRec).Of(step.RewardID, StateColumn, 0);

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
        player.Level >= player.World.Constant("WeeklyScoreLevel") && Events.IsOn(player.World, DynamicActType.DYNAMIC_ACT_TYPE_WEEKLY_SCORE) ? 1 : 0);

    private static void End(Player player)
    {
        foreach (TplWeeklyScoreReward step in Steps(player))
        {
            if (StateOf(player, step) == State.Waits)
                Letters.Send(player, "letter_week", awards: step.Rewards);
            SetState(player, step, State.NotEarned);
        }
        foreach (TplWeeklyScoreGroup group in player.World.Tables.Get<WeeklyScoreGroupData>().GetAll())
            player.Record(WeeklyScoreGroupRec).Put(group.GroupType, 0f);
        player.Set(ObjPropDefine.PropTotalWeeklyScore, 0f);
    }

    /// <summary>Clients name a step by its group and number, as in "3_2".</summary>
    private static void Take(Player player, Request request)
    {
        if (player.World.Tables.Get<WeeklyScoreRewardData>().Find(request.Text()) is not { } step || StateOf(player, step) != State.Waits || !Awards.TryGive(player, step.Rewards))
            return;
        SetState(player, step, State.Taken);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_SHOW_REWARD, step.RewardID);
    }

    /// <summary>A guild has the points of all its members.</summary>
    private static int PlaceOfGuild(Player player) => player.Guild.Length == 0 ? 0 : 1 + player.World.Roles.Where(static role => role.Guild.Length > 0)
        .GroupBy(static role => role.Guild).OrderByDescending(static guild => guild.Sum(static role => role.Get(ObjPropDefine.PropTotalWeeklyScore, 0f)))
        .TakeWhile(guild => guild.Key != player.Guild).Count();
}
