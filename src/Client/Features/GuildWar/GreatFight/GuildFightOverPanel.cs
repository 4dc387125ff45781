using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>How the great fight has ended.</summary>
public sealed class GuildFightOverPanel : PanelLogic
{
    /// <param name="own">Whom the own side has beaten.</param>
    /// <param name="outcome">Above 0 for a victory, below for a defeat.</param>
    /// <param name="award">As tables write it.</param>
    [OpenWith]
    public void Show(int own, int other, int outcome, string award)
    {
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList(award));
        BindText("Result", outcome > 0 ? "GuildFight_Won" : outcome < 0 ? "GuildFight_Lost" : "GuildFight_Draw");
        Need<Text>("Score").Content = $"{own} : {other}";
    }

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("Awards"));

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
