/*
 * Fills one list row from a team: the leader's details, the level limits, the member slots and the
 * button that asks to join. The team must have a leader, since the name, the icon and the request
 * depend on it.
 */
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Team;

/// <summary>A team in the list. It may be full.</summary>
[Layout("TeamPanel/TeamInfoPrefab")]
public sealed class TeamInfoRow : SubPanelLogic
{
    private const int MaxMembers = 4;

    public void Show(TeamPanel.TeamInfo team)
    {
        Open();
        TeamPanel.MemberInfo leader = team.Leader!;
        Need<UISprite>("headIcon").spriteName = UtilTools.GetSpriteName(leader.job, leader.sex);
        Need<Text>("PlayerName").Content = Engine.Windows.Text.Escape(leader.name);
        Need("FriendIcon").Active = ObjectManager.mRole?.Get<Friendships>().IsInFriendList(leader.name) == true;
        BindText("PlayerLevel", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_Level"), leader.level));
        BindText("PlayerPower", $"{leader.power:N0}");
        BindText("TeamLimitLevel",
            UtilTools.FormatWith(TextManager.GetUIString("TeamPanelList_LimitLevel"), team.lowLevel, team.highLevel));
        // Covers all four slots, because a slot left out would keep the look of the previous team.
        // With two members, slots 3 and 4 lose their icon and turn pale.
        for (int i = 0; i < MaxMembers; i++)
        {
            TeamPanel.MemberInfo? member = team.memberList.ElementAtOrDefault(i);
            Need<UISprite>($"member0{i + 1}/Icon").spriteName = member == null ? "" : UtilTools.GetSpriteName(member.job, member.sex);
            Need($"member0{i + 1}").GetOrAddComponent<OpacityGroup>().Opacity = member == null ? 0.4f : 1;
        }

        Need("applyBtn").Active = team.canJoin;
        // Bound again on each Show, so the request names the leader now displayed.
        BindButton(Need<Button>("applyBtn"), () => TeamPanel.AskToJoin(leader.name), coolTime: 3, subject: leader.name);
    }
}
