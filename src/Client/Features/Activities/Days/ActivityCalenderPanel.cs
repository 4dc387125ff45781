/*
 * Draws a row for each entry of the calendar table, and in it a cell for each activity with a
 * fixed time text or the start times from the timetable. The week is drawn on opening and again
 * when CorrectionTime is raised, so the mark for today follows the corrected clock. Copies of
 * nodes work on two levels: _days holds the rows, and CellsIn finds the cells that belong to a
 * row.
 */
namespace Orrin.Client.Features.Activities;

/// <summary>The calendar of the week. A click on the row of today or of daily activities opens the list of today's activities.</summary>
public sealed class ActivityCalenderPanel : PanelLogic
{
    /// <summary>
    /// .NET counts Sunday as 0, while the rows count from Monday as 1 to Sunday as 7.
    /// </summary>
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

    /// <summary>The rows start with Monday. A last row below Sunday has daily activities.</summary>
    private void ShowWeek(long now)
    {
        int today = UtilTools.GetLocalDataTime().DayOfWeek is var day && day == DayOfWeek.Sunday ? Sunday : (int)day;
        _days.Show(TemplateManager.GetTemplateData<ActivityCalendarData>()?.GetAll() ?? [], (node, row) =>
        {
            BindText(node.Find("TextNormal")!.GetComponent<Text>(), $"CampBattle_Week_{row.ID}");
            node.Find("selectCalendar")!.Active = row.ID == today;
            BindButton(node.Find("Press")!.GetComponent<Button>(), () =>
            {
                // The row below Sunday answers on any day, the others on their own day only.
                if (row.ID == today || row.ID > Sunday)
                    UIManager.CreatePanel<TimedActivitiesPanel>(true, 0);
            }, ButtonAniType.none);
            var container = node.Find("acContainer")!;
            // Ids without a template give null, which OfType leaves out.
            Activity[] activities =
                [.. row.Ids.Select(static id => TemplateManager.GetTemplateData<ActivityData>()?.Find(id)).OfType<Activity>()];
            CellsIn(container).Show(activities, (cell, activity) =>
            {
                BindText(cell.Find("acName")!.GetComponent<Text>(), activity.ActivityTitle);
                // The calendar's own text comes first. Otherwise the remainder turns the row's day
                // into the timetable's: 7 becomes 0 for Sunday, and 1 stays Monday.
                cell.Find("acTime")!.GetComponent<Text>()!.Content = activity.CalendarTime.Length > 0
                    ? activity.CalendarTime
                    : StartTimes(activity, row.ID % Sunday);
            });
        });
    }

    /// <summary>The start times of an activity on a day of the week, 0 for Sunday.</summary>
    private static string StartTimes(Activity activity, int day) =>
        string.Join(", ", (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.GetActivityUnits(day)?.Units ?? [])
            .Where(unit => unit.ActivityID == activity.ID)
            .OrderBy(static unit => unit.activityStart)
            .Select(static unit => UtilTools.ConvertSecsToMinute(unit.activityStart)));

    /// <summary>
    /// Cells by the container of their row, kept so that a redraw works on the same copies and
    /// doesn't start a second set in the container.
    /// </summary>
    private readonly Dictionary<Node, NodeCopies> _activityCells = [];

    private NodeCopies CellsIn(Node container)
    {
        if (!_activityCells.TryGetValue(container, out var copies))
            _activityCells.Add(container, copies = new(Need("acActivity"), container));
        return copies;
    }
}
