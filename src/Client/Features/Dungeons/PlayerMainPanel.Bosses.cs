namespace Orrin.Client.MainView;

// Bosses of the world and of the guild, and who does most damage to them.
public partial class PlayerMainPanel
{
    public void OnClickDemageRankToggle() => Unbuilt.Here();

    private void InitBossRank() => Unbuilt.Here();

    private void OnClickWorldMonsterBtn(int index) => Unbuilt.Here();

    private void OnBossBaseInfoChange(params object?[] args) => Unbuilt.Here();

    private void OpenWorldBossRankPanel(params object?[] args) => Unbuilt.Here();

    private void ShowSelfBossRank(params object?[] args) => Unbuilt.Here();

    private void ShowMiniMapEliteInfo(params object?[] args) => Unbuilt.Here();

    private void ShowSingleEliteinfo(params object?[] args) => Unbuilt.Here();

    /// <summary>The way out of a dungeon and the time that is left.</summary>
    private void BindObjs() => Unbuilt.Here();
}
