/*
 * Lists the groups with the members of the selected one below, and lets officers start a move. A
 * change in sign-ups or a click on a group runs ShowGroups, which redraws the rows and then calls
 * ShowMembers, so the mark and the member list stay in step. The move itself is left to
 * SubChooseTeamPanel, opened only in the Allocating stage.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The groups and the members of the selected one. Officers can move members while groups are arranged.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.TeamInfo, "GuildFight_Groups")]
public sealed class SubTeamInfoPanel : Page
{
    private NodeCopies? _groups;
    private NodeCopies? _members;
    /// <summary>
    /// Holds a groupIndex rather than a row's position, and starts with the group of index 0.
    /// </summary>
    private int _selectedIndex;

    protected override void OnInit()
    {
        _groups = new(Need("Group"));
        _members = new(Need("Member"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildMatch>().GCFSignUpInfoCallBack.Add(this, ShowGroups);
        ShowGroups(role.Get<GuildMatch>());
    }

    private void ShowGroups(GuildMatch match)
    {
        int capacity = GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFGroupPlayerNum);
        _groups!.Show(match.groupList, (row, group) =>
        {
            bool isSave = group.groupType == GCFGroupType.Save;
            string Format(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);
            // Save is tested first in all three texts, as it has its own wording whatever its
            // openStatus. Open groups count from 1 on screen, so index 0 is shown as 1.
            Write(row, "Name", isSave ? Format("GuildCrossFightTeamTemp")
                : group.openStatus ? Format("GuildCrossFightTeamNo", group.groupIndex + 1)
                : Format("GuildCrossFightTeamLock"));
            // A locked group passes its index without adding 1. Index 3, which would be displayed
            // as 4, gives 3, the displayed number of the group before it.
            Write(row, "Note", isSave ? Format("GuildCrossFightTipTeamTemp")
                : group.openStatus ? Format("GuildFight_Average", group.avaBattle)
                : Format("GuildCrossFightTeamOpenBy", group.groupIndex));
            Write(row, "Count", isSave ? $"{group.memberCount}"
                : group.openStatus ? Format("GuildCrossFightTeamPlayerCount", group.memberCount, capacity)
                : "");
            row.Find("Chosen")!.Active = group.groupIndex == _selectedIndex;
            // Locked groups can't be selected.
            row.GetComponent<Button>()!.Usable = group.openStatus;
            BindButton(row.GetComponent<Button>(), () =>
            {
                _selectedIndex = group.groupIndex;
                ShowGroups(match);
            });
        });
        ShowMembers(match);
    }

    private void ShowMembers(GuildMatch match)
    {
        var group = match.GroupAt(_selectedIndex);
        // The pattern also matches null, so "Empty" appears both for a group without members and
        // for an index that has no group.
        Need("Empty").Active = group is not { memberCount: > 0 };
        _members!.Show(group?.memberList ?? [], (row, member) =>
        {
            row.Find("Head")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(member.playerJob, member.sex);
            Write(row, "Name", Text.Escape(member.playerName));
            Write(row, "About", UtilTools.FormatWith(TextManager.GetUIString("GuildFight_Member"), member.playerLevel,
                TextManager.GetUIString($"CreateRole_Career_0{member.playerJob}"), member.battleValue));
            row.Find("Assists")!.Active = member.assistType == GCFAssistType.Assist;
            // Officers see this button in every stage. The stage is checked on the click, which
            // explains a refusal with a notice.
            row.Find("Assign")!.Active = match.IsOfficer;
            // The group can't be null here, because a missing group yields an empty list and thus
            // no rows.
            BindButton(row.Find("Assign")!.GetComponent<Button>(), () => ShowChoosePanel(match, group!, member));
        });
    }

    private static void Write(Node row, string node, string text) => row.Find(node)!.GetComponent<Text>()!.Content = text;

    private static void ShowChoosePanel(GuildMatch match, GroupData group, GroupMemberData member)
    {
        if (match.guildMemberData.enrollmentStatus == GCFGameState.Allocating)
            GuildFightPanel.OpenSubUI<SubChooseTeamPanel>(page => page.ShowMove(group, member));
        else
            SystemText.ShowNoneSystemText(TextManager.GetUIString("GuildFightIsSignUpTime")!, isSystem: true);
    }
}
