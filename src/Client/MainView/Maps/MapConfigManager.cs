using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>The names, points and maps of scenes.</summary>
public static class MapConfigManager
{
    /// <summary>The <see cref="SpecialPoint.Type"/> of players.</summary>
    private const int PlayersType = 4;

    /// <summary>A destination is named after a point within this distance.</summary>
    private const float MaxNameDistance = 8;

    /// <summary>The map data of a scene; null if it has none.</summary>
    public static SceneIdComparision? GetSceneIDComparisionData(int sceneid) =>
        TemplateManager.GetTemplateData<SceneIdComparisionData>()?.Find(sceneid.ToString());

    /// <summary>The name of a scene, or null.</summary>
    public static string? GetNationNameAndSceneNameBySceneId(int sceneid) =>
        GetSceneIDComparisionData(sceneid) is { } scene ? TextManager.GetNameString(scene.Name) : null;

    /// <summary>The name within a sentence: "the Old Temple". Empty for a scene without map data.</summary>
    public static string GetSceneNameInText(int sceneid) => LowerArticle(GetNationNameAndSceneNameBySceneId(sceneid)) ?? "";

    public static List<SpecialPoint> GetSpecialPointListByType(int sceneid, int type) =>
        GetSceneIDComparisionData(sceneid)?.SpecialPoints.FindAll(point => point.Type == type) ?? [];

    /// <summary>The name of the tag for a scene's points of one type.</summary>
    public static string GetTagNameByTypeAndSceneID(int sceneid, int type)
    {
        string key = GetSpecialPointListByType(sceneid, type) is [var first, ..] ? first.Tag : type == PlayersType ? "MapTag04" : "";
        return TextManager.GetUIString(key) ?? "";
    }

    /// <summary>Rotates a position (x and z) like the scene's maps; (0, 0) without camera data for the scene.</summary>
    public static Vector2 GetPosAfterCameraRotate(Vector2 pos, int sceneid)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(sceneid) is not { } scene
            || SceneConfigManager.GetCameraInfo(scene.resource) is not { } view)
            return Vector2.Zero;
        return Rotate(pos, view.rotate);
    }

    /// <summary>Scale and offset of a region's picture, or null.</summary>
    /// <param name="index">1 for the small map of a battle, else 0.</param>
    public static MapProperty? GetMapProperty(string regionId, int index) =>
        TemplateManager.GetTemplateData<MapPropertyData>()?.Find(index == 0 ? regionId : $"{regionId}_{index}");

    /// <summary>The nation that owns a scene; 0 for none.</summary>
    public static int QueryNationIdBySceneId(int sceneid) =>
        TemplateManager.GetTemplateData<NationSceneData>()?.GetNationIDBySceneID(sceneid) ?? 0;

    /// <summary>The name of the nation to which a region belongs, or null.</summary>
    public static string? getNationNameByRegionID(int regionID) =>
        TemplateManager.GetTemplateData<NationNameData>()?.GetAll()
            .FirstOrDefault(nation => UtilTools.IntParse(nation.regionID) > regionID) is { } nation
            ? TextManager.GetNameString(nation.name)
            : null;

    /// <summary>The name of a point near a destination. If there is none: the name of its scene, or null if the role is there.</summary>
    public static string? FindPlaceName(int sceneid, Vector3 position)
    {
        var nearest = GetSceneIDComparisionData(sceneid)?.SpecialPoints.MinBy(point => Distance(point, position));
        return LowerArticle(nearest is not null && Distance(nearest, position) < MaxNameDistance ? TextManager.GetNameString(nearest.REM2)
            : sceneid != GameSceneManager.sceneID ? GetNationNameAndSceneNameBySceneId(sceneid)
            : null);
    }

    internal static Vector2 Rotate(Vector2 pos, float degrees)
    {
        var (sine, cosine) = MathF.SinCos(degrees * Angles.DegreesToRadians);
        return new(pos.X * cosine - pos.Y * sine, pos.X * sine + pos.Y * cosine);
    }

    private static string? LowerArticle(string? name) =>
        name?.StartsWith("The ", StringComparison.Ordinal) == true ? $"t{name[1..]}" : name;

    private static float Distance(SpecialPoint point, Vector3 position) =>
        Vector2.Distance(new(point.PosX, point.PosZ), new(position.X, position.Z));
}
