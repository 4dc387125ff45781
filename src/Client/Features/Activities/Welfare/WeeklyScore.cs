using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The weekly competition: points by group of weekdays, with awards for certain scores.</summary>
public sealed class WeeklyScore : RoleFeature
{
    public readonly WeelyScoreGroupRecordData weelyScoreGroupRecordData = new();
    public readonly WeelyScoreRewardRecordData weelyScoreRewardRecordData = new();

    /// <summary>The player's rank, the guild's, or both.</summary>
    public enum WeeklyScoreRankType
    {
        WEEKLY_SCORE_RANK_PERSON = 0,
        WEEKLY_SCORE_RANK_GUILD = 1,
        WEEKLY_SCORE_RANK_TOTAL = 2,
    }

    public enum WeeklyScoreRwdState
    {
        WEEKLY_SCORE_RWD_STATE_NO = 0,
        WEEKLY_SCORE_RWD_STATE_UNACCEPTED = 1,
        WEEKLY_SCORE_RWD_STATE_ACCEPTED = 2,
    }

    /// <summary>Raised with a group whose points have changed, while the competition is open to the player.</summary>
    public Listeners<int> weelyScoreGroupChange { get; } = new();

    /// <summary>Raised with the key of an award that has changed, while the competition is open to the player.</summary>
    public Listeners<string> weelyScoreRewardChange { get; } = new();

    /// <summary>Whether the competition is on and the player's level is high enough.</summary>
    public bool weeklyScoreSwitch => Role.IntOf(ObjPropDefine.PropWeeklyScoreSwitch, 0) == 1;

    public float totalWeeklyScore => Role.FloatOf(ObjPropDefine.PropTotalWeeklyScore);

    /// <summary>The player's rank; 0 for none, and until the server has sent it.</summary>
    public int wsRank { get; private set; }

    /// <summary>The rank of the player's guild; 0 for none, and until the server has sent it.</summary>
    public int wsGuildRank { get; private set; }

    public override void OnEnter()
    {
        Mirror(weelyScoreGroupRecordData);
        Mirror(weelyScoreRewardRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_SHOW_REWARD,
            static message => ShowWeelyScoreReward(message.Text()));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, S2C_WeeklyScore_SubMsg.S2C_WEEKLY_SCORE_SUBMSG_RANK, message =>
            message.List(() => (Type: (WeeklyScoreRankType)message.Int(), Rank: message.Int()))
                .ForEach(entry => OnWeekluScoreRank(entry.Type, entry.Rank)));
        Observe(ObjPropDefine.PropWeeklyScoreSwitch, OnPropWeeklyScoreSwitchChange);
        weelyScoreGroupRecordData.Changed.Add(this, OnWeelyScoreGroupChange);
        weelyScoreRewardRecordData.Changed.Add(this, OnWeelyScoreRewardChange);
    }

    public bool WeeklyScoreHasRedPoint() => weelyScoreRewardRecordData.HasRedPoint();

    public bool WeeklyScoreGroupHasRedPoint(int type) => weelyScoreRewardRecordData.HasRedPoint(type);

    /// <param name="key">The group and the step, such as "3_2".</param>
    public static void GetWeelyScoreReward(string key) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_RECEIVE_RWD, key);

    public static void GetWeeklyScoreRank(WeeklyScoreRankType type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, C2S_WeeklyScore_SubMsg.C2S_WEEKLY_SCORE_SUBMSG_QUERY_RANK, type);

    private static void ShowWeelyScoreReward(string reward)
    {
        if (TemplateManager.GetTemplateData<WeeklyScoreRewardData>()?.rewardMap.GetValueOrDefault(reward) is { } award)
            TaskAwardPanel.Show(AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.getAward);
    }

    private void OnWeekluScoreRank(WeeklyScoreRankType type, int rank)
    {
        if (type == WeeklyScoreRankType.WEEKLY_SCORE_RANK_PERSON)
            wsRank = rank;
        else if (type == WeeklyScoreRankType.WEEKLY_SCORE_RANK_GUILD)
            wsGuildRank = rank;
    }

    private void OnPropWeeklyScoreSwitchChange()
    {
        if (!weeklyScoreSwitch)
            UIManager.HidePanel<ActivityPanel>();
    }

    private void OnWeelyScoreGroupChange(RecordChange<int, WeeklyScoreGroupRecordItem> news)
    {
        if (weeklyScoreSwitch)
            weelyScoreGroupChange.Raise(news.Key);
    }

    private void OnWeelyScoreRewardChange(RecordChange<string, WeeklyScoreRewardRecordItem> news)
    {
        if (weeklyScoreSwitch)
            weelyScoreRewardChange.Raise(news.Key);
    }
}
