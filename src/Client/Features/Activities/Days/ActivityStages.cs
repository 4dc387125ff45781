/*
 * Opens the activity windows on sample data, with one stage for each window. Stages for windows
 * with scheduled activities derive from HoursStage, which enters the role, prepares the schedule
 * and then calls their Show. The others open their window directly, after entering a role and
 * setting its data where they do so. The data comes before the window, so that it is there for the
 * first drawing.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>A window with scheduled activities, on the current day.</summary>
public abstract class HoursStage : PanelStage
{
    /// <summary>
    /// Sealed, so that a derived stage can only choose its window and can't skip or reorder the
    /// preparation.
    /// </summary>
    protected sealed override void Open()
    {
        var role = SampleRole.Enter();

        // Windows leave out scheduled activities that have no row in ActivityData. Here they get the number of one that has.
        var activities = TemplateManager.GetTemplateData<ActivityData>()!;
        // Goes through days 0 to 6, and a day without units adds nothing. This has to come before
        // OnReady and the window, which are meant to meet the changed numbers.
        foreach (var unit in Enumerable.Range(0, 7)
            .SelectMany(day => TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day)?.Units ?? [])
            .Where(unit => activities.Find(unit.ActivityID) == null))
            unit.ActivityID = 26;
        role.Get<TimedActivities>().OnReady();
        UtilTools.CorrectionTime.Raise(UtilTools.tick);
        Show(role);
    }

    /// <summary>
    /// Called last, when the role has entered, the timed activities are ready and the time event
    /// has been raised.
    /// </summary>
    protected abstract void Show(CRoleObject role);
}

public sealed class TimedActivitiesPanelStage : HoursStage
{
    protected override void Show(CRoleObject role) => UIManager.CreatePanel<TimedActivitiesPanel>(true, 2);
}

public sealed class ActivityPushPanelStage : HoursStage
{
    protected override void Show(CRoleObject role) => UIManager.CreatePanel<ActivityPushPanel>();
}

public sealed class ActivityCalenderPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ActivityCalenderPanel>();
}

public sealed class ActivityIntroPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ActivityIntroPanel>();
}

/// <summary>The choice of a time in the evening.</summary>
public sealed class ActivityDestinePanelStage : PanelStage
{
    /// <summary>
    /// The times are seconds since midnight: 68400 is 19:00, 70200 is 19:30 and 75600 is 21:00,
    /// with a step of half an hour.
    /// </summary>
    protected override void Open() => UIManager.CreatePanel<ActivityDestinePanel>(static window => window.Ask(new()
    {
        orgTime = 70200, startTime = 68400, endTime = 75600, Step = 1800, tipContent = "When shall the feast begin?",
        actionSure = static time => SystemText.ShowMsgTips($"{time}"),
    }));
}

/// <summary>Missed activities of yesterday, with one of three claims used.</summary>
public sealed class ActivityReturnPanelStage : PanelStage
{
    protected override void Open()
    {
        var role = SampleRole.Enter();
        // Each bit stands for the redemption type of that number. The 1L matters: with an int, a
        // shift by 61 would wrap round to a shift by 29 and mark another type.
        SampleServer.Set(role, ObjPropDefine.PropRedemptionsFlags, (1L << 9) | (1L << 13) | (1L << 61));
        // This is the number of claims used, not of those left. The panel subtracts it from the
        // configured maximum.
        SampleServer.Set(role, ObjPropDefine.PropRedemptionsNum, 1);
        UIManager.CreatePanel<ActivityReturnPanel>();
    }
}

public sealed class OfflineHangUpPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<OfflineHangUpPanel>(
            static window => window.Show(15_000, "CapitalCopper:1850;Item2010001|5&Item1010001|8", 7265, 3600));
    }
}

public sealed class NewYearActivityPanelStage : PanelStage
{
    private const int NewYear = (int)DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR;

    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item8040004"), ("Amount", 7));
        // The answers are set up before the window is created, so a request that it sends while
        // opening gets its reply. The dates run from the start of 2020 to 31 January of next year,
        // so the activity is running on whatever day the stage is opened.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_INFO,
            static _ => SampleServer.Send(
                CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustom.SC_DYNAMIC_ACT_INFO,
                NewYear, 0, 1, 0, 1, new WideStr("Event_NewYear"), new WideStr(""), 2020, 1, 1, 0, 0,
                DateTime.Now.Year + 1, 1, 31, 23, 59, new WideStr("")));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_SUB_INFO,
            static _ => SampleServer.Send(
                CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, NewYear, 0));
        // The list is sent without a request, ahead of the window, so the activity is announced
        // before anything asks for its details.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustom.SC_DYNAMIC_ACT_LIST, 1, NewYear,
            new WideStr("Event_NewYear"), 0, 0, 1);
        UIManager.CreatePanel<NewYearActivityPanel>();
    }
}
