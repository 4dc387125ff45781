using Orrin.Client.Features;
using Orrin.Client.Quests;

namespace Orrin.Client.Ui;

/// <summary>The spinner, the loading window, the mount's window, and the remembered tabs of windows.</summary>
public sealed partial class UIManager
{
    private static readonly Dictionary<string, int> s_panelSelectTab = [];

    /// <summary>The waits for which the spinner was opened. It shows the text of the last one.</summary>
    private static readonly List<SpinnerWait> s_waits = [];

    private sealed record SpinnerWait(object Owner, string Content, int Seconds);

    /// <summary>The text and the time limit of the spinner; null if nothing waits.</summary>
    internal static (string Content, int Seconds)? CurrentWait => s_waits is [.., var last] ? (last.Content, last.Seconds) : null;

    /// <summary>Shows the spinner while the game waits for an answer.</summary>
    /// <param name="timeDown">The time limit in seconds; 0 for none.</param>
    /// <param name="owner">The object that waits. Pass it to <see cref="HideUILoadingPanel"/>, too. Callers without an owner share one
    /// wait.</param>
    public static void OpenUILoadingPanel(string content = "", int timeDown = 0, object? owner = null)
    {
        RemoveWait(owner ?? s_defaultOwner);
        s_waits.Add(new(owner ?? s_defaultOwner, content, timeDown));
        UpdateSpinner();
    }

    /// <summary>Ends a wait. The spinner stays while another owner waits.</summary>
    /// <param name="isUI">Whether to keep the joystick hidden.</param>
    /// <param name="owner">The owner with which the spinner was opened.</param>
    public static void HideUILoadingPanel(bool isUI = false, object? owner = null)
    {
        if (isUI)
            HoldJoystick(s_defaultOwner);
        RemoveWait(owner ?? s_defaultOwner);
        UpdateSpinner();
    }

    /// <summary>Ends the wait that the spinner shows, because its time is over.</summary>
    internal static void EndCurrentWait()
    {
        if (s_waits.Count > 0)
            s_waits.RemoveAt(s_waits.Count - 1);
        UpdateSpinner();
    }

    private static void RemoveWait(object owner) => s_waits.RemoveAll(wait => wait.Owner.Equals(owner));

    private static void UpdateSpinner()
    {
        if (s_waits.Count > 0)
        {
            CreateUrgentPanel(nameof(UILoadingPanel));
            return;
        }

        CancelRequests(nameof(UILoadingPanel));
        GetPanelScript<UILoadingPanel>()?.MineHide();
    }

    /// <summary>Shows or hides the loading window. Returns it, or null if it isn't loaded.</summary>
    public static LoadingPanel? ShowLoadingPanel(bool real)
    {
        if (!real)
        {
            CancelRequests(LoadingPanelName);
            GetPanelScript<LoadingPanel>()?.MineHide();
        }
        else if (!HasPanel<LoadingPanel>())
        {
            CreateUrgentPanel(LoadingPanelName);
        }

        return GetPanelScript<LoadingPanel>();
    }

    /// <summary>Opens the window of the player's mount. Without a mount, opens <see cref="FuncActivityMapPanel"/> instead.</summary>
    public static void PresentMountPanel(int param1, int param2)
    {
        if (ObjectManager.mRole is not { } role || !role.Get<Functions>().CheckFuncActivity(FuncType.Mount, true))
            return;
        if (Instance.Get<MountDataView>()!.GetActiveRemoteMount() == null)
            CreatePanel<FuncActivityMapPanel>(true, role.Get<Functions>().GetFATByFuncType(FuncType.Mount));
        else if (param2 != 0)
            CreatePanel<MountPanel>(true, param1, param2);
        else
            CreatePanel<MountPanel>(true, param1);
    }

    /// <summary>The tab that the player has chosen last in a window.</summary>
    public static int GetTabSelect(string panelName) => s_panelSelectTab.GetValueOrDefault(panelName, panelName == "PartnerPanel" ? 1 : 0);

    public static void SetTabSelect(string panelName, int index) => s_panelSelectTab[panelName] = index;

    public static bool CheckPanelShow(PanelLogic? panel) => panel != null && panel.Node.ActiveInTree;
}
