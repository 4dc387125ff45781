using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Chat;

/// <summary>What others say, as the server passes it on.</summary>
public sealed class ChatNews : RoleFeature
{
    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, OnMsgChatSystemCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, OnMsgChatPlayerCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, OnMsgChatHistroyCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GMCC, OnMsgGmcc);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, OnMsgCrossChat);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RESPONSE_HISTORY_CHAT, OnMsgCrossChatHISTORY);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DEL_HISTORY_CHAT, OnMsg_DEL_HISTORY_CHAT);
    }

    private void OnMsgChatSystemCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgChatPlayerCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgChatHistroyCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgGmcc(MessageValues read) => Unbuilt.Here();

    private void OnMsgCrossChat(MessageValues read) => Unbuilt.Here();

    private void OnMsgCrossChatHISTORY(MessageValues read) => Unbuilt.Here();

    private void OnMsg_DEL_HISTORY_CHAT(MessageValues read) => Unbuilt.Here();
}
