/*
 * Hosts the tabs of limited-time events, which come from two sources: the welfare list and the
 * operator events. OnInit builds the tab group before OnRole subscribes to both sources. A new
 * list refreshes the tabs and then the dots, while a changed award state only recomputes the dots.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Limited-time events, in tabs.</summary>
[Page(typeof(WelfarePanel), WelfarePanel.ActivityTab.LimitTime, "Welfare_Limited", TabName = "Tab02", Order = 1)]
public sealed class LimitActivityPanel : Page
{
    protected internal override bool IsAvailable(CRoleObject role) =>
        MessageDefine.HaveLimitActivityInPanel() || role.Get<OpActivities>().OpActivityTabList.Count > 0;

    protected override void OnInit()
    {
        Pages = new(this, Need("Middle"), Need("Tab"));
        Pages.UnavailableRequested.Add(this, static _ => ShowTipText("WelfareActivityNotOpen"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Welfare>().GetActivityListCallBack.Add(this, _ => ShowActivityListCallBack());
        role.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack.Add(this, _ => ShowDots());
        role.Get<OpActivities>().opActivityTabCallBack.Add(this, _ => ShowActivityListCallBack());
        role.Get<OpActivities>().opActivityCompleteRecordData.Changed.Add(this, _ => ShowDots());
        ShowDots();
    }

    private void ShowActivityListCallBack()
    {
        Pages!.Refresh();
        ShowDots();
    }

    private void ShowDots()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var welfare = role.Get<Welfare>();
        // A missing list counts as empty. The dot of the wish event is left untouched here, as
        // GetBtnState is asked only about the others.
        foreach (var info in welfare.welfareDic.GetValueOrDefault((int)BelongType.BELONG_TYPE_LimitActivity) ?? [])
            if (info.ID != (int)Data.Protocol.MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_WISH)
                Pages!.SetDot(info.ID, welfare.dynamicActivityRecordData.GetBtnState(info.ID) == 1);
        var events = role.Get<OpActivities>();
        // The tab follows from the position in the sorted list and not from the event's id: the
        // third event gets First + 2.
        foreach (var (index, tab) in events.OpActivityTabList.Index())
            Pages!.SetDot(OpActivityPage.First + index, events.HasAward(tab.id));
    }
}
