namespace Orrin.Client.Ui;

/// <summary>
/// Requests that have to wait: for a dialogue or cutscene, which holds back all windows but a few; and for each other, where several
/// announcements come at once.
/// </summary>
public sealed partial class UIManager
{
    private static readonly Queue<PanelRequest> queueShowPanels = [];

    private static List<PanelRequest> waitForShowQue = [];

    /// <summary>The window that holds the others back.</summary>
    private static string curDelayPanel = "";

    /// <summary>A window is on its way.</summary>
    internal static bool IsOpening => loadingPanels.Count > 0;

    /// <summary>Whether a window loads, or has to wait for others.</summary>
    public static bool IsAwaited<T>() where T : PanelLogic =>
        loadingPanels.ContainsKey(typeof(T).Name)
        || waitForShowQue.Concat(queueShowPanels).Any(static request => request.Panel == typeof(T).Name);

    /// <summary>Keeps a request until the present delay window hides, or makes the requested window the delay window.</summary>
    private static bool HandleEnqueuePanel(PanelRequest request)
    {
        string panelName = request.Panel;
        if (curDelayPanel.Length == 0)
        {
            if (PanelTable.delayPopDic.ContainsKey(panelName))
                curDelayPanel = panelName;
            return false;
        }

        if (panelName == curDelayPanel
            || !PanelTable.delayPopDic.TryGetValue(curDelayPanel, out var allowed) || allowed.Contains(panelName))
            return false;
        waitForShowQue.Add(request);
        return true;
    }

    /// <summary>
    /// Repeats the requests that the window held back. One of them may bring the next delay window, which holds the rest.
    /// </summary>
    private static void HandleDequeuePanel(string panelName)
    {
        if (panelName.Length == 0 || panelName != curDelayPanel)
            return;
        curDelayPanel = "";
        var requests = waitForShowQue;
        waitForShowQue = [];
        foreach (var request in requests)
            request.Repeat();
    }

    /// <summary>Keeps the request when another window of the kind that shows one at a time is there or on its way.</summary>
    private static bool CheckQueue(PanelRequest request)
    {
        if (!IsQueueShowPanel(request.Panel) || !IsQueueShowing(request.Panel))
            return false;
        queueShowPanels.Enqueue(request);
        return true;
    }

    private static bool IsQueueShowing(string panelName) =>
        loadingPanels.Keys.Any(IsQueueShowPanel) || panelMap.Keys.Any(name => name != panelName && IsQueueShowPanel(name));

    private static void ShowNextQueued(string panelName)
    {
        if (IsQueueShowPanel(panelName) && queueShowPanels.TryDequeue(out var next))
            next.Repeat();
    }

    private static void ForgetWaiting()
    {
        curDelayPanel = "";
        waitForShowQue = [];
        queueShowPanels.Clear();
    }

    private sealed record PanelRequest(string Panel, bool IsShow, object?[] Params)
    {
        public void Repeat() => CreatePanel(Panel, IsShow, Params);
    }
}
