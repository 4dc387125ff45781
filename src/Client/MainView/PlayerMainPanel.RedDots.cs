using Orrin.Client.Features.Activities;
using Orrin.Client.Reddot;

namespace Orrin.Client.MainView;

// The red dots on the buttons of the main window.
public partial class PlayerMainPanel
{
    private const int FunctionPreviewDot = 5;
    private const int CumulatePayDot = 7;
    private const int CumulatePayActivity = 8;

    /// <summary>By the index that UpdateMainViewRedPoints gets.</summary>
    [NodeName]
    private static readonly string[] s_redDots =
    [
        "headbg/RedPoint", "Mail/RedPoint", "bag/RedPoint", "Mall/redPoint", "wonderfulBtn/redPoint", "FuncPreBtn/redPoint",
        "activity/redPoint",
        "cumulatecharge/redPoint",
    ];

    /// <summary>The portrait has a dot if one of these is red. Number 0 is red if one of <see cref="s_functionDots"/> is.</summary>
    private static readonly int[] s_drawerDots = [0, 3, 4, 6];

    private readonly bool[] _areRed = new bool[s_redDots.Length];

    /// <summary>Further dots in the drawer, by their index below <see cref="RoleRedPointTipper"/>.</summary>
    private static readonly string[] s_functionDots =
    [
        "Yourself/skill/RedPoint", "Yourself/partner/RedPoint", "Yourself/character/redPoint", "Yourself/mount/RedPoint",
        "Ventures/CampBattleInfo/RedPoint", "Yourself/mark/redPoint", "People/guild/redPoint", "Yourself/melt/RedPoint",
        "People/CampInfo/redPoint", "Yourself/fashion/redPoint", "Trade/auction/RedPoint", "Yourself/AchievementPanel/redPoint",
        "Trade/shopping/redPoint", "Yourself/mysticalBook/redPoint",
    ];

    private static RPTTreeNode? FunctionDots =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.RoleRedPointTipper);

    public Node[] funcRedPoints => field ??= Array.ConvertAll(s_functionDots, dot => Need($"FunctionPanel/Mid/{dot}"));

    public void InitMainViewRedPoint()
    {
        RedPointTiperManager.mainViewTipper?.SetPanelAction(UpdateMainViewRedPoints);
        FunctionDots?.SetPanelAction((index, red) => funcRedPoints[index].Active = red);
        Role?.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack.Add(this, BtnStateChangedCallBack);
        ShowCumulatePayDot();
        var trials = Need("daily/RedPoint");
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.DailyRedPointTipper)?.SetMinePanelAction(
            red => trials.Active = red);
    }

    public void UpdateMainViewRedPoints(int index, bool red)
    {
        _areRed[index] = red;
        Need(s_redDots[index]).Active = red;
        UpdatePortraitDot();
    }

    /// <summary>The portrait opens the drawer, so most dots in the drawer show on it, too.</summary>
    private void UpdatePortraitDot() => Need(s_redDots[0]).Active =
        Array.Exists(s_drawerDots, dot => _areRed[dot]) || (_areRed[FunctionPreviewDot] && Need("FuncPreBtn").Active);

    /// <summary>Called with texts that begin with the number of an activity.</summary>
    public void BtnStateChangedCallBack(string activity)
    {
        if (UtilTools.IntParse(activity.Split('_')[0]) == CumulatePayActivity)
            ShowCumulatePayDot();
    }

    private static void ClearRedPoints()
    {
        RedPointTiperManager.mainViewTipper?.SetPanelAction(null);
        FunctionDots?.SetPanelAction(null);
    }

    private void ShowCumulatePayDot() =>
        UpdateMainViewRedPoints(CumulatePayDot, Role?.Get<Welfare>().dynamicActivityRecordData.GetBtnState(CumulatePayActivity) == 1);
}
