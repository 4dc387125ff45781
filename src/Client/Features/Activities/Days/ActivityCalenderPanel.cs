namespace Orrin.Client.Features.Activities;

/// <summary>What the week has at fixed hours. Today's row leads to its cards.</summary>
public sealed class ActivityCalenderPanel : PanelLogic
{
    private const int Sunday = 7;

    private NodeCopies _days = null!;

    protected override void OnInit()
    {
        _days = new(Need("Week"), Need("prefabContainer"));
        BindButton("ClosedBtn", HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        ShowWeek(0);
        UtilTools.CorrectionTime.Add(this, ShowWeek);
    }

    /// <summary>The rows begin with Monday; below Sunday stands what each day has.</summary>
    private void ShowWeek(long now)
    {
        int today = UtilTools.GetLocalDataTime().DayOfWeek is var day && day == DayOfWeek.Sunday ? Sunday : (int)day;
        _days.Show(TemplateManager.GetTemplateData<ActivityCalendarData>()?.GetAll() ?? [], (node, row) =>
        {
            BindText(node.Find("TextNormal")!.GetComponent<Text>(), $"CampBattle_Week_{row.ID}");
            node.Find("selectCalendar")!.Active = row.ID == today;
            BindButton(node.Find("Press")!.GetComponent<Button>(), () =>
            {
                if (row.ID == today || row.ID > Sunday)
                    UIManager.CreatePanel<TimedActivitiesPanel>(true, 0);
            }, ButtonAniType.none);
            var place = node.Find("acContainer")!;
            Activity[] activities =
                [.. row.Ids.Select(static id => TemplateManager.GetTemplateData<ActivityData>()?.Find(id)).OfType<Activity>()];
            CopiesIn(place).Show(activities, (cell, activity) =>
            {
                BindText(cell.Find("acName")!.GetComponent<Text>(), activity.ActivityTitle);
                cell.Find("acTime")!.GetComponent<Text>()!.Content = activity.CalendarTime.Length > 0
                    ? activity.CalendarTime
                    : HoursOf(activity, row.ID % Sunday);
            });
        });
    }

    /// <summary>When it begins on a day of the week, 0 for Sunday.</summary>
    private static string HoursOf(Activity activity, int day) =>
        string.Join(", ", (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.GetActivityUnits(day)?.Units ?? [])
            .Where(unit => unit.ActivityID == activity.ID)
            .OrderBy(static unit => unit.activityStart)
            .Select(static unit => UtilTools.ConvertSecsToMinute(unit.activityStart)));

    private readonly Dictionary<Node, NodeCopies> _activities = [];

    private NodeCopies CopiesIn(Node place)
    {
        if (!_activities.TryGetValue(place, out var copies))
            _activities.Add(place, copies = new(Need("acActivity"), place));
        return copies;
    }
}
