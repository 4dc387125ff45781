using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>
/// Opens, finds and closes the windows of the game by their class names. This file holds what there is and how it ends; opening is in
/// UIManager.Opening.cs, closing in UIManager.Hiding.cs, and <see cref="PanelTable"/> says how each window behaves.
/// </summary>
public sealed partial class UIManager : Component
{
    private const string CameraTag = "UICamera";
    private const string LoadingPanelName = "LoadingPanel";

    /// <summary>The windows that exist, showing or hidden.</summary>
    public static readonly Dictionary<string, PanelLogic> panelMap = [];

    private static UIManager? s_instance;

    /// <summary>Told of the name of each window that closes for good.</summary>
    public static Listeners<string> OnPanelClose { get; private set; } = new();

    /// <summary>After the game has closed all windows and dropped all requests.</summary>
    internal static event Action? Cleared;

    /// <summary>Shows the windows, which hang below its node.</summary>
    public static Camera? uiCamera { get; private set; }

    [LiveResult]
    public static Camera? GetCurrentCamera() => uiCamera.OrNull();

    /// <summary>Windows outlive roles.</summary>
    static UIManager() => CRoleObject.Entered += static role =>
    {
        foreach (var panel in panelMap.Values.ToArray())
            if (panel != null && panel.IsShow())
                panel.Meet(role);
    };

    /// <summary>Takes the scene's window camera over. Without one nothing opens.</summary>
    public static void Init()
    {
        Forget();
        OnPanelClose = new();
        if (World.Current.FindByTag(CameraTag) is not { } eye)
            return;
        uiCamera = eye.GetComponent<Camera>();
        var root = eye.Parent == null ? eye : eye.Parent;
        root.KeepsAcrossScenes = true;
        s_instance = root.AddComponent<UIManager>();
        CreateAllUIPrefabPools();
    }

    /// <summary>A window that exists, showing or hidden, or null.</summary>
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

    /// <summary>Destroys a window at once, without any of its hooks; one that still loads never comes.</summary>
    public static void DestroyPanel<T>() where T : PanelLogic
    {
        DropRequests(typeof(T).Name);
        if (panelMap.Remove(typeof(T).Name, out var panel))
            Destroy(panel);
    }

    /// <summary>Closes every window but that of a scene change, and drops what was to open.</summary>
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
        Forget(LoadingPanelName);
        Cleared?.Invoke();
    }

    protected override void OnFrame() => PressByKeys();

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_instance, this))
            ClearAllPanel();
    }

    /// <summary>Back to the state before the first window, but for one that may stay.</summary>
    private static void Forget(string? spared = null)
    {
        foreach (string name in panelMap.Keys.Where(name => name != spared).ToArray())
            panelMap.Remove(name);
        topPanels.Clear();
        s_hideNoDestroyQue.Clear();
        s_cachePanelStack.Clear();
        s_loadingPanels.Clear();
        s_viewCalls.Clear();
        ForgetWaiting();
        ForgetScreen();
        s_waiters.Clear();
        s_snapshotPanel = null;
        visibleCount = 0;
        s_lastKey = double.NegativeInfinity;
    }

    private static void Destroy(PanelLogic panel)
    {
        FreeJoystick(panel);
        topPanels.Remove(panel);
        s_hideNoDestroyQue.Remove(panel);
        if (panel != null)
            CacheObjects.DestoryObject(panel.Node);
    }
}
