/*
 * Shows the day's activity points on a slider, with a box for each record placed along it. Follow
 * listens to the box records and to the role's points, then draws both once so that the bar is
 * filled before the first change. The state of a box decides which icon is shown and so which
 * click is possible: a preview of the award or a request to open it.
 */
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The bar with the day's activity points, and the boxes that they unlock.</summary>
[Layout("ActivityListPage/ActivityDegree")]
public sealed class ActivityDegreeBar : SubPanelLogic
{
    private const int OpenSound = 122;

    private NodeCopies _boxes = null!;

    public void Follow(CRoleObject role)
    {
        role.Get<DailyActivities>().activityDegreeRecordData.ActivityDegreeChange.Add(this, ShowBoxes);
        role.Changes(ObjPropDefine.DailyActivityValue).Add(this, ShowPoints);
        ShowBoxes(role.Get<DailyActivities>().activityDegreeRecordData);
        ShowPoints(role);
    }

    protected override void OnInit() => _boxes = new(Need("ActivityDegreeItem"), Need("ActivityDegreeItemContainer"));

    private void ShowPoints(CGameObject role)
    {
        int points = role.IntOf(ObjPropDefine.DailyActivityValue, 0);
        BindText("curDegree", $"{points}");
        // A maximum of 0 or less gives an empty bar instead of a division by zero, and 120 points
        // of 100 stop at 1. The cast keeps 40 of 100 from becoming 0 in integer division.
        Need<Slider>("Slider").Value = GameConfigManager.GetIntVal("MaxValue") is > 0 and var max ? Math.Min(1, (float)points / max) : 0;
    }

    private void ShowBoxes(ActivityDegreeRecordData boxes)
    {
        // At least 1, so that an empty table or boxes at 0 don't cause a division by zero. With a
        // highest box of 100, the box for 40 is anchored at 0.4 of the width.
        float maxPoints = Math.Max(1, boxes.GetMaxValue());
        _boxes.Show([.. boxes.GetAllData().Values.OrderBy(static box => box.value)], (node, box) =>
        {
            node.Area!.SetAnchors(new(box.value / maxPoints, 0.5f), new(box.value / maxPoints, 0.5f));
            node.Find("degree")!.GetComponent<Text>()!.Content = $"{box.value}";
            node.Find("icon02")!.Active = box.state == 0;
            node.Find("icon")!.Active = box.state == 1;
            node.Find("icon01")!.Active = box.state == 2;
            BindButton(node.Find("icon02")!.GetComponent<Button>(), () => Preview(box));
            BindButton(node.Find("icon")!.GetComponent<Button>(), () => DailyActivities.OpenBox(box.value),
                coolTime: 0.5f, soundIndex: OpenSound);
        });
    }

    private static void Preview(ActivityDegreeRecordItem box)
    {
        if (DailyActivities.AwardOf(box) is { } award)
            TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.activity, addToHeadFlow: false);
    }
}
