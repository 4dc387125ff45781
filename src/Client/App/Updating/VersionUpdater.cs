namespace Orrin.Client.App;

/// <summary>Learns the present versions, and where everything is to be had.</summary>
public sealed class VersionUpdater : Component
{
    /// <param name="onFinish">Hears false when there is no address to ask.</param>
    public IEnumerator<Wait?> LoadVersionData(Action<bool> onFinish)
    {
        if (Config.configLoadFrom == ConfigLoadFrom.Web)
            Config.bdmConfig = [.. Config.bdmConfig
                .Select(address => $"{address}/{Config.packageName}?v={Config.packageInfo.versionCode}")];
        GuideUI.ShowProgressInfo("LoadVersionData");
        bool isKnown = false;
        yield return StartRoutine(Documents.Load(Config.bdmConfig, (text, address) =>
        {
            if (!VersionData.TryParseFromJson(text, out var data) || !data!.Apply())
            {
                LogSystem.LogError("no version data: ", address);
                return false;
            }

            Config.DossUrl = address;
            return isKnown = true;
        }));
        onFinish(isKnown);
    }
}

/// <summary>Keeps a program that is too old from going on.</summary>
public sealed class AppUpdater : Component
{
    /// <summary>Calls back when the program is new enough; otherwise the player may fetch a newer one, or leave.</summary>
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

    /// <summary>The question stays: this program can't go on.</summary>
    private void Download()
    {
        PlatformUtils.OpenUrl(Config.appUrl);
        CheckAppVersion(null);
    }
}
