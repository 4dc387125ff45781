using Orrin.Client.Combat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rivals;

/// <summary>Duels between two players who have agreed to fight. Nobody dies in them.</summary>
public sealed class Duels : RoleFeature
{
    private const int DuelAction = 12;

    /// <summary>The last hits of a duel can be displayed this long after its end.</summary>
    private const double LateHitSeconds = 5;

    /// <summary>True while the role fights a duel.</summary>
    public bool bPVP { get; private set; }

    private double _endTime = double.NegativeInfinity;

    /// <summary>Whether a hit on the role can come from a duel. The player isn't offered another fight mode then.</summary>
    public bool AllowsDuelHits => bPVP || World.Current.Clock.RealTime < _endTime + LateHitSeconds;

    /// <summary>The duel has disabled the role's leaps, and enables them again at its end.</summary>
    private bool _hasDisabledQinggong;

    /// <summary>Raised with the duel's duration in seconds, and with 0 at its end.</summary>
    public Listeners<int> Changed { get; } = new();

    /// <summary>Whether the role fights a duel, or is about to.</summary>
    public bool CurrentActionInPVP => Role.IntOf(ObjPropDefine.CurAction, 0) == DuelAction;

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, OnResceivePVPMsg);

    /// <summary>Challenges another player to a duel. Both must stand on open ground.</summary>
    public static void RequestPVP(CGameObject other)
    {
        if (ObjectManager.mRole is { } role && other.mFBX != null && IsOnOpenGround(role) && IsOnOpenGround(other))
            Send(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, WideStr.Make(other.Name));
        else
            SystemText.ShowMsgTips(TextManager.GetUIString("PVP_Faild"), PromptType.Style.OK);
    }

    public static void ReplyPVP(string name, InformalPVPResponse answer) =>
        Send(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_RESPONSE, WideStr.Make(name), (int)answer);

    public static void GiveUpPVP() => Send(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_GIVEUP);

    private static void Send(C2S_InformalPVP_SubMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, [(int)message, .. values]);

    private static bool IsOnOpenGround(CGameObject player) => GameSceneManager.scene?.isValidWalkForStaticGrid(player.Position, 1) == true;

    private void OnResceivePVPMsg(MessageValues message)
    {
        switch ((S2C_InformalPVP_SubMsg)message.Int())
        {
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_REQUEST:
                OnPVPRequest(message.Text(), message.Int());
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_READY_TIME:
                UIManager.HideAllPanelAboveNormal(false);
                CountDownPanel.Start(message.Int(), CountDownPanel.CountDownType.ready);
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_TIME:
                OnPvpTime(message.Int());
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT:
                foreach (var (name, result) in message.List(() => (message.Text(), (InformalPVPResult)message.Int())))
                    ObjectManager.FindObjectByName(name)?.DoAction(
                        result == InformalPVPResult.INFORMAL_PVP_RESULT_WIN ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
                OnPVPResult();
                break;
        }
    }

    private static void OnPVPRequest(string name, int seconds) => SystemPrompt.ShowPlayerQuestion(
        $"duel {name}", UtilTools.FormatWith(TextManager.GetUIString("SystemPrompt_PVP"), Text.Escape(name)),
        () => ReplyPVP(name, InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE),
        () => ReplyPVP(name, InformalPVPResponse.INFORMAL_PVP_RESPONSE_REFUSE),
        title: "GuildInfoPanel_PVP", sureText: "GuildInfoPanel_AgreeApply", cancelText: "GuildInfoPanel_RefuseApply",
        answerSeconds: seconds);

    private void OnPvpTime(int seconds)
    {
        bPVP = true;
        Role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        if (Role.canUseQinggong)
        {
            _hasDisabledQinggong = true;
            Role.CanUseQinggong(false);
        }

        Changed.Raise(seconds);
    }

    private void OnPVPResult()
    {
        bPVP = false;
        _endTime = World.Current.Clock.RealTime;
        HangUpManager.CloseHangup();
        SkillControl.CancelLockTarget();
        if (_hasDisabledQinggong)
            Role.CanUseQinggong(true);
        _hasDisabledQinggong = false;
        Changed.Raise(0);
    }
}

/// <summary>The duel's remaining time in the main window, and the button to give up.</summary>
public sealed class DuelBlock : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => role.Get<Duels>().Changed.Add(this, Show);

    protected internal override void OnLeave() => Show(0);

    private void Show(int seconds)
    {
        var exit = Node.GetComponent<WayOut>()!;
        if (seconds > 0)
            exit.Begin(this, seconds, Duels.GiveUpPVP, "PVP_GiveUP");
        else
            exit.End(this);
    }
}
