/*
 * Shows one card for each scheduled activity of the chosen day. The panel keeps only the chosen
 * tab; the units and their states belong to TimedActivities, whose announcements trigger a redraw
 * through RefreshActivities. Choosing a tab takes the same path. Each redraw fills the cards again
 * from the current lists, including their texts, countdowns and button actions.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Engine.Platform;
using TimedActivityUnit = Orrin.Client.Features.Activities.TimedActivities.TimedActivityUnit;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// The scheduled activities of today or tomorrow, each on a card with its state and its awards. The cards of open ones lead there.
/// </summary>
public sealed class TimedActivitiesPanel : PanelLogic
{
    private NodeCopies _cards = null!;
    private TimedActivitiesPanelTab _selectTab;

    public enum TimedActivitiesPanelTab
    {
        Today = 0,
        Tomorrow = 1,
    }

    protected override void OnInit()
    {
        _cards = new(Need("TimedActivityItem"), Need("Mask/Contents/Scroll View/Viewport/Content"));
        BindButton(Need<Button>("Mask/CloseBtn"), HideSelf);
        BindToggle(Need<Toggle>("Mask/Contents/NeverNotify"), SaveNoticeSetting);
        BindButton(Need<Button>("TodayTab"), () => Choose(TimedActivitiesPanelTab.Today), soundIndex: TabSound);
        BindButton(Need<Button>("TomorrowTab"), () => Choose(TimedActivitiesPanelTab.Tomorrow), soundIndex: TabSound);
        Need<ScrollView>("Mask/Contents/Scroll View").Moved.Add(this, ShowHints);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // Modes 0 and 1 pick a tab and hide the "never notify" toggle. Another number opens
        // today's tab with the toggle. Without a number, both stay as they were.
        if (showParams is [int mode])
        {
            _selectTab = mode == 1 ? TimedActivitiesPanelTab.Tomorrow : TimedActivitiesPanelTab.Today;
            Need("Mask/Contents/NeverNotify").Active = mode is not (0 or 1);
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<TimedActivities>().RefreshTimedActivities.Add(this, RefreshActivities);
        Choose(_selectTab);
    }

    protected override void OnClose(bool forceClose)
    {
        // The award cells are handed back through AwardCells, which also supplied them in Show.
        foreach (var card in _cards.All)
            AwardCells.Recycle(card.Find("Rewards")!);
    }

    private static void SaveNoticeSetting(bool isOn)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        Preferences.Set("TimedActivityNotice" + role.Name, isOn ? 1 : 0);
        // The day of the year runs from 1 to 366, so 0 can't be mistaken for a day. Both keys
        // contain the role's name, which keeps the setting separate for each role.
        Preferences.Set("TimedActivityNoticeTime" + role.Name, isOn ? DateTime.Now.DayOfYear : 0);
    }

    private void Choose(TimedActivitiesPanelTab tab)
    {
        _selectTab = tab;
        Need<Button>("TodayTab").IsChosen = tab == TimedActivitiesPanelTab.Today;
        Need<Button>("TomorrowTab").IsChosen = tab == TimedActivitiesPanelTab.Tomorrow;
        RefreshActivities(default);
    }

    /// <summary>
    /// The news is ignored, since it names only one unit and the panel shows the whole day. That is
    /// why Choose can pass a default value.
    /// </summary>
    private void RefreshActivities((TimedActivityUnit?, bool) news)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var activities = role.Get<TimedActivities>();
        // TimedActivities updates the states of today's units only. Tomorrow's keep the initial
        // NotOpen and so show their start time.
        var units = _selectTab == TimedActivitiesPanelTab.Today
            ? activities.TimedActivitiesForToday
            : activities.TimedActivitiesForTomorrow;
        (TimedActivityUnit Unit, Activity Row)[] known = [.. from unit in units
            let row = TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type)
            where row != null
            select (unit, row)];
        Need("Nothing").Active = known.Length == 0;
        _cards.Show(known, (card, entry) => Show(card, entry.Unit, entry.Row, role.Get<DailyActivities>().ActivityIsOpen(entry.Row.ID)));
        ShowHints(default);
    }

    private void ShowHints(System.Numerics.Vector2 position) =>
        ScrollHints.Show(Need<ScrollView>("Mask/Contents/Scroll View"), Need("Mask/Left"), Need("Mask/Right"));

    private void Show(Node card, TimedActivityUnit unit, Activity row, bool isAvailable)
    {
        card.Find("Title")!.GetComponent<Text>()!.Content = unit.Title;
        card.Find("Icon")!.GetComponent<UISprite>()!.spriteName = row.Icon;
        AwardCells.Show(card.Find("Rewards")!, AwardManager.ConvertToList(row.Award));
        var state = card.Find("State")!.GetComponent<Text>()!;
        // A card can still have a countdown from the previous redraw, which would go on
        // overwriting the new text.
        CountDown.Stop(state);
        // Availability comes first, because a locked activity should name the required level
        // whatever its state. The countdown is computed from the clock, as leftTime dates from the
        // last update: a start at 72000 seconds, seen at 71400, gives 600. When it ends, the
        // forced update raises the event that redraws these cards.
        if (!isAvailable)
            BindTextFormat(state, "TimedActivitiesPanel_FuncNotOpen", row.LimitLevel);
        else if (unit.state == TAState.Open)
            BindText(state, "TimedActivitiesPanel_Open");
        else if (unit.state == TAState.PreOpen)
            CountDown.Start(state, unit.data!.activityStart - UtilTools.GetLocalTotleSecond(), static left =>
                UtilTools.FormatWith(TextManager.GetUIString("TimedActivitiesPanel_Begins"), UtilTools.ConvertSecsToHours(left)),
                static () => ObjectManager.mRole?.Get<TimedActivities>().ForceUpdateTimedActivities());
        else
            BindTextFormat(state, "TimedActivitiesPanel_NotOpen", UtilTools.ConvertSecsToMinute(unit.data!.activityStart));

        // The three conditions exclude each other and cover all four states, so exactly one button
        // is visible. An unavailable activity gets NotOpenBtn in any state.
        card.Find("GoToBtn")!.Active = isAvailable && unit.state == TAState.Open;
        card.Find("EndBtn")!.Active = isAvailable && unit.state == TAState.Close;
        card.Find("NotOpenBtn")!.Active = !isAvailable || unit.state is TAState.NotOpen or TAState.PreOpen;
        BindButton(card.Find("GoToBtn")!.GetComponent<Button>(), () =>
        {
            HideSelf();
            ObjectManager.mRole?.Get<TimedActivities>().Go(unit);
        });
        BindButton(card.Find("EndBtn")!.GetComponent<Button>(), static () => Explain("PrincessWishPanel_Ranlottery03"));
        BindButton(card.Find("NotOpenBtn")!.GetComponent<Button>(),
            () => Explain(isAvailable ? "WorldBoss_NotOpen" : "SystemPrompt_FuncLock"));
    }

    internal static void Explain(string reasonKey) => SystemPrompt.ShowMsgBox("SystemPrompt_UI00031", TextManager.GetUIString(reasonKey));
}
