using Orrin.Client.Features.Rivals;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Presentation;

namespace Orrin.Client.Ui;

/// <summary>
/// Hides many windows at once for cutscenes and dialogues, and closes them for the guide or when the game takes the player elsewhere.
/// </summary>
public sealed partial class UIManager
{
    private const string GuidePanelName = "GuidePanel";

    /// <summary>Windows that don't count as covering the world. <see cref="HideAllPanelAboveNormal"/> doesn't close them.</summary>
    private static readonly HashSet<string> s_permanentPanels =
        ["ItemPickPanel", MoneyTitlePanelName, BackgroundPanelName, nameof(UILoadingPanel), LoadingPanelName,
            "PlayerHeadPanel", "HurtTextPanel"];

    /// <summary>The number of running cutscenes and dialogues that hide the windows.</summary>
    public static int visibleCount { get; internal set; }

    /// <summary>Whether anything covers the world, such as a window or a cutscene.</summary>
    public static bool IsWorldCovered => IsWorldCoveredExceptBy(null);

    /// <summary>Whether a part of the main window covers the world, such as the help of a battle.</summary>
    internal static bool IsCoveredByMainWindow => s_joystickHolders.Count > 0
        && s_joystickHolders.Any(static holder => holder is MainBlock);

    public static bool IsPlayerFighting => ObjectManager.mRole is { fightState: not 0 } || IsInBattle;

    /// <summary>Whether the player takes part in a battle, a duel or the fight of a group, such as for a cart.</summary>
    internal static bool IsInBattle => ObjectManager.mRole is { } role
        && (role.groupID >= 0 || role.Get<Duels>().CurrentActionInPVP || role.Battle != null);

    /// <summary>Whether anything covers the world, except for one window.</summary>
    /// <param name="allowsOthersAbove">Returns true for windows above which others may be shown. These windows don't count then, nor do
    /// those below them.</param>
    internal static bool IsWorldCoveredExceptBy(PanelLogic? excluded, Func<PanelLogic, bool>? allowsOthersAbove = null)
    {
        int ignoredOrder = -1;
        if (allowsOthersAbove != null)
            foreach (var panel in panelMap.Values)
                if (panel != null && panel.IsShow() && !s_permanentPanels.Contains(panel.panelName) && allowsOthersAbove(panel))
                    ignoredOrder = Math.Max(ignoredOrder, panel.UIFlag);
        foreach (var panel in panelMap.Values)
            if (panel != null && panel != excluded && panel.CoversWorld && panel.UIFlag > ignoredOrder && panel.IsShow()
                && !s_permanentPanels.Contains(panel.panelName)
                && panel.panelName is not (PlayerMainPanelName or "SystemText"))
                return true;

        return visibleCount > 0 || SequenceControl.isTotlePlaying || IsCoveredByMainWindow;
    }

    /// <summary>Hides most windows when a cutscene or dialogue begins, and shows them again when the last one has ended.</summary>
    public static void VisibleCG(bool bShow)
    {
        visibleCount = Math.Max(0, visibleCount + (bShow ? 1 : -1));
        if (!bShow && visibleCount > 0)
            return;
        // Photo mode has hidden windows too. If it ended during the cutscene, it would show them again.
        if (bShow)
            PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel();
        JoystickControl?.Stop();

        // The loading picture stays until the cutscene starts.
        foreach (var panel in panelMap.Values.ToArray())
            if (panel != null && panel.IsShow() && !panel.MustStay && panel.panelName is not (PlayerMainPanelName or LoadingPanelName)
                && !PanelTable.delayPopDic["CGPanel"].Contains(panel.panelName))
                panel.Node.Active = !bShow;

        // While pages are hidden, the world has to be drawn.
        HideMainCamera(!bShow && IsContainCloseCameraPanel());
        if (bShow)
            return;
        foreach (string name in (string[])["CGPanel", "CGShowPanel", "TaskDialoguePanel"])
            HidePanel(name);
    }

    /// <summary>
    /// Closes the windows above the main window, except for permanent ones and those that must stay. With
    /// <paramref name="all"/>, hidden windows and those that are still loading are dropped as well.
    /// </summary>
    public static void HideAllPanelAboveNormal(bool all, PanelLogic? except = null)
    {
        // Without this, each window that closes would open the one that it covered.
        ClearCachePanelList();
        foreach (var panel in panelMap.Values.ToArray())
        {
            if (panel.OrNull() is SystemText texts)
                texts.ClearEffectIDic();
            else if (panel != null && panel != except && panel.UIFlag > 0 && !panel.MustStay
                && !s_permanentPanels.Contains(panel.panelName))
                HidePanel(panel);
        }

        if (all)
        {
            foreach (string name in s_loadingPanels.Keys.Except(s_permanentPanels).ToArray())
                CancelRequests(name);
            foreach (var panel in s_keptWindows.ToArray())
                DestroyHidden(panel);
        }

        ShowPlayerMainPanel(true);
        HideMainCamera(false);
    }

    /// <summary>Closes windows that could cover what the guide points at.</summary>
    public static void HidePanelByGuide()
    {
        ClearCachePanelList();
        foreach (var (name, panel) in panelMap.ToArray())
            if (!panel.MustStay && !PanelTable.guideNotClose.Contains(name) && PanelTable.Find(name)?.Layer <= UILayer.Guide)
                HidePanel(panel);
    }

    /// <summary>
    /// Prevents the guide from closing a window. Returns its name, or an empty text if nothing had to be changed for this.
    /// </summary>
    public static string AddGuideNotHidePanel(string panelName)
    {
        if (string.IsNullOrEmpty(panelName) || PanelTable.guideNotClose.Contains(panelName))
            return "";
        PanelTable.guideNotClose.Add(panelName);
        return panelName;
    }

    public static void DelGuideNotHidePanel(string panelName) => PanelTable.guideNotClose.Remove(panelName);

    /// <summary>Lets the guide delay all windows that aren't in <see cref="PanelTable.guideNotClose"/>.</summary>
    public static void AddGuidePanel() => PanelTable.delayPopDic.TryAdd(GuidePanelName, PanelTable.guideNotClose);

    public static void DelGuidePanel() => PanelTable.delayPopDic.Remove(GuidePanelName);
}
