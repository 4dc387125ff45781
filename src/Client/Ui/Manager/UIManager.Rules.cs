namespace Orrin.Client.Ui;

/// <summary>Reads the rules in <see cref="PanelTable"/>.</summary>
public sealed partial class UIManager
{
    public static UILayer GetPanelLayer(string panelName) => PanelTable.Find(panelName)?.Layer ?? UILayer.None;

    public static UILayer GetPanelLayer(PanelLogic panel) => GetPanelLayer(panel.panelName);

    /// <summary>The layer of the last window in <see cref="panelMap"/>, which needn't be the newest one.</summary>
    public static UILayer GetPresentLayer() => GetPanelLayer(panelMap.Keys.LastOrDefault(""));

    public static PanelShowMode GetShowMode(string name) =>
        GetPanelLayer(name) == UILayer.Normal ? PanelShowMode.DestroyOtherWindow : PanelShowMode.DoNothing;

    public static PanelNavigationMode GetNavigationMode(string name) =>
        PanelTable.Is(name, PanelTraits.Navigates) ? PanelNavigationMode.NormalNavigation : PanelNavigationMode.IgnoreNavigation;

    public static bool IsHideNoDestroyPanel(string panelName) => PanelTable.Is(panelName, PanelTraits.StaysHidden);

    public static bool IsQueueShowPanel(string panelName) => PanelTable.Is(panelName, PanelTraits.Queues);
}
