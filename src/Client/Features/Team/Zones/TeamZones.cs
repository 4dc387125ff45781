using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>The zones that teams enter: what the player asks of the server, and whether all are ready.</summary>
public sealed class TeamZones : RoleFeature
{
    /// <summary>The members who have agreed to enter what the leader has chosen.</summary>
    public static HashSet<string> Ready => Question.Ready;

    private static Asked Question => Session.Get<Asked>();

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The leader's question, which leads from one scene into the next.</summary>
    private sealed class Asked
    {
        /// <summary>What he asked while the player was still in the zone before, and until when the answer has to be there.</summary>
        public (int Zone, double End) Unheard { get; set; }

        public Interruptions.Turn? Turn { get; set; }

        public HashSet<string> Ready { get; } = [];
    }

    /// <summary>Whoever comes home from a zone hears that the leader wants to go again.</summary>
    public override void OnReady()
    {
        if (Question.Unheard.End > Now)
            Ask(Question.Unheard.Zone, Question.Unheard.End);
    }

    /// <summary>
    /// The leader wants to go. Whoever fights is asked as soon as that is over; the server waits as long as the
    /// question says, and no longer.
    /// </summary>
    public void AskWhetherReady(int zone)
    {
        EndQuestion();
        SystemPrompt.Withdraw(Teams.Complete);
        Ready.Clear();
        Ask(zone, Now + GameConfigManager.GetIntVal("MemberTime"));
    }

    public void EndQuestion()
    {
        Question.Unheard = default;
        Question.Turn?.End();
        UIManager.HidePanel<ChallengReadyPanel>();
    }

    /// <summary>A member has answered. Without one of them nobody goes.</summary>
    public void TakeAnswer(string name, bool isReady)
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
        EndQuestion();
    }

    /// <summary>Enters a zone, or agrees to enter it with the others. The dearer ones take a ticket of whoever leads.</summary>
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

    /// <summary>Whoever goes in doesn't look for others any more.</summary>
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

    private void Ask(int zone, double end)
    {
        bool isInZone = GameSceneManager.GetSceneMode() == SceneMode.TeamWork;
        Question.Unheard = isInZone ? (zone, end) : default;
        if (!isInZone)
            Question.Turn = Interruptions.Open<ChallengReadyPanel>(Speech.Award, window => window.Ask(zone, end),
                static () => ObjectManager.mRole is { teamID: not 0 } && GameSceneManager.GetSceneMode() != SceneMode.TeamWork);
    }

    private static void Send(TeamWorkMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, [about, .. values]);
}
