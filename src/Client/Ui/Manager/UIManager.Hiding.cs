using Orrin.Client.MainView;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

public sealed partial class UIManager
{
    /// <summary>The maximum of windows that <see cref="PanelLogic.Hide"/> keeps. If there are more, the first one is destroyed.</summary>
    private const int MaxKeptWindows = 5;

    private static readonly GameKey s_close = new("Close", "closes what lies on top", Key.Escape);
    private static readonly GameKey s_confirm = new("Confirm", "confirms", Key.Enter, Key.PadEnter);
    private static readonly GameKey s_yes = new("Yes", "accepts what is offered beside the world", Key.Y);

    /// <summary>
    /// If Escape, Enter or the key "Yes" is pressed again within this time, the player may still mean the window that the first press
    /// closed.
    /// </summary>
    private const double RepeatSeconds = 1;

    private static readonly List<PanelLogic> s_keptWindows = [];
    private static double s_lastKeyTime = double.NegativeInfinity;

    /// <summary>The windows of the top layer, the uppermost last.</summary>
    internal static readonly List<PanelLogic> topPanels = [];

    /// <summary>Whether the player has just pressed Escape, Enter or the key "Yes", and may do so again.</summary>
    internal static bool WasAnswerKeyJustPressed => World.Current.Clock.RealTime < s_lastKeyTime + RepeatSeconds;

    /// <summary>Closes an open window and opens the one that it covered, if any.</summary>
    public static void HidePanel(PanelLogic? panelScript)
    {
        if (panelScript == null || !panelScript.IsShow())
            return;
        string name = panelScript.panelName;
        HandleDequeuePanel(name);
        if (GetPanelScript(name) == panelScript && panelScript.IsShow())
            HideOrDestroy(panelScript);
        HideCoveredPages();
        ShowNextQueued(name);
    }

    /// <summary>Closes a window by its name. If it is still loading, it won't open.</summary>
    public static void HidePanel(string panelName)
    {
        CancelRequests(panelName);
        HidePanel(GetPanelScript(panelName));
    }

    /// <inheritdoc cref="HidePanel(string)"/>
    public static void HidePanel<T>() where T : PanelLogic => HidePanel(typeof(T).Name);

    public static void HidePanelIns(Node? panelObj)
    {
        if (panelObj != null)
            panelObj.Active = false;
    }

    public static void ShowPanelIns(Node? panelObj)
    {
        if (panelObj != null)
            panelObj.Active = true;
    }

    internal static void PushHideNoDestroyPanel(PanelLogic panel)
    {
        if (s_keptWindows.Contains(panel))
            return;
        s_keptWindows.Add(panel);
        if (s_keptWindows.Count > MaxKeptWindows)
            DestroyHidden(s_keptWindows[0]);
    }

    internal static void PullHideNoDestroyPanel(PanelLogic panel) => s_keptWindows.Remove(panel);

    /// <summary>Moves a window to the front of its layer. Only the bar with the player's money stays above it.</summary>
    internal static void RaiseTopPanel(PanelLogic panel)
    {
        if (panel.panelName == MoneyTitlePanelName)
            return;
        topPanels.Remove(panel);
        int money = topPanels.FindIndex(top => top.panelName == MoneyTitlePanelName);
        topPanels.Insert(money < 0 ? topPanels.Count : money, panel);
        UpdateTopUILayer();
    }

    /// <summary>The distance of a window from the bottom of the top layer, in the drawing order.</summary>
    internal static int GetTopPanelIndex(PanelLogic panel) => 2 * Math.Max(0, topPanels.IndexOf(panel));

    private static void UpdateTopUILayer()
    {
        foreach (var panel in topPanels)
            panel.UpdateUIFlag();
    }

    private static void HideOrDestroy(PanelLogic panel)
    {
        string name = panel.panelName;
        RestoreScreen(name);
        if (topPanels.Remove(panel))
            UpdateTopUILayer();
        PopCachePanelStack(name);
        if (!panel.bDestoryOnHide)
        {
            panel.Hide();
            return;
        }

        // Removed from the list first, so that a call below that opens the window again gets a new one.
        panelMap.Remove(name);
        panel.Close(false);
        Guard(() => OnPanelClose.Raise(name));
        Destroy(panel);
    }

    private static void DestroyHidden(PanelLogic panel)
    {
        s_keptWindows.Remove(panel);
        if (panel == null)
            return;
        panelMap.Remove(panel.panelName);
        panel.Close(true);
        Destroy(panel);
    }

    /// <summary>
    /// Offers Escape, Enter and the key "Yes" to the open windows. The keys of <see cref="WindowKeys"/> open windows, and close them like
    /// Escape. If Escape has nothing to close, it opens the settings.
    /// </summary>
    private void HandleKeys()
    {
        if (uiCamera.OrNull()?.Mask == 0)
            return;
        if (s_close.WasPressed || s_confirm.WasPressed || s_yes.WasPressed)
            s_lastKeyTime = World.Clock.RealTime;
        if (s_close.WasPressed || WindowKeys.Press())
        {
            if (!OfferKey(static panel => !panel.AllowsPlaying && panel.TryClickClose())
                && !OfferKey(static panel => panel.AllowsPlaying && panel.TryClickClose()))
                GetPanelScript<PlayerMainPanel>().OrNull()?.OpenSettings();
        }
        else if (s_confirm.WasPressed)
            OfferKey(static panel => panel.TryClickEnter());
        else if (s_yes.WasPressed)
            OfferKey(static panel => panel.TryClickYes());
    }

    /// <summary>Offers a key to the open windows, the uppermost first. Returns true if one of them has handled it.</summary>
    private static bool OfferKey(Func<PanelLogic, bool> tryHandle)
    {
        foreach (var panel in panelMap.Values
            .Where(panel => panel != null && panel.IsShow())
            .OrderByDescending(panel => panel.UIFlag).ToArray())
            if (tryHandle(panel))
                return true;
        return false;
    }

    private static void Guard(Action call)
    {
        try
        {
            call();
        }
        catch (Exception error)
        {
            Faults.Report(error, nameof(UIManager));
        }
    }
}
