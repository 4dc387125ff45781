/*
 * Draws the weekly competition from the records that WeeklyScore mirrors. OnInit prepares the
 * copied nodes, then OnRole subscribes to changes, asks for the ranks and chooses a group. Record
 * changes and clicks on a group both lead to ShowAll, which redraws the groups and passes the
 * selected one to ShowGroup for its score and steps. A claim only sends a request, so its button
 * changes when the changed record comes back through OnAward. OffLineEfficiency is available under
 * the opposite condition.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The groups of the weekly competition, with their points and awards.</summary>
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.WeeklyScore, "ActivityPanel_Week", TabName = "Tab05",
    RedDot = RedPointTiperManager.RedPointTippperKind.WeeklyScoreRedPointTipper)]
public sealed class WeeklyScorePage : Page
{
    /// <summary>
    /// DayOfWeek counts Sunday as 0; as 7 it follows Saturday, so a range such as 6 to 7 works with
    /// plain comparisons.
    /// </summary>
    private const int Sunday = 7;

    private NodeCopies _groups = null!;
    private NodeCopies _steps = null!;
    /// <summary>
    /// The GroupType whose details are shown. It outlasts redraws, so a record change doesn't move
    /// the player's selection; 0 if there was no group to choose.
    /// </summary>
    private int _selectWSGroupType;

    private enum GroupState
    {
        Later,
        Now,
        Over,
    }

    private static WeeklyScore? Score => ObjectManager.mRole?.Get<WeeklyScore>();

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<WeeklyScore>().weeklyScoreSwitch;

    protected override void OnInit()
    {
        _groups = new(Need("WeeklyScoreGroupItem"), Need("WeeklyScoreGroupContainer"));
        _steps = new(Need("WeeklyScoreItem"), Need("ItemContainer"));
        BindButton("Rank", static () => RankPanel.Show(RankDefine.WEEKLY_SCORE_RANK));
        // The rank is read at the click, not when the button is bound, so an answer that arrives
        // after OnInit still counts.
        BindButton("RankReward", static () => RankRewardPanel.Show(RankRewardType.WeeklyScore, Score?.wsRank ?? 0));
    }

    protected override void OnRole(CRoleObject role)
    {
        var score = role.Get<WeeklyScore>();
        score.weelyScoreGroupChange.Add(this, OnGroup);
        score.weelyScoreRewardChange.Add(this, OnAward);
        WeeklyScore.GetWeeklyScoreRank(WeeklyScore.WeeklyScoreRankType.WEEKLY_SCORE_RANK_TOTAL);
        var groups = Groups(score);
        // Prefers the group whose weekdays include today, even if it has closed for the day, then
        // the first group.
        _selectWSGroupType = groups.Find(static group => StateOf(group) != GroupState.Later && IsToday(group))?.GroupType
            ?? groups.FirstOrDefault()?.GroupType ?? 0;
        ShowAll();
    }

    /// <summary>
    /// Gives back the award cells that ShowGroup put into the step nodes.
    /// </summary>
    protected override void OnClose()
    {
        foreach (var step in _steps.All)
            AwardCells.Recycle(step.Find("AwardList")!);
    }

    /// <summary>
    /// Leaves out groups for which the player has no record; a missing template table gives an
    /// empty list.
    /// </summary>
    private static List<TplWeeklyScoreGroup> Groups(WeeklyScore score) =>
        [.. (TemplateManager.GetTemplateData<WeeklyScoreGroupData>()?.GetAll() ?? [])
            .Where(group => score.weelyScoreGroupRecordData.GetRecordItem(group.GroupType) != null)];

    private static int Today => UtilTools.GetLocalDataTime().DayOfWeek is var day && day == DayOfWeek.Sunday ? Sunday : (int)day;

    private static bool IsToday(TplWeeklyScoreGroup group) => group.MinWeekday <= Today && Today <= group.MaxWeekday;

    /// <summary>
    /// Weekdays are checked before the closing time, which applies to each day. With weekdays 1 to
    /// 3, a group on day 2 is Now until the closing time and Over after it, then Now again on day
    /// 3.
    /// </summary>
    private static GroupState StateOf(TplWeeklyScoreGroup group) => Today < group.MinWeekday ? GroupState.Later
        : Today > group.MaxWeekday || UtilTools.IsAfterDayTimeWithoutWeekday(GameConfigManager.GetStrVal("WeeklyScoreCloseTime"))
            ? GroupState.Over
            : GroupState.Now;

    private void OnGroup(int type) => ShowAll();

    private void OnAward(string key) => ShowAll();

    private void ShowAll()
    {
        // Changes can arrive while the page is hidden or the role is gone; OnRole draws everything
        // again.
        if (!Node.Active || Score is not { } score)
            return;
        var groups = Groups(score);
        _groups.Show(groups, (node, group) =>
        {
            var state = StateOf(group);
            BindText(node.Find("GroupName")!.GetComponent<Text>(), group.GroupName);
            node.Find("OpenFlag")!.Active = state == GroupState.Now;
            node.Find("CloseFlag")!.Active = state == GroupState.Later;
            node.Find("FinishFlag")!.Active = state == GroupState.Over;
            // A group with weekdays 1 to 3 that has closed on day 2 gets the text for tomorrow, as
            // 2 < 3; on day 3 it gets the final one.
            BindText(node.Find("FinishFlag")!.GetComponent<Text>(),
                Today < group.MaxWeekday ? "ActivityPanel_WeeklyScore_Tomorrow" : "ActivityPanel_WeeklyScore_Over");
            node.Find("RedPointParent")!.Active = score.WeeklyScoreGroupHasRedPoint(group.GroupType);
            node.Find("SelectedBG")!.Active = group.GroupType == _selectWSGroupType;
            BindButton(node.GetComponent<Button>(), () =>
            {
                _selectWSGroupType = group.GroupType;
                ShowAll();
            }, soundIndex: TabSound);
        });
        if (groups.Find(group => group.GroupType == _selectWSGroupType) is { } chosen)
            ShowGroup(score, chosen);
    }

    private void ShowGroup(WeeklyScore score, TplWeeklyScoreGroup group)
    {
        float total = score.weelyScoreGroupRecordData.GetRecordItem(group.GroupType)?.totalValue ?? 0;
        // Steps without a record are dropped here, which is what lets the row code below read the
        // record without a null check. The order by ScoreStep also decides which step counts as
        // the next one.
        List<TplWeeklyScoreReward> steps =
        [
            .. (TemplateManager.GetTemplateData<WeeklyScoreRewardData>()?.GetAll() ?? [])
                .Where(step => step.GroupType == group.GroupType && score.weelyScoreRewardRecordData.GetRecordItem(step.ID) != null)
                .OrderBy(static step => step.ScoreStep),
        ];
        BindText("IntroText", group.GroupIntro);
        BindText("TotalNumText", $"{MathF.Round(total)}");
        // The comparison is strict: with steps at 100 and 200 and a total of 100, the next score
        // is 200. At 200 the text for the maximum appears.
        BindText("NextNumText",
            steps.Find(step => step.MinScore > total) is { } next ? $"{next.MinScore}" : "ActivityPanel_WeeklyScore_NextScore_Max");
        // 150 of 200 points gives 0.75, and a total above the maximum stays at 1. A maximum of 0
        // shows a full bar instead of dividing by zero.
        Need<Slider>("SliderMain").Value = group.MaxScore > 0 ? Math.Min(1, total / group.MaxScore) : 1;
        BindButton(Need<Button>("HelpBtn"), () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("UI_Common_Help"), TextManager.GetUIString(group.GroupHelpIntro)));
        _steps.Show(steps, (node, step) =>
        {
            int state = score.weelyScoreRewardRecordData.GetRecordItem(step.ID)!.rewardState;
            BindTextFormat(node.Find("awardDesc")!.GetComponent<Text>(), "ActivityPanel_WeeklyScore_GroupRewardIntro", step.MinScore);
            AwardCells.Show(node.Find("AwardList")!, AwardManager.ConvertToList(step.Rewards));
            node.Find("notComnpleteBtn")!.Active = state == 0;
            node.Find("receiveBtn")!.Active = state == 1;
            node.Find("haveReceiveBtn")!.Active = state == 2;
            BindButton(node.Find("receiveBtn")!.GetComponent<Button>(), () => WeeklyScore.GetWeelyScoreReward(step.ID), coolTime: 0.5f);
        });
    }
}

/// <summary>
/// Replaces the page of the weekly competition while the role can't take part. Explains what the role gains while the player is offline.
/// </summary>
[Page(typeof(ActivityPanel), 5, "ActivityPanel_Away")]
public sealed class OffLineEfficiency : Page
{
    /// <summary>
    /// The exact negation of the condition in WeeklyScorePage, so a role has just one of the two
    /// pages. Change both together.
    /// </summary>
    protected internal override bool IsAvailable(CRoleObject role) => !role.Get<WeeklyScore>().weeklyScoreSwitch;
}
