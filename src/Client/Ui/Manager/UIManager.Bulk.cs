using Orrin.Client.Features.Rivals;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Presentation;

namespace Orrin.Client.Ui;

/// <summary>
/// Many windows at once: they step aside for cutscenes and the tutorial, and close when the game takes the player elsewhere.
/// </summary>
public sealed partial class UIManager
{
    private const string GuidePanelName = "GuidePanel";

    /// <summary>Windows that don't count as covering the world.</summary>
    private static readonly HashSet<string> s_staying =
        ["ItemPickPanel", MoneyTitlePanelName, BackgroundPanelName, nameof(UILoadingPanel), LoadingPanelName,
            "PlayerHeadPanel", "HurtTextPanel"];

    /// <summary>How many cutscenes want the windows aside.</summary>
    public static int visibleCount { get; internal set; }

    /// <summary>A window lies between the player and the world.</summary>
    public static bool IsWorldCovered => IsWorldCoveredBeside(null);

    /// <summary>A part of the main window has laid a board over the world, such as the help of a battle.</summary>
    internal static bool HasBoard => s_joystickHolders.Count > 0 && s_joystickHolders.Any(static holder => holder is MainBlock);

    /// <summary>In a fight, what only tells or offers something steps aside.</summary>
    public static bool IsPlayerFighting => ObjectManager.mRole is { fightState: not 0 } || IsInBattle;

    /// <summary>A battle is one fight as a whole, and so is a duel, or a fight for a cart.</summary>
    internal static bool IsInBattle => ObjectManager.mRole is { } role
        && (role.groupID >= 0 || role.Get<Duels>().CurrentActionInPVP || role.Battle != null);

    /// <summary>Another window than this one lies there.</summary>
    /// <param name="isOpenToOthers">Windows over which others may come. These don't count then, nor do those below.</param>
    internal static bool IsWorldCoveredBeside(PanelLogic? own, Func<PanelLogic, bool>? isOpenToOthers = null)
    {
        int waiting = -1;
        if (isOpenToOthers != null)
            foreach (var panel in panelMap.Values)
                if (panel != null && panel.IsShow() && !s_staying.Contains(panel.panelName) && isOpenToOthers(panel))
                    waiting = Math.Max(waiting, panel.UIFlag);
        foreach (var panel in panelMap.Values)
            if (panel != null && panel != own && panel.CoversWorld && panel.UIFlag > waiting && panel.IsShow()
                && !s_staying.Contains(panel.panelName)
                && panel.panelName is not (PlayerMainPanelName or "SystemText"))
                return true;

        return visibleCount > 0 || SequenceControl.isTotlePlaying || HasBoard;
    }

    /// <summary>A cutscene begins, or ends: the windows come back with the last one's end.</summary>
    public static void VisibleCG(bool bShow)
    {
        visibleCount = Math.Max(0, visibleCount + (bShow ? 1 : -1));
        if (!bShow && visibleCount > 0)
            return;
        // It would bring its windows back into the cutscene, or take those that come after it.
        if (bShow)
            PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel();
        Stick?.Stop();

        // The loading picture stays until the cutscene has its first one.
        foreach (var panel in panelMap.Values.ToArray())
            if (panel != null && panel.IsShow() && !panel.MustStay && panel.panelName is not (PlayerMainPanelName or LoadingPanelName)
                && !PanelTable.delayPopDic["CGPanel"].Contains(panel.panelName))
                panel.Node.Active = !bShow;

        // A page that steps aside doesn't stand before the world any more.
        HideMainCamera(!bShow && IsContainCloseCameraPanel());
        if (bShow)
            return;
        foreach (string name in (string[])["CGPanel", "CGShowPanel", "TaskDialoguePanel"])
            HidePanel(name);
    }

    /// <summary>Closes the windows above the main one. With <paramref name="all"/>, hidden ones and those on their way go too.</summary>
    public static void HideAllPanelAboveNormal(bool all, PanelLogic? except = null)
    {
        // Otherwise each would bring back the one that it covered.
        ClearCachePanelList();
        foreach (var panel in panelMap.Values.ToArray())
        {
            if (panel.OrNull() is SystemText texts)
                texts.ClearEffectIDic();
            else if (panel != null && panel != except && panel.UIFlag > 0 && !panel.MustStay && !s_staying.Contains(panel.panelName))
                HidePanel(panel);
        }

        if (all)
        {
            foreach (string name in s_loadingPanels.Keys.Except(s_staying).ToArray())
                DropRequests(name);
            foreach (var panel in s_hideNoDestroyQue.ToArray())
                Evict(panel);
        }

        ShowPlayerMainPanel(true);
        HideMainCamera(false);
    }

    /// <summary>Closes the windows that would cover what the tutorial points at.</summary>
    public static void HidePanelByGuide()
    {
        ClearCachePanelList();
        foreach (var (name, panel) in panelMap.ToArray())
            if (!panel.MustStay && !PanelTable.guideNotClose.Contains(name) && PanelTable.Find(name)?.Layer <= UILayer.Guide)
                HidePanel(panel);
    }

    /// <summary>Has the tutorial leave a window alone. Answers the name, or an empty text when it was left alone before.</summary>
    public static string AddGuideNotHidePanel(string panelName)
    {
        if (string.IsNullOrEmpty(panelName) || PanelTable.guideNotClose.Contains(panelName))
            return "";
        PanelTable.guideNotClose.Add(panelName);
        return panelName;
    }

    public static void DelGuideNotHidePanel(string panelName) => PanelTable.guideNotClose.Remove(panelName);

    /// <summary>While the tutorial's window shows, only those open that the tutorial leaves alone.</summary>
    public static void AddGuidePanel() => PanelTable.delayPopDic.TryAdd(GuidePanelName, PanelTable.guideNotClose);

    public static void DelGuidePanel() => PanelTable.delayPopDic.Remove(GuidePanelName);
}
