using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Activities;

/// <summary>The treasures, a dot for each kind of them.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 1)]
public sealed class SnatchRedPointTipper() : RPTTreeNode(Kind.SnatchRedPointTipper)
{
    protected override void OnInit(CRoleObject role)
    {
        foreach (var (place, treasure) in (TemplateManager.GetTemplateData<SnatchTresureData>()?.GetAll() ?? []).Index())
            AddChild(new SnatchItemRedPointTipper(treasure), place);
    }
}

/// <summary>A treasure can be drawn for nothing now.</summary>
public sealed class SnatchItemRedPointTipper(SnatchTresureTpl tpl) : RPTTreeNode
{
    private string Timer => $"SnatchRedPoint_{tpl.Type}";

    protected override void SetListeners(CRoleObject role) =>
        Follow(role.Get<SnatchTreasures>().SnatchTreasureData.OnRecordCallBackDelegate, row => row.type == tpl.Type);

    protected override bool HasWork(CRoleObject role)
    {
        TimerManager.Destroy(Timer);
        if (tpl.DailyFreeTimes <= 0 || role.Get<SnatchTreasures>().SnatchTreasureData.GetValue(tpl.Type) is not { } row)
            return false;
        long left = row.nextFreeTime - UtilTools.tick;
        if (left > 0)
            TimerManager.AddDelayTimer(Timer, left, _ => ForceRefresh());
        return left <= 0;
    }
}
