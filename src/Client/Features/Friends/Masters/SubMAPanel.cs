/*
 * Shows the player, the master and the apprentice slots on the friends' tab, and starts the
 * actions between them. OnRole subscribes to the bond records and three role properties, and each
 * change redraws all three parts through Show while the tab is open. The selected apprentice is
 * kept only as a uid and looked up in the records when needed. Most buttons open a MentoringPage
 * over the window or send a request through Mentoring. Static methods such as OpenMasterApprentice
 * and CanSendApprencieRequest also serve other pages and chat links.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master and apprentices.</summary>
[Page(typeof(FriendModule), FriendPanel.FriendPanelTab.apprentice, "FriendPanel_Masters")]
public sealed class SubMAPanel : Page
{
    /// <summary>
    /// The uid of the selected apprentice, or empty for none.
    /// </summary>
    private string _chosen = "";

    /// <summary>
    /// SubFindMaster casts these values to int and sends them to the server, so the numbers must
    /// stay. The kinds of a chat link run the other way round: there 0 means masters.
    /// </summary>
    public enum OperationT
    {
        FindApprentice = 0,
        FindMaster = 1,
    }

    private static Mentoring? Bonds => ObjectManager.mRole?.Get<Mentoring>();

    /// <summary>
    /// Joins the master's name on the role with the bond records, which are searched by name. Null
    /// without a role or while the name is empty.
    /// </summary>
    private static MAMemberInfoItem? Master =>
        ObjectManager.mRole is { } role && role.TextOf(ObjPropDefine.PropMasterName) is { Length: > 0 } name
            ? role.Get<Mentoring>().masterApprenticeReccord.GetMAItem(name)
            : null;

    /// <summary>
    /// Searches the current records on every read. When the selected apprentice leaves them, this
    /// turns null and the operations disappear at the next redraw, though the uid is still stored.
    /// </summary>
    private MAMemberInfoItem? Chosen => Bonds?.masterApprenticeReccord.GetApprentice().Find(member => member.uid == _chosen);

    /// <summary>Follows the chat link of a player who looks for a master or for apprentices.</summary>
    /// <param name="kind">0 leads to masters, 1 to apprentices.</param>
    public static void FollowLink(int kind)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // The checks go from the general to the particular, and the first that fails decides the
        // message: the friends function, then mentoring itself, then the limit for the wanted
        // kind.
        if (!role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false))
            ShowFailureText("FriendFunctionNotOpen");
        else if (role.Get<Mentoring>().GetMasterPupilRela() == MasterApprenticeCondition.NULL)
            ShowFailureText("MANotOpen");
        else if (kind == 0 && !MayFindMaster(role))
            ShowTipText("MasterMaxPowerTip");
        else if (kind == 1 && !CanSendApprencieRequest(role))
            ShowTipText("FriendPanel_ShiFuLevelTip1");
        else
        {
            // The tab is shown first, because the search page opens over the friends' window.
            FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice);
            OpenMasterApprentice(kind == 0 ? OperationT.FindMaster : OperationT.FindApprentice);
        }
    }

    /// <summary>Lists players who could become the player's master or apprentice.</summary>
    public static void OpenMasterApprentice(OperationT t) => MentoringPage.Show<SubFindMaster>(page => page.Find(t));

    public static void OpenMasterSpecialRight() => MentoringPage.Show<SubMASpecialRight>();

    /// <summary>Whether the player's rank allows another apprentice.</summary>
    public static bool CanSendApprencieRequest(CRoleObject role) => role.mTopTeacherLv > 0
        && GameConfigManager.GetIntVal($"ApprenticeSlot{role.Get<Mentoring>().masterApprenticeReccord.GetApprentice().Count + 1}") is > 0
            and var neededRank
        && role.mTopTeacherLv >= neededRank;

    /// <summary>Gives up the quests of all lessons.</summary>
    public static void GiveUpTasks(CRoleObject role)
    {
        // Covers both quest types, so the notice about having no lesson appears only when neither
        // type has a quest.
        bool hasAny = false;
        foreach (var type in (TaskType.Type[])[TaskType.Type.QUEST_TYPE_MASTER, TaskType.Type.QUEST_TYPE_APPRENTICE])
            foreach (var quest in role.Get<QuestLog>().taskRecordData.GetTaskList(type))
            {
                hasAny = true;
                Mentoring.OnLogicMAGiveUpTask(quest.taskNo);
            }
        if (!hasAny)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("FriendPanel_NoLesson"), true);
    }

    /// <summary>
    /// The same condition that makes FollowLink refuse a link, so a link can't lead to a tab that
    /// is unavailable.
    /// </summary>
    protected internal override bool IsAvailable(CRoleObject role) =>
        role.Get<Mentoring>().GetMasterPupilRela() != MasterApprenticeCondition.NULL;

    protected override void OnInit()
    {
        BindButton(Need<Button>("AddMasterBtn"), FindMaster);
        BindButton(Need<Button>("MasterHead"), () => Need("Operation").Active = !Need("Operation").Active, ButtonAniType.none);
        BindButton(Need<Button>("RequestKongFuBtn"), static () => MentoringPage.Show<SubAMRequestKongFu>());
        BindButton(Need<Button>("AllTasksBtn"), static () => MentoringPage.Show<SubAMTaskPanel>());
        BindButton(Need<Button>("GiveKnowledgeBtn"), AskMaster);
        // Sends the player's own name with 0. For letting an apprentice graduate, SubMALifePanel
        // uses the same request with the apprentice's name and 1.
        BindButton(Need<Button>("RequestAsMasterBtn"), static () => Mentoring.OnLoginRequestAsMaster(ObjectManager.mRole?.Name ?? "", 0));
        BindButton(Need<Button>("MasterMoreBtn"), static () => ShowMenu(Master));
        // The uid is read on the click, not when the button is bound, so the offer goes to whoever
        // is selected then.
        BindButton(Need<Button>("apprenticeRequestGetKnowledge"), () => MentoringPage.Show<SubMATaskPanel>(page => page.Offer(_chosen)));
        BindButton(Need<Button>("apprenticeRequestGetKongFu"), Remind, coolTime: 1);
        BindButton(Need<Button>("apprenticeMoreBtn"), () => ShowMenu(Chosen));
        foreach (string giveUp in (string[])["GiveUpTask", "apprenticeGiveUpTask"])
            BindButton(Need<Button>(giveUp), static () => GiveUpTasks(ObjectManager.mRole!));
        BindButton(Need<Button>("MasterTaskBtn"), OpenPlan);
        BindButton(Need<Button>("MasterRightsBtn"), OpenMasterSpecialRight);
        BindButton(Need<Button>("btnMyShimen"), OnClickTeamBtn);
        BindButton(Need<Button>("MembersBtn"), InitMasterAndApprenticePart);
        BindButton(Need<Button>("HelpBtn"), OnClickHelpBtn);
        BindButton(Need<Button>("ShopBtn"), OnClickShopBtn);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Bonds reach this tab in two ways: as records with the people's details, and as role
        // properties with the master's name, the rank and the state. Both are needed, since either
        // can change without the other.
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnMember);
        foreach (string property in (string[])[ObjPropDefine.PropMasterName, ObjPropDefine.TopTeacherLv, ObjPropDefine.PropMasterAprtc])
            role.Changes(property).Add(this, OnBond);
        // AskMaster compares the player's level with the world level, so it is requested here
        // ahead of any click.
        WorldLevel.Request();
        Need("Operation").Active = true;
        // A selection from an earlier role must not carry over, so it is cleared before the slots
        // are drawn.
        _chosen = "";
        Show(role);
    }

    /// <summary>
    /// The limit itself is already too much: with a limit of 5,000, a power of 4,999 passes and
    /// 5,000 doesn't.
    /// </summary>
    private static bool MayFindMaster(CRoleObject role) =>
        role.IntOf(ObjPropDefine.PropBattleAbility, 0) < GameConfigManager.GetIntVal("MasterMaxPower");

    private static void FindMaster()
    {
        if (ObjectManager.mRole is { } role && MayFindMaster(role))
            OpenMasterApprentice(OperationT.FindMaster);
        else
            ShowTipText("MasterMaxPowerTip");
    }

    private static void AskMaster()
    {
        // Only a player below the world level may ask. At the same level the request is refused.
        if (ObjectManager.mRole is { } role && role.mLevel < role.Get<WorldLevel>().worldLevel)
            Mentoring.OnLogicAMRequestTask();
        else
            ShowFailureText("CantRequestPublishKnowledgeTask");
    }

    private static void OpenPlan()
    {
        // The plan needs at least one bond, in either direction.
        if (Bonds is { } bonds && (bonds.masterApprenticeReccord.GetApprentice().Count > 0 || bonds.masterApprenticeReccord.IsHasMaster()))
            MentoringPage.Show<SubMATaskProcess>();
        else
            ShowFailureText("CantOpenMasterTaskPanel");
    }

    private static void OnClickTeamBtn() => MentoringPage.Show<SubMATeamPanel>();

    private static void OnClickHelpBtn() => FriendPanel.ShowTips("Friendpanel_MATips");

    private static void OnClickShopBtn()
    {
        ShopPanel.Show(ShopTab.ChivalryShop);
        UIManager.HidePanel<FriendPanel>();
    }

    /// <summary>Players who are or may become apprentices see their master, others their apprentices.</summary>
    private static void InitMasterAndApprenticePart()
    {
        // The three listed states lead to the apprentices. Any other state, and a missing role,
        // leads to the master page.
        if (Bonds?.GetMasterPupilRela() is MasterApprenticeCondition.TEACHER or MasterApprenticeCondition.MAY_TEACHER
            or MasterApprenticeCondition.NO_TEACHER)
            MentoringPage.Show<SubApprenticePanel>();
        else
            MentoringPage.Show<SubMasterPanel>();
    }

    /// <summary>
    /// Builds the menu for a master or an apprentice. Master and Chosen may be null, and then no
    /// menu opens.
    /// </summary>
    private static void ShowMenu(MAMemberInfoItem? member)
    {
        if (member == null || ObjectManager.mRole is not { } role)
            return;
        string name = member.name;
        // The second entry depends on the friends list: a friend can be messaged, which also
        // closes the friends' window, and anyone else can be added as a friend.
        SystemBtnItem talk = role.Get<Friendships>().friendRecord.IsMyFriend(name)
            ? Of("GuildInfoPanel_MemberChat", () =>
            {
                ChatModule.OpenChatForPrivate(name);
                UIManager.HidePanel<FriendPanel>();
            })
            : Of("FriendPanel_Title_AddFriend", () => role.Get<Friendships>().AddFriend(name));
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(
            [Of("GuildInfoPanel_MemberSee", () => ThirdRolePanel.Show(name)), talk,
                Of("DelMARelationShip", () => MentoringPage.ConfirmEndOfBond(member))], member.Card));
    }

    /// <summary>Reminds the chosen apprentice of a lesson by a private message.</summary>
    private void Remind()
    {
        // The button may be pressed after the apprentice has left the records, and then no message
        // is sent.
        if (Chosen is not { } apprentice)
            return;
        ChatModule.SendPrivateChat(apprentice.name, TextManager.GetUIString("ChatPanel_MA_NoticeKongFu")!);
        SystemText.ShowNoneSystemText(TextManager.GetString("apprenticeTask_tips"), isSystem: true);
    }

    private void OnMember(RecordChange<string, MAMemberInfoItem> news)
    {
        if (IsOpened && ObjectManager.mRole is { } role)
            Show(role);
    }

    private void OnBond(CGameObject role)
    {
        // Requested even while the tab is closed, unlike the redraw, so the level is renewed with
        // each change of the bond.
        WorldLevel.Request();
        if (IsOpened)
            Show((CRoleObject)role);
    }

    /// <summary>
    /// Redraws all three parts from the role and the records, so callers needn't know which part a
    /// change touches.
    /// </summary>
    private void Show(CRoleObject role)
    {
        InitMySelfInfo(role);
        InitMasterInfo(role);
        InitApprenticeInfo(role);
    }

    private void InitMySelfInfo(CRoleObject role)
    {
        Need<UISprite>("MyHeadSprite").spriteName = UtilTools.GetSpriteName(role.job, role.sex);
        Need<Text>("MyNameTxt").Content = Text.Escape(role.Name);
        BindTextFormat(Need<Text>("MyLvTxt"), "PlayerCard_Level", role.mLevel);
        Need<Text>("MyPowerTxt").Content = $"{role.IntOf(ObjPropDefine.PropBattleAbility, 0):N0}";
        // A rank of 0 has no title, so the text is emptied.
        Need<Text>("MyVipTxt").Content = role.mTopTeacherLv > 0 ? TextManager.GetUIString($"MasterTitle{role.mTopTeacherLv}") ?? "" : "";
    }

    /// <summary>
    /// Uses two separate signals. The master's name decides whether the master or the add button is
    /// visible, and the state 1 decides whether the lesson buttons work. A player with a master's
    /// name but another state therefore sees the master with the lesson buttons disabled.
    /// </summary>
    private void InitMasterInfo(CRoleObject role)
    {
        string name = role.TextOf(ObjPropDefine.PropMasterName);
        bool isApprentice = role.MasterAprtc == 1;
        Need("AddMasterBtn").Active = name.Length == 0;
        Need("MasterItem").Active = name.Length > 0;
        // The maximum level itself is too high: at a limit of 50, a player of level 49 can still
        // look for a master.
        Need<Button>("AddMasterBtn").Usable = role.mLevel < GameConfigManager.GetIntVal("PupilMaxLevel");
        foreach (string lesson in (string[])["RequestKongFuBtn", "AllTasksBtn", "GiveKnowledgeBtn", "RequestAsMasterBtn", "GiveUpTask"])
            Need<Button>(lesson).Usable = isApprentice;
        Need<Button>("MasterMoreBtn").Usable = name.Length > 0;
        Need<Text>("MasterNameTxt").Content = Text.Escape(name);
        // The role can hold a name for which there is no record. The details below need the
        // record, and OnMember draws again when the records change.
        if (Master is not { } master)
            return;
        Need<UISprite>("MasterHeadSprite").spriteName = UtilTools.GetSpriteName(master.job, master.sex);
        BindTextFormat(Need<Text>("MasterLvTxt"), "PlayerCard_Level", master.lv);
        Need<Text>("MasterPowerTxt").Content = $"{master.fight:N0}";
        Need<Text>("MasterVipTxt").Content = MentoringPage.StateOf(master);
    }

    /// <summary>How many apprentices a master of a rank may have.</summary>
    public static int ApprenticeSlots(int rank) =>
        Enumerable.Range(1, Limits.Apprentices).Count(slot => GameConfigManager.GetIntVal($"ApprenticeSlot{slot}") <= rank);

    private void InitApprenticeInfo(CRoleObject role)
    {
        // A queue hands the apprentices to the open slots in the order of the records. Suppose the
        // first three slots need ranks 1, 3 and 5, the player has rank 3 and there is one
        // apprentice: the first slot shows the apprentice, the second is open and free, the third
        // is locked.
        var apprentices = new Queue<MAMemberInfoItem>(role.Get<Mentoring>().masterApprenticeReccord.GetApprentice());
        for (int slot = 0; slot < Limits.Apprentices; slot++)
        {
            int neededRank = GameConfigManager.GetIntVal($"ApprenticeSlot{slot + 1}");
            bool isOpen = role.mTopTeacherLv >= neededRank;
            // The test for an open slot comes first, so a locked slot takes nobody out of the
            // queue.
            var apprentice = isOpen && apprentices.TryDequeue(out var next) ? next : null;
            // The slot nodes and the config keys count from 1, the loop from 0.
            ShowSlot(Need($"PlayerItem0{slot + 1}"), isOpen, neededRank, apprentice);
        }
        // The buttons below the slots act on the selected apprentice, so they are visible only
        // while Chosen finds one.
        Need("ApprenticeOperation").Active = Chosen != null;
        Need<Text>("Chosen").Content = Text.Escape(Chosen?.name ?? "");
    }

    /// <summary>
    /// Draws a slot in one of three states: locked with the needed rank, open and free with the add
    /// button, or taken with the apprentice's details. Each part is switched on or off on every
    /// call, because the same slot can change state between redraws.
    /// </summary>
    private void ShowSlot(Node slot, bool isOpen, int neededRank, MAMemberInfoItem? apprentice)
    {
        slot.Find("Locked")!.Active = !isOpen;
        slot.Find("Head")!.Active = isOpen;
        // The add button lies inside Head, so on a locked slot it stays hidden with its parent
        // even though there is no apprentice.
        slot.FindChild("Head/Addbtn")!.Active = apprentice == null;
        foreach (string part in (string[])["Name", "Level", "JianXiTag", "Head/icon"])
            slot.FindChild(part)!.Active = apprentice != null;
        slot.FindChild("Locked/Text")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("NeedMasterLvUnlock"), neededRank);
        BindButton(slot.Find("Locked")!.GetComponent<Button>(), OpenMasterSpecialRight);
        // Bound again on each draw to the current apprentice. A free slot passes null, which
        // Select takes as the wish to find one.
        BindButton(slot.Find("Head")!.GetComponent<Button>(), () => Select(apprentice?.uid), ButtonAniType.none);
        // All that follows reads the apprentice. The parts it fills were hidden above for a slot
        // without one.
        if (apprentice == null)
            return;
        slot.Find("Name")!.GetComponent<Text>()!.Content = Text.Escape(apprentice.name);
        slot.FindChild("Level/Level")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("PlayerCard_Level"), apprentice.lv);
        slot.FindChild("JianXiTag/Text")!.GetComponent<Text>()!.Content = TextManager.GetUIString(TagOf(apprentice)) ?? "";
        slot.FindChild("Head/icon")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(apprentice.job, apprentice.sex);
    }

    /// <summary>
    /// Trainees and official apprentices have their own tags, and any other relation gets the tag
    /// in the last case.
    /// </summary>
    private static string TagOf(MAMemberInfoItem member) => member.Relation switch
    {
        MasterApprenticeRS.RELATION_TRAINEE => "FriendPanel_MaState4",
        MasterApprenticeRS.RELATION_OFFICIA => "FriendPanel_MaState9",
        _ => "FriendPanel_ChuShi",
    };

    /// <summary>A free slot opens the search for apprentices. A second click on an apprentice clears the selection.</summary>
    private void Select(string? apprentice)
    {
        if (apprentice is null)
        {
            OpenMasterApprentice(OperationT.FindApprentice);
            return;
        }
        // With A selected, a click on A clears the selection and a click on B moves it to B.
        _chosen = apprentice == _chosen ? "" : apprentice;
        // Only the apprentices' part depends on the selection, so the other two parts needn't be
        // drawn again.
        InitApprenticeInfo(ObjectManager.mRole!);
    }
}
