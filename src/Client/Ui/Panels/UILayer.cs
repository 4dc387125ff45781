namespace Orrin.Client.Ui;

/// <summary>
/// How far up a window shows. The values are places in the sequence of drawing; what lies between them is room for effects.
/// </summary>
public enum UILayer
{
    /// <summary>Below the main window.</summary>
    None = -1,
    Bottom = 0,

    /// <summary>Full pages: of those that the way back leads through, one shows at a time.</summary>
    Normal = 2,

    /// <summary>Boxes above pages; the one opened last is on top.</summary>
    Top = 4,
    Guide = 24,
    SystemLockJoy = 26,
    SystemTip = 28,
    System = 30,
    UpperSystem = 32,
    Loading = 34,
}

/// <summary>What opening a window does to the others.</summary>
public enum PanelShowMode
{
    DoNothing = 0,
    DestroyOtherWindow = 1,
}

/// <summary>Whether the way back leads through a window.</summary>
public enum PanelNavigationMode
{
    None = 0,
    IgnoreNavigation = 1,
    NormalNavigation = 2,
}
