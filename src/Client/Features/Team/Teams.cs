/*
 * Keeps the player's team records and turns the server's team messages into windows, questions and
 * system texts. OnEnter connects the records and the two handlers, ShowTeamInfo for the team
 * itself and on_team_scene for team zones. Both read a leading number to choose a case, and the
 * case reads the remaining values in the order they were sent. Answers go back through static
 * methods that take the question's parameters, so they need no state from this object.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>The player's team, nearby teams, requests to join, and messages about team zones.</summary>
public sealed class Teams : RoleFeature
{
    private const int LeaderDuty = 1;
    private const int InvitationAnswerMessage = 6;
    private const double RequestTimeoutSeconds = 60;

    public readonly TeamMemberRecord teamMemberRecordData = new();
    public readonly TeamNearByRecord teamNearByRecordData = new();
    public readonly TeamRequestRecordData teamRequestRecordData = new();
    public readonly TeamSecretTimesRecord teamSecretTimesRecord = new();
    public readonly TeamSecretClearRecord teamSecretClearRecord = new();

    /// <summary>The <see cref="TplTeamType.Type"/> of teams for bounty quests.</summary>
    internal const int BountyTeam = 5;

    /// <summary>Text key of the question whether a full team starts now.</summary>
    internal const string TeamFullQuestion = "TeamZoneFullPeople";

    public int DailyTeamSecretTimes => Role.IntOf(ObjPropDefine.PropDailyTeamSecretTimes, 0);

    public int mTeamScreteTimes => Role.IntOf(ObjPropDefine.PropTeamSecretTimes, 0);

    /// <summary>1 while the server matches the player with others.</summary>
    public int autoMatch => Role.IntOf(ObjPropDefine.PropAutoMatch, 0);

    /// <summary>
    /// False also when the player has no row in the team record, since a missing row gives null,
    /// which isn't true.
    /// </summary>
    public bool MyselfIsTeamLeader() => teamMemberRecordData.QueryMemByName(Role.Name)?.IsLeader == true;

    /// <summary>All members except the player.</summary>
    public List<TeamMemeberRecordItem> GetTeamMemberList() =>
        [.. teamMemberRecordData.GetAllData().Values.Where(member => member.memName != Role.Name)];

    /// <summary>Null if the player leads the team, or has none.</summary>
    public TeamMemeberRecordItem? GetTeamLeader() => MyselfIsTeamLeader() ? null : teamMemberRecordData.GetTeamLeader();

    /// <summary>
    /// A new record or message group has to be connected here as well, or this feature won't
    /// receive its data.
    /// </summary>
    public override void OnEnter()
    {
        Mirror(teamMemberRecordData);
        teamMemberRecordData.Changed.Add(this, MarkTeammate);
        Mirror(teamNearByRecordData);
        Mirror(teamRequestRecordData);
        Mirror(teamSecretTimesRecord);
        Mirror(teamSecretClearRecord);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_TEAM, ShowTeamInfo);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, on_team_scene);
    }

    /// <summary>Answers an invitation or a request to join. The question's OK parameter holds the kind and the sender's name.</summary>
    public static void ConfirmAddTeam(PromptType question) => AnswerRequest(question, answer: 1);

    /// <inheritdoc cref="ConfirmAddTeam"/>
    public static void CancelAddTeam(PromptType question) => AnswerRequest(question, answer: 0);

    /// <summary>Answers an invitation into a scene, with the clicked button's parameter.</summary>
    public static void ConfirmEnter(PromptType question) => AnswerInvitation(question.okParam, answer: 0);

    /// <inheritdoc cref="ConfirmEnter"/>
    public static void RefuseEnter(PromptType question) => AnswerInvitation(question.cancelParam, answer: 1);

    /// <summary>
    /// Each read moves on to the next value, so a read that is added, dropped or swapped shifts
    /// those after it. A number without a case is ignored.
    /// </summary>
    private void on_team_scene(MessageValues message)
    {
        switch ((TeamWorkMsg)message.Int())
        {
            case TeamWorkMsg.TEAM_ACTIVITY_IN or TeamWorkMsg.TEAM_ACTIVITY_INVITE_QUEST:
                if (TeamAims.Find(message.Int()) is { } zone)
                    UIManager.CreatePanel<SystemHintPrompt>(true, TextManager.GetUIString(zone.Name));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT:
                UIManager.HidePanel<DeadPromptPanel>();
                // Copied before the callback captures it, so that the result window doesn't depend
                // on the message's own list staying unchanged.
                ValueList outcome = message.All.Clone();
                UIManager.CreatePanel<TeamZoneOverPanel>(window => window.ShowTeamZoneResult(outcome));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_CHECK_TIME:
                // The time is dropped if the main window has no team zone block to show it.
                PlayerMainPanel.Get<TeamZone>()?.ShowTime(message.Int());
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_IS_READY:
                // Arguments are evaluated from left to right, so the name is read before the flag.
                // Any flag other than 0 means ready.
                Role.Get<TeamZones>().HandleAnswer(message.WideText(), isReady: message.Int() != 0);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_TEAM_DAMAGE:
                // RefreshTeamDps reads the whole list again from its start. The 1 makes it skip
                // the message number that the switch has already read.
                PlayerMainPanel.Get<TeamZone>()?.RefreshTeamDps(message.All, 1);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY:
                OnReadyCheck(message);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_SWEEP_SERVER:
                var result = (EmTeamSceneSweepResult)message.Int();
                // Awards are read only after success. For any other result, the name of the enum
                // value serves as the text key, so renaming a value changes which text is looked
                // up.
                if (result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED)
                    TaskAwardPanel.Show(ReadAwards(message), TaskAwardPanel.AwardType.TeamSecretSweep);
                else
                    SystemText.ShowNoneSystemText(result.ToString(), isSystem: true);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_SERVER:
                SystemText.ShowNoneSystemText(((EmTeamSceneUseTicketResult)message.Int()).ToString(), isSystem: true);
                break;
        }
    }

    /// <summary>
    /// Follows the same reading rule as on_team_scene. Cases that pass on message.All give the
    /// window the complete list, including the number read here.
    /// </summary>
    private void ShowTeamInfo(MessageValues message)
    {
        switch ((TeamPanel.SubMessageId)message.Int())
        {
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQUEST_RECOMMAND_LIST:
                UIManager.GetPanelScript<TeamInviteListPanel>()?.ShowRecommandList(message.List(() => ReadCandidate(message)));
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQ_ADD_TEAM:
                var (kind, sender) = (message.Int(), message.WideText());
                ShowRequest(kind, sender);
                break;
            case TeamPanel.SubMessageId.CreateTeam:
                ShowOwnTeam();
                // The team window opens in any case, but recruiting in the chat starts only if the
                // id belongs to a known target.
                if (TeamAims.Find(message.Int()) is { } aim)
                    TeamAims.Recruit(aim, aim.LimitLevel, ChatType.TeamInvite);
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO:
                UIManager.GetPanelScript<MyTeamPanel>()?.ShowTeamInfo(message.All);
                UIManager.GetPanelScript<GroupEscortPanel>()?.ShowTeamInfo(message.All);
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST or TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO:
                UIManager.GetPanelScript<TeamPanel>()?.ShowTeamInfo(message.All);
                break;
            // In a fight or a dungeon, a window would be in the way.
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_JOIN_TEAM_RESULT when UIManager.IsPlayerFighting
                || MainModes.Current != MainMode.Ordinary:
                SystemText.ShowNoneSystemText(TextManager.GetUIString("TeamJoined"), isSystem: true);
                break;
            // Must stay below the guarded case with the same label. It is reached only when the
            // player isn't fighting and the main window is in its ordinary mode.
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_JOIN_TEAM_RESULT:
                ShowOwnTeam();
                UIManager.HidePanel<ChatPanel>();
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_CONVENE:
                OfferToFollow();
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_FULL:
                OfferToStart(message.Int());
                break;
        }
    }

    /// <summary>Without an answer, the request counts as refused, after a minute at the latest.</summary>
    private static void ShowRequest(int kind, string sender)
    {
        // Kind and sender together identify a request. A repeat is ignored while the first is
        // still asked, but an invitation and a request to join from the same player count as two.
        string requestKey = $"{nameof(TeamRequestPanel)} {kind} {sender}";
        if (!Interruptions.IsAsked(requestKey))
            Interruptions.AskFor<TeamRequestPanel>(
                Speech.Question,
                requestKey,
                World.Current.Clock.RealTime + RequestTimeoutSeconds,
                request => TeamRequestPanel.Show(kind, sender, request),
                UIManager.HidePanel<TeamRequestPanel>,
                Refuse,
                CanAnswer);

        // An invitation is pointless once the player has a team, so it is refused at once and the
        // result is false. Other kinds can still be answered by a player in a team.
        bool CanAnswer()
        {
            if ((TeamPanel.RequestType)kind != TeamPanel.RequestType.InviteTeam || ObjectManager.mRole is not { teamID: not 0 })
                return true;
            Refuse();
            return false;
        }

        // Serves both as the outcome of an unanswered request and as the automatic refusal in
        // CanAnswer. The 0 means no, as in CancelAddTeam.
        void Refuse() => TeamRequestPanel.Answer(kind, sender, 0);
    }

    /// <summary>
    /// Sends nothing unless the parameter is an array of exactly two texts, the first of them a
    /// number. With "1" and "Quill" it sends 1, the name and the answer.
    /// </summary>
    private static void AnswerRequest(PromptType question, int answer)
    {
        if (question.okParam is string[] and [var number, var name] && int.TryParse(number, out int request))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, request, WideStr.Make(name), answer);
    }

    /// <summary>
    /// Here 0 accepts and 1 refuses, the reverse of AnswerRequest, so the two answers can't be
    /// swapped. A parameter that isn't text sends nothing.
    /// </summary>
    private static void AnswerInvitation(object? invitation, int answer)
    {
        if (invitation is string text)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, InvitationAnswerMessage, answer, WideStr.Make(text));
    }

    /// <summary>In a crowd, the models and name plates of team mates have priority over those of strangers.</summary>
    private static void MarkTeammate(RecordChange<string, TeamMemeberRecordItem> news)
    {
        // An update doesn't change who belongs to the team, so it is skipped. Of the other modes,
        // ADD sets the mark and the rest remove it. A member without an object or unit in the
        // scene is passed over.
        if (news.Mode != RecordMode.UPDATE && ObjectManager.FindObjectByName(news.Key) is CPlayerObject { mDynamicUnit: { } unit })
            unit.isTeammate = news.Mode == RecordMode.ADD;
    }

    private void OnReadyCheck(MessageValues message)
    {
        // A first value other than 1 means that the check has failed, which ends it. After a 1
        // comes the target's id, which is read only if the player is in a team.
        if (message.Int() != 1)
        {
            SystemText.ShowNoneSystemText("TeamRefuseScene", isSystem: true);
            Role.Get<TeamZones>().EndReadyCheck();
        }
        else if (Role.teamID != 0)
        {
            Role.Get<TeamZones>().StartReadyCheck(message.Int());
        }
    }

    /// <summary>Reads items with their counts, then single pieces of equipment with their attributes.</summary>
    internal static List<PackDataViewBaseItem> ReadAwards(MessageValues message)
    {
        // The id is read before the count, as initialisers run in written order. Items without
        // information are removed only after both lists have been read, so an unknown id can't
        // stop the reading halfway.
        var items = message.List(
            () => new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(message.Text(), 0), stackNumber = message.Int() });
        items.AddRange(message.List(() => new PackDataViewBaseItem { itemInfo = ReadEquipment(message) }));
        items.RemoveAll(item => item.itemInfo == null);
        return items;
    }

    /// <summary>Null if the id isn't that of a piece of equipment.</summary>
    private static EquipItemInfo? ReadEquipment(MessageValues message)
    {
        // All five values are read before the id is checked. Returning earlier would leave the
        // rest of this entry to be taken for the start of the next one.
        var (id, colour, added, special, stars) = (message.Text(), message.Int(), message.Text(), message.Text(), message.Int());
        if (UtilsProp.GetItemInfo(id, 0) is not EquipItemInfo equipment)
            return null;
        (equipment.iColorLevel, equipment.AddPackageModify, equipment.SpecialPackage, equipment.StarLevel) =
            (colour, added, special, stars);
        return equipment;
    }

    /// <summary>
    /// The initialisers run in written order, which must be that of the message: nation comes
    /// before job and sex, and power comes last.
    /// </summary>
    private static MemeberInfo ReadCandidate(MessageValues message) =>
        new() { name = message.WideText(), level = message.Int(), nation = message.Int(), job = message.Int(), sex = message.Int(),
            power = message.Int() };

    private static void ShowOwnTeam()
    {
        // An open team window is kept, so a message that arrives while the player is using it
        // doesn't create it again.
        if (!UIManager.HasPanel<MyTeamPanel>())
            UIManager.CreatePanel<MyTeamPanel>();
    }

    private void OfferToFollow()
    {
        // The pattern also fails on null, so only a player who has a row and isn't the leader goes
        // on, and only in a multiplayer scene.
        if (teamMemberRecordData.GetValue(Role.Name) is not { teamDuty: not LeaderDuty }
            || GameSceneManager.sceneType != SceneType.Multiplayer)
            return;
        // The scene is tested again through isNeeded, because the player may have left it while
        // the question was waiting.
        SystemPrompt.ShowPlayerQuestion("LeaderSummon", TextManager.GetUIString("LeaderSummonDes") ?? "",
            static () => PlayerMainPanel.Get<TeamBlock>()?.SetFollowState(true), title: "LeaderSummon", isUrgent: true,
            isNeeded: static () => GameSceneManager.sceneType == SceneType.Multiplayer);
    }

    private void OfferToStart(int teamType)
    {
        if (TeamAims.Find(teamType) is not { } row)
            return;
        // A team zone leads to its window. A bounty team is asked only if the player has no bounty
        // quest yet, and then goes to the activity. With one such quest, or any other type,
        // nothing is asked.
        if (row.IsTeamZone == 1)
            Ask(TeamFullQuestion, () => UIManager.CreatePanel<TeamSecretPanel>(window => window.ShowZone(teamType)));
        else if (row.Type == BountyTeam && Role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count == 0)
            Ask(TeamFullQuestion, () =>
                Role.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.GetTemplate(row.ActivityID)));
    }

    /// <summary>
    /// The text key also identifies the question to the prompt. If the key has no text, the prompt
    /// gets an empty one instead of null.
    /// </summary>
    private static void Ask(string question, Action onConfirmed) =>
        SystemPrompt.ShowPlayerQuestion(question, TextManager.GetUIString(question) ?? "", onConfirmed);
}
