/*
 * Holds the role's side of the weekly competition. The switch and the total score are read from
 * role properties on each access, while groups and rewards come from two mirrored record tables.
 * OnEnter sets up the mirrors first and then listens to server messages, the switch and changes in
 * both tables.
 */
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The week's competition.</summary>
public sealed class WeeklyScore : RoleFeature
{
    public readonly WeelyScoreGroupRecordData weelyScoreGroupRecordData = new();
    public readonly WeelyScoreRewardRecordData weelyScoreRewardRecordData = new();

    /// <summary>The competition is on.</summary>
    public bool weeklyScoreSwitch => Role.IntOf(ObjPropDefine.PropWeeklyScoreSwitch, 0) == 1;

    public float totalWeeklyScore => Role.FloatOf(ObjPropDefine.PropTotalWeeklyScore);

    public override void OnEnter()
    {
        Mirror(weelyScoreGroupRecordData);
        Mirror(weelyScoreRewardRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_WEEKLY_SCORE, OnMsgWeeklyScoreCallBack);
        Follow(ObjPropDefine.PropWeeklyScoreSwitch, OnPropWeeklyScoreSwitchChange);
        weelyScoreGroupRecordData.Changed.Add(this, OnWeelyScoreGroupChange);
        weelyScoreRewardRecordData.Changed.Add(this, OnWeelyScoreRewardChange);
    }

    private void OnPropWeeklyScoreSwitchChange()
    {
        // Acts on any switch value other than 1; switching on opens nothing here.
        if (!weeklyScoreSwitch)
            UIManager.HidePanel("ActivityPanel");
    }

    private void OnMsgWeeklyScoreCallBack(MessageValues read) => Unbuilt.Here();

    private void OnWeelyScoreGroupChange(RecordNews<int, WeeklyScoreGroupRecordItem> news) => Unbuilt.Here();

    private void OnWeelyScoreRewardChange(RecordNews<string, WeeklyScoreRewardRecordItem> news) => Unbuilt.Here();
}
