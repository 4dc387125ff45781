/*
 * Fills one row of the guild's member list from a `GuildMemberUnit`. `Show` opens the row, writes
 * each value into its named node and makes the whole row a button that hands the member back to
 * the caller; `StateOf` supplies the online or offline text.
 */
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.Features.Guild;

[Layout("SubGuildMemeberPanel/GuildMemberItem")]
public sealed class GuildMemberItem : SubPanelLogic
{
    public void Show(GuildMemberUnit member, Action<GuildMemberUnit> choose, bool isChosen = false)
    {
        Open();
        bool isOnline = member.online == GuildMemberUnit.Online;
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(member.jobPosition, member.sex);
        Need("Vip").Active = member.vipLevel > 0;
        Need<UISprite>("Vip").spriteName = UtilTools.GetVipIconName(member.vipLevel);
        Need<Text>("Text1").Content = Text.Escape(member.name);
        // Compares the raw name, not the escaped one. The player's own row turns gold; with no
        // current role, a named member gets the paper colour.
        Need<Text>("Text1").Color = member.name == ObjectManager.mRole?.Name ? Palette.Gold : Palette.Paper;
        Need<Text>("Text2").Content = $"{member.level}";
        Need<Text>("Text3").Content = TextManager.GetUIString($"GuildInfoPanel_Memeber_Position{member.guildPosition}");
        Need<Text>("Text4").Content = $"{member.fight:N0}";
        Need<Text>("Text5").Content = $"{member.maxContribution:N0}";
        Need<Text>("Text6").Content = isOnline ? LabelTool.GreenString(StateOf(member)) : StateOf(member);
        Need("Selected").Active = isChosen;
        BindButton(Node.GetComponent<Button>()!, () => choose(member), ButtonAniType.none, isClear: true);
    }

    /// <summary>
    /// The order of the arms matters: online wins whatever the hours say, and 0 hours must be
    /// caught before the hours arm. 5 gives the text with 5 hours, 48 gives the one with 48 / 24 =
    /// 2.
    /// </summary>
    private static string StateOf(GuildMemberUnit member) => member switch
    {
        { online: GuildMemberUnit.Online } => TextManager.GetUIString("GuildInfoPanel_Memeber_OnLineState1"),
        { offlinehours: <= 0 } => TextManager.GetUIString("GuildInfoPanel_Memeber_OnLineState2"),
        { offlinehours: < 24 } => UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_Memeber_OnLineState0"), member.offlinehours),
        _ => UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_Memeber_OnLineState3"), member.offlinehours / 24),
    };
}
