/*
 * Lights a red dot for a chest whose free draw is due. The parent node makes one child per chest
 * template, and a child checks its chest again when that chest's record changes or when its own
 * timer runs out.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Activities;

/// <summary>The red dots of the treasure chests, one for each.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 1)]
public sealed class SnatchRedPointTipper() : RPTTreeNode(Kind.SnatchRedPointTipper)
{
    protected override void OnInit(CRoleObject role)
    {
        foreach (var (index, treasure) in (TemplateManager.GetTemplateData<SnatchTresureData>()?.GetAll() ?? []).Index())
            AddChild(new SnatchItemRedPointTipper(treasure), index);
    }
}

/// <summary>A free draw from a chest is available.</summary>
public sealed class SnatchItemRedPointTipper(SnatchTresureTpl tpl) : RPTTreeNode
{
    private string Timer => $"SnatchRedPoint_{tpl.Type}";

    protected override void SetListeners(CRoleObject role) =>
        UpdateOn(role.Get<SnatchTreasures>().SnatchTreasureData.OnRecordCallBackDelegate, row => row.type == tpl.Type);

    protected override bool ShouldShow(CRoleObject role)
    {
        // The old timer goes first, since a changed record may have moved the time. With the next
        // free draw at 1000 and the clock at 940, a timer of 60 seconds is set, and the dot stays
        // off until ForceRefresh checks again.
        TimerManager.Destroy(Timer);
        if (tpl.DailyFreeTimes <= 0 || role.Get<SnatchTreasures>().SnatchTreasureData.GetValue(tpl.Type) is not { } row)
            return false;
        long secondsLeft = row.nextFreeTime - UtilTools.tick;
        if (secondsLeft > 0)
            TimerManager.AddDelayTimer(Timer, secondsLeft, _ => ForceRefresh());
        return secondsLeft <= 0;
    }
}
