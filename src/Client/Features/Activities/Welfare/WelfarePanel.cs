/*
 * Hosts the welfare tabs and keeps them in step with the player's data. When a role is available,
 * it subscribes to both activity sources and then requests their lists, so each answer refreshes
 * the pages. The red-dot tree passes its changes to the tab buttons through a callback that lasts
 * until the window closes.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards window: permanent awards, limited-time events, and the first seven days.</summary>
public sealed class WelfarePanel : FramePanel
{
    private static RPTTreeNode? Dots =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.WelfareRedPointTipper);

    public enum ActivityTab
    {
        Welfare = 0,
        LimitTime = 1,
        SevenDay = 2,
    }

    /// <param name="activity">The page in the tab, by the event's kind.</param>
    public static void Show(ActivityTab tab, int activity = 0)
    {
        // 0 stands for no particular page, so it isn't passed on as one.
        if (activity == 0)
            Open<WelfarePanel>((int)tab);
        else
            Open<WelfarePanel>((int)tab, activity);
    }

    protected override void OnInit()
    {
        base.OnInit();
        Pages!.UnavailableRequested.Add(this, static _ => ShowTipText("WelfareActivityNotOpen"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Welfare>().GetActivityListCallBack.Add(this, OnList);
        role.Get<OpActivities>().opActivityTabCallBack.Add(this, _ => Pages!.Refresh());
        OpActivities.OnLogicQueryOpActivity();
        Dots?.SetPanelAction((tab, isRed) => Pages!.SetDot(tab, isRed));
        Welfare.OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);
    }

    /// <summary>
    /// The tree node isn't owned by the window, so the callback is removed here. Otherwise it would
    /// go on setting dots on a closed window.
    /// </summary>
    protected override void OnClose(bool forceClose) => Dots?.SetPanelAction(null);

    private void OnList(Welfare welfare) => Pages!.Refresh();
}
