using Orrin.Client.Scene;

namespace Orrin.Client.Ui;

/// <summary>The way back through the pages of the game, and the window that opens after an instance.</summary>
public sealed partial class UIManager
{
    private static readonly List<PanelStackInfo> s_cachePanelStack = [];

    private static PanelStackInfo? s_snapshotPanel;

    /// <summary>Pages are hidden because another one opens above them.</summary>
    private static bool s_isCovering;

    /// <summary>The way back opens a page again.</summary>
    internal static bool IsReturning { get; private set; }

    public sealed record PanelStackInfo(string panelName, object?[] showParams);

    /// <summary>The window on top of the way back, or null.</summary>
    public static PanelStackInfo? PeekCachePanelStack() => s_cachePanelStack.LastOrDefault();

    public static string PeekCachePanelStackStr() => PeekCachePanelStack()?.panelName ?? "";

    /// <summary>Forgets the way back, for example when the scene changes.</summary>
    public static void ClearCachePanelList() => s_cachePanelStack.Clear();

    /// <summary>
    /// Has a window opened once the player is back from an instance. Only windows asked for outside one count, unless forced.
    /// </summary>
    public static void ResetSnapShotPanel(string pn, object?[] args, bool force = false)
    {
        if (!string.IsNullOrEmpty(pn) && (force || IsOutside(GameSceneManager.sceneID)))
            s_snapshotPanel = new(pn, args);
    }

    /// <summary>Opens the remembered window when the player has just come out of an instance.</summary>
    public static void ShowSnapshotPanel()
    {
        if (s_snapshotPanel is not { } snapshot || !IsOutside(GameSceneManager.sceneID) || GameSceneManager.lastSceneId <= 500)
            return;
        s_snapshotPanel = null;
        CreatePanel(snapshot.panelName, true, snapshot.showParams);
    }

    private static bool IsOutside(int sceneId) => sceneId is >= 1 and <= 499;

    private static void PushCachePanelStack(string panelName, object?[] showParams)
    {
        if (GetNavigationMode(panelName) != PanelNavigationMode.NormalNavigation)
            return;
        if (PeekCachePanelStackStr() != panelName)
            s_cachePanelStack.Add(new(panelName, showParams));
        if (GetShowMode(panelName) != PanelShowMode.DestroyOtherWindow)
            return;
        s_isCovering = true;
        foreach (var entry in s_cachePanelStack.Where(entry => entry.panelName != panelName).ToArray())
        {
            PanelLogic? covered = GetPanelScript(entry.panelName);

            // What is made anew has forgotten where the player was.
            if (covered.OrNull() is FramePanel { bDestoryOnHide: true, Pages.Ways: { Length: > 0 } ways })
                s_cachePanelStack[s_cachePanelStack.IndexOf(entry)] = entry with { showParams = [FramePanel.To(ways)] };
            HidePanel(covered);
        }
        s_isCovering = false;
    }

    private static void PopCachePanelStack(string panelName)
    {
        if (panelName.Length == 0 || PeekCachePanelStackStr() != panelName)
        {
            // Closed by somebody who doesn't want it back.
            if (!s_isCovering)
                s_cachePanelStack.RemoveAll(entry => entry.panelName == panelName);
            return;
        }

        s_cachePanelStack.RemoveAt(s_cachePanelStack.Count - 1);
        if (PeekCachePanelStack() is not { } below)
            return;
        if (GetPanelScript(below.panelName) is { } panel && panel.IsShow())
        {
            // It has shown all the time, and stays as the player has left it.
            if (panel.Layer == UILayer.Top)
                RaiseTopPanel(panel);
            return;
        }

        IsReturning = true;
        CreatePanel(below.panelName, true, below.showParams);
        IsReturning = false;
    }
}
