using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The activities of the day, and their points.</summary>
public sealed partial class DailyActivities : RoleFeature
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

    /// <summary>Whether an activity is open to the role: with its function, or at its level.</summary>
    public bool ActivityIsOpen(int id)
    {
        if (TemplateManager.GetTemplateData<ActivityData>()?.Find(id) is not { } activity)
            return false;
        var functions = Role.Get<Functions>();
        var function = (FuncType)activity.FuncType;
        return functions.IsContainFuncType(function) ? functions.CheckFuncActivity(function, showTip: false) : Role.mLevel >= activity.LimitLevel;
    }
}
