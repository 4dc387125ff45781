using Orrin.Client.Features;
using Orrin.Client.Quests;

namespace Orrin.Client.Ui;

/// <summary>The spinner, the loading window, the mount's window, and the remembered tabs of windows.</summary>
public sealed partial class UIManager
{
    private static readonly Dictionary<string, int> s_panelSelectTab = [];

    /// <summary>Everybody who has opened the spinner. It shows the text of the last one.</summary>
    private static readonly List<Waiter> s_waiters = [];

    private sealed record Waiter(object Owner, string Content, int Seconds);

    /// <summary>The text and the time limit of the spinner; null when nobody waits any more.</summary>
    internal static (string Content, int Seconds)? CurrentWait => s_waiters is [.., var newest] ? (newest.Content, newest.Seconds) : null;

    /// <summary>Shows the spinner while the game waits for an answer.</summary>
    /// <param name="timeDown">The spinner disappears after this many seconds; 0 for no limit.</param>
    /// <param name="owner">Who waits. Each owner has to end his own wait with <see cref="HideUILoadingPanel"/>. Callers that name none
    /// share one.</param>
    public static void OpenUILoadingPanel(string content = "", int timeDown = 0, object? owner = null)
    {
        Forget(owner ?? s_anybody);
        s_waiters.Add(new(owner ?? s_anybody, content, timeDown));
        ShowWait();
    }

    /// <summary>Ends a wait. The spinner stays while another owner waits.</summary>
    /// <param name="isUI">Whether the joystick stays hidden.</param>
    /// <param name="owner">The owner with which the spinner was opened.</param>
    public static void HideUILoadingPanel(bool isUI = false, object? owner = null)
    {
        if (isUI)
            HoldJoystick(s_anybody);
        Forget(owner ?? s_anybody);
        ShowWait();
    }

    /// <summary>Ends the wait that the spinner shows, because its time is over.</summary>
    internal static void EndCurrentWait()
    {
        if (s_waiters.Count > 0)
            s_waiters.RemoveAt(s_waiters.Count - 1);
        ShowWait();
    }

    private static void Forget(object owner) => s_waiters.RemoveAll(waiter => waiter.Owner.Equals(owner));

    private static void ShowWait()
    {
        if (s_waiters.Count > 0)
        {
            CreateUrgentPanel(nameof(UILoadingPanel));
            return;
        }

        CancelRequests(nameof(UILoadingPanel));
        GetPanelScript<UILoadingPanel>()?.MineHide();
    }

    /// <summary>Shows or hides the loading window of a scene change. Returns it, or null while it is loading itself.</summary>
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

    /// <summary>Opens the window of the player's mount. Without a mount, opens the one that tells how to get one.</summary>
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

    /// <summary>The tab that was open when the player left a window.</summary>
    public static int GetTabSelect(string panelName) => s_panelSelectTab.GetValueOrDefault(panelName, panelName == "PartnerPanel" ? 1 : 0);

    public static void SetTabSelect(string panelName, int index) => s_panelSelectTab[panelName] = index;

    public static bool CheckPanelShow(PanelLogic? panel) => panel != null && panel.Node.ActiveInTree;
}
