using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>Team zones: the player's requests to the server, and the ready check before a team enters.</summary>
public sealed class TeamZones : RoleFeature
{
    /// <summary>The members who have accepted the ready check.</summary>
    public static HashSet<string> Ready => Check.Ready;

    private static ReadyCheck Check => Session.Get<ReadyCheck>();

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The leader's ready check, which is kept across scene changes.</summary>
    private sealed class ReadyCheck
    {
        /// <summary>A check that began while the player was still in the previous zone, and the latest time for an answer.</summary>
        public (int Zone, double Deadline) Pending { get; set; }

        public Interruptions.Request? Request { get; set; }

        public HashSet<string> Ready { get; } = [];
    }

    /// <summary>After the return from a zone, shows a check that began meanwhile.</summary>
    public override void OnReady()
    {
        if (Check.Pending.Deadline > Now)
            ShowReadyCheck(Check.Pending.Zone, Check.Pending.Deadline);
    }

    /// <summary>Shows the leader's ready check. It can be delayed by a fight, but the server doesn't wait longer for that.</summary>
    public void StartReadyCheck(int zone)
    {
        EndReadyCheck();
        SystemPrompt.Withdraw(Teams.TeamFullQuestion);
        Ready.Clear();

        // Another member may lead the team when the check is shown, and still has to answer.
        if (Role.Get<Teams>().teamMemberRecordData.GetTeamLeader() is { } leader)
            Ready.Add(leader.memName);
        ShowReadyCheck(zone, Now + GameConfigManager.GetIntVal("MemberTime"));
    }

    public void EndReadyCheck()
    {
        Check.Pending = default;
        Check.Request?.End();
        UIManager.HidePanel<ChallengReadyPanel>();
    }

    /// <summary>Handles a member's answer. One refusal ends the check for all.</summary>
    public void HandleAnswer(string name, bool isReady)
    {
        if (isReady)
        {
            Ready.Add(name);
            UIManager.GetPanelScript<ChallengReadyPanel>()?.MarkReady(name);
            return;
        }

        if (name != Role.Name)
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("TeamHaveRefuse"), Text.Escape(name)), isSystem: true);
        EndReadyCheck();
    }

    /// <summary>Asks the server to enter a zone, or agrees to enter it with the team. An elite zone costs the leader a ticket.</summary>
    public void ShowMsgBoxUseTickt(TplTeamType? zoneType, bool leader)
    {
        bool isElite = TeamAims.IsEliteTeamZone(zoneType);
        if (zoneType == null || !(isElite || TeamAims.IsNormalTeamZone(zoneType)))
            return;
        if (isElite && leader && Role.Get<Bag>().GetItemCountByItemId(GameConfigManager.GetStrVal("TeamZoneTickt")) < 1)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("TeamZone_TicktNotEnough"), isSystem: true);
        else if (leader)
            OnLogicEnterTeamSecret(zoneType.ID);
        else
            OnLogicReplyTeamSecret(agrees: true);
    }

    /// <summary>Entering a zone ends the search for a team.</summary>
    private static void OnLogicEnterTeamSecret(int zoneId)
    {
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, 0, zoneId);
        Send(TeamWorkMsg.TEAM_ACTIVITY_IN, zoneId, 1);
    }

    public void OnLogicReplyTeamSecret(bool agrees)
    {
        if (Role.Get<Teams>().teamMemberRecordData.GetTeamLeader() is { } leader)
            Send(TeamWorkMsg.TEAM_ACTIVITY_IS_READY, agrees ? 1 : 0, WideStr.Make(leader.memName), agrees ? 1 : 0);
    }

    public static void OnLogicSweepTeamSecret(int zoneId) => Send(TeamWorkMsg.TEAM_ACTIVITY_SWEEP_CLIENT, zoneId);

    public static void OnLogicUseNormalTicket(int secretType) => Send(TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, secretType);

    public static void Leave() => Send(TeamWorkMsg.TEAM_ACTIVITY_OUT);

    private void ShowReadyCheck(int zone, double deadline)
    {
        bool isInZone = GameSceneManager.GetSceneMode() == SceneMode.TeamWork;
        Check.Pending = isInZone ? (zone, deadline) : default;
        if (!isInZone)
            Check.Request = Interruptions.Open<ChallengReadyPanel>(Speech.Award, window => window.Ask(zone, deadline),
                static () => ObjectManager.mRole is { teamID: not 0 } && GameSceneManager.GetSceneMode() != SceneMode.TeamWork);
    }

    private static void Send(TeamWorkMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, [message, .. values]);
}
