/*
 * Runs one routine from the first frame on: it reads the packaged texts, opens the launcher's
 * screen, waits for the platform to start, loads the profile and adds an Updater once a network is
 * reachable. The texts and the screen come first because the later steps report their failures
 * through them. The node takes the name Config.LaunchName, by which Updater finds and destroys it,
 * so the screen lives on a node of its own.
 */
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Engine.Assets;

namespace Orrin.Client.App;

/// <summary>
/// The first steps of the start: the launcher's screen, the platform, the profile and the network check. <see cref="Updater"/> continues.
/// </summary>
public sealed class Launch : Component
{
    /// <summary>The name of the packaged profile.</summary>
    public string platformConfig { get; set; } = "platform";

    /// <inheritdoc cref="Config.useWhiteListLogin"/>
    public bool useWhiteListLogin { get; set; }

    /// <summary>Replaces the packaged profile unless null.</summary>
    public Platform? platformObj { get; set; }

    protected override void OnCreated() => Node.Name = Config.LaunchName;

    protected override void OnFirstFrame() => StartRoutine(Run());

    private IEnumerator<Wait?> Run()
    {
        Config.realm = platformObj?.realm ?? "";
        Secrets.Preload(Config.PasswordKey, LoginPanel.GuestPassword);
        ReadWords();
        var screen = new Node("UpdateUI") { KeepsAcrossScenes = true }.AddComponent<GuideUI>();
        screen.CreateBackPanel();
        // The profile isn't touched until the platform reports success; a failed start stays
        // inside this nested routine, which asks again.
        yield return StartRoutine(StartPlatform(screen));

        Config.useWhiteListLogin = useWhiteListLogin;
        if (!(platformObj == null ? Config.Init(platformConfig) : Config.Init(platformObj)))
        {
            LogSystem.LogError("init config failed!");
            screen.ShowMsgBox(1,
                Config.GetUdpateLangage("InitConfigError"), Config.GetUdpateLangage("ExitBtn"), "", UtilTools.QuitGame, null);
            yield break;
        }

        new Node("GameHelper") { KeepsAcrossScenes = true }.AddComponent<GameHelper>();
        SystemSetting.Init();
        CheckAndLaunch();
    }

    /// <summary>Called early, because later error messages need these texts.</summary>
    private void ReadWords()
    {
        if (World.Bundles.LoadBuiltIn("Local/Config/InitString") is TextAsset words)
            Config.SetWordsInfo(words.Text);
    }

    private IEnumerator<Wait?> StartPlatform(GuideUI screen)
    {
        bool? succeeded = null;
        PlatformUtils.Init(result => succeeded = result, asksForPolicy: platformObj == null);
        while (true)
        {
            while (succeeded == null)
                yield return null;
            if (succeeded == true)
                yield break;
            // Cleared before the box opens, so that the loop waits for the result of the retry.
            // Left at false, it would skip the waiting above and show the box again without ever
            // yielding, and the frame would never end.
            succeeded = null;
            screen.ShowMsgBox(
                2, Config.GetUdpateLangage("InitSDKError"), Config.GetUdpateLangage("ReTryBtn"), Config.GetUdpateLangage("ExitBtn"),
                PlatformUtils.CallInitSDK, UtilTools.QuitGame);
        }
    }

    private void CheckAndLaunch()
    {
        if (PlatformUtils.networkReachability != NetworkReachability.NotReachable)
        {
            new Node("Updater").AddComponent<Updater>();
            return;
        }

        LogSystem.LogError(Config.GetUdpateLangage("netError"));
        // Retry calls this method again. The box hides itself before it runs the action, so a
        // second failure can show the same question anew.
        Instance.Get<GuideUI>().OrNull()?.ShowMsgBox(
            2, Config.GetUdpateLangage("netError"), Config.GetUdpateLangage("ReTryBtn"), Config.GetUdpateLangage("ExitBtn"),
            CheckAndLaunch, UtilTools.QuitGame);
    }
}
