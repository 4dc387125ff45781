using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Walking to the positions for flags in the night cities.</summary>
internal static class NightCities
{
    private const float ArrivalDistance = 2;

    /// <summary>
    /// Walks to a position for flags and runs the action there. Without an action, auto combat starts. If the role's level is too low for
    /// the city, shows a notice and returns false.
    /// </summary>
    public static bool WalkToFlag(TplNightCityPoint point, Action? onArrival = null)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(point.SceneID) is { } row
            && ObjectManager.mRole?.mLevel < row.LowLevel)
        {
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("MapPanel_CantTranfer"), row.LowLevel), isSystem: true);
            return false;
        }
        FindRoadTool.FindPath($"{point.SceneID}", point.flagPos, ArrivalDistance,
            onArrival ?? (static () => HangUpManager.SetHangUp()), null, 0, bTransfer: true);
        return true;
    }

    /// <summary>The city and the position in it: "The Lantern Quarter (78, -60)".</summary>
    public static string Describe(TplNightCityPoint point, string separator = " ") =>
        $"{MapConfigManager.GetNationNameAndSceneNameBySceneId(point.SceneID)}{separator}({point.flagPos.X}, {point.flagPos.Z})";
}
