using Orrin.Client.Features.Dungeons;

namespace Orrin.Client.MainView;

// Bosses of the world and of the guild, and who does most damage to them.
public partial class PlayerMainPanel
{
    public void OnClickDemageRankToggle() => Unbuilt.Here();

    private void InitBossRank() => Unbuilt.Here();

    private void OnClickWorldMonsterBtn(int index) => Unbuilt.Here();

    private void OnBossBaseInfoChange(WorldBosses bosses) => Unbuilt.Here();

    private void OpenWorldBossRankPanel(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSelfBossRank(WorldBosses bosses) => Unbuilt.Here();

    private void ShowMiniMapEliteInfo(WorldBosses bosses) => Unbuilt.Here();

    private void ShowSingleEliteinfo(WorldBosses bosses) => Unbuilt.Here();

    /// <summary>The way out of a dungeon and the time that is left.</summary>
    private void BindObjs() => Unbuilt.Here();

    private void ListenToBosses(WorldBosses bosses)
    {
        bosses.QueryBossBaseInfo.Add(this, OnBossBaseInfoChange);
        bosses.QueryBossRankInfo.Add(this, OpenWorldBossRankPanel);
        bosses.QueryBossSelfRankInfo.Add(this, ShowSelfBossRank);
        bosses.QueryEliteStateInfo.Add(this, ShowMiniMapEliteInfo);
        bosses.QuerySingleEliteInfo.Add(this, ShowSingleEliteinfo);
    }
}
