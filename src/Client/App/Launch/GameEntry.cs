/*
 * Takes the launch from the first settings to the running game in two steps. Init prepares pools,
 * resources and language, has missing asset lists repaired, and then loads the cached assets and
 * the text and data managers before it calls back. Run may follow only after that callback; it
 * creates the lasting GameOrrin node and removes this one.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Chat;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Engine.Platform;
using Orrin.Framework.Values;

namespace Orrin.Client.App;

/// <summary>Opens the asset store, loads what the game needs before its first window, and starts the game.</summary>
public sealed class GameEntry : Component
{
    private const string CacheConfig = ResourceDefine.XMLPath + "CacheAsset";

    private readonly UtilsLoader _utilsLoader = new();

    /// <summary>
    /// Without dynamic resources no index is needed, so the lists count as present.
    /// </summary>
    private static bool HasLists => !Config.mbDynamicRes || BundleManager.HasIndex;

    /// <param name="complete">Called when <see cref="Run"/> may be called.</param>
    public void Init(Action complete)
    {
        LogSystem.Log("=============== GameEntry Init ===============");
        // Must be set before HasLists and Preload read it.
        Config.mbDynamicRes = Config.assetLoadFrom != AssetLoadFrom.Resource;
        PoolManagerUtils.InitDynamicUnitPool();
        ResourceManagerEx.Init();
        ValueHelper.InitilizePools();
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        LogSystem.Log("GameEntry DynamicRes : ", Config.mbDynamicRes);
        GuideUI.ShowProgressInfo("LoadConfig");
        GameLoader.Create(Config.remotedRVLVersion, Config.remotedALLVersion);
        // Preload needs the index, so without one it waits as the callback of the repair.
        if (HasLists)
            Preload(complete);
        else
            StartRoutine(Node.AddComponent<GameUpdater>().RepairLists(() => Preload(complete)));
    }

    /// <summary>Starts the game, unless the launch has failed.</summary>
    public void Run()
    {
        // After a failed launch this node stays and no game is created.
        if (Config.bGameInitFailed)
            return;
        SystemSetting.UpdateQuality();
        PoolManagerUtils.Init();
        TextManager.SetQueryString();
        new Node("GameOrrin") { KeepsAcrossScenes = true }.AddComponent<GameOrrin>().StartGame();
        // The work here is done, and OnFrame must not go on lifting the frame limit during the
        // game.
        Node.Destroy();
    }

    protected override void OnFrame()
    {
        // Loading is faster without a frame limit. Downloads and questions to the player aren't.
        if (!Config.bGameInitFailed && HasLists && !DLCManager.IsRepairing)
            Screen.Hurry();
    }

    /// <summary>
    /// With dynamic resources the DLCManager is created before the cached assets are requested. It
    /// sits on a node of its own that survives scene changes and the end of this component.
    /// </summary>
    private void Preload(Action complete)
    {
        if (Config.mbDynamicRes)
            new Node("__DLC") { KeepsAcrossScenes = true }.AddComponent<DLCManager>();
        ResourceManagerEx.LoadCacheConfig(CacheConfig, () => OnResourceReady(complete));
    }

    private void OnResourceReady(Action complete)
    {
        // Starts from an empty queue, so no call of an earlier round is left in it. The complete
        // callback is handed over last, once the managers' calls are queued.
        _utilsLoader.Clear();
        _utilsLoader.AddCall("TaskManager", TaskManager.Init);
        _utilsLoader.AddCall("TextManager", TextManager.Init);
        _utilsLoader.AddCall("NoticeDataManager", NoticeDataManager.Init);
        _utilsLoader.AddCall("AnswerManager", AnswerManager.Init);
        _utilsLoader.AddCall("FilterManager", FilterManager.Init);
        _utilsLoader.AddCall("TemplateManager", TemplateManager.Init);
        _utilsLoader.Call(complete);
    }
}
