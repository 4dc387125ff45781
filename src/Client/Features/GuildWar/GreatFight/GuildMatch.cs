using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The great fight of guilds before it begins: members sign up for groups, officers move them about, lock the order and call others in, and
/// then the server finds another guild.
/// </summary>
public sealed class GuildMatch : RoleFeature
{
    /// <summary>On the wire, those without a group.</summary>
    private const int NoGroup = -1;

    /// <summary>On the field the news is old.</summary>
    private const int SecondsUntilCarried = 5;
    private const double CallLasts = 60;

    public GuildMatchData guildMatchData { get; private set; } = new();
    public GuildMemberData guildMemberData { get; } = new();

    /// <summary>The groups, and last those without one. Empty until the server has told of them.</summary>
    public List<GroupData> groupList { get; } = [];

    /// <summary>The officer who alone may move members now; empty for nobody.</summary>
    public string lockPeopleName { get; private set; } = "";

    /// <summary>That of the player; null while he has none.</summary>
    public GroupData? mGroupData =>
        groupList.Find(group => group.groupType == GCFGroupType.Normal && group.memberList.Exists(one => one.playerName == Role.Name));

    /// <summary>The player has signed up, also if he belongs to no group.</summary>
    public bool IsSignedUp => groupList.Exists(group => group.memberList.Exists(one => one.playerName == Role.Name));

    /// <summary>From the signing up until the end of the fight.</summary>
    public bool IsOn => guildMemberData.enrollmentStatus != GCFGameState.NotOpen;

    /// <summary>He has read what it means to take somebody out of his group.</summary>
    public bool saveGroupAlerted { get; set; }

    /// <summary>Whether he may move members and call others.</summary>
    public bool IsOfficer => Role.IsJionGuild() && Role.miGuildPosition <= GetGuildCrossConst(GuildCrossConsts.GCFLockAdjustPos);

    public Listeners<GuildMatch> GCFStatePushCallBack { get; } = new();
    public Listeners<GuildMatch> GCFMainInfoCallBack { get; } = new();

    /// <summary>Somebody belongs to another group now, or a group takes members.</summary>
    public Listeners<GuildMatch> GCFSignUpInfoCallBack { get; } = new();
    public Listeners<GuildMatch> GCFIsLockAdjust { get; } = new();
    public Listeners<List<GuildCallMemberInfo>> GCFCallListCallBack { get; } = new();

    private const string SigningUp = "great fight";

    private Interruptions.Turn? _call;

    /// <summary>What the player has heard already. The server says the stage anew in each scene, and after a lost connection.</summary>
    private sealed class Calls
    {
        /// <summary>He has been asked to sign up.</summary>
        public bool IsAsked { get; set; }

        /// <summary>He knows that the fight has begun.</summary>
        public bool KnowsFight { get; set; }
    }

    public static int GetGuildCrossConst(GuildCrossConsts key) => GameConfigManager.GetIntVal($"{key}");

    public static void OnLogicGCFSignUp(int index) => Ask(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, index);

    public static void OnLogicRequestGCFInfoAndState() => Ask(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO);

    public static void OnLogicRequestGCFGroupInfo() => Ask(GVGActivityC2SMessage.GVGA_C2S_REQUEST_SIGNUP_INFO);

    /// <param name="groupIndex">-1 takes him out of his group.</param>
    public static void OnLogicRequestGCFChangeGroup(string name, int groupIndex) =>
        Ask(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, WideStr.Make(name), groupIndex);

    public static void OnLogicRequestGFCCallGuildMember(IReadOnlyCollection<string> names) =>
        Ask(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, [names.Count, .. names.Select(WideStr.Make)]);

    public static void OnLogicRequsetGFCCallGulidMemberList() => Ask(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST);

    public static void OnLogicGFCReplyCallResult(bool accepts) => Ask(GVGActivityC2SMessage.GVGA_C2S_CALL_RESULT, accepts ? 1 : 0);

    public static void OnLogicRequestGFCLockAdjust(bool bLock) => Ask(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, bLock ? 1 : 0);

    public static void OnLogicRequestGFCExit() => Ask(GVGActivityC2SMessage.GVGA_C2S_REQ_EXIT);

    public override void OnEnter()
    {
        On(GVGActivityS2CMessage.GVGA_S2C_GAME_STATE, OnState);
        On(GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY, OnMainInfo);
        On(GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY, OnSignUpInfo);
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, OnCallList);
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_PLAYER, _ => TakeCall());
        On(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, OnCallResult);
        On(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP, read =>
        {
            var (name, index) = (read.WideText(), read.Int());
            Add(index, ReadMember(read, name, GCFAssistType.NormalJoin));
        });
        On(GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST, read => AdjustGroupMember(read.WideText(), read.Int(), read.Int()));
        On(GVGActivityS2CMessage.GVGA_S2C_OPEN_NEW_GROUP, read =>
        {
            OpenGroup(read.Int());
            GCFSignUpInfoCallBack.Raise(this);
        });
        On(GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, read =>
        {
            lockPeopleName = read.Int() == 1 ? read.WideText() : "";
            GCFIsLockAdjust.Raise(this);
        });
        On(GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, read => ExitMatch(read.WideText(), read.Int()));
        Role.Changes(ObjPropDefine.PropGuildName).Add(this, _ => BeginAnew());

        void On(GVGActivityS2CMessage what, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, what, read);
    }

    /// <summary>The officer waits for a minute, also for somebody who fights, but no longer than he can sort his groups.</summary>
    private void TakeCall()
    {
        _call?.End();
        double end = World.Current.Clock.RealTime + CallLasts;
        GCFGameState stage = guildMemberData.enrollmentStatus;
        _call = Interruptions.Open<GuildFightCallPanel>(Speech.Award, static window => window.UpdateInfo(),
            () => World.Current.Clock.RealTime < end && guildMemberData.enrollmentStatus == stage);
    }

    /// <summary>Another guild has groups of its own, and so has another fight. Who has none can't fight for it.</summary>
    private void BeginAnew()
    {
        if (!Role.IsJionGuild())
            SystemPrompt.Withdraw(SigningUp);
        groupList.Clear();
        lockPeopleName = "";
        GCFSignUpInfoCallBack.Raise(this);
        RequestMainInfo();
    }

    /// <summary>Asks how all of it stands.</summary>
    public void RequestMainInfo()
    {
        if (!Role.IsJionGuild())
            return;
        OnLogicRequestGCFInfoAndState();
        OnLogicRequestGCFGroupInfo();
    }

    /// <summary>Null for a group that there isn't.</summary>
    public GroupData? GroupAt(int index) => groupList.ElementAtOrDefault(index == NoGroup ? groupList.Count - 1 : index);

    private static void Ask(GVGActivityC2SMessage what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, [what, .. values]);

    private static GroupMemberData ReadMember(MessageValues read, string name, GCFAssistType assist) =>
        new(name, assist, read.Int(), read.Int(), read.Int(), read.Int(), read.Int());

    private void TakeState(MessageValues read) =>
        (guildMemberData.enrollmentStatus, guildMemberData.Ends) = ((GCFGameState)read.Int(), UtilTools.GetTotleSeconds() + read.Int());

    private void OnState(MessageValues read)
    {
        GCFGameState before = guildMemberData.enrollmentStatus;
        TakeState(read);
        if (guildMemberData.enrollmentStatus == GCFGameState.Enrolling && before != GCFGameState.Enrolling)
            BeginAnew();
        GCFStatePushCallBack.Raise(this);
        OfferToSignUp();

        // Once for each fight, to those who are in it. Whoever comes back to the field is there already.
        bool isOn = guildMemberData.enrollmentStatus == GCFGameState.InGame;
        if (isOn && !Session.Get<Calls>().KnowsFight && mGroupData != null && Role.Battle == null)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("UIGVG_Star_003"), limitTimeToSure: SecondsUntilCarried);
        Session.Get<Calls>().KnowsFight = isOn;
    }

    private void OfferToSignUp()
    {
        bool isOpen = guildMemberData.enrollmentStatus == GCFGameState.Enrolling, isAsked = Session.Get<Calls>().IsAsked;
        Session.Get<Calls>().IsAsked = isOpen;
        if (!isOpen)
            SystemPrompt.Withdraw(SigningUp);
        else if (!isAsked && Role.mLevel >= GetGuildCrossConst(GuildCrossConsts.GCFPlayerLevelLim))
            SystemPrompt.AskFor(SigningUp, TextManager.GetString("GuildCrossFightCall"), GuildFightPanel.Show,
                sureText: "GuildCrossFightEnrolling",
                patience: guildMemberData.Ends - UtilTools.GetTotleSeconds());
    }

    private void OnMainInfo(MessageValues read)
    {
        TakeState(read);
        guildMatchData = new(Role.GuildName, Role.mGuildRank, read.Int(), read.Int(), read.Int(), read.Int(), read.Int());
        (guildMemberData.thisWeekCount, guildMemberData.assistCount) = (read.Int(), read.Int());
        guildMatchData = guildMatchData with { ownIntegration = read.Int() };
        GCFMainInfoCallBack.Raise(this);
    }

    private void OnSignUpInfo(MessageValues read)
    {
        InitGCFGroupData();
        lockPeopleName = read.WideText();
        OpenGroup(read.Int());
        foreach (var (index, member) in read.List(() =>
        {
            var (name, group, assist) = (read.WideText(), read.Int(), (GCFAssistType)read.Int());
            return (group, ReadMember(read, name, assist));
        }))
            Add(index, member, tells: false);
        foreach (var member in read.List(() =>
        {
            var (name, assist) = (read.WideText(), (GCFAssistType)read.Int());
            return ReadMember(read, name, assist);
        }))
            Add(NoGroup, member, tells: false);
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

    /// <summary>Opening never closes a group.</summary>
    private void OpenGroup(int count)
    {
        if (count >= groupList.Count)
            LogSystem.LogWarning($"{count} groups of fighters are open, and there are {groupList.Count - 1}");
        foreach (var group in groupList.Take(count))
            group.openStatus = true;
    }

    private void OnCallList(MessageValues read)
    {
        // The message says twice what it is.
        if (read.Int() == (int)GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY)
            GCFCallListCallBack.Raise([.. read.List(() => new GuildCallMemberInfo(read.WideText(),
                read.Int(), read.Int(), read.Int(), read.Int(), read.Int(), read.Int(), read.Int()))
                .Where(static one => one.GameTimes > 0 || one.HelpTimes > 0)]);
    }

    private void OnCallResult(MessageValues read)
    {
        if (read.Int() == 0)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("UIGVGString003")!, isSystem: true);
            return;
        }
        var (name, index, assist) = (read.Skip().Skip().WideText(), read.Int(), (GCFAssistType)read.Int());
        Add(index, ReadMember(read, name, assist));
    }

    /// <summary>Whoever is told twice counts once.</summary>
    private void Add(int index, GroupMemberData member, bool tells = true)
    {
        if (GroupAt(index) is not { } group)
            return;
        foreach (var other in groupList)
            other.memberList.RemoveAll(one => one.playerName == member.playerName);
        group.memberList.Add(member);
        group.openStatus = true;
        if (tells)
            GCFSignUpInfoCallBack.Raise(this);
    }

    private void AdjustGroupMember(string name, int source, int target)
    {
        if (GroupAt(source)?.memberList.Find(one => one.playerName == name) is { } member && GroupAt(target) != null)
            Add(target, member);
    }

    private void ExitMatch(string name, int source)
    {
        if (GroupAt(source)?.memberList.RemoveAll(one => one.playerName == name) > 0)
            GCFSignUpInfoCallBack.Raise(this);
    }
}
