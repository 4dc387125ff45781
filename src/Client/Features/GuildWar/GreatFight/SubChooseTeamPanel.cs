/*
 * Offers the groups as buttons and runs a different action for a sign-up than for a move.
 * ShowSignUp and ShowMove hand their text, filters and action to ShowChoice, which stores them in
 * _refresh so that news about sign-ups can redraw the same choice. One of the two has to be called
 * after opening, or no groups appear. A move also passes MoveMember's check of the lock.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The choice of a group, either for the player's sign-up or for a member whom an officer moves.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.ChooseTeam, IsBox = true)]
public sealed class SubChooseTeamPanel : Page
{
    private NodeCopies? _groups;

    /// <summary>Shows the current state of the groups.</summary>
    private Action? _refresh;

    private static GuildMatch? Match => ObjectManager.mRole?.Get<GuildMatch>();

    /// <summary>
    /// Locked groups are listed too but can't be chosen. The group for members without one is left
    /// out.
    /// </summary>
    public void ShowSignUp() => ShowChoice("GuildCrossFightSignUpTeam",
        static group => group.groupType == GCFGroupType.Normal, static group => group.openStatus, group =>
        {
            GuildMatch.OnLogicGCFSignUp(group.groupIndex);
            Hide();
        });

    /// <summary>
    /// Lists all groups, with the member's present group and the locked ones disabled.
    /// </summary>
    public void ShowMove(GroupData from, GroupMemberData member) =>
        ShowChoice("GuildCrossFightTeamMove",
            static _ => true, group => group.openStatus && group.groupIndex != from.groupIndex, group => MoveMember(member, group));

    protected override void OnInit()
    {
        _groups = new(Need("Choice"));
        BindButton("Beside", Hide);
        BindButton("CloseChoice", Hide);
    }

    /// <summary>Groups may fill up while the window is open. The next stage ends the choice.</summary>
    protected override void OnRole(CRoleObject role)
    {
        // _refresh is null until a choice has been shown, so earlier news has no effect.
        role.Get<GuildMatch>().GCFSignUpInfoCallBack.Add(this, _ => _refresh?.Invoke());
        role.Get<GuildMatch>().GCFStatePushCallBack.Add(this, _ => Hide());
    }

    private static void ShowNotice(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values), isSystem: true);

    private void ShowChoice(string textKey, Func<GroupData, bool> isOffered, Func<GroupData, bool> mayChoose, Action<GroupData> choose)
    {
        // Captures the arguments but not the groups, which ShowGroups reads again on each call.
        _refresh = () => ShowGroups(textKey, isOffered, mayChoose, choose);
        _refresh();
    }

    private void ShowGroups(string textKey, Func<GroupData, bool> isOffered, Func<GroupData, bool> mayChoose, Action<GroupData> choose)
    {
        int capacity = GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFGroupPlayerNum);
        _groups!.Show(Match?.groupList.Where(isOffered).ToList() ?? [], (row, group) =>
        {
            string fill = group.openStatus ? $"{group.memberCount}/{capacity}" : TextManager.GetUIString("GuildCrossFightTeamLock")!;
            row.Find("Text")!.GetComponent<Text>()!.Content = group.groupType == GCFGroupType.Save
                ? TextManager.GetUIString("GuildCrossFightTeamMoveToTemp")!
                : UtilTools.FormatWith(TextManager.GetUIString(textKey), group.groupIndex + 1, fill);
            // The capacity limits normal groups only. At a capacity of 5, a normal group with 5
            // members is disabled, while the Save group still accepts more.
            row.GetComponent<Button>()!.Usable = mayChoose(group) && (group.groupType == GCFGroupType.Save || group.memberCount < capacity);
            BindButton(row.GetComponent<Button>(), () => choose(group));
        });
    }

    private void MoveMember(GroupMemberData member, GroupData group)
    {
        if (Match is not { } match)
            return;
        // An empty name means that nobody holds the lock. Only the player who holds it may move
        // members, and both refusals leave the window open.
        if (match.lockPeopleName.Length == 0)
        {
            ShowNotice("GuildCrossFightNeedLock");
            return;
        }
        if (match.lockPeopleName != match.Role.Name)
        {
            ShowNotice("GuildCrossFightLocked", Text.Escape(match.lockPeopleName));
            return;
        }
        bool isSave = group.groupType == GCFGroupType.Save;
        // The notice appears once per GuildMatch, which keeps the flag, and doesn't stop the move.
        if (isSave && !match.saveGroupAlerted)
        {
            match.saveGroupAlerted = true;
            ShowNotice("GuildCrossFightError1");
        }
        // The Save group is sent as -1 whatever its index. Others send the index from zero, so the
        // group displayed as 3 sends 2.
        GuildMatch.OnLogicRequestGCFChangeGroup(member.playerName, isSave ? -1 : group.groupIndex);
        Hide();
    }
}
