using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Guild;

/// <summary>Breaking into the feast of another guild, which takes a whole team of the own one.</summary>
public static class GuildBreakIn
{
    private const int TeamsForIt = 27;

    /// <summary>Breaks in where the role stands, or tells the player what his team lacks.</summary>
    public static void OnClickGuildBreakBtn()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var members = role.Get<Teams>().teamMemberRecordData;
        if (role.teamID == 0)
            Ask("GuildBreakTipContent", TextManager.GetUIString("GuildBreakTipBtn")!,
                static () => UIManager.CreatePanel<TeamPanel>(true, TeamsForIt));
        else if (members.Count < GameConfigManager.GetIntVal("GuildBreakTeamMateCount"))
            Ask("GuildBreakTipContent1", "", Invite);
        else if (members.GetAllData().Values.FirstOrDefault(member => member.guildName != role.mstrGuildName) is { } stranger)
            Refuse(UtilTools.FormatWith(TextManager.GetUIString("GuildBreakTipNotGuildMember"), stranger.memName));
        else if (members.GetTeamLeader()?.memName != role.Name)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("GuildBreakTipLeaderOpen")!, isSystem: true);
        else if (ObjectManager.FindObject(CheckPosManager.NowEnterCheckPos()?.NPCstrID) is { } door)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK,
                ObjectID.FromString(door.mstrIdent));
    }

    private static void Ask(string question, string sure, Action then) => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString("GuildBreakTipTitle"), TextManager.GetUIString(question),
        PromptType.Style.CANCEL_OK, _ => then(), sureText: sure);

    private static void Invite()
        => UIManager.CreatePanel<MyTeamPanel>(
            static _ => UIManager.CreatePanel<TeamInviteListPanel>(static list => list.ChangeTab(TeamInviteListPanel.GuildTab)));

    private static void Refuse(string reason)
    {
        SystemText.ShowNoneSystemText(reason, isSystem: true);
        UIManager.CreatePanel<MyTeamPanel>();
    }
}
