using Orrin.Client.App;
using Orrin.Client.Features.Chat;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Queries about players, and the player's own change of name.</summary>
public sealed class Profiles : RoleFeature
{
    /// <summary>Raised with the answer to <see cref="OnLogicQueryPlayerInfo"/>.</summary>
    public Listeners<PlayerQueryInfo> PlayerInfo { get; } = new();

    /// <summary>Raised with each page of a profile: the part that was requested, and the whole message.</summary>
    public Listeners<(MessageDefine.SNS_DATA_Em About, ValueList Page)> PageArrived { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, OnMsgPlayerInfo);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
            message => PageArrived.Raise(((MessageDefine.SNS_DATA_Em)message.Int(), message.All)));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME,
            MessageDefine.ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE, OnMsgChangeNameCallBack);
    }

    /// <summary>Requests properties of a player in any scene. <see cref="PlayerInfo"/> brings the answer.</summary>
    public static void OnLogicQueryPlayerInfo(string name, IEnumerable<string> properties) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_PLAYER_PROP_DATA, [0, WideStr.Make(name), .. properties]);

    /// <summary>Requests a part of a player's profile. <see cref="PageArrived"/> brings the answer.</summary>
    public static void RequestPage(MessageDefine.SNS_DATA_Em subMessage, string roleName) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, subMessage, WideStr.Make(roleName));

    private void OnMsgPlayerInfo(MessageValues message)
    {
        if (message.Int() != 0)
            return;
        string name = message.Skip().WideText();
        var properties = new Dictionary<string, string>();
        while (message.HasMore)
        {
            string property = message.Text();
            if ((VarType)(message.Int() & 0xFF) is >= VarType.VT_BOOL and <= VarType.VT_WIDESTR)
                properties[property] = message.AnyText();
        }

        var info = new PlayerQueryInfo(name, properties);
        ChatModule.OnPlayerQueryInfoCallback(info);
        PlayerInfo.Raise(info);
    }

    private void OnMsgChangeNameCallBack(MessageValues message)
    {
        // The login needs the new name to reconnect, to return from another server, and to preselect the role next time.
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        login.SelectedRole = Role.Name;
        if (login.GetAccountHandler() is { HomeRole.Length: > 0 } account)
            account.HomeRole = Role.Name;
        Config.SaveRoleName(Role.Name);
        UIManager.HidePanel<ChangeNamePanel>();
    }
}
