/*
 * Lets the player answer a call into the great fight. UpdateInfo fills the texts from the role's
 * GuildMemberData, and each button sends a yes or no through GuildMatch and then hides the panel.
 */
namespace Orrin.Client.Features.GuildWar;

/// <summary>An officer asks the player to join the great fight.</summary>
public sealed class GuildFightCallPanel : PanelLogic
{
    /// <summary>Shows how often the player can still fight this week.</summary>
    [OpenWith]
    public void UpdateInfo()
    {
        if (ObjectManager.mRole?.Get<GuildMatch>().guildMemberData is not { } own)
            return;
        BindText("textContent", own.thisWeekCount < 1 ? "GuildFightTimesHelpStr" : "GuildFightTimesFightStr");
        BindTextFormat(Need<Text>("textFightTimes"), "GuildFightTimesFormat", own.thisWeekCount,
            GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFPlayNum));
        BindTextFormat(Need<Text>("textHelpTimes"), "GuildFightTimesFormat", own.assistCount,
            GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFHelpNum));
        // Either kind of turn is enough to accept: 0 fights and 1 help add up to 1. With both at
        // 0, only the two declining buttons still work.
        Need<Button>("BtnSure").Usable = own.thisWeekCount + own.assistCount > 0;
    }

    protected override void OnInit()
    {
        BindButton("BtnSure", () => Answer(true));
        BindButton("BtnCancel", () => Answer(false));
        BindButton("CloseBtn", () => Answer(false));
    }

    private void Answer(bool accepts)
    {
        GuildMatch.OnLogicGFCReplyCallResult(accepts);
        HideSelf();
    }
}
