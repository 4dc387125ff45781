using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The preparation of the great fight: members sign up for groups, officers arrange these and call in more members, and then the server
/// finds an opponent.
/// </summary>
public sealed class GuildMatch : RoleFeature
{
    /// <summary>The index that messages have for members without a group.</summary>
    private const int NoGroup = -1;

    /// <summary>After this time the server may move the player to the battlefield, and the notice is outdated.</summary>
    private const int TransferSeconds = 5;
    private const double CallSeconds = 60;

    public GuildMatchData guildMatchData { get; private set; } = new();
    public GuildMemberData guildMemberData { get; } = new();

    /// <summary>The groups, and at the end one for members without a group. Empty until the server has sent them.</summary>
    public List<GroupData> groupList { get; } = [];

    /// <summary>The officer who has locked the groups, or empty.</summary>
    public string lockPeopleName { get; private set; } = "";

    /// <summary>The player's group, if any.</summary>
    public GroupData? mGroupData =>
        groupList.Find(group => group.groupType == GCFGroupType.Normal
            && group.memberList.Exists(member => member.playerName == Role.Name));

    /// <summary>Whether the player has signed up or was called in, with or without a group.</summary>
    public bool IsSignedUp => groupList.Exists(group => group.memberList.Exists(member => member.playerName == Role.Name));

    /// <summary>Whether a fight is being prepared or fought.</summary>
    public bool IsOn => guildMemberData.enrollmentStatus != GCFGameState.NotOpen;

    /// <summary>Whether the player was shown the hint about taking members out of their group.</summary>
    public bool saveGroupAlerted { get; set; }

    /// <summary>Whether the player's position in the guild allows moving members and calling in others.</summary>
    public bool IsOfficer => Role.IsJionGuild() && Role.miGuildPosition <= GetGuildCrossConst(GuildCrossConsts.GCFLockAdjustPos);

    public Listeners<GuildMatch> GCFStatePushCallBack { get; } = new();
    public Listeners<GuildMatch> GCFMainInfoCallBack { get; } = new();

    /// <summary>Raised when the groups or their members have changed.</summary>
    public Listeners<GuildMatch> GCFSignUpInfoCallBack { get; } = new();
    public Listeners<GuildMatch> GCFIsLockAdjust { get; } = new();
    public Listeners<List<GuildCallMemberInfo>> GCFCallListCallBack { get; } = new();

    private const string SignUpQuestion = "great fight";

    private Interruptions.Request? _call;

    /// <summary>Keeps notices from being repeated: the server sends the stage again in each scene and after a lost connection.</summary>
    private sealed class ShownNotices
    {
        /// <summary>The sign-up was already open at the last message, so the player isn't asked again.</summary>
        public bool IsAsked { get; set; }

        /// <summary>The fight was already on at the last message, so its beginning isn't announced again.</summary>
        public bool IsStartShown { get; set; }
    }

    public static int GetGuildCrossConst(GuildCrossConsts key) => GameConfigManager.GetIntVal($"{key}");

    public static void OnLogicGCFSignUp(int index) => Send(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, index);

    public static void OnLogicRequestGCFInfoAndState() => Send(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO);

    public static void OnLogicRequestGCFGroupInfo() => Send(GVGActivityC2SMessage.GVGA_C2S_REQUEST_SIGNUP_INFO);

    /// <param name="groupIndex">-1 takes the member out of the group.</param>
    public static void OnLogicRequestGCFChangeGroup(string name, int groupIndex) =>
        Send(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, WideStr.Make(name), groupIndex);

    public static void OnLogicRequestGFCCallGuildMember(IReadOnlyCollection<string> names) =>
        Send(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, [names.Count, .. names.Select(WideStr.Make)]);

    public static void OnLogicRequsetGFCCallGulidMemberList() => Send(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST);

    public static void OnLogicGFCReplyCallResult(bool accepts) => Send(GVGActivityC2SMessage.GVGA_C2S_CALL_RESULT, accepts ? 1 : 0);

    public static void OnLogicRequestGFCLockAdjust(bool bLock) => Send(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, bLock ? 1 : 0);

    public static void OnLogicRequestGFCExit() => Send(GVGActivityC2SMessage.GVGA_C2S_REQ_EXIT);

    public override void OnEnter()
    {
        On(GVGActivityS2CMessage.GVGA_S2C_GAME_STATE, OnState);
        On(GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY, OnMainInfo);
        On(GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY, OnSignUpInfo);
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, OnCallList);
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_PLAYER, _ => ShowCall());
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, OnCallResult);
        On(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP, message =>
        {
            var (name, index) = (message.WideText(), message.Int());
            Add(index, ReadMember(message, name, GCFAssistType.NormalJoin));
        });
        On(GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST, message => AdjustGroupMember(message.WideText(), message.Int(), message.Int()));
        On(GVGActivityS2CMessage.GVGA_S2C_OPEN_NEW_GROUP, message =>
        {
            OpenGroup(message.Int());
            GCFSignUpInfoCallBack.Raise(this);
        });
        On(GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, message =>
        {
            lockPeopleName = message.Int() == 1 ? message.WideText() : "";
            GCFIsLockAdjust.Raise(this);
        });
        On(GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, message => ExitMatch(message.WideText(), message.Int()));
        Role.Changes(ObjPropDefine.PropGuildName).Add(this, _ => ResetGroups());

        void On(GVGActivityS2CMessage message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, message, read);
    }

    /// <summary>The call ends after a minute, or with the stage in which groups are arranged.</summary>
    private void ShowCall()
    {
        _call?.End();
        double end = World.Current.Clock.RealTime + CallSeconds;
        GCFGameState stage = guildMemberData.enrollmentStatus;
        _call = Interruptions.Open<GuildFightCallPanel>(Speech.Award, static window => window.UpdateInfo(),
            () => World.Current.Clock.RealTime < end && guildMemberData.enrollmentStatus == stage);
    }

    /// <summary>The groups are different ones after a change of guild and for each new fight.</summary>
    private void ResetGroups()
    {
        if (!Role.IsJionGuild())
            SystemPrompt.Withdraw(SignUpQuestion);
        groupList.Clear();
        lockPeopleName = "";
        GCFSignUpInfoCallBack.Raise(this);
        RequestMainInfo();
    }

    public void RequestMainInfo()
    {
        if (!Role.IsJionGuild())
            return;
        OnLogicRequestGCFInfoAndState();
        OnLogicRequestGCFGroupInfo();
    }

    public GroupData? GroupAt(int index) => groupList.ElementAtOrDefault(index == NoGroup ? groupList.Count - 1 : index);

    private static void Send(GVGActivityC2SMessage message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, [message, .. values]);

    private static GroupMemberData ReadMember(MessageValues message, string name, GCFAssistType assist) =>
        new(name, assist, message.Int(), message.Int(), message.Int(), message.Int(), message.Int());

    private void ReadState(MessageValues message) =>
        (guildMemberData.enrollmentStatus, guildMemberData.Ends) = ((GCFGameState)message.Int(),
            UtilTools.GetTotleSeconds() + message.Int());

    private void OnState(MessageValues message)
    {
        GCFGameState before = guildMemberData.enrollmentStatus;
        ReadState(message);
        if (guildMemberData.enrollmentStatus == GCFGameState.Enrolling && before != GCFGameState.Enrolling)
            ResetGroups();
        GCFStatePushCallBack.Raise(this);
        OfferToSignUp();

        // Shown at most once for each fight, and only to its participants. Those who return to the battlefield don't need it.
        bool isOn = guildMemberData.enrollmentStatus == GCFGameState.InGame;
        if (isOn && !Session.Get<ShownNotices>().IsStartShown && mGroupData != null && Role.Battle == null)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("UIGVG_Star_003"), limitTimeToSure: TransferSeconds);
        Session.Get<ShownNotices>().IsStartShown = isOn;
    }

    private void OfferToSignUp()
    {
        bool isOpen = guildMemberData.enrollmentStatus == GCFGameState.Enrolling, isAsked = Session.Get<ShownNotices>().IsAsked;
        Session.Get<ShownNotices>().IsAsked = isOpen;
        if (!isOpen)
            SystemPrompt.Withdraw(SignUpQuestion);
        else if (!isAsked && Role.mLevel >= GetGuildCrossConst(GuildCrossConsts.GCFPlayerLevelLim))
            SystemPrompt.ShowPlayerQuestion(SignUpQuestion, TextManager.GetString("GuildCrossFightCall"), GuildFightPanel.Show,
                sureText: "GuildCrossFightEnrolling",
                answerSeconds: guildMemberData.Ends - UtilTools.GetTotleSeconds());
    }

    private void OnMainInfo(MessageValues message)
    {
        ReadState(message);
        guildMatchData = new(Role.GuildName, Role.mGuildRank, message.Int(), message.Int(), message.Int(), message.Int(), message.Int());
        (guildMemberData.thisWeekCount, guildMemberData.assistCount) = (message.Int(), message.Int());
        guildMatchData = guildMatchData with { ownIntegration = message.Int() };
        GCFMainInfoCallBack.Raise(this);
    }

    private void OnSignUpInfo(MessageValues message)
    {
        InitGCFGroupData();
        lockPeopleName = message.WideText();
        OpenGroup(message.Int());
        foreach (var (index, member) in message.List(() =>
        {
            var (name, group, assist) = (message.WideText(), message.Int(), (GCFAssistType)message.Int());
            return (group, ReadMember(message, name, assist));
        }))
            Add(index, member, notifies: false);
        foreach (var member in message.List(() =>
        {
            var (name, assist) = (message.WideText(), (GCFAssistType)message.Int());
            return ReadMember(message, name, assist);
        }))
            Add(NoGroup, member, notifies: false);
        GCFSignUpInfoCallBack.Raise(this);
    }

    private void InitGCFGroupData()
    {
        int groups = Math.Clamp(GetGuildCrossConst(GuildCrossConsts.GCFMaxGroupNum), 1, 20);
        groupList.Clear();
        groupList.AddRange(Enumerable.Range(0, groups).Select(static index => new GroupData(GCFGroupType.Normal, index)));
        groupList.Add(new(GCFGroupType.Save, groups));
        OpenGroup(1);
    }

    /// <summary>Opens this many groups, from the first one on. The others keep their state.</summary>
    private void OpenGroup(int count)
    {
        if (count >= groupList.Count)
            LogSystem.LogWarning($"{count} groups of fighters are open, and there are {groupList.Count - 1}");
        foreach (var group in groupList.Take(count))
            group.openStatus = true;
    }

    private void OnCallList(MessageValues message)
    {
        // The message contains its type twice.
        if (message.Int() == (int)GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY)
            GCFCallListCallBack.Raise([.. message.List(() => new GuildCallMemberInfo(message.WideText(),
                message.Int(), message.Int(), message.Int(), message.Int(), message.Int(), message.Int(), message.Int()))
                .Where(static candidate => candidate.GameTimes > 0 || candidate.HelpTimes > 0)]);
    }

    private void OnCallResult(MessageValues message)
    {
        if (message.Int() == 0)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("UIGVGString003")!, isSystem: true);
            return;
        }
        var (name, index, assist) = (message.Skip().Skip().WideText(), message.Int(), (GCFAssistType)message.Int());
        Add(index, ReadMember(message, name, assist));
    }

    /// <summary>Also removes the member from any other group.</summary>
    private void Add(int index, GroupMemberData member, bool notifies = true)
    {
        if (GroupAt(index) is not { } group)
            return;
        foreach (var oldGroup in groupList)
            oldGroup.memberList.RemoveAll(entry => entry.playerName == member.playerName);
        group.memberList.Add(member);
        group.openStatus = true;
        if (notifies)
            GCFSignUpInfoCallBack.Raise(this);
    }

    private void AdjustGroupMember(string name, int source, int target)
    {
        if (GroupAt(source)?.memberList.Find(entry => entry.playerName == name) is { } member && GroupAt(target) != null)
            Add(target, member);
    }

    private void ExitMatch(string name, int source)
    {
        if (GroupAt(source)?.memberList.RemoveAll(member => member.playerName == name) > 0)
            GCFSignUpInfoCallBack.Raise(this);
    }
}
