using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Guild;

/// <summary>
/// The fight against thieves in the guild's hall. Only the leader of a team can start it. The team must be large enough, and all from the
/// player's guild.
/// </summary>
public static class GuildBreakIn
{
    private const int TeamTargetId = 27;

    /// <summary>Requests the fight at the NPC beside the role, or tells the player which condition isn't met.</summary>
    public static void OnClickGuildBreakBtn()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var members = role.Get<Teams>().teamMemberRecordData;
        if (role.teamID == 0)
            Ask("GuildBreakTipContent", TextManager.GetUIString("GuildBreakTipBtn")!,
                static () => UIManager.CreatePanel<TeamPanel>(true, TeamTargetId));
        else if (members.Count < GameConfigManager.GetIntVal("GuildBreakTeamMateCount"))
            Ask("GuildBreakTipContent1", "", Invite);
        else if (members.GetAllData().Values.FirstOrDefault(member => member.guildName != role.mstrGuildName) is { } stranger)
            ShowRefusal(UtilTools.FormatWith(TextManager.GetUIString("GuildBreakTipNotGuildMember"), Text.Escape(stranger.memName)));
        else if (members.GetTeamLeader()?.memName != role.Name)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("GuildBreakTipLeaderOpen")!, isSystem: true);
        else if (ObjectManager.FindObject(CheckPosManager.NowEnterCheckPos()?.NPCstrID) is { } door)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK,
                ObjectID.FromString(door.mstrIdent));
    }

    private static void Ask(string question, string confirmText, Action onConfirm) => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString("GuildBreakTipTitle"), TextManager.GetUIString(question),
        PromptType.Style.CANCEL_OK, _ => onConfirm(), sureText: confirmText);

    private static void Invite()
        => UIManager.CreatePanel<MyTeamPanel>(
            static _ => UIManager.CreatePanel<TeamInviteListPanel>(static list => list.ChangeTab(TeamInviteListPanel.GuildTab)));

    private static void ShowRefusal(string reason)
    {
        SystemText.ShowNoneSystemText(reason, isSystem: true);
        UIManager.CreatePanel<MyTeamPanel>();
    }
}
