using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Growth;
using Orrin.Client.Quests;

namespace Orrin.Client.Ui;

/// <summary>The windows that bridge a wait, the mount's window, and remembered tabs.</summary>
public sealed partial class UIManager
{
    private static readonly Dictionary<string, int> panelSelectTab = [];

    /// <summary>The spinner, once it has shown.</summary>
    private static UILoadingPanel? uiLoadingPanel;

    /// <summary>Shows the spinner while the game waits for an answer.</summary>
    /// <param name="timeDown">After so many seconds it goes by itself; 0 waits.</param>
    public static void OpenUILoadingPanel(string content = "", int timeDown = 0)
    {
        if (uiLoadingPanel == null)
        {
            CreatePanel<UILoadingPanel>(true, content, timeDown);
            CallPanelFunc<UILoadingPanel>(SetUILoadingPanel);
            return;
        }

        SetJoyStickState(false);
        uiLoadingPanel.Open(content, timeDown);
    }

    /// <summary>Hides the spinner, or keeps it from coming. <paramref name="isUI"/> leaves the joystick hidden.</summary>
    public static void HideUILoadingPanel(bool isUI = false)
    {
        DropRequests(nameof(UILoadingPanel));
        if (uiLoadingPanel == null)
            return;
        if (!isUI)
            SetJoyStickState(true);
        uiLoadingPanel.MineHide();
    }

    /// <summary>Shows or hides the window of a scene change; null while it is on its way.</summary>
    public static LoadingPanel? ShowLoadingPanel(bool real)
    {
        if (GetPanelScript<LoadingPanel>() is { } panel)
        {
            if (real)
            {
                panel.Open();
                return panel;
            }

            panel.MineHide();
            SetJoyStickState(true);
        }
        else if (real)
        {
            CreatePanel<LoadingPanel>();
        }
        else
        {
            DropRequests(LoadingPanelName);
        }

        return GetPanelScript<LoadingPanel>();
    }

    /// <summary>Opens the window of the player's mount, or the one that tells how to get a mount.</summary>
    public static void PresentMountPanel(int param1, int param2)
    {
        if (ObjectManager.mRole is not { } role || !role.Get<Functions>().CheckFuncActivity(FuncType.Mount, true))
            return;
        if (Instance.Get<MountDataView>()!.GetActiveRemoteMount() == null)
            CreatePanel("FuncActivityMapPanel", true, role.Get<Functions>().GetFATByFuncType(FuncType.Mount));
        else if (param2 != 0)
            CreatePanel("MountPanel", true, param1, param2);
        else
            CreatePanel("MountPanel", true, param1);
    }

    /// <summary>The tab on which the player left a window.</summary>
    public static int GetTabSelect(string panelName) => panelSelectTab.GetValueOrDefault(panelName, panelName == "PartnerPanel" ? 1 : 0);

    public static void SetTabSelect(string panelName, int index) => panelSelectTab[panelName] = index;

    public static bool CheckPanelShow(PanelLogic? panel) => panel != null && panel.Node.ActiveInTree;

    private static void SetUILoadingPanel(PanelLogic pView, object?[] args) => uiLoadingPanel = pView as UILoadingPanel;

    private static void RefreshFashionLayer()
    {
        if (GetPanelScript<FashionPanel>() is { Node.ActiveInTree: true } fashion)
            fashion.ResetMask();
    }
}
