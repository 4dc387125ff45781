/*
 * Shows the guild's record and offers one button that either signs the player up or withdraws
 * them. OnRole ties three GuildMatch listeners to the same Refresh, which writes the texts and
 * then has ShowStage set the button, the countdown and the group lines. The page keeps no copy of
 * the data, so a refresh reads GuildMatch anew. A click checks the stage again before it asks
 * about withdrawing or opens SubChooseTeamPanel.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The record of the player's guild, and the button for signing up or withdrawing.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.BaseInfo, "GuildFight_Base")]
public sealed class SubBaseInfoPanel : Page
{
    private static GuildMatch? Match => ObjectManager.mRole?.Get<GuildMatch>();

    protected override void OnInit()
    {
        BindText("Words", "GuildFight_When");
        BindButton("btnEnter", OnClickEnterBtn);
    }

    protected override void OnRole(CRoleObject role)
    {
        var match = role.Get<GuildMatch>();
        foreach (var listeners in (Listeners<GuildMatch>[])
            [match.GCFMainInfoCallBack, match.GCFSignUpInfoCallBack, match.GCFStatePushCallBack])
            listeners.Add(this, Refresh);
        Refresh(match);
    }

    private void Refresh(GuildMatch match)
    {
        var (guild, own) = (match.guildMatchData, match.guildMemberData);
        // A rank without a row, or a missing table, falls back to the text for no rank.
        string rank = TemplateManager.GetTemplateData<GVGGuildRankConfigData>()?.GetGuildRankConfigByRank(guild.rank) is { } row
            ? TextManager.GetNameString(row.RankName) : TextManager.GetUIString("GuildCrossFightRankNone")!;
        (string Node, string Words)[] lines =
        [
            ("GuildName", Text.Escape(guild.guildName)), ("Rank", rank), ("Matches", $"{guild.totalMatchCount}"),
            ("Wins", $"{guild.totalWinCount}"), ("Losses", $"{guild.totalFailCount}"),
            ("Draws", $"{guild.totalDrawCount}"), ("Score", $"{guild.totalIntegration:N0}"), ("Own", $"{guild.ownIntegration:N0}"),
            ("Fights", $"{own.thisWeekCount}/{GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFPlayNum)}"),
            ("Assists", $"{own.assistCount}/{GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFHelpNum)}"),
        ];
        foreach (var (node, text) in lines)
            Need($"{node}/Value").GetComponent<Text>()!.Content = text;
        ShowStage(match);
    }

    private void ShowStage(GuildMatch match)
    {
        var stage = match.guildMemberData.enrollmentStatus;
        // The button works only during enrolment. In the other stages it stays disabled and
        // textStatus tells the stage.
        Need<Button>("btnEnter").Usable = stage == GCFGameState.Enrolling;
        // Enrolling without a sign-up fails the first guard and lands in the default, which it
        // shares with NotOpen.
        BindText(Need<Text>("textStatus"), stage switch
        {
            GCFGameState.Enrolling when match.IsSignedUp => "GuildCrossFightCanelEnrolling",
            GCFGameState.Allocating => "GuildCrossFightAllocating",
            GCFGameState.Mating => "GuildCrossFightMatching",
            GCFGameState.InGame => "GuildCrossFightGaming",
            _ => "GuildCrossFightEnrolling",
        });
        // NotOpen and InGame show no countdown. SecondsLeft is worked out at this moment and never
        // negative, so a later refresh restarts the countdown with what then remains.
        bool isCounted = stage is GCFGameState.Enrolling or GCFGameState.Allocating or GCFGameState.Mating;
        Need("stageTime").Active = isCounted;
        if (isCounted)
            CountDown.Start(Need<Text>("stageTime"), match.guildMemberData.SecondsLeft, UtilTools.TimeFormatWithoutHour);

        // The player is found by name. Null means either that the fight isn't open or that no
        // group holds the player, and both cases show the level limit below instead of a group.
        var group = stage == GCFGameState.NotOpen ? null
            : match.groupList.Find(candidate => candidate.memberList.Exists(member => member.playerName == match.Role.Name));
        BindText(Need<Text>("groupLabel"), group == null ? "GuildCrossFightLevelLimit" : "GuildCrossFightGroupPlayerCount");
        // The Save arm has to precede the last one, because that group is shown without a
        // capacity. A normal group with 3 members and a limit of 5 gives "3/5".
        Need<Text>("groupValue").Content = group switch
        {
            null => $"{GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFPlayerLevelLim)}",
            { groupType: GCFGroupType.Save } => TextManager.GetUIString("GuildCrossFightTeamTemp")!,
            _ => $"{group.memberCount}/{GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFGroupPlayerNum)}",
        };
    }

    private static void OnClickEnterBtn()
    {
        if (Match is not { guildMemberData.enrollmentStatus: GCFGameState.Enrolling } match)
            return;
        // Withdrawal comes first, so a signed-up player can leave even with too low a level or no
        // fights left. Those two conditions only bar a new sign-up.
        if (match.IsSignedUp)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("GuildCrossFightExit"), PromptType.Style.CANCEL_OK,
                static _ => GuildMatch.OnLogicRequestGFCExit());
        else if (match.Role.mLevel < GuildMatch.GetGuildCrossConst(GuildCrossConsts.GCFPlayerLevelLim))
            SystemText.ShowNoneSystemText(TextManager.GetSysString("str_battle_sysinfo_limit_lvl")!, isSystem: true);
        else if (match.guildMemberData.thisWeekCount < 1)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("GuildCrossFightNoTimes")!, isSystem: true);
        else
            GuildFightPanel.OpenSubUI<SubChooseTeamPanel>(static page => page.ShowSignUp());
    }
}
