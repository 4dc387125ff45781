using Orrin.Client.Features.Activities;
using Orrin.Client.Reddot;

namespace Orrin.Client.MainView;

// The red dots of the buttons around the world.
public partial class PlayerMainPanel
{
    private const int CumulatePayDot = 7;
    private const int CumulatePayActivity = 8;

    /// <summary>In the order in which the red dots are known to others.</summary>
    [NodeName]
    private static readonly string[] s_redDots =
    [
        "headbg/RedPoint", "Mail/RedPoint", "bag/RedPoint", "Mall/redPoint", "wonderfulBtn/redPoint", "FuncPreBtn/redPoint", "activity/redPoint",
        "cumulatecharge/redPoint",
    ];

    /// <summary>Those in the drawer, in the order of the role's tipper.</summary>
    private static readonly string[] s_functionDots =
    [
        "1/skill/RedPoint", "1/partner/RedPoint", "1/character/redPoint", "1/mount/RedPoint", "2/CampBattleInfo/RedPoint", "1/mark/redPoint",
        "2/guild/redPoint", "1/melt/RedPoint", "2/CampInfo/redPoint", "2/fashion/redPoint", "2/auction/RedPoint", "2/AchievementPanel/redPoint",
        "2/shopping/redPoint",
    ];

    private RPTTreeNode? mainViewTipper;
    private RPTTreeNode? tipper;

    /// <summary>The red dots in the drawer of functions.</summary>
    public Node[] funcRedPoints => field ??= Array.ConvertAll(s_functionDots, dot => Need($"FunctionPanel/Mid/{dot}"));

    public void InitMainViewRedPoint()
    {
        mainViewTipper = RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.MainViewRedPointTipper);
        mainViewTipper?.SetPanelAction(UpdateMainViewRedPoints);
        mainViewTipper?.ForceRefreshAllChild();
        Role?.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack.Add(this, BtnStateChangedCallBack);
        ShowCumulatePayDot();
    }

    public void UpdateMainViewRedPoints(int index, bool red) => Need(s_redDots[index]).Active = red;

    /// <summary>Hears of activities by texts that begin with their numbers.</summary>
    public void BtnStateChangedCallBack(string activity)
    {
        if (UtilTools.IntParse(activity.Split('_')[0]) == CumulatePayActivity)
            ShowCumulatePayDot();
    }

    public void ClearMainViewRedPoint() => mainViewTipper?.SetPanelAction(null);

    private void ShowCumulatePayDot() =>
        UpdateMainViewRedPoints(CumulatePayDot, Role?.Get<Welfare>().dynamicActivityRecordData.GetBtnState(CumulatePayActivity) == 1);

    /// <summary>The dots in the drawer are followed from the moment when the player first opens it.</summary>
    private void InitRoleRedPoint()
    {
        tipper = RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.RoleRedPointTipper);
        tipper?.SetPanelAction((dot, red) => funcRedPoints[dot].Active = red);
        tipper?.ForceRefreshAllChild();
    }

    private void ForgetRoleRedPoint() => tipper?.SetPanelAction(null);
}
