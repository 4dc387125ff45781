using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The daily activities and their points.</summary>
public sealed partial class DailyActivities : RoleFeature
{
    private const int BoxMessage = 1;
    private const int MentoringActivity = 15;

    public readonly DailyActivityRecordData activityRecordData = new();
    public readonly ActivityDegreeRecordData activityDegreeRecordData = new();

    /// <summary>How often the player has worshipped today.</summary>
    public int mWorshipNum => Role.IntOf(ObjPropDefine.PropWorshipTimes, 0);

    public override void OnEnter()
    {
        Mirror(activityRecordData);
        Mirror(activityDegreeRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_DAILY_ACTIVITY, OnBoxOpened);
    }

    /// <summary>Whether an activity is unlocked, by its function or else by its level.</summary>
    public bool ActivityIsOpen(int id)
    {
        if (TemplateManager.GetTemplateData<ActivityData>()?.Find(id) is not { } activity)
            return false;
        var functions = Role.Get<Functions>();
        var function = (FuncType)activity.FuncType;
        return functions.IsContainFuncType(function)
            ? functions.CheckFuncActivity(function, showTip: false)
            : Role.mLevel >= activity.LimitLevel;
    }

    /// <summary>The title key and the award of an activity. Those of the mentoring activity differ for masters and apprentices.</summary>
    public static (string Title, string Award) TitleOf(Activity activity)
    {
        const int Master = 2;
        return activity.ID == MentoringActivity
            && GameConfigManager.GetStrVal(ObjectManager.mRole?.MasterAprtc == Master ? "MasterActivity" : "ApprenticeActivity").Split(',')
                is [var title, _, _, var award, ..]
            ? (title, award)
            : (activity.ActivityTitle, activity.Award);
    }

    /// <summary>Opens the box that needs this many activity points.</summary>
    public static void OpenBox(int points) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, BoxMessage, points);

    /// <summary>The content of a box.</summary>
    public static List<PackDataViewBaseItem>? AwardOf(ActivityDegreeRecordItem box) =>
        box.activityDegree is { } row && TemplateManager.GetTemplateData<AwardData>()?.GetTemplate(row.Award) is { } award
            ? [.. AwardManager.SetPercentToList(award, 1)]
            : null;

    private void OnBoxOpened(MessageValues message)
    {
        if (message.Int() == BoxMessage && message.Int() is var points && activityDegreeRecordData.HasKey(points)
            && AwardOf(activityDegreeRecordData.GetValue(points)) is { } award)
            TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.activity);
    }
}
