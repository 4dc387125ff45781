/*
 * Lists players from four sources and lets the user invite them. Open records the tab and shows
 * what is at hand: friends and nearby players come straight from their records, while the guild
 * and recommendation tabs start empty and send a request. Their answers arrive later through
 * ShowGuild and ShowRecommandList, which compare _tab first, so a late answer cannot overwrite
 * another tab. Record changes redraw a tab through Refresh if it is the one on display.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>Invites players into the team: friends, guild members, nearby and recommended players.</summary>
public sealed class TeamInviteListPanel : PanelLogic
{
    internal const int GuildTab = 1;

    private const int FriendTab = 0;
    private const int NearbyTab = 2;
    private const int RecommendTab = 3;

    private List<Action> _tabActions = [];
    private int _tab;

    /// <summary>
    /// An index outside the list does nothing, and neither does a call before OnInit has filled it.
    /// </summary>
    public void ChangeTab(int index) => _tabActions.ElementAtOrDefault(index)?.Invoke();

    /// <summary>Shows the server's recommendations, unless the player has changed the tab since the request.</summary>
    public void ShowRecommandList(List<MemeberInfo> players)
    {
        if (_tab == RecommendTab)
            Show(players);
    }

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        CreateRowPool<TeamPrefab>(Need("TeamPrefab"));
        BindButton("closeBtn", HideSelf);
        // The order must match the tab constants, because ChangeTab picks an action by its index.
        _tabActions = BindTab(
        [
            new() { m_TabBtn = Need<Button>("Honor"), m_ToggleAction = () => Open(FriendTab) },
            new() { m_TabBtn = Need<Button>("CampBattle"), m_ToggleAction = () => Open(GuildTab) },
            new() { m_TabBtn = Need<Button>("Officer"), m_ToggleAction = () => Open(NearbyTab) },
            new() { m_TabBtn = Need<Button>("Recommand"), m_ToggleAction = () => Open(RecommendTab) },
        ]);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Without a guild there is nobody to list, so the tab is hidden.
        Need("CampBattle").Active = role.IsJionGuild();
        role.Get<Friendships>().friendRecord.FriendRecordchange.Add(this, _ => Refresh(FriendTab));
        role.Get<Friendships>().nearRecommendRecord.FriendRecordchange.Add(this, _ => Refresh(NearbyTab));
        role.Get<GuildLife>().guildMemberInfoCallBack.Add(this, ShowGuild);
        // Sent after the listeners are in place, so a change that the answer brings to the record
        // is noticed. It is requested at once, whichever tab opens first.
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendNearby);
        // Starts with the friends if at least one is online, otherwise with the nearby players.
        ChangeTab(role.Get<Friendships>().friendRecord.GetOnlineFriendList().Count > 0 ? FriendTab : NearbyTab);
    }

    private void Refresh(int tab)
    {
        if (_tab == tab)
            Open(tab);
    }

    private void Open(int tab)
    {
        // A new tab starts from an empty list. A refresh of the same tab skips this and so keeps
        // its scroll position.
        if (tab != _tab)
            LoopScrollManager.Clear(Need<RecyclingList>("inviteContainer"));
        // Must be set before the requests below, because their answers are accepted or dropped by
        // this value.
        _tab = tab;
        Friendships? friendships = ObjectManager.mRole?.Get<Friendships>();
        // False sorts before true, so friends who can still be invited come first. The sort is
        // stable and otherwise keeps the record's order.
        Show(tab switch
        {
            FriendTab => [.. (friendships?.friendRecord.GetOnlineFriendList() ?? []).Select(CreateInfo)
                .OrderBy(static friend => friend.inTeam)],
            NearbyTab => friendships is null ? [] : [.. friendships.nearRecommendRecord.GetAllData().Values.Select(CreateInfo)],
            _ => [],
        });
        if (tab == RecommendTab)
            Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQUEST_RECOMMAND_LIST);
        else if (tab == GuildTab)
            GuildLife.OnLogicQueryGuildMember();
    }

    /// <summary>Lists the other guild members who are online. Another window may have requested the guild's list, too.</summary>
    private void ShowGuild(List<GuildMemberUnit> members)
    {
        if (_tab != GuildTab || ObjectManager.mRole is not { } role)
            return;
        // The player is left out of the list. The nation is taken from the player's role, and
        // inTeam refers to the player's own team here.
        Show([.. members.Where(member => member.online == GuildMemberUnit.Online && member.name != role.Name)
            .Select(member => new MemeberInfo
            {
                name = member.name, job = member.jobPosition, level = member.level, sex = member.sex, power = member.fight,
                nation = role.Nation,
                inTeam = IsTeammate(member.name),
            }).OrderBy(static member => member.inTeam)]);
    }

    /// <summary>
    /// Being in any team counts as inTeam here, not just in the player's own. The name lookup also
    /// covers a teammate whose friend entry has no team ID.
    /// </summary>
    private static MemeberInfo CreateInfo(FriendRecordItem player) => new()
    {
        name = player.name, job = player.job, level = player.level, sex = player.sex, power = player.power,
        inTeam = player.teamID != 0 || IsTeammate(player.name), nation = player.country,
    };

    private static bool IsTeammate(string name) => ObjectManager.mRole?.Get<Teams>().teamMemberRecordData.QueryMemByName(name) != null;

    /// <summary>Keeps the scroll position, because friends log in and out all the time.</summary>
    private void Show(List<MemeberInfo> players)
    {
        // The notice also appears on the guild and recommendation tabs until their answer arrives.
        Need("NoPeople").Active = players.Count == 0;
        ShowRows<TeamPrefab>(Need<RecyclingList>("inviteContainer"), players.Count, (row, index) => row.Show(players[index]));
    }
}

/// <summary>A player in the list.</summary>
[Layout("TeamInviteListPanel/TeamPrefab")]
public sealed class TeamPrefab : SubPanelLogic
{
    /// <summary>
    /// Shows either the team mark or the invite button, never both. The button is bound again on
    /// each call, so the invitation goes to the player now in the row.
    /// </summary>
    public void Show(MemeberInfo player)
    {
        Open();
        Need<UISprite>("headIcon").spriteName = UtilTools.GetSpriteName(player.job, player.sex);
        Need<Text>("PlayerName").Content = Text.Escape(player.name);
        BindText("PlayerLevel", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_Level"), player.level));
        BindText("PlayerFightNum", $"{player.power:N0}");
        BindText("PlayerJob", TextManager.GetUIString($"CreateRole_Career_0{player.job}"));
        Need<UISprite>("nation").spriteName = UtilTools.GetNationSpriteName(player.nation);
        Need("teamObj").Active = player.inTeam;
        Need("btnRefresh").Active = !player.inTeam;
        BindButton(Need<Button>("btnRefresh"), () => TeamPanel.InviteFriendCreateTeam(player.name), coolTime: 5, subject: player.name);
    }
}
