/*
 * Connects the main view's activity buttons to the announcements of TimedActivities and Welfare.
 * Each announcement sets a button's visibility, texts and click action anew. The PvE button
 * appears only while its activity is open, whereas the PvP button also announces a coming one,
 * with a bubble that the player can close. OnFrame hides that bubble by its scale, independently
 * of whether the player has closed it.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Units;
using TimedActivityUnit = Orrin.Client.Features.Activities.TimedActivities.TimedActivityUnit;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// The buttons for scheduled activities: the current PvE activity, the current or next PvP activity, and the new-year event.
/// </summary>
public sealed class TimedActivityButtons : MainBlock
{
    /// <summary>
    /// A copy of the type and state last shown, not the announced unit itself: TimedActivities
    /// changes its units in place, so a kept reference would already have the new state when the
    /// two are compared.
    /// </summary>
    private TimedActivityUnit? _timedActivityUnitPVP;

    protected internal override void OnInit() =>
        BindButton(Need<Button>("PVPTimedActivity/Bubble/CloseBtn"), () => Need("PVPTimedActivity/Bubble").Active = false);

    protected internal override void OnReady(CRoleObject role)
    {
        var activities = role.Get<TimedActivities>();
        activities.RefreshTimedActivities.Add(this, news => StartRightActivity(news.Unit));
        activities.RefreshTimedActivitiesForPVP.Add(this, news => StartRightActivityPVP(news.Unit, news.IsToday));
        role.Get<Welfare>().ShowActivity.Add(this, news => ShowActivityBtn(news.Activity, news.IsOn));
        Need("TimedActivity").Active = Need("PVPTimedActivity").Active = Need("NewYearActivity").Active = false;
        // Has to follow the subscriptions, since it repeats announcements that may have been
        // raised before this block was listening. It also has to follow the hiding of the buttons,
        // or it would be undone.
        activities.AnnounceAgain();
    }

    /// <summary>Hides the bubble while a health bar or the exit button may need its place.</summary>
    protected override void OnFrame()
    {
        var bubble = Need("PVPTimedActivity/Bubble");
        // The scale is used instead of Active, which records whether the player has closed the
        // bubble. Once the place is free again, a closed bubble stays closed.
        float scale = UIManager.IsPlayerFighting || WayOut.IsOn || UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.HasBar == true
            ? 0
            : 1;
        // Setting the scale redraws the whole window, even if the value stays the same.
        if (bubble.LocalScale.X != scale)
            bubble.LocalScale = new(scale);
    }

    /// <summary>Shows or hides the button of the new-year event.</summary>
    public void ShowActivityBtn(int activity, bool isOn)
    {
        if (activity == (int)Data.Protocol.MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR)
            Need("NewYearActivity").Active = isOn;
    }

    /// <summary>
    /// Without a role the comparison with null is false, so the button stays hidden.
    /// </summary>
    private bool HasLevel(string level) => Role?.mLevel >= GameConfigManager.GetIntVal(level);

    private void StartRightActivity(TimedActivityUnit? unit)
    {
        Need("TimedActivity").Active = unit?.state == TAState.Open && HasLevel("TimedActivityOpenLevel");
        if (unit is null)
            return;
        if (unit.data != null)
            Need<UISprite>("TimedActivity/Image").spriteName = unit.data.IconName;
        Need<Text>("TimedActivity/Label/Name").Content = unit.Title;
        BindTextFormat(Need<Text>("TimedActivity/Label/Time"), "PlayerMainPanel_Opening", "");
        BindButton(Need<Button>("TimedActivity"), () => OnTimedActivityCallBack(unit));
    }

    private void StartRightActivityPVP(TimedActivityUnit? unit, bool isToday)
    {
        Need("PVPTimedActivity").Active = unit != null && HasLevel("TimedPVPActivityOpenLevel");
        if (unit is null)
            return;
        var time = Need<Text>("PVPTimedActivity/Bubble/Text02");
        string title = unit.Title;
        CountDown.Stop(time);
        switch (unit.state)
        {
            case TAState.Open:
                BindTextFormat(time, "PlayerMainPanel_Opening", title);
                // The bubble opens only on the change to Open. The announcements repeat at every
                // update, and without this check they would reopen a bubble that the player has
                // closed.
                if (_timedActivityUnitPVP?.state != TAState.Open)
                    Need("PVPTimedActivity/Bubble").Active = true;
                break;
            case TAState.PreOpen:
                CountDown.Start(time, unit.leftTime, left => UtilTools.FormatWith(
                    TextManager.GetString("TimedActivitiesPanel_PreOpen") ?? "", title, UtilTools.ConvertSecsToHours(left)),
                    () => Role?.Get<TimedActivities>().ForceUpdateTimedActivities());
                break;
            default:
                int now = UtilTools.GetLocalTotleSecond();
                // An activity that repeats every few minutes shows its next round instead of the
                // start in its row. With 30 minutes at second 37000 (10:16:40), minute 616 lies in
                // slot 20, so slot 21 starts at 21 * 30 * 60 = 37800, which is 10:30. Exactly at
                // 10:30 the result is 11:00.
                long? next = TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type) is { Every: > 0 and var minutes }
                    ? ((now / 60 / minutes) + 1) * minutes * 60
                    : null;
                // A repeating activity uses the wording for today even if the announced unit is
                // tomorrow's, because its next time is computed from the current clock.
                BindTextFormat(time, isToday || next is not null ? "TimedActivitiesPanel_NotOpenStr" : "TimedActivitiesPanel_NotOpenStrT",
                    title, UtilTools.ConvertSecsToMinute(next ?? unit.data?.activityStart ?? 0));
                break;
        }
        _timedActivityUnitPVP = new() { type = unit.type, state = unit.state };
        BindButton(Need<Button>("PVPTimedActivity"), () => OnTimedActivityCallBack(unit));
    }

    private void OnTimedActivityCallBack(TimedActivityUnit unit)
    {
        // Only the value 1 opens the push panel. Other PvP values pass on to the checks below,
        // although the announcements treat any value above 0 as PvP.
        if (unit.data?.PVP == 1)
            UIManager.CreatePanel<ActivityPushPanel>(true, unit.type);
        else if (unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK)
            Guild.GuildPanel.Show(Guild.GuildPanel.SubUIType.ActivityAndWelfare);
        else
            Role?.Get<TimedActivities>().Go(unit);
    }
}
