using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>
/// Opens, finds and closes windows by their class names. This file has the list of windows. UIManager.Opening.cs opens them,
/// UIManager.Hiding.cs closes them, and <see cref="PanelTable"/> has the rules for each window.
/// </summary>
public sealed partial class UIManager : Component
{
    private const string CameraTag = "UICamera";
    private const string LoadingPanelName = "LoadingPanel";

    /// <summary>All existing windows, open or hidden.</summary>
    public static readonly Dictionary<string, PanelLogic> panelMap = [];

    private static UIManager? s_instance;

    /// <summary>Called with the name of each window that <see cref="HidePanel(PanelLogic)"/> destroys.</summary>
    public static Listeners<string> OnPanelClose { get; private set; } = new();

    /// <summary>Called at the end of <see cref="ClearAllPanel"/>.</summary>
    internal static event Action? Cleared;

    /// <summary>The camera that draws the windows. They are children of its node.</summary>
    public static Camera? uiCamera { get; private set; }

    [LiveResult]
    public static Camera? GetCurrentCamera() => uiCamera.OrNull();

    /// <summary>Windows can stay open when the role changes, so they get each new role.</summary>
    static UIManager() => CRoleObject.Entered += static role =>
    {
        foreach (var panel in panelMap.Values.ToArray())
            if (panel != null && panel.IsShow())
                panel.SetRole(role);
    };

    /// <summary>Finds the scene's camera for windows. Without it, no window can open.</summary>
    public static void Init()
    {
        Reset();
        OnPanelClose = new();
        if (World.Current.FindByTag(CameraTag) is not { } cameraNode)
            return;
        uiCamera = cameraNode.GetComponent<Camera>();
        var root = cameraNode.Parent == null ? cameraNode : cameraNode.Parent;
        root.KeepsAcrossScenes = true;
        s_instance = root.AddComponent<UIManager>();
        CreateAllUIPrefabPools();
    }

    /// <summary>A window by its name, open or hidden; null if it doesn't exist.</summary>
    [LiveResult]
    public static PanelLogic? GetPanelScript(string panelScriptName) => panelMap.GetValueOrDefault(panelScriptName).OrNull();

    /// <inheritdoc cref="GetPanelScript(string)"/>
    [LiveResult]
    public static T? GetPanelScript<T>() where T : PanelLogic => GetPanelScript(typeof(T).Name) as T;

    /// <summary>Whether the window exists, showing or hidden.</summary>
    public static bool HasPanel(string panelName) => GetPanelScript(panelName) is not null;

    /// <summary>Whether the window is open.</summary>
    public static bool HasPanel<T>() where T : PanelLogic => GetPanelScript<T>()?.IsShow() == true;

    public static bool BPanelRunning<T>() where T : PanelLogic => GetPanelScript<T>() is not null;

    /// <summary>Destroys a window at once without calling its OnHide or OnClose. If it is still loading, it won't open.</summary>
    public static void DestroyPanel<T>() where T : PanelLogic
    {
        CancelRequests(typeof(T).Name);
        if (panelMap.Remove(typeof(T).Name, out var panel))
            Destroy(panel);
    }

    /// <summary>Closes all windows except the loading window, and drops all requests.</summary>
    public static void ClearAllPanel()
    {
        foreach (var (name, panel) in panelMap.ToArray())
        {
            if (name == LoadingPanelName)
                continue;
            panelMap.Remove(name);
            if (panel == null)
                continue;
            panel.Close(true);
            Destroy(panel);
        }

        ShowPlayerMainPanel(true);
        HideMainCamera(false);
        Reset(LoadingPanelName);
        Cleared?.Invoke();
    }

    protected override void OnFrame() => HandleKeys();

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_instance, this))
            ClearAllPanel();
    }

    /// <summary>Forgets all requests and windows. One window may be kept.</summary>
    private static void Reset(string? kept = null)
    {
        foreach (string name in panelMap.Keys.Where(name => name != kept).ToArray())
            panelMap.Remove(name);
        topPanels.Clear();
        s_keptWindows.Clear();
        s_pageStack.Clear();
        s_loadingPanels.Clear();
        s_viewCalls.Clear();
        ClearWaiting();
        ResetScreen();
        s_waits.Clear();
        s_snapshotPanel = null;
        visibleCount = 0;
        s_lastKeyTime = double.NegativeInfinity;
    }

    private static void Destroy(PanelLogic panel)
    {
        FreeJoystick(panel);
        topPanels.Remove(panel);
        s_keptWindows.Remove(panel);
        if (panel != null)
            CacheObjects.DestoryObject(panel.Node);
    }
}
