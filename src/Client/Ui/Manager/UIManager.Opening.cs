using Orrin.Client.App;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Engine.Assets;

namespace Orrin.Client.Ui;

public sealed partial class UIManager
{
    /// <summary>The windows whose layouts are still loading.</summary>
    private static readonly Dictionary<string, PanelLoad> s_loadingPanels = [];

    /// <summary>
    /// Called with the name of a window that was requested but won't open: it can't be made, or <see cref="CancelRequests"/> was called.
    /// </summary>
    /// <remarks>The second value is true if the request was dropped.</remarks>
    internal static event Action<string, bool>? PanelNotOpened;

    /// <summary>
    /// Opens a window and makes it first if necessary. If <paramref name="isShow"/> is false, it is only made, and an earlier one is
    /// destroyed. The request may have to wait for other windows. If the player hasn't unlocked the window yet, a message says so instead.
    /// </summary>
    /// <param name="showParams">Passed to the window's OnOpen, or to its OnRefresh if it is open already.</param>
    public static void CreatePanel(string panelName, bool isShow = true, params object?[] showParams)
    {
        var request = new PanelRequest(panelName, isShow, showParams);
        if (ObjectManager.mRole?.Get<Functions>().CheckFuncActivityByPanelName(panelName) == false
            || HandleEnqueuePanel(request) || CheckQueue(request))
            return;
        OpenOrLoad(panelName, isShow, showParams);
    }

    /// <inheritdoc cref="CreatePanel(string, bool, object[])"/>
    public static void CreatePanel<T>(bool isShow = true, params object?[] showParams) where T : PanelLogic =>
        CreatePanel(typeof(T).Name, isShow, showParams);

    /// <summary>
    /// Opens a window and tells it what to show: <c>CreatePanel&lt;GuildInfoPanel&gt;(window => window.ShowGuild(name))</c>. The call is
    /// made after OnOpen, also if the window is open already.
    /// </summary>
    public static void CreatePanel<T>(Action<T> call) where T : PanelLogic =>
        CreatePanel(typeof(T).Name, true, new PanelCall(panel => call((T)panel)));

    /// <summary>Whether a window has a layout, and at least one page if it is a frame.</summary>
    public static bool IsImplemented(string panelName)
    {
        if (FramePanel.Is(panelName) && !PageAttribute.PagesOf(ComponentTypes.Find(panelName)!).Any())
            return false;
        string layout = AssetNames.Normalize(ResourceDefine.UIPath + panelName + ".prefab");
        return BundleManager.IsContainAsset(layout) || CacheObjects.GetObjectCacheInfo(layout) != null;
    }

    /// <summary>Opens a window without waiting for others, even during a dialogue or cutscene.</summary>
    internal static void CreateUrgentPanel(string panelName, params object?[] showParams)
    {
        s_waitForShowQue.RemoveAll(request => request.Panel == panelName);
        OpenOrLoad(panelName, true, showParams);
    }

    private static void OpenOrLoad(string panelName, bool isShow, object?[] showParams)
    {
        if (s_loadingPanels.TryGetValue(panelName, out var load))
            JoinLoading(panelName, load, isShow, showParams);
        else if (isShow && GetPanelScript(panelName) is { } panel)
            Show(panel, showParams);
        else
            BaseLoadPanel(panelName, isShow, showParams);
    }

    /// <summary>Opens a window that was made already. It opens at once, and neither hides the main window nor the world.</summary>
    public static void ShowPanel(PanelLogic? panelScript, params object?[] showParams)
    {
        if (panelScript != null && panelMap.ContainsValue(panelScript))
            panelScript.Open(showParams);
    }

    private static void Show(PanelLogic panel, object?[] showParams)
    {
        bool isNew = !panel.IsShow();
        PushCachePanelStack(panel.panelName, showParams);
        if (isNew)
            PrepareScreen(panel.panelName);
        panel.Open(showParams);
    }

    /// <summary>
    /// Handles a request for a window that is still loading. The first request that shows it decides about the parameters. Calls of further
    /// requests are made later, in order.
    /// </summary>
    private static void JoinLoading(string panelName, PanelLoad load, bool isShow, object?[] showParams)
    {
        if (isShow && load.IsShow && showParams is [PanelCall])
            load.LaterCalls.Add(showParams);
        if (!isShow || load.IsShow)
            return;
        (load.IsShow, load.ShowParams) = (true, showParams);
        PushCachePanelStack(panelName, showParams);
    }

    private static void BaseLoadPanel(string panelName, bool isShow, object?[] showParams)
    {
        var load = new PanelLoad(isShow, showParams);
        s_loadingPanels[panelName] = load;
        if (isShow)
            PushCachePanelStack(panelName, showParams);
        if (Config.assetLoadFrom == AssetLoadFrom.Bundle && !IsImplemented(panelName))
        {
            OnPanelLoaded(panelName, load, null);
            return;
        }

        ResourceManagerEx.LoadRes(ResourceDefine.UIPath + panelName, loaded => OnPanelLoaded(panelName, load, loaded[0]),
            LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    private static void OnPanelLoaded(string panelName, PanelLoad load, object? asset)
    {
        // The request was dropped, or made again, while the layout was loading.
        if (s_loadingPanels.GetValueOrDefault(panelName) != load)
        {
            DestroyUtils.AssetDestroy(asset);
            return;
        }

        s_loadingPanels.Remove(panelName);
        if (CreateWindow(panelName, asset) is not { } panel)
        {
            DestroyUtils.AssetDestroy(asset);
            PopCachePanelStack(panelName);
            ReportNotOpened(panelName, isDropped: false);
            if (load.IsShow)
                ShowUnopenedTip();
            return;
        }

        if (panelMap.TryGetValue(panelName, out var replaced))
            DestroyHidden(replaced);
        panelMap[panelName] = panel;
        if (load.IsShow)
            PrepareScreen(panelName);
        panel.Init(panelName);
        if (load.IsShow)
            panel.Open(load.ShowParams);
        foreach (object?[] call in load.LaterCalls)
            OpenOrLoad(panelName, true, call);
    }

    /// <summary>Makes the node of a window with its component. Null if that isn't possible, which is logged.</summary>
    [LiveResult]
    private static PanelLogic? CreateWindow(string panelName, object? asset)
    {
        if (asset is not Node template || uiCamera == null)
        {
            LogSystem.LogWarning("Error:: prefab ", panelName, "  transCam:", uiCamera.OrNull()?.Node.Name);
            return null;
        }

        if (ComponentTypes.Find(panelName) is not { } type || !type.IsSubclassOf(typeof(PanelLogic)))
        {
            LogSystem.LogErrorFormat("panel: {0} is missing it's panellogic.", panelName);
            return null;
        }

        var node = CacheObjects.Instantiate(template)!;
        node.Name = panelName;
        node.AttachTo(uiCamera.Node);
        return (PanelLogic)node.AddComponent(type);
    }

    /// <summary>Drops the requests for a window that is still loading, or that waits for another one.</summary>
    internal static void CancelRequests(string panelName)
    {
        int removed = s_waitForShowQue.RemoveAll(request => request.Panel == panelName)
            + s_queueShowPanels.RemoveAll(request => request.Panel == panelName);
        bool wasLoading = s_loadingPanels.Remove(panelName);
        if (wasLoading)
            PopCachePanelStack(panelName);
        if (wasLoading || removed > 0)
            ReportNotOpened(panelName, isDropped: true);
    }

    /// <summary>Opens the windows that have waited for one that won't open, and raises <see cref="PanelNotOpened"/>.</summary>
    private static void ReportNotOpened(string panelName, bool isDropped)
    {
        HandleDequeuePanel(panelName);
        ShowNextQueued(panelName);
        PanelNotOpened?.Invoke(panelName, isDropped);
    }

    /// <summary>Tells the player that a window can't be opened. Otherwise a button would seem to do nothing.</summary>
    internal static void ShowUnopenedTip() => SystemText.ShowNoneSystemText(TextManager.GetUIString("Panel_Unopened"), isSystem: true);

    /// <summary>What the caller wants to do with a window once it is open.</summary>
    internal delegate void PanelCall(PanelLogic panel);

    /// <summary>A window that is loading, and what to do when it has loaded.</summary>
    private sealed class PanelLoad(bool isShow, object?[] showParams)
    {
        public bool IsShow { get; set; } = isShow;

        public object?[] ShowParams { get; set; } = showParams;

        public List<object?[]> LaterCalls { get; } = [];
    }
}
