using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>What players show of themselves to others: name, picture, equipment.</summary>
public sealed class Profiles : RoleFeature
{
    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, OnMsgPlayerInfo);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, OnSNSCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME, MessageDefine.ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE, OnMsgChangeNameCallBack);
    }

    private void OnMsgPlayerInfo(MessageValues read) => Unbuilt.Here();

    private void OnSNSCallBack(MessageValues read) => Unbuilt.Here();

    private static void OnMsgChangeNameCallBack(MessageValues read) => UIManager.HidePanel<ChangeNamePanel>();
}
