namespace Orrin.Client.Ui;

/// <summary>The layers of windows. The values are positions in the drawing order. Gaps leave room for effects and more windows.</summary>
public enum UILayer
{
    /// <summary>Below the main window.</summary>
    None = -1,
    Bottom = 0,

    /// <summary>Pages. One with the trait <see cref="PanelTraits.Navigates"/> hides the previous such page until it closes.</summary>
    Normal = 2,

    /// <summary>Boxes and more pages. A window that opens comes to the front, but stays below the money bar.</summary>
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
