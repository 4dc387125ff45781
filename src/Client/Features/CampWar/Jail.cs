/*
 * Gives access to the role's jail figures and, when the role enters, mirrors the table of
 * punishments and registers the handlers for two kinds of server message.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.CampWar;

/// <summary>Where the role sits for its crimes, and whom it can plead for.</summary>
public sealed class Jail : RoleFeature
{
    public readonly JailPunishRecordData jailPunishRecrod = new();

    /// <summary>
    /// Read from the role's properties on each access, with 0 as the fallback, so no copy can go
    /// stale.
    /// </summary>
    public int inJailTime => Role.IntOf(ObjPropDefine.InJailTime, 0);

    public int pleadNum => Role.IntOf(ObjPropDefine.PropPleadNum, 0);

    public int insultNum => Role.IntOf(ObjPropDefine.PropInsultNum, 0);

    public override void OnEnter()
    {
        Mirror(jailPunishRecrod);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_JAIL, OnResceiveJailMsg);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, OnProsonerMsgReceive);
    }

    private void OnResceiveJailMsg(MessageValues read) => Unbuilt.Here();

    private void OnProsonerMsgReceive(MessageValues read) => Unbuilt.Here();
}
