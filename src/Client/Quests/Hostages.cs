using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Whom the role carries off, and who carries it off.</summary>
public sealed class Hostages : RoleFeature
{
    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, OnResceiveKidnapMsg);

    private void OnResceiveKidnapMsg(MessageValues read) => Unbuilt.Here();
}
