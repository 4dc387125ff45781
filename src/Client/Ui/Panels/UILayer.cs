namespace Orrin.Client.Ui;

/// <summary>The layers of windows. The values are positions in the drawing order, with room for effects in between.</summary>
public enum UILayer
{
    /// <summary>Below the main window.</summary>
    None = -1,
    Bottom = 0,

    /// <summary>
    /// Full pages. A page with the trait <see cref="PanelTraits.Navigates"/> hides the previous page, which comes back when the
    /// new one closes.
    /// </summary>
    Normal = 2,

    /// <summary>Boxes and more pages. The window that was opened last is in front.</summary>
    Top = 4,
    Guide = 24,
    SystemLockJoy = 26,
    SystemTip = 28,
    System = 30,
    UpperSystem = 32,
    Loading = 34,
}

/// <summary>What happens to other windows when a window opens.</summary>
public enum PanelShowMode
{
    DoNothing = 0,
    DestroyOtherWindow = 1,
}

/// <summary>Whether a window comes back when the one above it closes.</summary>
public enum PanelNavigationMode
{
    None = 0,
    IgnoreNavigation = 1,
    NormalNavigation = 2,
}
