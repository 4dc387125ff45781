namespace Orrin.Client.Ui;

/// <summary>
/// Requests to open a window that have to wait. Most windows wait during a dialogue, for example. Windows with the trait
/// <see cref="PanelTraits.Queues"/> open one after the other.
/// </summary>
public sealed partial class UIManager
{
    private static readonly List<PanelRequest> s_queueShowPanels = [];

    private static List<PanelRequest> s_waitForShowQue = [];

    /// <summary>The window that delays the others at the moment; empty for none.</summary>
    private static string s_curDelayPanel = "";

    /// <summary>Whether any window is loading.</summary>
    internal static bool IsLoading => s_loadingPanels.Count > 0;

    /// <summary>Whether a window is loading, or waits for others to close.</summary>
    public static bool IsPending<T>() where T : PanelLogic =>
        s_loadingPanels.ContainsKey(typeof(T).Name)
        || s_waitForShowQue.Concat(s_queueShowPanels).Any(static request => request.Panel == typeof(T).Name);

    /// <summary>Stores a request if a window delays it. Otherwise the requested window may begin to delay others here.</summary>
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
    /// Repeats the requests that this window has delayed. Another such window may already be open, or be opened by one of them. It then
    /// delays the rest.
    /// </summary>
    private static void HandleDequeuePanel(string panelName)
    {
        if (panelName.Length == 0 || panelName != s_curDelayPanel)
            return;
        s_curDelayPanel = PanelTable.delayPopDic.Keys.FirstOrDefault(
            name => name != panelName && (s_loadingPanels.ContainsKey(name) || GetPanelScript(name)?.IsShow() == true), "");
        var requests = s_waitForShowQue;
        s_waitForShowQue = [];
        foreach (var request in requests)
            request.Repeat();
    }

    /// <summary>Stores the request if a window with the trait <see cref="PanelTraits.Queues"/> has to close first.</summary>
    private static bool CheckQueue(PanelRequest request)
    {
        if (!IsQueueShowPanel(request.Panel) || !IsQueueShowing(request.Panel))
            return false;
        s_queueShowPanels.Add(request);
        return true;
    }

    private static bool IsQueueShowing(string panelName) =>
        s_loadingPanels.Keys.Any(IsQueueShowPanel) || panelMap.Keys.Any(name => name != panelName && IsQueueShowPanel(name));

    private static void ShowNextQueued(string panelName)
    {
        if (!IsQueueShowPanel(panelName) || s_queueShowPanels is not [var next, ..])
            return;
        s_queueShowPanels.RemoveAt(0);
        next.Repeat();
    }

    private static void ClearWaiting()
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
