using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Combat;

/// <summary>Fights that players agree on.</summary>
public sealed class Duels : RoleFeature
{
    /// <summary>The role fights another player in a duel.</summary>
    public bool bPVP;

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, OnResceivePVPMsg);

    /// <summary>Shows a challenge, to be taken up or declined.</summary>
    public void OnReceiveChallenge(int milliseconds, string challenger, long killTime) => Unbuilt.Here();

    /// <param name="answer">1 takes the challenge up.</param>
    public void ReplyChallenge(int answer) => Unbuilt.Here();

    private void OnResceivePVPMsg(MessageValues read) => Unbuilt.Here();
}
