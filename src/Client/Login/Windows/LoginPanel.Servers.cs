using System.Globalization;
using Orrin.Client.App;
using Orrin.Client.Resources;

namespace Orrin.Client.Login;

/// <summary>The chosen server, and the list to choose another one from.</summary>
public sealed partial class LoginPanel
{
    private ServerInfo? _serverInfo;
    private ConfigUpdater? _updater;
    private Node _serverListPanel = null!;
    private Node _serverListParent = null!;
    private Node _areaListParent = null!;
    private Button _lastServer = null!;

    private static ServerStateManager Servers => ServerStateManager.GetInstance();

    /// <summary>A server's state as a coloured text.</summary>
    public static string GetServerState(int state)
    {
        (string color, int text) = state switch
        {
            0 => ("#A9AEA8", 2),
            1 => ("#7CC7A6", 3),
            2 => ("#CDA45E", 4),
            3 => ("#E8684C", 4),
            _ => ("#A9AEA8", 1),
        };
        return UtilTools.FormatWith(TextManager.GetUIString("RolePanel_Bond_isActivated"), color,
            TextManager.GetString($"ServerStatus0{text}"));
    }

    /// <summary>The sprite for a server's state. Unknown states are shown as maintenance.</summary>
    internal static string IconOf(ServerInfo server) => server.State is >= 0 and <= 3 ? $"00{4 - server.State}" : "005";

    /// <summary>Selects a server and closes the list.</summary>
    internal void SetCurSelectServer(ServerInfo info)
    {
        CloseServerList();
        Choose(info);
        if (info.State is < 1 or > 3)
            SystemPrompt.ShowMsgBox(
                TextManager.GetUIString("DownloadPanel_Desc02"),
                info.Sremark.Length > 0 ? info.Sremark : ErrorCode.GetErrorStr(int.Parse(MaintenanceCode), ""));
    }

    private void InitServers()
    {
        _serverListPanel = Need("ServerListPanelMask");
        _serverListParent = Need("ServerListPanel/ServerList/Scroll/Viewport/List");
        _areaListParent = Need("ServerListPanel/AreaList/Scroll/Viewport/List");
        _lastServer = Need<Button>("ServerListPanelMask/ServerListPanel/LastServer/LastServerBtn");
        PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_AreaGrounpItem, Need("ServerListPanel/AreaList/Scroll/Temp"));
        UIManager.CreateUIPrefabPool<ServerListItem>(PoolManagerUtils.PoolKey.Prefab_ServerItem,
            Need("ServerListPanel/ServerList/Scroll/Temp"));
        BindButton(Need<Button>("ServerListBtn"), OpenServerList);
        BindButton(Need<Button>("ServerListPanelMask/BG"), CloseServerList, ButtonAniType.none);
        BindButton(Need<Button>("ServerListPanel/CloseBtn"), CloseServerList);
    }

    /// <summary>Selects the last used server, or else one from the list.</summary>
    private void ShowServer(string lastId)
    {
        if (Servers.serverList.TryGetValue(lastId, out var last))
            Config.mCurServerInfo = last;
        Choose(Config.mCurServerInfo ?? FindServer());
    }

    /// <summary>A recommended server, or else the first.</summary>
    private static ServerInfo? FindServer() => Servers.GetRecommendServerInfo() ?? Servers.serverList.Values.FirstOrDefault();

    private void Choose(ServerInfo? server)
    {
        _serverInfo = server;
        Need<Text>("Group1/ServerListBtn/ServerListBtnText").Content = server?.Name ?? TextManager.GetUIString("NoServer") ?? "";
        var icon = Need<UISprite>("Group1/ServerListBtn/Icon");
        icon.Node.Active = server != null;
        if (server == null)
            return;
        icon.spriteName = IconOf(server);
        (Login.StageLoginGame.ServerIP, Login.StageLoginGame.ServerPort) = (server.IP, server.Port);
    }

    /// <summary>Reloads the server list, which can change while the window is open. After a failure the old list stays.</summary>
    private void RefreshServers()
    {
        if (_updater != null || Config.mstrServersUrl.Length == 0)
            return;
        _updater = Node.AddComponent<ConfigUpdater>();
        _updater.StartRoutine(_updater.LoadServerList(() =>
        {
            _updater.Destroy();
            UpdateChoice();
            Servers.RequestServerState(() =>
            {
                if (this != null && IsShow())
                    UpdateChoice();
            });
        }, isQuiet: true));
    }

    /// <summary>Selects the same server again, with its new data, or another one if it is gone.</summary>
    private void UpdateChoice() => Choose(Servers.serverList.GetValueOrDefault(_serverInfo?.ID ?? "") ?? FindServer());

    private void OpenServerList()
    {
        _serverListPanel.Active = true;
        ShowLastServer();
        foreach (int area in Servers.areaDic.mList)
            AddArea(area);
        if (Servers.areaDic.Count > 0)
            ShowArea(_serverInfo != null && Servers.areaDic.ContainsKey(_serverInfo.AreaGroupId)
                ? _serverInfo.AreaGroupId
                : Servers.areaDic.mList[0]);
    }

    private void CloseServerList()
    {
        UIManager.ClearUIPrefabPool(PoolManagerUtils.PoolKey.Prefab_ServerItem);
        PoolManagerUtils.ClearPools(PoolManagerUtils.PoolKey.Prefab_AreaGrounpItem);
        _serverListPanel.Active = false;
    }

    private void ShowLastServer()
    {
        bool isKnown = Servers.serverList.TryGetValue(Config.mCurServerInfo?.ID ?? "", out var last);
        _lastServer.Node.Active = isKnown;
        Need("LastServer/Nowhere").Active = !isKnown;
        if (!isKnown)
            return;
        BindButton(_lastServer, () => SetCurSelectServer(last!));
        Need<Text>("LastServerBtn/LastServerNameText").Content = last!.Name;
        Need<UISprite>("LastServerBtn/StatusIcon").spriteName = IconOf(last);
        Need("LastServerBtn/New").Active = last.NewService == 1;
        Need("LastServerBtn/Recommend").Active = last.Recommend == 1;
    }

    private void AddArea(int area)
    {
        if (PoolManagerUtils.PopPrefab(PoolManagerUtils.PoolKey.Prefab_AreaGrounpItem).OrNull() is not { } node)
            return;
        node.AttachTo(_areaListParent);
        node.Name = area.ToString(CultureInfo.InvariantCulture);
        node.FindBelow("AreaNameText")!.GetComponent<Text>()!.Content =
            Config.mServerGroupDic.GetValueOrDefault(area) is { Length: > 0 } name ? name
                : UtilTools.FormatWith(TextManager.GetUIString("LoginPanel_ServerLiset_AreaName"), area);
        BindButton(node.GetComponent<Button>(), () => ShowArea(area));
    }

    private void ShowArea(int area)
    {
        string chosen = area.ToString(CultureInfo.InvariantCulture);
        foreach (var button in _areaListParent.Children)
            button.GetComponent<Button>()!.IsChosen = button.Name == chosen;

        UIManager.ClearUIPrefabPool(PoolManagerUtils.PoolKey.Prefab_ServerItem);
        // The list may have been reloaded since the area's button was created.
        foreach (var server in Servers.areaDic.GetValueOrDefault(area) ?? [])
        {
            if (UIManager.PopPrefab<ServerListItem>(PoolManagerUtils.PoolKey.Prefab_ServerItem).OrNull() is not { } line)
                continue;
            line.Node.AttachTo(_serverListParent);
            line.Open(server, (Action<ServerInfo>)SetCurSelectServer);
            line.UpdateSelectGo(server.ID == _serverInfo?.ID);
            if (server.Recommend == 1)
                line.Node.SiblingIndex = 0;
        }
    }
}
