using Orrin.Client.Login;

namespace Orrin.Client.App;

/// <summary>Fetches the configuration documents. Whoever adds it to a node takes it away again when it calls back.</summary>
public sealed class ConfigUpdater : Component
{
    /// <summary>Fetches all of them, the profile first: it completes the addresses of the others.</summary>
    public IEnumerator<Wait?> LoadConfigFiles(Action? callback)
    {
        if (Config.configLoadFrom == ConfigLoadFrom.Web)
            yield return Load(Config.mstrProfileUrl, Config.SetProfileInfo, passesCaches: true);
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

    /// <summary>Fetches the list of servers anew.</summary>
    /// <param name="isQuiet">Without success the old list stays, and nobody is asked.</param>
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
        string address, Func<string, bool> take, bool allowsEmpty = false, bool passesCaches = false, bool isQuiet = false) =>
        StartRoutine(Documents.Load([address], (text, _) => take(text), allowsEmpty, passesCaches, isQuiet));
}
