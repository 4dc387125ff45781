/*
 * Fills one slot of the team window from a member record, or shows it as free when the record is
 * null. Init binds the buttons, and Show stores the member they act on and refreshes the nodes.
 * The click handlers read that stored member, so a slot can be given another member without
 * binding again.
 */
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Team;

/// <summary>One of the four member slots of a team, taken or free.</summary>
[Layout("MyTeamPanel/teamMemberPrefab01")]
public sealed class TeamSlot : UIBase
{
    /// <summary>
    /// Each name must match a node in the layout and a result of RelationTo, as Show compares the
    /// two.
    /// </summary>
    private static readonly string[] s_relationNodes = ["apprentice", "master", "Sworn", "friend", "addFriend"];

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
        Need<Text>("memberName").Content = Text.Escape(member.memName);
        BindText("memberLevel",
            UtilTools.FormatWith(TextManager.GetUIString(member.online == 1 ? "TeamPanel_Level" : "TeamPanel_Away"), member.level));
        Need("leader").Active = member.IsLeader;
        string relation = RelationTo(member.memName);
        // An empty relation matches no name, so the player's own slot hides all five nodes.
        foreach (string icon in s_relationNodes)
            Need(icon).Active = icon == relation;
    }

    /// <summary>The name of the node that shows the member's relation to the player. Empty for the player's own slot.</summary>
    private static string RelationTo(string name)
    {
        if (ObjectManager.mRole is not { } role || role.Name == name)
            return "";
        // The first match wins: a friend who is also the player's apprentice shows only
        // "apprentice".
        MasterApprenticeReccord mentoring = role.Get<Mentoring>().masterApprenticeReccord;
        FriendRecordData friends = role.Get<Friendships>().friendRecord;
        return mentoring.IsApprentice(name) ? "apprentice"
            : mentoring.IsMyMaster(name) ? "master"
            : friends.IsRelationShip(name) ? "Sworn"
            : friends.IsMyFriend(name) ? "friend"
            : "addFriend";
    }

    /// <summary>The player's own slot has no menu.</summary>
    private void OpenMenu()
    {
        if (_member is { } member && member.memName != ObjectManager.mRole?.Name)
            TeamMemberInfo.OpenMenu(member);
    }
}
