/*
 * Presents the end of a battle from two sources. The outcome passed to Show is fixed and fills the
 * title and awards once, while scores, loot, guilds and ranks are read from the BattleFeature by
 * ShowResults, which runs again each time Settled is raised. OnInit has to create the row copies
 * before Show, because ShowResults uses them at once. OnClose gives the award cells back.
 */
using Orrin.Client.Features.Character;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The result of a battle, with the ranking and the player's awards. Its button leaves the battle.</summary>
public sealed class CampBattleOverPanel : PanelLogic
{
    private NodeCopies? _rows;
    private NodeCopies? _guilds;
    private BattleFeature? _battle;

    [OpenWith]
    public void Show(BattleFeature battle, BattleOutcome outcome)
    {
        _battle = battle;
        // The arms are tried in order, so "none" and the draw have to be taken out before the
        // comparison that treats the lower results as wins.
        BindText(Need<Text>("Outcome"), outcome.Result switch
        {
            CampBattleResult.BATTLE_RESULT_NONE => outcome.Text,
            CampBattleResult.BATTLE_RESULT_PING => "CampBattle_Draw",
            <= CampBattleResult.BATTLE_RESULT_SMALL_VICTORY => "CampBattle_Win",
            _ => "CampBattle_Loss",
        });
        ShowAwards("ScoreAwards", outcome.ScoreAwards);
        ShowAwards("ResultAwards", outcome.ResultAwards);
        BindText(Need<Text>("GuildTitle"), battle.Titles.Group);
        BindText(Need<Text>("PointTitle"), battle.Titles.Points);
        BindButton(Need<Button>("BackBtn"), () =>
        {
            battle.Leave();
            HideSelf();
        });
        // Listening alone would miss the parts that arrived before the window opened, so the
        // direct call after it draws those.
        battle.Settled.Add(this, _ => ShowResults());
        ShowResults();
    }

    protected override void OnInit()
    {
        _rows = new(Need("RankRow"));
        _guilds = new(Need("GuildRow"), Need("Guilds"));
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("ScoreAwards"));
        AwardCells.Recycle(Need("ResultAwards"));
    }

    protected override Button? FindEscapeButton() => Need<Button>("BackBtn");

    /// <summary>
    /// Each award node has a partner named with "None" at the end, such as ScoreAwardsNone, which
    /// shows when the list is empty.
    /// </summary>
    private void ShowAwards([NodeName] string node, List<PackDataViewBaseItem> awards)
    {
        AwardCells.Show(Need(node), awards);
        Need($"{node}None").Active = awards.Count == 0;
    }

    /// <summary>Parts of the result may arrive while the window is open.</summary>
    private void ShowResults()
    {
        Need("Scores").Active = _battle!.Scores != null;
        if (_battle.Scores is { } scores)
        {
            Need<Text>("Scores/Own").Content = $"{scores.Own:N0}";
            Need<Text>("Scores/Other").Content = $"{scores.Other:N0}";
        }

        Need("Loot").Active = _battle.Loot != null;
        if (_battle.Loot is { } loot)
        {
            // Any camp other than Defend, and a missing role, gets the attackers' wording.
            BindText(Need<Text>("Loot/LootTitle"),
                ObjectManager.mRole?.mCamp == (int)EnumCamp.Defend ? "CampBattle_DefRes" : "CampBattle_AtkRes");
            Need<Text>("Loot/Money").Content = $"{loot.capitalNum:N0}";
            Need<Text>("Loot/Treasures").Content = $"{loot.treasureNum}";
            Need("Loot/Treasures").Active = Need("Loot/Treasure").Active = loot.treasureNum > 0;
            BindImage(Need<Image>("Loot/Treasure"), PlunderBattle.OnGetTreasureIcon(loot.treasureId));
        }
        Need("Guilds").Active = _battle.RequestGroups != null;
        // A battle that can't request groups passes an empty list, so no guild rows are filled for
        // it.
        _guilds!.Show(_battle.RequestGroups != null ? _battle.Groups : [], static (row, guild) =>
        {
            row.Find("GuildRank")!.GetComponent<Text>()!.Content = $"{guild.rank}";
            row.Find("GuildName")!.GetComponent<Text>()!.Content = Text.Escape(guild.name);
            row.Find("GuildPoint")!.GetComponent<Text>()!.Content = $"{guild.point:N0}";
            row.Find("OwnGuild")!.Active = guild.name == ObjectManager.mRole?.mstrGuildName;
        });

        var ranks = _battle.battleRankDic.Values.ToList();
        _rows!.Show(ranks, (row, fighter) =>
        {
            (string Node, string Words)[] cells = [("RankNum", $"{fighter.rank}"), ("RankName", Text.Escape(fighter.name)),
                ("RankOrg", Text.Escape(fighter.orgName)), ("RankPoint", $"{fighter.point}")];
            foreach (var (node, text) in cells)
                row.Find(node)!.GetComponent<Text>()!.Content = text;
            row.Find("Own")!.Active = _battle.IsOwn(fighter);
        });
        // The role's line has three levels: its row in the list gives rank and points; without a
        // row, a positive OwnRank gives the rank alone; otherwise the text is empty.
        var mine = ranks.Find(_battle.IsOwn);
        Need<Text>("OwnPlace").Content = mine != null
            ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_OwnPlace"), mine.rank, mine.point)
            : _battle.OwnRank > 0 ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaRank"), _battle.OwnRank) : "";
    }
}
