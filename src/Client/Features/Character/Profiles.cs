using Orrin.Client.App;
using Orrin.Client.Features.Chat;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>What players show of themselves to others: name, looks, equipment, mounts, partners.</summary>
public sealed class Profiles : RoleFeature
{
    /// <summary>Tells what the server knows of a player who was asked for.</summary>
    public Listeners<PlayerQueryInfo> PlayerInfo { get; } = new();

    /// <summary>Tells of each page of a profile, with its whole message. It doesn't say who asked.</summary>
    public Listeners<(MessageDefine.SNS_DATA_Em About, ValueList Page)> PageArrived { get; } = new();

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, OnMsgPlayerInfo);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, read => PageArrived.Raise(((MessageDefine.SNS_DATA_Em)read.Int(), read.All)));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME,
            MessageDefine.ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE, OnMsgChangeNameCallBack);
    }

    /// <summary>Asks for properties of a player, wherever he is. <see cref="PlayerInfo"/> brings the answer.</summary>
    public static void OnLogicQueryPlayerInfo(string name, IEnumerable<string> properties) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_PLAYER_PROP_DATA, [0, WideStr.Make(name), .. properties]);

    /// <summary>Asks for a part of a player's profile. <see cref="PageArrived"/> brings the answer.</summary>
    public static void Ask(MessageDefine.SNS_DATA_Em about, string roleName) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, about, WideStr.Make(roleName));

    private void OnMsgPlayerInfo(MessageValues read)
    {
        if (read.Int() != 0)
            return;
        string name = read.Skip().WideText();
        var properties = new Dictionary<string, string>();
        while (read.HasMore)
        {
            string property = read.Text();
            if ((VarType)(read.Int() & 0xFF) is >= VarType.VT_BOOL and <= VarType.VT_WIDESTR)
                properties[property] = read.AnyText();
        }

        var info = new PlayerQueryInfo(name, properties);
        ChatModule.OnPlayerQueryInfoCallback(info);
        PlayerInfo.Raise(info);
    }

    private void OnMsgChangeNameCallBack(MessageValues read)
    {
        // After a lost connection the login asks for this role, also when it leads home from another server, and the next choice of roles
        // begins with it.
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        login.SelectedRole = Role.Name;
        if (login.GetAccountHandler() is { HomeRole.Length: > 0 } account)
            account.HomeRole = Role.Name;
        Config.SaveRoleName(Role.Name);
        UIManager.HidePanel<ChangeNamePanel>();
    }
}
