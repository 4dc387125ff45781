using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// A position for flags in a night city: its owner, the level of the monsters around it, and a button that leads there.
/// </summary>
public sealed class PointInfoPanel : PanelLogic
{
    private const float ArrivalDistance = 2;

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
            FindRoadTool.FindPath($"{point.SceneID}", point.flagPos, ArrivalDistance, null, null, 0, bTransfer: true);
            HideSelf();
        });
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);
}
