using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.CampWar;

/// <summary>The battle of each against all.</summary>
public sealed class AsuraBattle : RoleFeature
{
    public readonly AsuraFightRecordData asuraFightRecordData = new();

    /// <summary>The role may gather; otherwise it has to hand in first.</summary>
    public bool bCanCollect { get; private set; } = true;

    /// <param name="thing">The identity of what the role has gathered.</param>
    public static void OnLogicAsuraCollect(string thing) => Unbuilt.Here();

    public static void OnLogicAsuraSubmit() => Unbuilt.Here();

    public override void OnEnter()
    {
        Mirror(asuraFightRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, OnMsgAsuraBattle);
    }

    private void OnMsgAsuraBattle(MessageValues read) => Unbuilt.Here();
}
