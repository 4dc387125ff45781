/*
 * Holds the player's bonds with a master and apprentices: the mirrored records, the condition
 * derived from them and the role, and the way of the server's messages. OnEnter has to run first,
 * as it mirrors the records and registers OnReceiveMA. That method reads the sub-message, handles
 * cutscenes, awards, questions and chat notices itself, and passes the rest through RaiseAnswer to
 * the listeners that windows have added. Values are taken from a message one after the other, so
 * the order of the reads is its layout.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master and apprentices.</summary>
public sealed partial class Mentoring : RoleFeature
{
    public readonly MasterApprenticeReccord masterApprenticeReccord = new();
    public readonly MasterApprenticeFightReccord masterApprenticeFightReccord = new();
    public readonly TopTeacherRecordData onTopTeacherRecordData = new();

    /// <summary>The other player in the latest cutscene of master and apprentice, or of a guild's lesson; empty before the first.</summary>
    public string maDialogName { get; set; } = "";

    /// <summary>The player's part in that cutscene.</summary>
    public CGMARelation maRelation { get; set; }

    // The server's messages for windows. The sub-message is already read.
    public Listeners<MessageValues> OnMAListCallBack { get; } = new();
    public Listeners<MessageValues> OnMAApplyListOrPromptCallBack { get; } = new();
    /// <summary>
    /// Raised for SC_MASTERAPRTC_CONFIRM_REFUSE. Despite that name, MAPromptApplyPanel takes it as
    /// the sign that a request has been answered, and removes the request.
    /// </summary>
    public Listeners<MessageValues> OnMAReciveCallBack { get; } = new();
    public Listeners<MessageValues> OnMAReleaseTaskCallBack { get; } = new();
    public Listeners<MessageValues> OnRemoveMARelaCallBack { get; } = new();
    public Listeners<MessageValues> OnSynchTaskListOrPrompyCallBack { get; } = new();
    public Listeners<MessageValues> OnMasterAgreeTaskCallBack { get; } = new();

    public Listeners<ApprenticePlan> PlanReceived { get; } = new();

    /// <summary>Raised when the player's search for a master or for apprentices has been published.</summary>
    public Listeners<SubMAPanel.OperationT> SearchPublished { get; } = new();

    public override void OnEnter()
    {
        Mirror(masterApprenticeReccord);
        Mirror(masterApprenticeFightReccord);
        Mirror(onTopTeacherRecordData);
        // One callback covers the whole topic, so the first value of each message has to tell what
        // it is about.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, OnReceiveMA);
    }

    /// <summary>Whether the player is, or may become, a master or an apprentice.</summary>
    public MasterApprenticeCondition GetMasterPupilRela() => GetMasterPupilRela(Role.mLevel, Role.IntOf(ObjPropDefine.PropMasterAprtc, 0));

    /// <param name="rela">0 without a bond, 1 for an apprentice, 2 for a master.</param>
    public MasterApprenticeCondition GetMasterPupilRela(int lv, int rela)
    {
        // A former master's name counts as well, which is how a graduate differs from a role that
        // never had a master.
        bool hasMaster = Role.TextOf(ObjPropDefine.PropMasterName).Length > 0;
        // The arms for 0 rely on their order. If PupilMinLevel were 10 and PupilMaxLevel 30,
        // levels below 10 would give NULL, 10 to 29 MAY_PUPIL, and from 30 on the master's name
        // would decide between MAY_TEACHER and NO_TEACHER. An unknown bond gives NULL.
        return rela switch
        {
            2 => hasMaster ? MasterApprenticeCondition.TEACHER : MasterApprenticeCondition.NO_TEACHER,
            1 => lv < GameConfigManager.GetIntVal("GraduationMinLevel")
                ? MasterApprenticeCondition.PUPIL
                : MasterApprenticeCondition.MAY_GRADUATION,
            0 when lv < GameConfigManager.GetIntVal("PupilMinLevel") => MasterApprenticeCondition.NULL,
            0 when lv < GameConfigManager.GetIntVal("PupilMaxLevel") => MasterApprenticeCondition.MAY_PUPIL,
            0 => hasMaster ? MasterApprenticeCondition.MAY_TEACHER : MasterApprenticeCondition.NO_TEACHER,
            _ => MasterApprenticeCondition.NULL,
        };
    }

    /// <summary>The player's quest for the lesson of an apprentice; 0 if there is none.</summary>
    public int LessonOf(string apprentice) => Role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_MASTER)
        .Find(quest => quest.partnerName == apprentice).taskNo;

    /// <summary>Not used. <see cref="SubMATaskPanel"/> has the prices of lessons.</summary>
    public static int GetTaskReleaseCost(CapitalType type) => type switch
    {
        CapitalType.CAPITAL_Gold => GameConfigManager.GetIntVal("GoldTask"),
        CapitalType.CAPITAL_COPPER => GameConfigManager.GetIntVal("CopperTask"),
        _ => 0,
    };

    /// <summary>Opens the menu of a player in a window about masters and apprentices.</summary>
    public void ShowMASystemBtnList(MAApplyMemberInfo data, params IEnumerable<SystemBtnItem> appendList)
    {
        List<SystemBtnItem> buttons =
        [
            new(TextManager.GetUIString("GuildInfoPanel_MemberSee"), () => ThirdRolePanel.Show(data.name)),
            new(TextManager.GetUIString("GuildInfoPanel_MemberChat"), () => ChatModule.OpenChatForPrivate(data.name)),
        ];
        if (Role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false))
            buttons.Add(new(TextManager.GetUIString("FriendPanel_Title_AddFriend"), () => Role.Get<Friendships>().AddFriend(data.name)));
        // The entries may be a lazy sequence that only runs here, as in MasterApprenticeItem, so
        // they show the state at the time of the click.
        buttons.AddRange(appendList);
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(buttons, data.Card));
    }

    private void OnReceiveMA(MessageValues message)
    {
        var subMessage = (MessageDefine.SCMasterAprtcMsg)message.Int();
        switch (subMessage)
        {
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_PLAYER_CG:
                // Arguments are evaluated from left to right, so the message holds the cutscene's
                // id as text, the partner's name and the relation, in this order.
                PlayCutscene(UtilTools.IntParse(message.Text()), message.WideText(), (CGMARelation)message.Int());
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW:
                TaskAwardPanel.Show(AwardManager.ConvertToList(message.Text()), TaskAwardPanel.AwardType.getAward);
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_RELEASE_TASK:
                ShowLessonRequest(message.Text(), message.Text());
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APRTC_PLAN:
                // The seven values fill the parameters of ApprenticePlan in their declared order,
                // so moving a parameter there changes what is read here.
                PlanReceived.Raise(new(message.Int(), message.Text(), message.Int(), message.Int(), message.Int(), message.Int(),
                    message.Int()));
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_FINISH_PLAN:
                string graduate = message.Text();
                // Only agreement sends anything. Flag 1 lets the apprentice graduate, while 0
                // would ask the player's own master for graduation.
                SystemPrompt.ShowPlayerQuestion($"graduate {graduate}", Format("ApprenticeRequestAsMaster", graduate),
                    () => OnLoginRequestAsMaster(graduate, 1), sureText: "FriendPanel_AcceptRequest");
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_RECRUIT_ISSUE:
                AnnounceSearch(message.Int(), message.Text());
                break;
            case MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_TOPTEACHER_LEVELUP:
                Announce(Format("ChatPanelNotice_TopTeacherLvUpgrade", message.Text(), message.Int()), "FriendPanel", "");
                break;
            default:
                RaiseAnswer(subMessage, message);
                break;
        }
    }

    /// <summary>
    /// Passes a message to its listeners and turns on a button of the main window for news. The
    /// value after the sub-message is looked up by index here, not with the next read. For example,
    /// SC_MASTERAPRTC_APPLY with 0 turns on "Master"; with 1 a list follows, and the button stays
    /// as it is.
    /// </summary>
    private void RaiseAnswer(MessageDefine.SCMasterAprtcMsg subMessage, MessageValues message)
    {
        string? notice = subMessage switch
        {
            MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY => "Master",
            MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW => "MATask",
            _ => null,
        };

        // Without a list, these messages only tell that there are requests.
        bool isNews = notice != null && message.All.GetInt32(1) == 0;
        ListenersFor(subMessage)?.Raise(message);
        if (isNews)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(notice!, true);
    }

    private void ShowLessonRequest(string name, string uid)
    {
        // The player's own name raises no question. Otherwise the page for lessons opens only
        // after agreement, with that apprentice's uid.
        if (name != Role.Name)
            SystemPrompt.ShowPlayerQuestion($"lesson {name}", Format("ApprenticeRequestGetKnowledge", name), () =>
            {
                FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice);
                MentoringPage.Show<SubMATaskPanel>(page => page.Offer(uid));
            });
    }

    /// <param name="kind">1 looks for a master, 0 for apprentices.</param>
    private void AnnounceSearch(int kind, string name)
    {
        // The chat notice below is added for any name, but the event is only for the player who
        // searches. The cast needs OperationT to number its searches as the message does: 1 for a
        // master, 0 for apprentices.
        if (name == Role.Name)
            SearchPublished.Raise((SubMAPanel.OperationT)kind);
        // The link names the other side: someone who looks for a master is an apprentice to the
        // reader.
        var (notice, link) = kind == 1
            ? ("ChatPanelNotice_FindMaster", "ChatPanelUrl_Apprentice")
            : ("ChatPanelNotice_FindApprentice", "ChatPanelUrl_Master");
        // The {0} is added after Format has run, so that Format doesn't try to fill it, and goes
        // to AddUrl along with the link's text. Kind 1 gives the target "FriendPanel:1".
        Announce(Format(notice, name) + "{0}", $"FriendPanel:{kind}", TextManager.GetUIString(link));
    }

    private static void Announce(string notice, string window, string link) =>
        ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Name, notice, $"{(int)UrlType.Link},{window}", link, "#0036FF", ChatType.World);

    /// <summary>
    /// Tags in a player's name are escaped, so that they appear as text and not as formatting.
    /// Further values are passed on as they are.
    /// </summary>
    private static string Format(string key, string name, params object[] more) =>
        UtilTools.FormatWith(TextManager.GetUIString(key), [Text.Escape(name), .. more]);

    /// <summary>
    /// A sub-message that isn't listed gives null, and RaiseAnswer then drops it silently.
    /// </summary>
    private Listeners<MessageValues>? ListenersFor(MessageDefine.SCMasterAprtcMsg subMessage) => subMessage switch
    {
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY => OnMAApplyListOrPromptCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_CONFIRM_REFUSE => OnMAReciveCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_RELEASE_TASK_REFUSE => OnMAReleaseTaskCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_DELETE_REFUSE => OnRemoveMARelaCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW => OnSynchTaskListOrPrompyCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_GET_APPLYTASK_REFUSE => OnMasterAgreeTaskCallBack,
        MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_QUERY_RECRUIT => OnMAListCallBack,
        _ => null,
    };

    /// <summary>
    /// Partner and relation are stored before the scene starts, so that they are already there
    /// while it plays. They change even if the id isn't found in CGData and nothing plays.
    /// </summary>
    private void PlayCutscene(int cutscene, string partner, CGMARelation relation)
    {
        (maDialogName, maRelation) = (partner, relation);
        if (TemplateManager.GetTemplateData<CGData>()?.Find(cutscene) != null)
            SequenceControl.StarCG(CGMode.LocalCG, cutscene);
    }
}
