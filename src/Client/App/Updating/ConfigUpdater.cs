using Orrin.Client.Login;

namespace Orrin.Client.App;

/// <summary>Loads the configuration documents. The caller removes the component after the callback.</summary>
public sealed class ConfigUpdater : Component
{
    /// <summary>Loads the documents. On the web the profile comes first, because it completes the addresses of others.</summary>
    public IEnumerator<Wait?> LoadConfigFiles(Action? callback)
    {
        if (Config.configLoadFrom == ConfigLoadFrom.Web)
            yield return Load(Config.mstrProfileUrl, Config.SetProfileInfo, skipsCaches: true);
        GuideUI.ShowProgressInfo("LoadConfigFilesServer");
        yield return Load(Config.mstrServersUrl, SetServers);
        GuideUI.ShowProgressInfo("LoadConfigNotices");
        yield return Load(Config.mstrNoticeUrl, text =>
        {
            Config.SetServerNotice(text);
            return true;
        }, allowsEmpty: true);
        yield return Load(Config.GetStreamedUrl("Config/Protocol.xml"), text =>
        {
            Config.SetProtocol(text);
            return true;
        }, isQuiet: true);
        GuideUI.ShowProgressInfo("LoadConfigCustom");
        yield return Load(Config.mstrCustomInfoUrl, Config.SetHttpInfo);
        callback?.Invoke();
    }

    /// <summary>Downloads the list of servers again.</summary>
    /// <param name="isQuiet">After a failure the old list stays, and the player isn't asked.</param>
    public IEnumerator<Wait?> LoadServerList(Action? callback, bool isQuiet = false)
    {
        yield return Load(Config.mstrServersUrl, SetServers, isQuiet: isQuiet);
        callback?.Invoke();
    }

    private static bool SetServers(string text)
    {
        if (!Config.SetServerList(text))
            return false;
        ServerStateManager.GetInstance().ReadLocalServerList();
        return true;
    }

    private Routine Load(
        string address, Func<string, bool> apply, bool allowsEmpty = false, bool skipsCaches = false, bool isQuiet = false) =>
        StartRoutine(Documents.Load([address], (text, _) => apply(text), allowsEmpty, skipsCaches, isQuiet));
}
