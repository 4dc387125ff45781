namespace Orrin.Client.Ui;

/// <summary>
/// Requests that have to wait: for a dialogue or cutscene, which holds back all windows but a few; and for each other, where several
/// announcements come at once.
/// </summary>
public sealed partial class UIManager
{
    private static readonly Queue<PanelRequest> s_queueShowPanels = [];

    private static List<PanelRequest> s_waitForShowQue = [];

    /// <summary>The window that holds the others back.</summary>
    private static string s_curDelayPanel = "";

    /// <summary>A window is on its way.</summary>
    internal static bool IsOpening => s_loadingPanels.Count > 0;

    /// <summary>Whether a window loads, or has to wait for others.</summary>
    public static bool IsAwaited<T>() where T : PanelLogic =>
        s_loadingPanels.ContainsKey(typeof(T).Name)
        || s_waitForShowQue.Concat(s_queueShowPanels).Any(static request => request.Panel == typeof(T).Name);

    /// <summary>Keeps a request until the present delay window hides, or makes the requested window the delay window.</summary>
    private static bool HandleEnqueuePanel(PanelRequest request)
    {
        string panelName = request.Panel;
        if (s_curDelayPanel.Length == 0)
        {
            if (PanelTable.delayPopDic.ContainsKey(panelName))
                s_curDelayPanel = panelName;
            return false;
        }

        if (panelName == s_curDelayPanel
            || !PanelTable.delayPopDic.TryGetValue(s_curDelayPanel, out var allowed) || allowed.Contains(panelName))
            return false;
        s_waitForShowQue.Add(request);
        return true;
    }

    /// <summary>
    /// Repeats the requests that the window held back. One of them may bring the next delay window, which holds the rest.
    /// </summary>
    private static void HandleDequeuePanel(string panelName)
    {
        if (panelName.Length == 0 || panelName != s_curDelayPanel)
            return;
        s_curDelayPanel = "";
        var requests = s_waitForShowQue;
        s_waitForShowQue = [];
        foreach (var request in requests)
            request.Repeat();
    }

    /// <summary>Keeps the request when another window of the kind that shows one at a time is there or on its way.</summary>
    private static bool CheckQueue(PanelRequest request)
    {
        if (!IsQueueShowPanel(request.Panel) || !IsQueueShowing(request.Panel))
            return false;
        s_queueShowPanels.Enqueue(request);
        return true;
    }

    private static bool IsQueueShowing(string panelName) =>
        s_loadingPanels.Keys.Any(IsQueueShowPanel) || panelMap.Keys.Any(name => name != panelName && IsQueueShowPanel(name));

    private static void ShowNextQueued(string panelName)
    {
        if (IsQueueShowPanel(panelName) && s_queueShowPanels.TryDequeue(out var next))
            next.Repeat();
    }

    private static void ForgetWaiting()
    {
        s_curDelayPanel = "";
        s_waitForShowQue = [];
        s_queueShowPanels.Clear();
    }

    private sealed record PanelRequest(string Panel, bool IsShow, object?[] Params)
    {
        public void Repeat() => CreatePanel(Panel, IsShow, Params);
    }
}
