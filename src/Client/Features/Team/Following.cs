/*
 * Keeps the role near its team leader and copies the leader's fighting. Changes in the team record
 * drive it: a new position leads through TeamLeaderPosChanged to a walk, a transfer request or a
 * scene change, and a new fight state switches auto combat. SetFollowState is the entry for the
 * player's choice; it tells the server and raises Changed through ApplyFollowState. The static
 * CRoleObject.followState holds the choice, while _fightsWithLeader and _isWalkingToLeader
 * remember what was started because of the leader.
 */
using System.Numerics;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team;

/// <summary>Makes the role follow its team leader, and fight while the leader fights.</summary>
public sealed class Following : RoleFeature
{
    private const float TransferBarSeconds = 2;
    private const float StopDistance = 2;

    /// <summary>The minimum interval between requests for a transfer, since the server needs some time for it.</summary>
    private const double TransferRequestSeconds = 5;

    /// <summary>The server answers a refused entry with a notice, which mustn't appear at each step of the leader.</summary>
    private const double EntryRequestSeconds = 30;

    private const string FollowTimer = "FollowLeader";

    /// <summary>
    /// Clock times before which IsDue refuses another request; zero makes the next one due at once.
    /// </summary>
    private double _nextTransferRequest;
    private double _nextEntryRequest;

    private bool _isWalkingToLeader;

    /// <summary>Auto combat is on because the leader fights.</summary>
    private bool _fightsWithLeader;

    /// <summary>A role that rides on the team's cart stays there.</summary>
    private bool CanFollow => CRoleObject.followState && !Role.RidesAlong;

    private TeamMemberRecord Team => Role.Get<Teams>().teamMemberRecordData;

    /// <summary>Raised with whether the role follows the leader, also if that hasn't changed.</summary>
    public Listeners<bool> Changed { get; } = new();

    public override void OnEnter()
    {
        // The leader's X and Z arrive one after the other. The timer waits until both are there.
        Team.MemberPosChanged.Add(this, _ => TimerManager.AddDelayTimer(FollowTimer, 0, _ =>
        {
            if (Team.GetTeamLeader() is { } leader)
                TeamLeaderPosChanged(leader);
        }));
        Team.teamLeaderFightState.Add(this, TeamLeaderFightStateCallBack);
        // A switch-off clears the flag, whoever caused it. A switch-on alone doesn't set it, so
        // combat that the player starts isn't taken for the leader's.
        HangUpManager.Switched.Add(this, isOn => _fightsWithLeader &= isOn);
    }

    /// <summary>
    /// A timer that is still waiting would otherwise act for a role that has left.
    /// </summary>
    public override void OnLeave() => TimerManager.Destroy(FollowTimer);

    /// <summary>Starts or stops following the team leader. If following is forbidden, the player gets a notice.</summary>
    public void SetFollowState(bool follows)
    {
        // The leader can't follow itself, so its request to follow becomes a request to stop.
        follows &= Team.GetTeamLeader()?.memName != Role.Name;
        if (!follows)
            ApplyFollowState(false);
        // Without a leader, stopping takes effect locally and the server gets no message.
        if (Team.GetTeamLeader() is not { } leader)
            return;
        if (follows)
        {
            if (FindRefusal(leader) is { } reason)
            {
                SystemText.ShowNoneSystemText(reason, true);
                return;
            }

            CRoleObject.followState = true;
            _nextTransferRequest = _nextEntryRequest = 0;
            TeamLeaderPosChanged(leader);
            // The first step can end following again: FollowToScene calls SetFollowState(false)
            // for a scene beyond LastOpenScene. That call has already told the server, and going
            // on would switch following back on.
            if (!CRoleObject.followState)
                return;
        }

        ApplyFollowState(follows);
        Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW, follows ? 1 : 0);
    }

    internal static void Send(TeamPanel.SubMessageId request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAM, [(int)request, .. values]);

    private void ApplyFollowState(bool follows)
    {
        CRoleObject.followState = follows;
        // Only combat that began because of the leader ends here; the player's own goes on.
        if (!follows && _fightsWithLeader)
            HangUpManager.CloseHangup();
        Changed.Raise(follows);
    }

    private string? FindRefusal(TeamMemeberRecordItem leader)
    {
        if (Role.Get<Escorts>().EscortID != 0)
            return TextManager.GetUIString("EscortNotFollow");
        // In a guild station, the leader must belong to the role's guild. Elsewhere only a scene
        // of type Single forbids following.
        bool isForbidden = GameSceneManager.GetSceneMode() == SceneMode.GuildStation
            ? leader.guildName != Role.mstrGuildName
            : GameSceneManager.sceneType == SceneType.Single;
        return isForbidden ? TextManager.GetUIString("AntiSetFollowState") : null;
    }

    private void TeamLeaderPosChanged(TeamMemeberRecordItem leader)
    {
        if (!Role.mRoleReady || !CanFollow || leader.memName == Role.Name)
            return;
        if (leader.roleSceneId == GameSceneManager.sceneID)
            FollowInScene(leader);
        else if (GameSceneManager.GetSceneMode() is SceneMode.GuildStation or SceneMode.WorldBoss)
            LeaveScene();
        else
            FollowToScene(leader);
    }

    private void FollowInScene(TeamMemeberRecordItem leader)
    {
        float distance = Team.GetDisBetweenLeader();
        // Suppose transferDistance is 30 and followDistance is 5: at 40 the role asks for a
        // transfer, at 12 it walks, and at 4 it stops and may fight.
        if (distance > GameConfigManager.GetFloatVal("transferDistance"))
        {
            // Dead is tested first, so that a dead role doesn't use up the interval.
            if (!Role.Dead && IsDue(ref _nextTransferRequest, TransferRequestSeconds))
                Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_TRANSFER_CAPTAIN_SITE);
            FightWithLeader(leader);
        }
        else if (distance > GameConfigManager.GetFloatVal("followDistance"))
        {
            HangUpManager.CloseHangup();
            WalkTo(leader, () =>
            {
                _isWalkingToLeader = false;
                // The leader is read again, because the team may have changed during the walk;
                // FightWithLeader accepts null.
                FightWithLeader(Team.GetTeamLeader());
            });
            _isWalkingToLeader = true;
        }
        else
        {
            if (_isWalkingToLeader)
                FindRoadTool.BreakAutoMove();
            _isWalkingToLeader = false;
            FightWithLeader(leader);
        }
    }

    private static bool IsDue(ref double next, double interval)
    {
        double now = World.Current.Clock.RealTime;
        if (now < next)
            return false;
        // Only a granted request moves the limit. With an interval of 5, one granted at 100
        // refuses a call at 103 and grants one at 105.
        next = now + interval;
        return true;
    }

    private void FightWithLeader(TeamMemeberRecordItem? leader)
    {
        // If auto combat is on already, this returns before _fightsWithLeader is set, so combat
        // begun by the player isn't claimed.
        if (leader is not { fightState: 1 } || !CRoleObject.followState || HangUpManager.Hangup || Role.IsFightForbidden)
            return;
        HangUpManager.SetHangUp();
        _fightsWithLeader = HangUpManager.Hangup;
    }

    /// <summary>
    /// The record's posY goes into Z, and the height is passed as 0.
    /// </summary>
    private static void WalkTo(TeamMemeberRecordItem leader, Action? onArrival) =>
        FindRoadTool.FindPath($"{leader.roleSceneId}", new Vector3(leader.posX, 0, leader.posY),
            StopDistance, onArrival, null, StopDistance, bTransfer: true);

    private static void LeaveScene() => Transfer(static () =>
    {
        // Runs when the transfer bar has finished, so the scene mode is the one of that moment.
        if (GameSceneManager.GetSceneMode() == SceneMode.GuildStation)
            GuildLife.OnLogicLeaveGuildStation();
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE,
                (int)MessageDefine.CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
    });

    private void FollowToScene(TeamMemeberRecordItem leader)
    {
        string script = TemplateManager.GetTemplateData<SceneClientData>()?.GetTemplate(leader.roleSceneId)?.script ?? "";
        switch (GameSceneManager.GetSceneType(script))
        {
            case SceneMode.WorldBoss:
                if (IsDue(ref _nextEntryRequest, EntryRequestSeconds))
                    GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE,
                        (int)MessageDefine.CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, leader.roleSceneId);
                break;
            case SceneMode.GuildStation:
                if (leader.guildName == Role.mstrGuildName)
                    Transfer(GuildLife.OnLogicEnterGuildStation);
                break;
            // Stands after the two special modes, so that their scenes aren't measured against
            // LastOpenScene.
            case var _ when leader.roleSceneId > GameSceneManager.LastOpenScene:
                SystemText.ShowNoneSystemText(TextManager.GetUIString("AntiSetFollowState"), true);
                SetFollowState(false);
                break;
            default:
                WalkTo(leader, null);
                break;
        }
    }

    /// <summary>
    /// Without a TransferBar nothing is shown and onFinished doesn't run.
    /// </summary>
    private static void Transfer(Action onFinished) =>
        PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(onFinished, PlayerMainPanel.TransformIconType.TRANSFORM, TransferBarSeconds);

    private void TeamLeaderFightStateCallBack(TeamMemeberRecordItem leader)
    {
        if (!CanFollow || leader.roleSceneId != GameSceneManager.sceneID)
            return;
        if (leader.fightState == 1)
            FightWithLeader(leader);
        else
            HangUpManager.CloseHangup();
    }
}
