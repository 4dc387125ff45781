using Orrin.Client.Features.Shop;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>
/// What windows change around them. Many full pages replace the world by a still picture, so that it needn't be drawn. Windows can also
/// show the bar with the player's money, and hide the main window and the joystick.
/// </summary>
public sealed partial class UIManager
{
    private const string BackgroundPanelName = "BackgroundPanel";
    private const string PlayerMainPanelName = "PlayerMainPanel";
    private const string MoneyTitlePanelName = "MoneyTitlePanel";
    private const string MainCameraTag = "MainCamera";

    private static readonly object s_mainCameraOwner = new();
    private static readonly object s_uiCameraOwner = new();
    private static int s_hideMainCameraCount;
    private static int s_backgroundPanelCount;
    private static int s_moneyTitlePanelCount;
    private static int s_playermainPanelCount;
    private static Camera? s_mainCamera;

    /// <summary>The owners that currently hide the joystick.</summary>
    private static readonly HashSet<object> s_joystickHolders = [];
    private static readonly object s_defaultOwner = new();

    public static Node? m_joystick
    {
        get;
        set
        {
            field = value;
            UpdateJoystick();
        }
    }

    private static Camera? MainCamera
    {
        get
        {
            if (s_mainCamera == null)
                s_mainCamera = World.Current.FindByTag(MainCameraTag)?.GetComponent<Camera>();
            return s_mainCamera;
        }
    }

    [LiveResult]
    private static Joystick? JoystickControl => m_joystick.OrNull()?.GetComponentBelow<Joystick>(includeInactive: true);

    /// <summary>Hides the world or ends this, regardless of the open windows.</summary>
    public static void HideMainCamera(bool needHide)
    {
        if (MainCamera == null)
            return;
        if (needHide)
            MainCamera.Override(s_mainCameraOwner, MaskRule.Nothing);
        else
            MainCamera.EndOverride(s_mainCameraOwner);
    }

    /// <summary>Whether a window is open behind which the world isn't drawn.</summary>
    public static bool IsContainCloseCameraPanel()
    {
        foreach (var (name, panel) in panelMap)
            if (PanelTable.Is(name, PanelTraits.HidesMainCamera) && panel != null && panel.IsShow())
                return true;
        return false;
    }

    /// <summary>Loads the window that shows the still picture.</summary>
    public static void InitBackgroundPanel()
    {
        s_backgroundPanelCount = 0;
        CreatePanel(BackgroundPanelName, false);
    }

    /// <summary>Loads the bar with the player's money.</summary>
    public static void InitMoneyTitlePanel()
    {
        s_moneyTitlePanelCount = 0;
        CreatePanel(MoneyTitlePanelName, false);
    }

    /// <summary>Shows or hides the main window regardless of the open windows. Its OnOpen and OnHide aren't called.</summary>
    public static void ShowPlayerMainPanel(bool real)
    {
        if (GetPanelScript(PlayerMainPanelName) is { } main)
            main.Node.Active = real;
    }

    /// <summary>Hides or shows the joystick for callers without an owner. It only shows when no other owner hides it.</summary>
    public static void SetJoyStickState(bool enable)
    {
        if (enable)
            FreeJoystick(s_defaultOwner);
        else
            HoldJoystick(s_defaultOwner);
    }

    /// <summary>Hides the joystick. Each owner ends this for itself with <see cref="FreeJoystick"/>.</summary>
    public static void HoldJoystick(object owner)
    {
        if (!s_joystickHolders.Add(owner))
            return;
        JoystickControl?.Stop();
        UpdateJoystick();
    }

    /// <summary>Ends <see cref="HoldJoystick"/> for this owner.</summary>
    public static void FreeJoystick(object owner)
    {
        if (s_joystickHolders.Remove(owner))
            UpdateJoystick();
    }

    public static bool GetJoyStickState() => m_joystick != null && m_joystick.Active;

    /// <summary>Releases the joystick, and sets whether it reacts to the player.</summary>
    public static void EnableJoy(bool bEnable)
    {
        if (JoystickControl is not { } joystick)
            return;
        joystick.Stop();
        joystick.Enabled = bEnable;
    }

    /// <summary>Draws all windows, or none.</summary>
    public static void SetUICameraCullMask(bool flag)
    {
        if (uiCamera == null)
            return;
        if (flag)
            uiCamera.EndOverride(s_uiCameraOwner);
        else
            uiCamera.Override(s_uiCameraOwner, MaskRule.Nothing);
    }

    /// <summary>Whether a window hides the joystick while it is open.</summary>
    internal static bool IsVisibleJoy(PanelLogic panel) =>
        panel.UIFlag >= 2 && panel.UIFlag is not ((int)UILayer.Guide or (int)UILayer.System)
        && !PanelTable.Is(panel.panelName, PanelTraits.KeepsJoystick);

    private static void UpdateJoystick()
    {
        if (m_joystick != null)
            m_joystick.Active = s_joystickHolders.Count == 0;
    }

    private static void PrepareScreen(string panelName)
    {
        if (PanelTable.Is(panelName, PanelTraits.NeedsMoneyTitle))
            ShowMoneyTitlePanel();
        if (PanelTable.Is(panelName, PanelTraits.HidesMainCamera))
        {
            // The picture has to be taken while the world is still drawn.
            ShowBackgroundPanel();
            s_hideMainCameraCount++;
            HideMainCamera(true);
        }

        if (PanelTable.Is(panelName, PanelTraits.HidesMainPanel))
        {
            s_playermainPanelCount++;
            if (!panelMap.Values.Any(static panel =>
                panel != null && panel.IsShow() && PanelTable.Is(panel.panelName, PanelTraits.KeepsMainPanel)))
                ShowPlayerMainPanel(false);
        }
    }

    private static void RestoreScreen(string panelName)
    {
        if (PanelTable.Is(panelName, PanelTraits.HidesMainCamera))
        {
            if (ReleaseLast(ref s_hideMainCameraCount))
                HideMainCamera(false);
            if (ReleaseLast(ref s_backgroundPanelCount) && GetPanelScript(BackgroundPanelName) is BackgroundPanel background)
                background.MineHide();
        }

        if (PanelTable.Is(panelName, PanelTraits.HidesMainPanel) && ReleaseLast(ref s_playermainPanelCount))
            ShowPlayerMainPanel(true);
        if (PanelTable.Is(panelName, PanelTraits.NeedsMoneyTitle) && ReleaseLast(ref s_moneyTitlePanelCount)
            && GetPanelScript(MoneyTitlePanelName) is MoneyTitlePanel money)
            money.MineHide();
    }

    /// <summary>
    /// Hides all pages below the uppermost full page, since their edges could be seen around it. The money bar is only visible if one of
    /// the remaining windows needs it and none of them shows the money itself.
    /// </summary>
    internal static void HideCoveredPages()
    {
        int top = -1;
        foreach (var panel in panelMap.Values)
            if (panel != null && panel.IsShow() && PanelTable.Is(panel.panelName, PanelTraits.HidesMainCamera | PanelTraits.CoversPages))
                top = Math.Max(top, panel.UIFlag);
        bool needsMoney = UpdateMoneyTitle() >= top, hidesMain = s_playermainPanelCount > 0;
        foreach (var panel in panelMap.Values)
            needsMoney &= panel == null || !panel.IsShow() || panel.UIFlag < top || !PanelTable.Is(panel.panelName, PanelTraits.ShowsMoney);
        foreach (var (name, panel) in panelMap)
            if (panel != null && panel.Layer is UILayer.Normal or UILayer.Top)
                Cover(panel.Node, name == MoneyTitlePanelName
                    ? !needsMoney
                    : panel.UIFlag < top || (hidesMain && PanelTable.Is(name, PanelTraits.GoesWithMainPanel)));
    }

    /// <summary>
    /// Lets the money bar show the currency of the uppermost window that needs the bar. Returns that window's position in the drawing
    /// order, or −1 if there is none.
    /// </summary>
    internal static int UpdateMoneyTitle()
    {
        PanelLogic? uppermost = null;
        foreach (var panel in panelMap.Values)
            if (panel != null && panel.IsShow() && PanelTable.Is(panel.panelName, PanelTraits.NeedsMoneyTitle)
                && (uppermost == null || panel.UIFlag > uppermost.UIFlag))
                uppermost = panel;
        if (uppermost == null)
            return -1;
        if (GetPanelScript(MoneyTitlePanelName) is MoneyTitlePanel money)
            money.ChangeCapitalType(uppermost.TitleCurrency);
        return uppermost.UIFlag;
    }

    /// <summary>Whether <see cref="HideCoveredPages"/> has hidden a window.</summary>
    internal static bool IsCovered(Node window) => window.GetComponent<OpacityGroup>().OrNull() is { Opacity: 0 };

    private static void Cover(Node window, bool isCovered)
    {
        if (IsCovered(window) != isCovered)
            window.GetOrAddComponent<OpacityGroup>().Opacity = isCovered ? 0 : 1;
    }

    private static void ShowBackgroundPanel()
    {
        if (s_backgroundPanelCount++ == 0)
            GetPanelScript(BackgroundPanelName)?.Open();
    }

    private static void ShowMoneyTitlePanel()
    {
        s_moneyTitlePanelCount++;
        GetPanelScript(MoneyTitlePanelName)?.Open();
    }

    /// <summary>Reduces a counter by 1, but not below 0. Returns true if it is 0 now.</summary>
    private static bool ReleaseLast(ref int count)
    {
        count = Math.Max(0, count - 1);
        return count == 0;
    }

    private static void ResetScreen()
    {
        HideMainCamera(false);
        s_joystickHolders.Clear();
        s_mainCamera = null;
        s_hideMainCameraCount = s_backgroundPanelCount = s_moneyTitlePanelCount = s_playermainPanelCount = 0;
    }
}
