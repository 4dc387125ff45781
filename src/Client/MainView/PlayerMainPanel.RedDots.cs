using Orrin.Client.Reddot;
using Orrin.Client.Util;

namespace Orrin.Client.MainView;

// The red dots of the buttons around the world.
public partial class PlayerMainPanel
{
    private const int CumulatePayDot = 7;
    private const int CumulatePayActivity = 8;

    /// <summary>In the order in which the red dots are known to others.</summary>
    private static readonly string[] s_redDots =
    [
        "headbg/RedPoint", "Mail/RedPoint", "bag/RedPoint", "Mall/redPoint", "wonderfulBtn/redPoint", "FuncPreBtn/redPoint", "activity/redPoint",
        "cumulatecharge/redPoint",
    ];

    private RPTTreeNode? mainViewTipper;

    public void InitMainViewRedPoint()
    {
        mainViewTipper = RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.MainViewRedPointTipper);
        mainViewTipper?.SetPanelAction(UpdateMainViewRedPoints);
        mainViewTipper?.ForceRefreshAllChild();
        Role?.dynamicActivityRecordData.RegistStateChangedCallBack(BtnStateChangedCallBack);
        ShowCumulatePayDot();
    }

    public void UpdateMainViewRedPoints(int index, bool red) => Need(s_redDots[index]).Active = red;

    /// <summary>Hears of activities by texts that begin with their numbers.</summary>
    public void BtnStateChangedCallBack(params object?[] args)
    {
        if (args is [string activity, ..] && UtilTools.IntParse(activity.Split('_')[0]) == CumulatePayActivity)
            ShowCumulatePayDot();
    }

    public void ClearMainViewRedPoint() => mainViewTipper?.SetPanelAction(null);

    private void ShowCumulatePayDot() =>
        UpdateMainViewRedPoints(CumulatePayDot, Role?.dynamicActivityRecordData.GetBtnState(CumulatePayActivity) == 1);
}
