/*
 * Lets the role ask the server about unread mail; the request goes out as a system mail message
 * and the method itself returns no count.
 */
using Orrin.Client.Messages;

namespace Orrin.Client.Role;

/// <summary>Friends, masters and mail.</summary>
public partial class CRoleObject
{
    /// <summary>Asks how much mail there is.</summary>
    public void RequestMailData() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL);

    private void RegistPlayerOnlineChange() => Unbuilt.Here();

    private void UnRegistPlayerOnlineChange() => Unbuilt.Here();

    private void ClearMasterAndApperntice() => Unbuilt.Here();
}
