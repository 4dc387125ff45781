/*
 * Lists the members, keeps the list up to date and offers a menu of actions that depends on the
 * ranks of both sides. OnRole subscribes first and then requests the members and the state of the
 * impeachment vote. Answers about joining, expulsion and rank change _members in place, and
 * ShowMembers then sorts and draws it anew. A click on a row goes through ShowMenu to Operations,
 * whose entries ask for confirmation before most changes; the result comes back through the
 * callbacks.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Social;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Client.Features.Social.SystemBtnItem;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>The members of the guild. A click on another member opens a menu.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Member, "GuildTabMemList", Order = 1, TabName = "TabList")]
public sealed class SubGuildMemeberPanel : GuildPage
{
    /// <summary>
    /// Holds the list that the callback delivered, not a copy: additions and removals here change
    /// that same list.
    /// </summary>
    private List<GuildMemberUnit> _members = [];
    private SortTitles<GuildMemberUnit> _sortTitles = null!;

    /// <summary>The running vote to impeach the master, if any.</summary>
    private GuildImpeachUnit? _vote;

    protected internal override bool IsAvailable(CRoleObject role) => role.IsJionGuild();

    protected override void OnInit()
    {
        CreateRowPool<GuildMemberItem>(Need("GuildMemberItem"));
        // Each key grows with what counts as more. Online members get 1 and the others their
        // negated hours, so 2 hours offline (-2) ranks above 48 (-48) and below online. Positions
        // are negated because a smaller number is a higher rank.
        _sortTitles = new(this, Need("Titles"), Need<RecyclingList>("Members"), ShowMembers)
        {
            { "Title7", static member => member.online == GuildMemberUnit.Online ? 1 : -member.offlinehours },
            { "Title3", static member => member.level },
            { "Title4", static member => -member.guildPosition },
            { "Title5", static member => member.fight },
            { "Title6", static member => member.maxContribution },
        };
        BindButton("BtnApply", static () => GuildPanel.Show(GuildPanel.SubUIType.Apply));
        BindButton("BtnGuildSet", static () => GuildPanel.Show(GuildPanel.SubUIType.ApplySet));
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildMemberInfoCallBack.Add(this, members =>
        {
            _members = members;
            ShowMembers();
        });
        guild.guildInfoCallBack.Add(this, _ =>
        {
            ShowMembers();
            ShowApplicants();
        });
        guild.guildAcceptApplyerCallBack.Add(this, AddMember);
        guild.guildFireMemberCallBack.Add(this, OnFireGuildMember);
        guild.guildMemberUpAndDownPositionCallBack.Add(this, OnNewPosition);
        guild.guildCaptainTransferCallBack.Add(this, OnCaptainTransfer);
        guild.guildRedPointApplyCallBack.Add(this, _ => ShowApplicants());
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => ShowOfficerButtons());
        // Drops a vote known from an earlier binding. Until the answer to the query below arrives,
        // the menu treats the guild as having no vote.
        _vote = null;
        guild.guildResponseImpeachInfoCallBack.Add(this, vote => _vote = vote.bImpeached ? vote : null);
        guild.guildUndoImpeachSuccessCallBack.Add(this, _ => _vote = null);
        guild.guildResponseImpeachRepeatCallBack.Add(this, static _ => GuildLife.ShowNotice("GuildInfoPanel_ImpeachTwice"));
        // Opening a vote and supporting one both change its progress, so the state is queried
        // again and _vote is refilled by the answer.
        foreach (var callback in (Listeners<ValueList>[])[guild.guildOpenImpeachSuccessCallBack, guild.guildResponseImpeachSuccessCallBack])
            callback.Add(this, static _ => GuildLife.OnLogicQueryGuildImpeachProgressInfo());
        GuildLife.OnLogicQueryGuildImpeachProgressInfo();
        ShowApplicants();
        GuildLife.OnLogicQueryGuildMember();
        ShowOfficerButtons();
        ShowMembers();
    }

    /// <summary>
    /// Assigns a new list and doesn't clear the old one, which would also empty it for whoever
    /// delivered it.
    /// </summary>
    protected override void OnHide() => _members = [];

    /// <summary>
    /// A smaller value is a higher rank, as Appoint's step of -1 for a promotion shows. It needs an
    /// existing role.
    /// </summary>
    private static GuildPosition OwnPosition => (GuildPosition)ObjectManager.mRole!.miGuildPosition;

    private static bool IsSelf(string name) => name == ObjectManager.mRole?.Name;

    private void ShowOfficerButtons()
    {
        Need("BtnApply").Active = Guild.IsOfficer;
        Need("BtnGuildSet").Active = OwnPosition == GuildPosition.MASTER;
    }

    private void ShowApplicants() => Need("ApplyDot").Active = Guild.guildInfo.HasApplicants;

    /// <summary>Keeps the scroll position.</summary>
    private void ShowMembers()
    {
        if (!IsOpened)
            return;
        // Members are put in their own default order before the chosen title's sort is applied.
        // The array is a snapshot, so the indexes used by the row callback stay valid even if
        // _members changes later.
        GuildMemberUnit[] members = [.. _sortTitles.Sort(_members.Order())];
        BindTextFormat(Need<Text>("Count"), "GuildFightTimesFormat", members.Length, Guild.guildInfo.maxNum);
        ShowRows<GuildMemberItem>(Need<RecyclingList>("Members"), members.Length, (row, index) => row.Show(members[index], ShowMenu));
    }

    private void AddMember(GuildMemberUnit? member)
    {
        // The answer may carry no member, or one already listed by a full reload; adding the
        // latter would show the same name twice.
        if (member == null || _members.Exists(known => known.name == member.name))
            return;
        _members.Add(member);
        ShowMembers();
    }

    private void OnFireGuildMember(GuildAnswer answer)
    {
        // A refusal may mean that the shown list is out of date, so the members are requested
        // again. The server's reason is shown if there is one, otherwise a general notice.
        if (!answer.IsDone)
        {
            GuildLife.ShowNotice(answer.Reason.Length > 0 ? answer.Reason : "GuildPanelFireFailed");
            GuildLife.OnLogicQueryGuildMember();
            return;
        }
        _members.RemoveAll(member => member.name == answer.Name);
        ShowMembers();
    }

    private void OnNewPosition(GuildAnswer answer)
    {
        // On success the one member is changed locally, without a new request. On failure the
        // whole list is fetched to return to the server's state.
        if (answer.IsDone)
            SetPosition(answer.Name, answer.Position);
        else
            GuildLife.OnLogicQueryGuildMember();
    }

    private void OnCaptainTransfer(GuildAnswer answer)
    {
        if (!answer.IsDone)
            return;
        // A handover changes two members: the named one becomes master, and the player, who was
        // master until now, takes the position given in the answer.
        SetPosition(answer.Name, (int)GuildPosition.MASTER);
        SetPosition(ObjectManager.mRole!.Name, answer.Position);
        GuildLife.ShowNotice("GuildInfoPanelHandOverSucc");
    }

    private void SetPosition(string name, int position)
    {
        // A name that isn't in the list changes nothing; the rows are still redrawn.
        if (_members.Find(member => member.name == name) is { } member)
            member.guildPosition = position;
        ShowMembers();
    }

    private void ShowMenu(GuildMemberUnit member)
    {
        if (!IsSelf(member.name))
            UIManager.CreatePanel<SystemBtnList>(menu => menu.Show([.. Operations(member)],
                new(member.name, member.level, ObjectManager.mRole!.GuildName, member.sex, member.jobPosition)));
    }

    /// <summary>The menu itself adds the entries for joining teams and guilds.</summary>
    private IEnumerable<SystemBtnItem> Operations(GuildMemberUnit member)
    {
        string name = member.name;
        // Both ranks are read when the menu is filled and decide which entries it gets. The
        // entries for a new rank keep this value of current, even if the member's rank changes
        // while the menu is open.
        var (own, current) = (OwnPosition, (GuildPosition)member.guildPosition);

        yield return Of("GuildInfoPanel_MemberSee", () => ThirdRolePanel.Show(name));
        yield return Of("GuildInfoPanel_MemberChat", () => ChatModule.OpenChatForPrivate(name));
        if (!ObjectManager.mRole!.Get<Friendships>().IsInFriendList(name))
            yield return Of("FriendPanel_Title_AddFriend", () => ObjectManager.mRole?.Get<Friendships>().AddFriend(name));
        if (own == GuildPosition.MASTER)
        {
            yield return Of("GuildMember_Up", () => Appoint(name, current, current - 1));
            yield return Of("GuildMember_Down", () => Appoint(name, current, current + 1));
            // Dismissal is a demotion straight to GUILDER and takes the same path as a single step
            // down. For someone who already is a GUILDER, Appoint shows a notice.
            yield return Of("GuildMember_Dismiss", () => Appoint(name, current, GuildPosition.GUILDER));
            yield return Of("GuildMember_HandOver",
                () => Ask(FormatQuestion("GuildInfoPanel_Tips_HandOver", name), () => GuildLife.OnLogicHandOverLeader(name)));
        }
        // The comparison is strict, so an officer gets this entry for lower ranks but not for an
        // equal or higher one.
        if (Guild.IsOfficer && own < current)
            yield return Of("GuildMember_Expel", () => Expel(name));
        // On the master's menu the entry depends on the vote: none running offers to start one,
        // the player's own offers to end it, and someone else's offers to support it.
        if (own != GuildPosition.MASTER && current == GuildPosition.MASTER)
            yield return _vote == null ? Of("GuildMember_Impeach", Impeach)
                : IsSelf(_vote.initiator) ? Of("GuildMember_ImpeachEnd", EndVote)
                : Of("GuildMember_ImpeachVote", () => Vote(_vote));
    }

    /// <summary>The question names the member, since the list may have been sorted again after the click.</summary>
    private static string FormatQuestion(string question, string name) =>
        UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(name));

    /// <summary>
    /// The direction follows from comparing the two positions, smaller being higher. From
    /// VICE_MASTER upwards no promotion is possible, since the next step would be master, which has
    /// its own handover entry. At GUILDER there is no lower rank to go to.
    /// </summary>
    private static void Appoint(string name, GuildPosition current, GuildPosition position)
    {
        if (position < current)
        {
            if (current <= GuildPosition.VICE_MASTER)
                GuildLife.ShowNotice("GuildInfoPanel_Tips_Up1");
            else
                Ask(FormatQuestion("GuildInfoPanel_Tips_Up2", name), () => GuildLife.OnLogicUpJobGuildMember(name, position));
        }
        else if (current >= GuildPosition.GUILDER)
            GuildLife.ShowNotice("GuildInfoPanel_Tips_Down1");
        else
            Ask(FormatQuestion("GuildInfoPanel_Tips_Down2", name), () => GuildLife.OnLogicDownJobGuildMember(name, position));
    }

    private static void Expel(string name)
    {
        // With a limit of 5 and a fireCount of 3, 2 expulsions remain and the question shows 2 and
        // 5. At a count of 5 nothing remains, and a notice takes the place of the question.
        int max = GameConfigManager.GetIntVal("GuildFireMemberLimit"), remaining = max - Guild.guildInfo.fireCount;
        if (remaining <= 0)
            GuildLife.ShowNotice("ui_form_guild_37");
        else
            Ask(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_Tips_Kick1"), Text.Escape(name),
                UtilTools.BuildConsumeStringTwo(remaining, max)), () => GuildLife.OnLogicKickedOutGuildMember(name));
    }

    private static void EndVote() => Ask(TextManager.GetUIString("GuildInfoPanel_ImpeachEnd"), GuildLife.OnLogicQueryGuildImpeachUnDo);

    private static void Vote(GuildImpeachUnit vote) => Ask(
        UtilTools.FormatWith(
            TextManager.GetUIString("GuildInfoPanel_ImpeachVote"), Text.Escape(vote.initiator), Text.Escape(vote.captainName),
            vote.impeachNum, vote.impeachMaxNum, UtilTools.ConvertSecsToHours(vote.impeachLastTimer)),
        GuildLife.OnLogicQueryGuildPrespondImpeach);

    private static void Impeach()
    {
        // The price is read once, so the amount in the question is the one checked after
        // confirmation.
        int price = GameConfigManager.GetIntVal("GuildImpeachCost");
        Ask(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_ImpeachDescription1"), price), () =>
        {
            // The money is checked on confirmation, because it may have changed while the question
            // was open. Without a role the comparison with true fails and nothing is sent.
            if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, price, showTip: true) == true)
                GuildLife.OnLogicQueryGuildImpeachOpen();
        });
    }
}
