namespace Orrin.Client.Features.GuildWar;

/// <summary>How the great fight has ended.</summary>
public sealed class GuildFightOverPanel : PanelLogic
{
    [OpenWith]
    public void Show(int own, int other)
    {
        BindText("Result", own > other ? "GuildFight_Won" : own < other ? "GuildFight_Lost" : "GuildFight_Draw");
        Need<Text>("Score").Content = $"{own} : {other}";
    }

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
