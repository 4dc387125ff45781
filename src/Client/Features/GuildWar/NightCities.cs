using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The ways into the night cities.</summary>
internal static class NightCities
{
    private const float Near = 2;

    /// <summary>
    /// Walks to a flag's place and hunts there, or does what it has come for. False when the role is too young for that city,
    /// which the player is told.
    /// </summary>
    public static bool Go(TplNightCityPoint point, Action? whenThere = null)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(point.SceneID) is { } row
            && ObjectManager.mRole?.mLevel < row.LowLevel)
        {
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("MapPanel_CantTranfer"), row.LowLevel), isSystem: true);
            return false;
        }
        FindRoadTool.FindPath($"{point.SceneID}", point.flagPos, Near,
            whenThere ?? (static () => HangUpManager.SetHangUp()), null, 0, bTransfer: true);
        return true;
    }

    /// <summary>The city, and where in it: "The Lantern Quarter (78, -60)".</summary>
    public static string Describe(TplNightCityPoint point, string gap = " ") =>
        $"{MapConfigManager.GetNationNameAndSceneNameBySceneId(point.SceneID)}{gap}({point.flagPos.X}, {point.flagPos.Z})";
}
