using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Chooses a group: for the player, who signs up, or for a member whom an officer moves.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.ChooseTeam, IsOver = true)]
public sealed class SubChooseTeamPanel : Page
{
    private NodeCopies? _groups;

    /// <summary>Shows the choice anew.</summary>
    private Action? _show;

    private static GuildMatch? Match => ObjectManager.mRole?.Get<GuildMatch>();

    public void ShowSignUp() => Offer("GuildCrossFightSignUpTeam",
        static group => group.groupType == GCFGroupType.Normal, static group => group.openStatus, group =>
        {
            GuildMatch.OnLogicGCFSignUp(group.groupIndex);
            Hide();
        });

    public void ShowMove(GroupData from, GroupMemberData member) =>
        Offer("GuildCrossFightTeamMove",
            static _ => true, group => group.openStatus && group.groupIndex != from.groupIndex, group => Move(member, group));

    protected override void OnInit()
    {
        _groups = new(Need("Choice"));
        BindButton("Beside", Hide);
        BindButton("CloseChoice", Hide);
    }

    /// <summary>Groups fill up while he thinks, and at the next stage there is nothing left to choose.</summary>
    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildMatch>().GCFSignUpInfoCallBack.Add(this, _ => _show?.Invoke());
        role.Get<GuildMatch>().GCFStatePushCallBack.Add(this, _ => Hide());
    }

    private static void Tell(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values), isSystem: true);

    private void Offer(string words, Func<GroupData, bool> isOffered, Func<GroupData, bool> mayChoose, Action<GroupData> choose)
    {
        _show = () => Show(words, isOffered, mayChoose, choose);
        _show();
    }

    private void Show(string words, Func<GroupData, bool> isOffered, Func<GroupData, bool> mayChoose, Action<GroupData> choose)
    {
        int places = GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFGroupPlayerNum);
        _groups!.Show(Match?.groupList.Where(isOffered).ToList() ?? [], (row, group) =>
        {
            string fill = group.openStatus ? $"{group.memberCount}/{places}" : TextManager.GetUIString("GuildCrossFightTeamLock")!;
            row.Find("Text")!.GetComponent<Text>()!.Content = group.groupType == GCFGroupType.Save
                ? TextManager.GetUIString("GuildCrossFightTeamMoveToTemp")!
                : UtilTools.FormatWith(TextManager.GetUIString(words), group.groupIndex + 1, fill);
            row.GetComponent<Button>()!.Usable = mayChoose(group) && (group.groupType == GCFGroupType.Save || group.memberCount < places);
            BindButton(row.GetComponent<Button>(), () => choose(group));
        });
    }

    private void Move(GroupMemberData member, GroupData group)
    {
        if (Match is not { } match)
            return;
        if (match.lockPeopleName.Length == 0)
        {
            Tell("GuildCrossFightNeedLock");
            return;
        }
        if (match.lockPeopleName != match.Role.Name)
        {
            Tell("GuildCrossFightLocked", match.lockPeopleName);
            return;
        }
        bool isSave = group.groupType == GCFGroupType.Save;
        if (isSave && !match.saveGroupAlerted)
        {
            match.saveGroupAlerted = true;
            Tell("GuildCrossFightError1");
        }
        GuildMatch.OnLogicRequestGCFChangeGroup(member.playerName, isSave ? -1 : group.groupIndex);
        Hide();
    }
}
