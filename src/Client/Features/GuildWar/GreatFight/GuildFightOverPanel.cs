using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The result of the great fight.</summary>
public sealed class GuildFightOverPanel : PanelLogic
{
    /// <param name="ownKills">The kills of the player's own side.</param>
    /// <param name="outcome">Above 0 for a victory, below for a defeat.</param>
    /// <param name="award">In the format of the tables.</param>
    [OpenWith]
    public void Show(int ownKills, int enemyKills, int outcome, string award)
    {
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList(award));
        BindText("Result", outcome > 0 ? "GuildFight_Won" : outcome < 0 ? "GuildFight_Lost" : "GuildFight_Draw");
        Need<Text>("Score").Content = $"{ownKills} : {enemyKills}";
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("BackBtn", () =>
        {
            GuildFight.OnLogicLeaveRoom();
            HideSelf();
        });
    }
}
