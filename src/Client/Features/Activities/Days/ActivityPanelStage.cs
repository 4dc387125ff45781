/*
 * Gives the sample role 65 activity points, progress in each daily activity and three point boxes,
 * then opens the activity window on them.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Activities;

/// <summary>A day with some activities done, and a box to open.</summary>
public sealed class ActivityPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleServer.Set(SampleRole.Enter(), ObjPropDefine.DailyActivityValue, 65);
        // The values follow the columns that DailyActivityRecordItem reads. Times done is row.ID %
        // 3, so activity 16 gets 1 and activity 15 gets 0.
        foreach (var row in TemplateManager.GetTemplateData<DailyActivityData>()!.GetAll())
            SampleServer.AddRow(DataViewRecordNameDefine.ActivityRecordName, row.ID, row.ID % 3, row.Times, 0,
                row.ActivityValue, row.LimitLv, 0);
        // With 65 points, the boxes at 20 and 60 are within reach and the one at 100 isn't.
        foreach (var (points, state) in ((int, int)[])[(20, 2), (60, 1), (100, 0)])
            SampleServer.AddRow(DataViewRecordNameDefine.ActivityDegreeRecordName, points, state);
        ActivityPanel.Show();
    }
}
