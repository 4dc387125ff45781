/*
 * Runs the update as a chain of callbacks: each step is a component added to this node, and its
 * callback removes it and adds the next one. The order is version data, program version,
 * configuration, assets, then GameEntry on a node of its own. A failed version or asset step
 * starts nothing further. This node stays until GameEntry calls back, then hands over and destroys
 * itself.
 */
namespace Orrin.Client.App;

/// <summary>
/// Loads the version data, checks whether the program is new enough, and updates the configuration and the assets. Then
/// <see cref="GameEntry"/> continues. Each step waits until the one before it has succeeded.
/// </summary>
public sealed class Updater : Component
{
    protected override void OnCreated() => Node.AddComponent<WebStreamLoader>();

    protected override void OnFirstFrame()
    {
        World.Find(Config.LaunchName)?.DestroyNow();
        LogSystem.Log(">>>>>>>>> Res Update Start >>>>>>>>");
        var step = Node.AddComponent<VersionUpdater>();
        step.StartRoutine(step.LoadVersionData(OnVersionUpdateCallback));
    }

    private void OnVersionUpdateCallback(bool succ)
    {
        if (!succ)
        {
            Instance.Get<GuideUI>().OrNull()?.ShowMsgBox(
                1, Config.GetUdpateLangage("VerionJsonError"), Config.GetUdpateLangage("ExitBtn"), "", UtilTools.QuitGame, null);
            return;
        }

        End<VersionUpdater>();
        GuideUI.ShowProgressInfo("CheckAppUpdater");
        Node.AddComponent<AppUpdater>().CheckAppVersion(OnAppUpdateCallback);
    }

    private void OnAppUpdateCallback()
    {
        End<AppUpdater>();
        GuideUI.ShowProgressInfo("CheckConfigUpdater");
        var step = Node.AddComponent<ConfigUpdater>();
        step.StartRoutine(step.LoadConfigFiles(OnConfigUpdateCallback));
    }

    private void OnConfigUpdateCallback()
    {
        End<ConfigUpdater>();
        GuideUI.ShowProgressInfo("CheckABUpdate");
        // The asset step runs only if the assets come from elsewhere than Resource and the update
        // method is Launch. Any other combination reports success directly, so both ways go on
        // through the same callback.
        if (Config.assetLoadFrom == AssetLoadFrom.Resource || Config.resourceUpdateMethod != ResourceUpdateMethod.Launch)
        {
            OnABUpdateCallback(true);
            return;
        }

        var step = Node.AddComponent<GameUpdater>();
        step.StartRoutine(step.StartUpdate(OnABUpdateCallback));
    }

    private void OnABUpdateCallback(bool succ)
    {
        if (!succ)
        {
            LogSystem.LogError("AB Update Error");
            return;
        }

        // Does nothing if the asset step was skipped, since End ignores a component that isn't
        // there.
        End<GameUpdater>();
        LogSystem.Log(">>>>>>>>> Res Update Complate >>>>>>>>");
        new Node("GameEntry").AddComponent<GameEntry>().Init(OnGameRun);
    }

    private void OnGameRun()
    {
        LogSystem.Log(">>>>>>>>> OnGameRun >>>>>>>>");
        if (World.Find("GameEntry")?.GetComponent<GameEntry>() is { } entry)
            entry.Run();
        else
            LogSystem.LogWarning("OnGameRun error");
        Instance.Clean<WebStreamLoader>();
        // Comes last, because it takes down this component and whatever else is still on the node,
        // such as the WebStreamLoader added in OnCreated.
        Node.DestroyNow();
    }

    private void End<T>() where T : Component => Node.GetComponent<T>()?.Destroy();
}
