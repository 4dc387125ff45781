using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.CampWar;

/// <summary>The battle of each against all.</summary>
public sealed class AsuraBattle : RoleFeature
{
    public readonly AsuraFightRecordData asuraFightRecordData = new();

    public override void OnEnter()
    {
        Mirror(asuraFightRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, OnMsgAsuraBattle);
    }

    private void OnMsgAsuraBattle(MessageValues read) => Unbuilt.Here();
}
