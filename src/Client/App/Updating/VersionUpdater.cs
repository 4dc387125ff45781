namespace Orrin.Client.App;

/// <summary>Loads the version document.</summary>
public sealed class VersionUpdater : Component
{
    /// <param name="onFinish">Gets false if there is no address to ask.</param>
    public IEnumerator<Wait?> LoadVersionData(Action<bool> onFinish)
    {
        if (Config.configLoadFrom == ConfigLoadFrom.Web)
            Config.bdmConfig = [.. Config.bdmConfig
                .Select(address => $"{address}/{Config.packageName}?v={Config.packageInfo.versionCode}")];
        GuideUI.ShowProgressInfo("LoadVersionData");
        bool isLoaded = false;
        yield return StartRoutine(Documents.Load(Config.bdmConfig, (text, address) =>
        {
            if (!VersionData.TryParseFromJson(text, out var data) || !data!.Apply())
            {
                LogSystem.LogError("no version data: ", address);
                return false;
            }

            Config.DossUrl = address;
            return isLoaded = true;
        }));
        onFinish(isLoaded);
    }
}

/// <summary>Stops a program that is too old.</summary>
public sealed class AppUpdater : Component
{
    /// <summary>
    /// Calls back if the program is new enough. Otherwise the player must quit, and is offered a newer one if its address is known.
    /// </summary>
    public void CheckAppVersion(Action? callback)
    {
        if (Config.packageInfo.versionCode >= Config.remotedAppVersionCode)
        {
            callback?.Invoke();
            return;
        }

        string content = Config.GetUdpateLangage("AppVersionMissingMatch"), exit = Config.GetUdpateLangage("ExitBtn");
        if (Instance.Get<GuideUI>().OrNull() is not { } launcher)
            return;
        if (Config.appUrl.Length == 0)
            launcher.ShowMsgBox(1, content, exit, "", UtilTools.QuitGame, null);
        else
            launcher.ShowMsgBox(2, content, Config.GetUdpateLangage("DownloadBtn"), exit, Download, UtilTools.QuitGame);
    }

    /// <summary>The question stays open, since this program can't continue.</summary>
    private void Download()
    {
        PlatformUtils.OpenUrl(Config.appUrl);
        CheckAppVersion(null);
    }
}
