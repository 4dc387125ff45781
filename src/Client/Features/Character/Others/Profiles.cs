using Orrin.Client.Features.Chat;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Character;

/// <summary>What players show of themselves to others: name, looks, equipment, mounts, partners.</summary>
public sealed class Profiles : RoleFeature
{
    /// <summary>Tells of each page of an answer, with its whole message. It doesn't say who asked.</summary>
    public Listeners<(SNS_DATA_Em About, ValueList Page)> PageArrived { get; } = new();

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, OnMsgPlayerInfo);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, read => PageArrived.Raise(((SNS_DATA_Em)read.Int(), read.All)));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME, ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE, static _ => UIManager.HidePanel<ChangeNamePanel>());
    }

    /// <summary>Asks for a part of another player's profile.</summary>
    public static void Ask(SNS_DATA_Em about, string roleName) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, about, WideStr.Make(roleName));

    /// <summary>Asks for single properties of another player.</summary>
    public static bool OnLogicQueryPlayerInfo(string roleName, params object[] properties)
        => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_PLAYER_PROP_DATA, [0, WideStr.Make(roleName), .. properties.Select(static property => $"{property}")]);

    /// <summary>Each property comes with its name and type. One without a value has none of the types that are known.</summary>
    private static void OnMsgPlayerInfo(MessageValues read)
    {
        if (read.Int() != 0)
            return;
        string roleName = read.Skip().WideText();
        var properties = new Dictionary<string, PlayerQueryInfo>();
        while (read.HasMore)
        {
            string name = read.Text();
            properties[name] = PlayerQueryInfo.Read(name, (VarType)(byte)read.Int(), read);
        }
        ChatModule.OnPlayerQueryInfoCallback(roleName, properties);
    }
}
