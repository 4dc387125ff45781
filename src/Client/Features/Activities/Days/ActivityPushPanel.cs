/*
 * Shows today's PvP activities as one tab for each activity kind, and the times, rules, awards and
 * entry button of the chosen kind. ShowAll does the work: it regroups today's units, settles which
 * kind is selected, redraws the tabs and passes the chosen group to ShowDetailInfo. It runs when
 * the role is set, when the timed activities change and when a tab is clicked. The selection
 * outlasts these redraws, while the groups are built anew each time.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using TimedActivityUnit = Orrin.Client.Features.Activities.TimedActivities.TimedActivityUnit;

namespace Orrin.Client.Features.Activities;

/// <summary>Today's PvP activities: times, rules, awards and entry.</summary>
public sealed class ActivityPushPanel : PanelLogic
{
    private NodeCopies _tabs = null!;
    private List<IGrouping<ActivityKind, TimedActivityUnit>> _groups = [];
    /// <summary>
    /// Null when no kind was asked for. ShowAll then picks one.
    /// </summary>
    private ActivityKind? _selected;

    protected override void OnInit()
    {
        _tabs = new(Need("TabItem"));
        BindButton(Need<Button>("Bg"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("Closed"), HideSelf);
        BindButton(Need<Button>("DetailRuleBtn"), () => Need("Root/Help").Active = true);
        BindButton(Need<Button>("Root/Help/CloseBtn"), () => Need("Root/Help").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("MainBg/cancel"), () => Need("Root/Help").Active = false);
        BindButton(Need<Button>("JoinGuildBtn"), DailyActivities.OpenGuilds);
    }

    /// <summary>The first parameter can be the activity to show.</summary>
    protected override void OnOpen(params object?[] showParams) => _selected = showParams is [ActivityKind battle, ..] ? battle : null;

    protected override void OnRole(CRoleObject role)
    {
        role.Get<TimedActivities>().RefreshTimedActivitiesForPVP.Add(this, OnChanged);
        ShowAll(role);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    /// <summary>
    /// Null if ActivityData has no row for the unit's kind. ShowAll drops such units, so the code
    /// after it can rely on a row.
    /// </summary>
    private static Activity? RowOf(TimedActivityUnit unit) => TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type);

    /// <summary>
    /// Sums up a kind that has several time slots in a day. The first slot that is open or about to
    /// open decides; failing that, one slot still to come gives NotOpen, and only a day without any
    /// gives Close. Slots of Close and NotOpen thus give NotOpen.
    /// </summary>
    private static TAState StateOf(IEnumerable<TimedActivityUnit> units) =>
        units.FirstOrDefault(static unit => unit.state is TAState.Open or TAState.PreOpen)?.state
        ?? (units.Any(static unit => unit.state == TAState.NotOpen) ? TAState.NotOpen : TAState.Close);

    /// <summary>Some battles also start outside their scheduled times.</summary>
    private static bool IsUnscheduled(TimedActivityUnit unit) =>
        unit is { isLock: true, state: TAState.Open, data: { } row }
        && TimedActivities.StateAt(row, UtilTools.GetLocalTotleSecond()).State != TAState.Open;

    /// <summary>
    /// The news itself isn't used, as a change to one unit can add or remove a tab or move the
    /// selection.
    /// </summary>
    private void OnChanged((TimedActivityUnit?, bool) news)
    {
        if (ObjectManager.mRole is { } role)
            ShowAll(role);
    }

    private void ShowAll(CRoleObject role)
    {
        // One kind can have several units today, one for each time slot. Grouping them gives a
        // single tab, with all its times in the details.
        _groups = [.. role.Get<TimedActivities>().TimedActivitiesForToday
            .Where(static unit => unit.data?.PVP == 1 && RowOf(unit) != null)
            .GroupBy(static unit => unit.type)];
        Need("Root/Right").Active = _groups.Count > 0;
        Need("Nothing").Active = _groups.Count == 0;
        if (_groups.Count == 0)
            return;
        // Keeps the selection while its kind is still on today. Otherwise, and also when nothing
        // is selected, it takes the last group with an open unit, or else the first group. With
        // groups A, B and C of which A and B are open, B is chosen.
        if (!_groups.Exists(group => group.Key == _selected))
            _selected = (_groups.FindLast(static group => group.Any(static unit => unit.state == TAState.Open)) ?? _groups[0]).Key;
        _tabs.Show(_groups, (tab, group) =>
        {
            BindText(tab.Find("Text")!.GetComponent<Text>(), RowOf(group.First())!.ActivityTitle);
            tab.GetComponent<Button>()!.IsChosen = group.Key == _selected;
            BindButton(tab.GetComponent<Button>(), () =>
            {
                // The selection must change before the redraw, which reads it for the tab marks
                // and the details.
                _selected = group.Key;
                ShowAll(role);
            }, soundIndex: TabSound);
        });
        // The group is found for certain, because the selection was matched to an existing group
        // above.
        ShowDetailInfo(role, [.. _groups.Find(group => group.Key == _selected)!]);
    }

    /// <summary>
    /// Needs at least one unit, and units of one kind only, since the first one supplies the row
    /// and the title picture for all.
    /// </summary>
    private void ShowDetailInfo(CRoleObject role, List<TimedActivityUnit> units)
    {
        var row = RowOf(units[0])!;
        bool isAvailable = role.Get<DailyActivities>().ActivityIsOpen(row.ID), needsGuild = DailyActivities.LacksGuild(row);
        var state = StateOf(units);
        BindImage(Need<Image>("ActivityTitleImg"), ResourceDefine.ActivityNoticePath + units[0].data!.IconName);
        BindText("SimpleRule/Text", row.ActivitySimpleRule);
        BindText("MainBg/desc", row.ActivityRule);
        // A locked activity shows the level it needs. An unlocked one shows a line of start and
        // end for each slot, unless a unit is open outside its schedule: the slots would then
        // mislead, so the row's own text on opening times is used.
        Need<Text>("Time/Text").Content = isAvailable
            ? units.Exists(IsUnscheduled) ? TextManager.GetUIString(row.OpenTime)!
                : string.Join('\n', units.Select(static unit =>
                    $"{UtilTools.ConvertSecsToMinute(unit.data!.activityStart)}~{UtilTools.ConvertSecsToMinute(unit.data.activityEnd)}"))
            : UtilTools.FormatWith(TextManager.GetUIString("TimedActivitiesPanel_FuncNotOpen"), row.LimitLevel);
        // PreOpen counts as not open here, although StateOf lets it decide.
        BindText("State/Text",
            isAvailable && state == TAState.Open ? "TimedActivitiesPanel_ActivityState2" : "TimedActivitiesPanel_ActivityState1");
        // The lock comes first, so a locked activity never offers entry, even during its hours. An
        // empty reason means that the player may go. PreOpen and NotOpen both end in the last
        // case.
        var (buttonText, reason) = (isAvailable, state) switch
        {
            (false, _) => ("TimedActivitiesPanel_NotOpenBtn", "SystemPrompt_FuncLock"),
            (_, TAState.Open) => ("TimedActivitiesPanel_GoToBtn", ""),
            (_, TAState.Close) => ("TimedActivitiesPanel_EndBtn", "PrincessWishPanel_Ranlottery03"),
            _ => ("TimedActivitiesPanel_NotOpenBtn", "WorldBoss_NotOpen"),
        };
        BindText("GoBtn/Text", buttonText);
        // The reason is checked before the guild, so a player without a guild is asked to join one
        // only when the activity could be entered now.
        BindButton(Need<Button>("GoBtn"), () =>
        {
            if (reason.Length > 0)
                TimedActivitiesPanel.Explain(reason);
            else if (needsGuild)
                AskToJoinGuild();
            else
                Go(role, units);
        });
        // Either the awards or the tip text is visible, depending on whether the award list has
        // entries.
        var award = AwardManager.ConvertToList(row.Award);
        Need("GiftPreview").Active = award.Count > 0;
        Need("Tip").Active = award.Count == 0;
        AwardCells.Show(Need("Awards"), award);
        BindText("Tip/Text", row.ActivityDesc);
        Need("JoinGuildBtn").Active = needsGuild;
    }

    private void Go(CRoleObject role, List<TimedActivityUnit> units)
    {
        HideSelf();
        // The first unit may be a slot that has already ended, so an open one is preferred.
        role.Get<TimedActivities>().Go(units.Find(static unit => unit.state == TAState.Open) ?? units[0]);
    }

    /// <summary>
    /// Both answers close this panel, but only OK opens the guild list.
    /// </summary>
    private void AskToJoinGuild() =>
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TimedActivitiesPanel_Tip"), PromptType.Style.CANCEL_OK, _ =>
        {
            DailyActivities.OpenGuilds();
            HideSelf();
        }, funCancel: _ => HideSelf(), sureText: TextManager.GetUIString("ChatPanelTips_GuildList") ?? "", owner: this);
}
