/*
 * Shows one team member, or an invite button if the place is free. Init binds the buttons, and
 * Show can then be called again for each change, because the handlers read _member at the time of
 * the click. MarkOf picks the one relationship mark to display.
 */
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Team;

/// <summary>One of the four places of a team, taken or free.</summary>
[Layout("MyTeamPanel/teamMemberPrefab01")]
public sealed class TeamPlace : UIBase
{
    /// <summary>
    /// Names of nodes in the layout. MarkOf must return one of them, or a text that matches none to
    /// hide them all.
    /// </summary>
    private static readonly string[] s_marks = ["apprentice", "master", "Sworn", "friend", "addFriend"];

    private TeamMemeberRecordItem? _member;

    public void Init()
    {
        BindButton("inviteBtn", static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton(Need<Button>("addFriend"), () => ObjectManager.mRole?.Get<Friendships>().AddFriend(_member?.memName ?? ""), coolTime: 1);
        BindButton(Node.GetComponent<Button>(), OpenMenu, ButtonAniType.none);
    }

    public void Show(TeamMemeberRecordItem? member)
    {
        _member = member;
        Need("havePeople").Active = member != null;
        Need("notHavePeople").Active = member == null;
        if (member == null)
            return;
        BindText("memberName", Text.Escape(member.memName));
        // Any online value but 1 counts as away; both texts receive the level.
        BindText("memberLevel",
            UtilTools.FormatWith(TextManager.GetUIString(member.online == 1 ? "TeamPanel_Level" : "TeamPanel_Away"), member.level));
        Need("leader").Active = member.IsLeader;
        string mark = MarkOf(member.memName);
        // Goes through all the marks, so that the previous member's mark is switched off.
        foreach (string other in s_marks)
            Need(other).Active = other == mark;
    }

    /// <summary>What he is to the player. Whoever is nothing yet can become a friend.</summary>
    private static string MarkOf(string name)
    {
        if (ObjectManager.mRole is not { } role || role.Name == name)
            return "";
        MasterApprenticeReccord bonds = role.Get<Mentoring>().masterApprenticeReccord;
        FriendRecordData friends = role.Get<Friendships>().friendRecord;
        // The first match wins, so an apprentice who is also a friend is marked only as an
        // apprentice.
        return bonds.IsApprentice(name) ? "apprentice"
            : bonds.IsMyMaster(name) ? "master"
            : friends.IsRelationShip(name) ? "Sworn"
            : friends.IsMyFriend(name) ? "friend"
            : "addFriend";
    }

    /// <summary>Nobody has anything to settle with himself.</summary>
    private void OpenMenu()
    {
        // A free place and the player's own place open no menu.
        if (_member is { } member && member.memName != ObjectManager.mRole?.Name)
            TeamMemberInfo.OpenMenu(member);
    }
}
