using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The activities of the day, and their points.</summary>
public sealed class DailyActivities : RoleFeature
{
    public readonly DailyActivityRecordData activityRecordData = new();
    public readonly ActivityDegreeRecordData activityDegreeRecordData = new();

    /// <summary>How often the player has worshipped today.</summary>
    public int mWorshipNum => Role.IntOf(ObjPropDefine.PropWorshipTimes, 0);

    public override void OnEnter()
    {
        Mirror(activityRecordData);
        Mirror(activityDegreeRecordData);
    }

    public override void OnReady() => InitTimedActivities();

    public override void OnLeave() => ClearTimedActivities();

    /// <summary>Changes an activity of today against the calendar.</summary>
    public void ForceUpdateTimedActivity(
        ActivityKind type, long leftTime, TAState state, Action? timerEnd = null, Action? onClick = null, long startTime = 0, long endTime = 0) =>
        Unbuilt.Here();

    private void InitTimedActivities() => Unbuilt.Here();

    private void ClearTimedActivities() => Unbuilt.Here();

    /// <summary>Goes to an activity or opens its window.</summary>
    public void OnClickActivity(Activity? activity) => Unbuilt.Here();
}
