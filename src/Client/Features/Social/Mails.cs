using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>The player's letters.</summary>
public sealed class Mails : RoleFeature
{
    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, OnMailMessageCallback);

    public override void OnReady() => RequestMailData();

    /// <summary>Asks how much mail there is.</summary>
    public static void RequestMailData() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL);

    private void OnMailMessageCallback(MessageValues read) => Unbuilt.Here();
}
