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

/// <summary>Fights on which two players agree where they meet. Nobody dies of them.</summary>
public sealed class Duels : RoleFeature
{
    private const int Fights = 12;

    /// <summary>So many seconds after a duel its last blows may still be seen.</summary>
    private const double Aftermath = 5;

    /// <summary>The role fights another player in a duel.</summary>
    public bool bPVP { get; private set; }

    /// <summary>When the last duel ended.</summary>
    private double _ended = double.NegativeInfinity;

    /// <summary>Whoever strikes the role now may do it for a duel, and means no harm.</summary>
    public bool MayBeStruck => bPVP || World.Current.Clock.RealTime < _ended + Aftermath;

    /// <summary>The duel took the leaps away, and gives them back.</summary>
    private bool _changeQG;

    /// <summary>Tells how many seconds the duel lasts, and 0 when it is over.</summary>
    public Listeners<int> Changed { get; } = new();

    /// <summary>Whether the role fights a duel, or is about to.</summary>
    public bool CurrentActionInPVP => Role.IntOf(ObjPropDefine.CurAction, 0) == Fights;

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, OnResceivePVPMsg);

    /// <summary>Asks another player for a duel. Both must stand on open ground.</summary>
    public static void RequestPVP(CGameObject other)
    {
        if (ObjectManager.mRole is { } role && other.mFBX != null && IsOnOpenGround(role) && IsOnOpenGround(other))
            Ask(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, WideStr.Make(other.Name));
        else
            SystemText.ShowMsgTips(TextManager.GetUIString("PVP_Faild"), PromptType.Style.OK);
    }

    public static void ReplyPVP(string name, InformalPVPResponse answer) =>
        Ask(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_RESPONSE, WideStr.Make(name), (int)answer);

    public static void GiveUpPVP() => Ask(C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_GIVEUP);

    private static void Ask(C2S_InformalPVP_SubMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, [(int)about, .. values]);

    private static bool IsOnOpenGround(CGameObject one) => GameSceneManager.scene?.isValidWalkForStaticGrid(one.Position, 1) == true;

    private void OnResceivePVPMsg(MessageValues read)
    {
        switch ((S2C_InformalPVP_SubMsg)read.Int())
        {
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_REQUEST:
                OnPVPRequest(read.Text(), read.Int());
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_READY_TIME:
                UIManager.HideAllPanelAboveNormal(false);
                CountDownPanel.Count(read.Int(), CountDownPanel.CountDownType.ready);
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_TIME:
                OnPvpTime(read.Int());
                break;
            case S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT:
                foreach (var (name, result) in read.List(() => (read.Text(), (InformalPVPResult)read.Int())))
                    ObjectManager.FindObjectByName(name)?.DoAction(
                        result == InformalPVPResult.INFORMAL_PVP_RESULT_WIN ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
                OnPVPResult();
                break;
        }
    }

    private static void OnPVPRequest(string name, int seconds) => SystemPrompt.AskFor(
        $"duel {name}", UtilTools.FormatWith(TextManager.GetUIString("SystemPrompt_PVP"), Text.Escape(name)),
        () => ReplyPVP(name, InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE),
        () => ReplyPVP(name, InformalPVPResponse.INFORMAL_PVP_RESPONSE_REFUSE),
        title: "GuildInfoPanel_PVP", sureText: "GuildInfoPanel_AgreeApply", cancelText: "GuildInfoPanel_RefuseApply", patience: seconds);

    private void OnPvpTime(int seconds)
    {
        bPVP = true;
        Role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        if (Role.canUseQinggong)
        {
            _changeQG = true;
            Role.CanUseQinggong(false);
        }

        Changed.Raise(seconds);
    }

    private void OnPVPResult()
    {
        bPVP = false;
        _ended = World.Current.Clock.RealTime;
        HangUpManager.CloseHangup();
        SkillControl.CancelLockTarget();
        if (_changeQG)
            Role.CanUseQinggong(true);
        _changeQG = false;
        Changed.Raise(0);
    }
}

/// <summary>In the main window: how long the duel still takes, and the way to give it up.</summary>
public sealed class DuelBlock : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => role.Get<Duels>().Changed.Add(this, Show);

    protected internal override void OnLeave() => Show(0);

    private void Show(int seconds)
    {
        var way = Node.GetComponent<WayOut>()!;
        if (seconds > 0)
            way.Begin(this, seconds, Duels.GiveUpPVP, "PVP_GiveUP");
        else
            way.End(this);
    }
}
