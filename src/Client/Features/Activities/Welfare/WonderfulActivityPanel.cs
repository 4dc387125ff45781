/*
 * Shows the permanent awards as pages within the welfare tab and decides which of their tabs have
 * a red dot. The activity list, award records, server red points and pay products each have a
 * callback here; those that affect dots all lead to ShowDots, which works out the dots again from
 * the role's current data.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Permanent awards, each with its own page.</summary>
[Page(typeof(WelfarePanel), WelfarePanel.ActivityTab.Welfare, "Welfare_Always", TabName = "Tab01")]
public sealed class WonderfulActivityPanel : Page
{
    protected override void OnInit()
    {
        Pages = new(this, Need("Middle"), Need("Tab"));
        Pages.UnavailableRequested.Add(this, static _ => ShowTipText("WelfareActivityNotOpen"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        welfare.GetActivityListCallBack.Add(this, ShowList);
        welfare.dynamicActivityRecordData.StateChangedCallBack.Add(this, ShowDots);
        role.Get<ServerRedPointManager>().RedPointChangeCallBack.Add(this, OnServerDot);
        role.Get<PayProducts>().Changed.Add(this, OnGifts);
        // Shows what is already known, without waiting for the first callback.
        ShowDots("");
    }

    private void OnServerDot(ServerRedPoint dot) => ShowDots("");

    private void OnGifts(PayProducts products) => Pages!.Refresh();

    private void ShowList(Welfare welfare)
    {
        Pages!.Refresh();
        ShowDots("");
    }

    /// <summary>
    /// Takes an award only to fit the callback for state changes. Callers without one pass an empty
    /// text, and the result is the same.
    /// </summary>
    private void ShowDots(string award)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var welfare = role.Get<Welfare>();
        // The sign-in dot comes from the server's own red point, not from the award records.
        Pages!.SetDot((int)Data.Protocol.MessageDefine.DynamicActType.Sign,
            role.Get<ServerRedPointManager>().GetRedPoint(ServerRedPointType.NEW_NOTIFY_MONTHSIGN));
        // Until the list has arrived there is no entry for this kind, and the loop does nothing. A
        // button state of 1 is the one that lights a dot.
        foreach (var info in welfare.welfareDic.GetValueOrDefault((int)BelongType.BELONG_TYPE_WanderFulActivity) ?? [])
            Pages!.SetDot(info.ID, welfare.dynamicActivityRecordData.GetBtnState(info.ID) == 1);
    }
}
