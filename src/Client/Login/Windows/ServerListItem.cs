namespace Orrin.Client.Login;

/// <summary>A row of the server list.</summary>
[Layout("LoginPanel/ServerListPanel/ServerList/Scroll/Temp")]
public sealed class ServerListItem : SubPanelLogic
{
    private ServerInfo? _data;
    private Action<ServerInfo>? _choose;

    /// <summary>Shows whether this row's server is the chosen one.</summary>
    public void UpdateSelectGo(bool isSelected) => Node.GetComponent<Button>()!.IsChosen = isSelected;

    protected override void OnInit() => BindButton(Node.GetComponent<Button>(), () => _choose?.Invoke(_data!));

    /// <param name="args">The server, and the action that chooses it.</param>
    protected override void OnOpen(params object?[] args)
    {
        (_data, _choose) = ((ServerInfo)args[0]!, (Action<ServerInfo>)args[1]!);
        Need<Text>("ServerNameText").Content = _data.Name;
        Need<Text>("StateText").Content = LoginPanel.GetServerState(_data.State);
        Need<UISprite>("StatusIcon").spriteName = LoginPanel.IconOf(_data);
        Need("New").Active = _data.NewService == 1;
        Need("Recommend").Active = _data.Recommend == 1;
    }

    protected override void OnClose() => (_data, _choose) = (null, null);
}
