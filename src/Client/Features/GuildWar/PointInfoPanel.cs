using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;

namespace Orrin.Client.Features.GuildWar;

/// <summary>One of the flags of a night city: who holds it, how strong the monsters around it are, and the way there.</summary>
public sealed class PointInfoPanel : PanelLogic
{
    private const float Near = 2;

    public void ShowPointInfo(TplNightCityPoint point)
    {
        BindText(Need<Text>("Number"),
            UtilTools.FormatWith(TextManager.GetUIString("NightCity_PointIndex"), point.Index), translate: false);
        BindText(Need<Text>("Level"), point.MonsterLevel, translate: false);
        string? owner = ObjectManager.mRole?.Get<GuildFlags>().sceneFlagDic.GetValueOrDefault(point.ID)?.guildName;
        BindText(Need<Text>("Guild"),
            string.IsNullOrEmpty(owner) ? TextManager.GetUIString("NightCityOccGuild") : Text.Escape(owner), translate: false);
        BindButton(Need<Button>("GoBtn"), () =>
        {
            UIManager.GetPanelScript<MapPanel>().OrNull()?.mBigmapController?.ClearRoutePoint(false);
            FindRoadTool.FindPath($"{point.SceneID}", point.flagPos, Near, null, null, 0, bTransfer: true);
            HideSelf();
        });
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);
}
