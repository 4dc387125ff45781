using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Team;

/// <summary>One of the four places of a team, taken or free.</summary>
[Layout("MyTeamPanel/teamMemberPrefab01")]
public sealed class TeamPlace : UIBase
{
    private TeamMemeberRecordItem? _member;

    public void Init()
    {
        BindButton("inviteBtn", static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton(Node.GetComponent<Button>(), OpenMenu, ButtonAniType.none);
    }

    public void Show(TeamMemeberRecordItem? member)
    {
        _member = member;
        Need("havePeople").Active = member != null;
        Need("notHavePeople").Active = member == null;
        if (member == null)
            return;
        Friendships? friends = ObjectManager.mRole?.Get<Friendships>();
        BindText("memberName", Text.Escape(member.memName));
        BindText("memberLevel", UtilTools.FormatWith(TextManager.GetUIString(member.online == 1 ? "TeamPanel_Level" : "TeamPanel_Away"), member.level));
        Need("leader").Active = member.IsLeader;
        Need("Sworn").Active = friends?.friendRecord.IsRelationShip(member.memName) == true;
        Need("friend").Active = !Need("Sworn").Active && friends?.IsInFriendList(member.memName) == true;
    }

    /// <summary>Nobody has anything to settle with himself.</summary>
    private void OpenMenu()
    {
        if (_member is { } member && member.memName != ObjectManager.mRole?.Name)
            TeamMemberInfo.OpenMenu(member);
    }
}
