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

/// <summary>The members with their posts. A press on one offers what the player may do with him.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Member, "GuildTabMemList", Order = 1, Tab = "TabList")]
public sealed class SubGuildMemeberPanel : GuildPage
{
    private List<GuildMemberUnit> _members = [];
    private SortTitles<GuildMemberUnit> _order = null!;

    /// <summary>The vote about the master, while one goes on.</summary>
    private GuildImpeachUnit? _vote;

    protected internal override bool IsThere(CRoleObject role) => role.IsJionGuild();

    protected override void OnInit()
    {
        PoolRows<GuildMemberItem>(Need("GuildMemberItem"));
        _order = new(this, Need("Titles"), Need<RecyclingList>("Members"), ShowMembers)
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
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => ShowRights());
        _vote = null;
        guild.guildResponseImpeachInfoCallBack.Add(this, vote => _vote = vote.bImpeached ? vote : null);
        guild.guildUndoImpeachSuccessCallBack.Add(this, _ => _vote = null);
        guild.guildResponseImpeachRepeatCallBack.Add(this, static _ => GuildLife.Tell("GuildInfoPanel_ImpeachTwice"));
        foreach (var news in (Listeners<ValueList>[])[guild.guildOpenImpeachSuccessCallBack, guild.guildResponseImpeachSuccessCallBack])
            news.Add(this, static _ => GuildLife.OnLogicQueryGuildImpeachProgressInfo());
        GuildLife.OnLogicQueryGuildImpeachProgressInfo();
        ShowApplicants();
        GuildLife.OnLogicQueryGuildMember();
        ShowRights();
        ShowMembers();
    }

    protected override void OnHide() => _members = [];

    private static GuildPosition OwnPost => (GuildPosition)ObjectManager.mRole!.miGuildPosition;

    private static bool IsSelf(string name) => name == ObjectManager.mRole?.Name;

    private void ShowRights()
    {
        Need("BtnApply").Active = Guild.IsOfficer;
        Need("BtnGuildSet").Active = OwnPost == GuildPosition.MASTER;
    }

    private void ShowApplicants() => Need("ApplyDot").Active = Guild.guildInfo.HasApplicants;

    /// <summary>Whoever looks further down stays there while the guild changes.</summary>
    private void ShowMembers()
    {
        if (!IsOpened)
            return;
        GuildMemberUnit[] members = [.. _order.Sort(_members.Order())];
        BindTextFormat(Need<Text>("Count"), "GuildFightTimesFormat", members.Length, Guild.guildInfo.maxNum);
        ShowRows<GuildMemberItem>(Need<RecyclingList>("Members"), members.Length, (row, index) => row.Show(members[index], Offer));
    }

    private void AddMember(GuildMemberUnit? member)
    {
        if (member == null || _members.Exists(known => known.name == member.name))
            return;
        _members.Add(member);
        ShowMembers();
    }

    private void OnFireGuildMember(GuildAnswer answer)
    {
        if (!answer.IsDone)
        {
            GuildLife.Tell(answer.Reason.Length > 0 ? answer.Reason : "GuildPanelFireFailed");
            GuildLife.OnLogicQueryGuildMember();
            return;
        }
        _members.RemoveAll(member => member.name == answer.Name);
        ShowMembers();
    }

    private void OnNewPosition(GuildAnswer answer)
    {
        if (answer.IsDone)
            SetPosition(answer.Name, answer.Position);
        else
            GuildLife.OnLogicQueryGuildMember();
    }

    private void OnCaptainTransfer(GuildAnswer answer)
    {
        if (!answer.IsDone)
            return;
        SetPosition(answer.Name, (int)GuildPosition.MASTER);
        SetPosition(ObjectManager.mRole!.Name, answer.Position);
        GuildLife.Tell("GuildInfoPanelHandOverSucc");
    }

    private void SetPosition(string name, int position)
    {
        if (_members.Find(member => member.name == name) is { } member)
            member.guildPosition = position;
        ShowMembers();
    }

    /// <summary>Nothing can be done with oneself.</summary>
    private void Offer(GuildMemberUnit member)
    {
        if (!IsSelf(member.name))
            UIManager.CreatePanel<SystemBtnList>(menu => menu.Show([.. Operations(member)],
                new(member.name, member.level, ObjectManager.mRole!.GuildName, member.sex, member.jobPosition)));
    }

    /// <summary>The menu itself knows what there is to do about teams.</summary>
    private IEnumerable<SystemBtnItem> Operations(GuildMemberUnit member)
    {
        string name = member.name;
        var (own, his) = (OwnPost, (GuildPosition)member.guildPosition);

        yield return Of("GuildInfoPanel_MemberSee", () => ThirdRolePanel.Show(name));
        yield return Of("GuildInfoPanel_MemberChat", () => ChatModule.OpenChatForPrivate(name));
        if (!ObjectManager.mRole!.Get<Friendships>().IsInFriendList(name))
            yield return Of("FriendPanel_Title_AddFriend", () => ObjectManager.mRole?.Get<Friendships>().AddFriend(name));
        if (own == GuildPosition.MASTER)
        {
            yield return Of("GuildMember_Up", () => Appoint(name, his, his - 1));
            yield return Of("GuildMember_Down", () => Appoint(name, his, his + 1));
            yield return Of("GuildMember_Dismiss", () => Appoint(name, his, GuildPosition.GUILDER));
            yield return Of("GuildMember_HandOver",
                () => Ask(About("GuildInfoPanel_Tips_HandOver", name), () => GuildLife.OnLogicHandOverLeader(name)));
        }
        if (Guild.IsOfficer && own < his)
            yield return Of("GuildMember_Expel", () => Expel(name));
        if (own != GuildPosition.MASTER && his == GuildPosition.MASTER)
            yield return _vote == null ? Of("GuildMember_Impeach", Impeach)
                : IsSelf(_vote.initiator) ? Of("GuildMember_ImpeachEnd", EndVote)
                : Of("GuildMember_ImpeachVote", () => Vote(_vote));
    }

    /// <summary>The list may have changed its order since the player chose somebody.</summary>
    private static string About(string question, string name) => UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(name));

    private static void Appoint(string name, GuildPosition before, GuildPosition post)
    {
        if (post < before)
        {
            if (before <= GuildPosition.VICE_MASTER)
                GuildLife.Tell("GuildInfoPanel_Tips_Up1");
            else
                Ask(About("GuildInfoPanel_Tips_Up2", name), () => GuildLife.OnLogicUpJobGuildMember(name, post));
        }
        else if (before >= GuildPosition.GUILDER)
            GuildLife.Tell("GuildInfoPanel_Tips_Down1");
        else
            Ask(About("GuildInfoPanel_Tips_Down2", name), () => GuildLife.OnLogicDownJobGuildMember(name, post));
    }

    private static void Expel(string name)
    {
        int most = GameConfigManager.GetIntVal("GuildFireMemberLimit"), left = most - Guild.guildInfo.fireCount;
        if (left <= 0)
            GuildLife.Tell("ui_form_guild_37");
        else
            Ask(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_Tips_Kick1"), Text.Escape(name),
                UtilTools.BuildConsumeStringTwo(left, most)), () => GuildLife.OnLogicKickedOutGuildMember(name));
    }

    private static void EndVote() => Ask(TextManager.GetUIString("GuildInfoPanel_ImpeachEnd"), GuildLife.OnLogicQueryGuildImpeachUnDo);

    private static void Vote(GuildImpeachUnit vote) => Ask(
        UtilTools.FormatWith(
            TextManager.GetUIString("GuildInfoPanel_ImpeachVote"), Text.Escape(vote.initiator), Text.Escape(vote.captainName),
            vote.impeachNum, vote.impeachMaxNum, UtilTools.ConvertSecsToHours(vote.impeachLastTimer)),
        GuildLife.OnLogicQueryGuildPrespondImpeach);

    private static void Impeach()
    {
        int price = GameConfigManager.GetIntVal("GuildImpeachCost");
        Ask(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_ImpeachDescription1"), price), () =>
        {
            if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, price, showTip: true) == true)
                GuildLife.OnLogicQueryGuildImpeachOpen();
        });
    }
}
