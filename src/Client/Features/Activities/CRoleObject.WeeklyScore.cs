/*
 * Turns the week's competition on or off for the role as the WeeklyScoreSwitch property changes.
 * Turning it on registers callbacks with two record tables; turning it off removes the same two
 * and hides the activities window.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Role;

/// <summary>The week's competition.</summary>
public partial class CRoleObject
{
    public bool weeklyScoreSwitch;
    public float totalWeeklyScore;

    private void OnPropWeeklyScoreSwitchChange()
    {
        // 1 alone means on. The fallback 0 and other numbers close the competition.
        weeklyScoreSwitch = IntOf("WeeklyScoreSwitch", 0) == 1;
        if (weeklyScoreSwitch)
            OpenWeelyScore();
        else
            CloseWeelyScore();
    }

    private void OpenWeelyScore()
    {
        weelyScoreGroupRecordData.RegistCallback(OnWeelyScoreGroupChange);
        weelyScoreRewardRecordData.RegistCallback(OnWeelyScoreRewardChange);
    }

    private void CloseWeelyScore()
    {
        weelyScoreGroupRecordData.UnRegistCallback(OnWeelyScoreGroupChange);
        weelyScoreRewardRecordData.UnRegistCallback(OnWeelyScoreRewardChange);
        HidePanel("ActivityPanel");
    }

    private void OnWeelyScoreGroupChange(RecordMode mode, int itemKey, WeeklyScoreGroupRecordItem itemData) => Unbuilt.Here();

    private void OnWeelyScoreRewardChange(RecordMode mode, string itemKey, WeeklyScoreRewardRecordItem itemData) => Unbuilt.Here();
}
