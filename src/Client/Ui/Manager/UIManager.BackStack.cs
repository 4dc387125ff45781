using Orrin.Client.Scene;

namespace Orrin.Client.Ui;

/// <summary>Remembers covered pages, which open again when the one above closes, and the window to open after a dungeon.</summary>
public sealed partial class UIManager
{
    private static readonly List<PanelStackInfo> s_pageStack = [];

    private static PanelStackInfo? s_snapshotPanel;

    /// <summary>True while pages are being hidden because another one opens above them.</summary>
    private static bool s_isCovering;

    /// <summary>True while a page that was kept hidden opens again, since the one above it has closed.</summary>
    internal static bool IsReopening { get; private set; }

    public sealed record PanelStackInfo(string panelName, object?[] showParams);

    /// <summary>The uppermost remembered window, or null.</summary>
    public static PanelStackInfo? PeekCachePanelStack() => s_pageStack.LastOrDefault();

    public static string PeekCachePanelStackStr() => PeekCachePanelStack()?.panelName ?? "";

    /// <summary>Forgets all covered pages, for example when the scene changes.</summary>
    public static void ClearCachePanelList() => s_pageStack.Clear();

    /// <summary>
    /// Remembers a window that opens when the player returns from a dungeon. Calls from inside a dungeon are ignored, unless forced.
    /// </summary>
    public static void ResetSnapShotPanel(string pn, object?[] args, bool force = false)
    {
        if (!string.IsNullOrEmpty(pn) && (force || IsOutsideDungeons))
            s_snapshotPanel = new(pn, args);
    }

    /// <summary>Opens the remembered window if the player has just returned from a dungeon.</summary>
    public static void ShowSnapshotPanel()
    {
        if (s_snapshotPanel is not { } snapshot || !IsOutsideDungeons || GameSceneManager.lastSceneId <= GameSceneManager.LastOpenScene)
            return;
        s_snapshotPanel = null;
        CreatePanel(snapshot.panelName, true, snapshot.showParams);
    }

    private static bool IsOutsideDungeons =>
        GameSceneManager.sceneID is >= 1 and <= GameSceneManager.LastOpenScene || GameSceneManager.bInNightCity();

    private static void PushCachePanelStack(string panelName, object?[] showParams)
    {
        if (GetNavigationMode(panelName) != PanelNavigationMode.NormalNavigation)
            return;
        if (PeekCachePanelStackStr() != panelName)
            s_pageStack.Add(new(panelName, showParams));
        if (GetShowMode(panelName) != PanelShowMode.DestroyOtherWindow)
            return;
        s_isCovering = true;
        foreach (var entry in s_pageStack.Where(entry => entry.panelName != panelName).ToArray())
        {
            PanelLogic? covered = GetPanelScript(entry.panelName);

            // Windows that are destroyed when they close forget which page was open, so it is remembered here.
            if (covered.OrNull() is FramePanel { bDestoryOnHide: true, Pages.OpenPaths: { Length: > 0 } paths })
                s_pageStack[s_pageStack.IndexOf(entry)] = entry with { showParams = [FramePanel.OpenPages(paths)] };
            HidePanel(covered);
        }
        s_isCovering = false;
    }

    private static void PopCachePanelStack(string panelName)
    {
        if (panelName.Length == 0 || PeekCachePanelStackStr() != panelName)
        {
            // Unless another page is covering the window, it was closed for good, and must not come back.
            if (!s_isCovering)
                s_pageStack.RemoveAll(entry => entry.panelName == panelName);
            return;
        }

        s_pageStack.RemoveAt(s_pageStack.Count - 1);
        if (PeekCachePanelStack() is not { } below)
            return;
        if (GetPanelScript(below.panelName) is { } panel && panel.IsShow())
        {
            // The window below was open all the time, so it only has to come to the front.
            if (panel.Layer == UILayer.Top)
                RaiseTopPanel(panel);
            return;
        }

        IsReopening = true;
        CreatePanel(below.panelName, true, below.showParams);
        IsReopening = false;
    }
}
