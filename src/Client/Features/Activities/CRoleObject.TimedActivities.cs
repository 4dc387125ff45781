namespace Orrin.Client.Role;

/// <summary>The activities of the day.</summary>
public partial class CRoleObject
{
    public enum TAState
    {
        NotOpen = 0,
        PreOpen = 1,
        Open = 2,
        Close = 3,
    }

    /// <summary>Changes an activity of today against the calendar.</summary>
    public void ForceUpdateTimedActivity(
        ActivityKind type, long leftTime, TAState state, Action? timerEnd = null, Action? onClick = null, long startTime = 0, long endTime = 0) =>
        Unbuilt.Here();

    private void InitTimedActivities() => Unbuilt.Here();

    private void ClearTimedActivities() => Unbuilt.Here();
}
