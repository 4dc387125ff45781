using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Combat;

/// <summary>Fights that players agree on.</summary>
public sealed class Duels : RoleFeature
{
    /// <summary>The role fights another player in a duel.</summary>
    public bool bPVP;

    /// <summary>The game has them: without them nobody is asked for one.</summary>
    public static bool AreThere => Unbuilt.Here(false);

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, OnResceivePVPMsg);

    /// <summary>Shows a challenge, to be taken up or declined.</summary>
    public void OnReceiveChallenge(int milliseconds, string challenger, long killTime) => Unbuilt.Here();

    /// <param name="answer">1 takes the challenge up.</param>
    public void ReplyChallenge(int answer) => Unbuilt.Here();

    /// <summary>Asks another player for a duel. Both must stand on open ground.</summary>
    public static void RequestPVP(CGameObject other)
    {
        if (ObjectManager.mRole is { } role && other.mFBX != null && IsOnOpenGround(role) && IsOnOpenGround(other))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP,
                (int)MessageDefine.C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, WideStr.Make(other.Name));
        else
            SystemText.ShowMsgTips(TextManager.GetUIString("PVP_Faild"), PromptType.Style.OK);
    }

    private static bool IsOnOpenGround(CGameObject one) => GameSceneManager.scene?.isValidWalkForStaticGrid(one.Position, 1) == true;

    private void OnResceivePVPMsg(MessageValues read) => Unbuilt.Here();
}
