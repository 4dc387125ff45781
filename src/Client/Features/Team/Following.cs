using System.Numerics;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team;

/// <summary>Lets the role go where the leader of its team goes, and fight when he fights.</summary>
public sealed class Following : RoleFeature
{
    private const float TransferSeconds = 2;
    private const int LastOpenScene = 499;
    private const float StopShort = 2;

    /// <summary>So many seconds may pass until the role is there.</summary>
    private const double Travel = 5;

    /// <summary>Whoever isn't let in hears so, but not at each step that the leader takes there.</summary>
    private const double AtTheDoor = 30;

    private const string NextLook = "FollowLeader";

    private double _asksAgain;
    private double _knocksAgain;

    /// <summary>The role is on its way to the leader.</summary>
    private bool _isComing;

    /// <summary>The role fights because the leader does.</summary>
    private bool _fightsAlong;

    /// <summary>Whoever guards the team's cart stays on it, wherever the leader walks meanwhile.</summary>
    private bool MayFollow => CRoleObject.followState && !Role.RidesAlong;

    private TeamMemberRecord Team => Role.Get<Teams>().teamMemberRecordData;

    /// <summary>Tells whether the role follows from now on.</summary>
    public Listeners<bool> Changed { get; } = new();

    public override void OnEnter()
    {
        // His place comes as two numbers, one after the other: between them it is nowhere.
        Team.MemberPosChanged.Add(this, _ => TimerManager.AddDelayTimer(NextLook, 0, _ =>
        {
            if (Team.GetTeamLeader() is { } leader)
                TeamLeaderPosChanged(leader);
        }));
        Team.teamLeaderFightState.Add(this, TeamLeaderFightStateCallBack);
        HangUpManager.Switched.Add(this, isOn => _fightsAlong &= isOn);
    }

    public override void OnLeave() => TimerManager.Destroy(NextLook);

    /// <summary>Follows the leader of the team, or no more. Some places forbid it, which the player is told.</summary>
    public void SetFollowState(bool follows)
    {
        follows &= Team.GetTeamLeader()?.memName != Role.Name;
        if (!follows)
            Take(false);
        if (Team.GetTeamLeader() is not { } leader)
            return;
        if (follows)
        {
            if (WhyNot(leader) is { } reason)
            {
                SystemText.ShowNoneSystemText(reason, true);
                return;
            }

            CRoleObject.followState = true;
            _asksAgain = _knocksAgain = 0;
            TeamLeaderPosChanged(leader);
            if (!CRoleObject.followState)
                return;
        }

        Take(follows);
        Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW, follows ? 1 : 0);
    }

    internal static void Send(TeamPanel.SubMessageId request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, [(int)request, .. values]);

    private void Take(bool follows)
    {
        CRoleObject.followState = follows;
        if (!follows && _fightsAlong)
            HangUpManager.CloseHangup();
        Changed.Raise(follows);
    }

    private string? WhyNot(TeamMemeberRecordItem leader)
    {
        if (Role.Get<Escorts>().EscortID != 0)
            return TextManager.GetUIString("EscortNotFollow");
        bool isBarred = GameSceneManager.GetSceneMode() == SceneMode.GuildStation
            ? leader.guildName != Role.mstrGuildName
            : GameSceneManager.sceneType == SceneType.Single;
        return isBarred ? TextManager.GetUIString("AntiSetFollowState") : null;
    }

    private void TeamLeaderPosChanged(TeamMemeberRecordItem leader)
    {
        if (!Role.mRoleReady || !MayFollow || leader.memName == Role.Name)
            return;
        if (leader.roleSceneId == GameSceneManager.sceneID)
            FollowHere(leader);
        else if (GameSceneManager.GetSceneMode() is SceneMode.GuildStation or SceneMode.WorldBoss)
            GoOut();
        else
            FollowAbroad(leader);
    }

    private void FollowHere(TeamMemeberRecordItem leader)
    {
        float way = Team.GetDisBetweenLeader();
        if (way > GameConfigManager.GetFloatVal("transferDistance"))
        {
            if (!Role.Dead && IsTimeFor(ref _asksAgain, Travel))
                Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_TRANSFER_CAPTAIN_SITE);
            FightAlong(leader);
        }
        else if (way > GameConfigManager.GetFloatVal("followDistance"))
        {
            HangUpManager.CloseHangup();
            Walk(leader, () =>
            {
                _isComing = false;
                FightAlong(Team.GetTeamLeader());
            });
            _isComing = true;
        }
        else
        {
            // He has come nearer by himself.
            if (_isComing)
                FindRoadTool.BreakAutoMove();
            _isComing = false;
            FightAlong(leader);
        }
    }

    private static bool IsTimeFor(ref double next, double pause)
    {
        double now = World.Current.Clock.RealTime;
        if (now < next)
            return false;
        next = now + pause;
        return true;
    }

    private void FightAlong(TeamMemeberRecordItem? leader)
    {
        if (leader is not { fightState: 1 } || !CRoleObject.followState || HangUpManager.Hangup || Role.IsAtPeace)
            return;
        HangUpManager.SetHangUp();
        _fightsAlong = HangUpManager.Hangup;
    }

    private static void Walk(TeamMemeberRecordItem leader, Action? whenThere) =>
        FindRoadTool.FindPath($"{leader.roleSceneId}", new Vector3(leader.posX, 0, leader.posY),
            StopShort, whenThere, null, StopShort, bTransfer: true);

    private static void GoOut() => Transfer(static () =>
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.GuildStation)
            GuildLife.OnLogicLeaveGuildStation();
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE,
                (int)MessageDefine.CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
    });

    private void FollowAbroad(TeamMemeberRecordItem leader)
    {
        string script = TemplateManager.GetTemplateData<SceneClientData>()?.GetTemplate(leader.roleSceneId)?.script ?? "";
        switch (GameSceneManager.GetSceneType(script))
        {
            case SceneMode.WorldBoss:
                if (IsTimeFor(ref _knocksAgain, AtTheDoor))
                    GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE,
                        (int)MessageDefine.CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, leader.roleSceneId);
                break;
            case SceneMode.GuildStation:
                if (leader.guildName == Role.mstrGuildName)
                    Transfer(GuildLife.OnLogicEnterGuildStation);
                break;
            case var _ when leader.roleSceneId > LastOpenScene:
                SystemText.ShowNoneSystemText(TextManager.GetUIString("AntiSetFollowState"), true);
                SetFollowState(false);
                break;
            default:
                Walk(leader, null);
                break;
        }
    }

    private static void Transfer(Action whenFull) =>
        PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(whenFull, PlayerMainPanel.TransformIconType.TRANSFORM, TransferSeconds);

    private void TeamLeaderFightStateCallBack(TeamMemeberRecordItem leader)
    {
        if (!MayFollow || leader.roleSceneId != GameSceneManager.sceneID)
            return;
        if (leader.fightState == 1)
            FightAlong(leader);
        else
            HangUpManager.CloseHangup();
    }
}
