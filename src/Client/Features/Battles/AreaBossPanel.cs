/*
 * Lists the reward bands of one beast and marks the band that holds the player's own rank.
 * ShowBossRewardPanel stores the beast's id, draws the list at once without a rank and asks the
 * server for it. The reply arrives through BossRanked and runs ShowRewardRank again, which redraws
 * the same rows with the rank.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Battles;

/// <summary>The awards for damage to a beast, by rank, and the player's own rank.</summary>
public sealed class AreaBossPanel : PanelLogic
{
    private NodeCopies? _rows;
    private string _curBossId = "";

    [OpenWith]
    public void ShowBossRewardPanel(string bossId)
    {
        // Stored before the two calls below, since ShowRewardRank drops any rank whose beast
        // differs from this id.
        _curBossId = bossId;
        BindText(Need<Text>("Title"), TextManager.GetNameString(TemplateManager.GetTemplateData<AreaBattleData>()?.Find(bossId)?.Name));
        ShowRewardRank((bossId, 0));
        AreaBattle.OnLogicQueryAreaBossRank(bossId);
    }

    protected override void OnInit()
    {
        _rows = new(Need("Row"));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnRole(CRoleObject role) => role.Get<AreaBattle>().BossRanked.Add(this, ShowRewardRank);

    protected override void OnClose(bool forceClose)
    {
        // The award cells are handed back on closing, row by row, as AwardCells supplied them.
        foreach (var row in _rows!.All)
            AwardCells.Recycle(row.Find("Awards")!);
    }

    private void ShowRewardRank((string Boss, int Rank) own)
    {
        // A late reply for a beast viewed earlier ends here instead of replacing the current one's
        // rank.
        if (own.Boss != _curBossId || ObjectManager.mRole?.Get<AreaBattle>() is not { } battle)
            return;
        // Rank 0 means no rank, either because the reply is still to come or because the player
        // has none.
        Need<Text>("OwnRank").Content = own.Rank == 0
            ? TextManager.GetUIString("CampBattle_AreaNoRank")!
            : UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaRank"), own.Rank);
        var bands = TemplateManager.GetTemplateData<AreaBossRankRewardData>()?.GetAreaBossRewards(_curBossId) ?? [];
        // Both limits are inclusive, and an upper limit of -1 means the band is open-ended. Rank 4
        // falls into a band from 4 to 10; rank 0 matches no band.
        var mine = bands.Find(
            band => own.Rank > 0 && band.RankingLower <= own.Rank && (band.RankingUpper == -1 || own.Rank <= band.RankingUpper));
        _rows!.Show(bands, (row, band) =>
        {
            // Equal limits give a single number, an upper limit of -1 gives the text for "from
            // this rank on", and 4 and 10 give "4~10".
            row.Find("Rank")!.GetComponent<Text>()!.Content = band.RankingUpper == band.RankingLower ? $"{band.RankingLower}"
                : band.RankingUpper == -1 ? UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaRewardRankTip"), band.RankingLower)
                : $"{band.RankingLower}~{band.RankingUpper}";
            row.Find("Selected")!.Active = band == mine;
            AwardCells.Show(row.Find("Awards")!, battle.AwardsOf(band.RewardID));
        });
    }
}
