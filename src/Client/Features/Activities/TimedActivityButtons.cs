/*
 * Drives two buttons of the main view, one for PVP activities and one for the others, from the
 * news of TimedActivities. OnReady subscribes to both kinds of news and hides both buttons before
 * it calls Tell, and Show then sets one button's visibility, text and press.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;
using TimedActivityUnit = Orrin.Client.Features.Activities.TimedActivities.TimedActivityUnit;

namespace Orrin.Client.Features.Activities;

/// <summary>Shows which of the activities with fixed hours goes on now, or is about to begin. A press leads there.</summary>
internal sealed class TimedActivityButtons : MainBlock
{
    protected internal override void OnReady(CRoleObject role)
    {
        var activities = role.Get<TimedActivities>();
        activities.RefreshTimedActivities.Add(this, news => Show("TimedActivity", news.Unit, news.IsToday));
        activities.RefreshTimedActivitiesForPVP.Add(this, news => Show("PVPTimedActivity", news.Unit, news.IsToday));
        Need("TimedActivity").Active = Need("PVPTimedActivity").Active = false;
        activities.Tell();
    }

    private void Show([NodeName(typeof(Button))] string button, TimedActivityUnit unit, bool isToday)
    {
        // The "or" belongs to the pattern, so isToday is needed for both states.
        Need(button).Active = isToday && unit.state is TAState.Open or TAState.PreOpen;
        var activity = TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type);
        Need<Text>($"{button}/Time").Content = unit.state == TAState.Open
            ? TextManager.GetUIString(activity?.ActivityTitle) ?? ""
            : UtilTools.FormatWith(TextManager.GetUIString("TimedActivitiesPanel_PreOpen"), TextManager.GetUIString(activity?.ActivityTitle), unit.data == null ? "" : UtilTools.HandleTime(unit.data.activityStart, false));
        // The unit's own action comes first; without one, the press goes to DailyActivities with
        // the row found above.
        BindButton(Need<Button>(button), unit.Onclick ?? (() => ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity)));
    }
}
