using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>What the maps say of scenes.</summary>
public static class MapConfigManager
{
    private const int PlayersType = 4;

    /// <summary>How near a walk leads to the place for which it is named.</summary>
    private const float AtPlace = 8;

    /// <summary>How the maps show a scene; null for one that they don't know.</summary>
    public static SceneIdComparision? GetSceneIDComparisionData(int sceneid) =>
        TemplateManager.GetTemplateData<SceneIdComparisionData>()?.Find(sceneid.ToString());

    /// <summary>The name of a scene, or null.</summary>
    public static string? GetNationNameAndSceneNameBySceneId(int sceneid) =>
        GetSceneIDComparisionData(sceneid) is { } scene ? TextManager.GetNameString(scene.Name) : null;

    /// <summary>The name within a sentence: "the Old Temple". Empty for a scene that the maps don't know.</summary>
    public static string GetSceneNameInText(int sceneid) => PutInText(GetNationNameAndSceneNameBySceneId(sceneid)) ?? "";

    public static List<SpecialPoint> GetSpecialPointListByType(int sceneid, int type) =>
        GetSceneIDComparisionData(sceneid)?.SpecialPoints.FindAll(point => point.Type == type) ?? [];

    /// <summary>What a scene calls its points of a type.</summary>
    public static string GetTagNameByTypeAndSceneID(int sceneid, int type)
    {
        string key = GetSpecialPointListByType(sceneid, type) is [var first, ..] ? first.Tag : type == PlayersType ? "MapTag04" : "";
        return TextManager.GetUIString(key) ?? "";
    }

    /// <summary>Turns a place, x and z, as the scene's maps are turned.</summary>
    public static Vector2 GetPosAfterCameraRotate(Vector2 pos, int sceneid)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(sceneid) is not { } scene
            || SceneConfigManager.GetCameraInfo(scene.resource) is not { } view)
            return Vector2.Zero;
        return Turn(pos, view.rotate);
    }

    /// <summary>How a region's picture lies over the world, or null.</summary>
    /// <param name="index">0 for the map window, 1 for the small map of a battle, 2 for the map window in a battle.</param>
    public static MapProperty? GetMapProperty(string regionId, int index) =>
        TemplateManager.GetTemplateData<MapPropertyData>()?.Find(index == 0 ? regionId : $"{regionId}_{index}");

    /// <summary>The nation that owns a scene; 0 for none.</summary>
    public static int QueryNationIdBySceneId(int sceneid) =>
        TemplateManager.GetTemplateData<NationSceneData>()?.GetNationIDBySceneID(sceneid) ?? 0;

    /// <summary>The nation to which a region belongs, by name, or null.</summary>
    public static string? getNationNameByRegionID(int regionID) =>
        TemplateManager.GetTemplateData<NationNameData>()?.GetAll()
            .FirstOrDefault(nation => UtilTools.IntParse(nation.regionID) > regionID) is { } nation
            ? TextManager.GetNameString(nation.name)
            : null;

    /// <summary>
    /// What a place is called for somebody on his way there: who or what is there, else the scene if it is another one, else nothing.
    /// </summary>
    public static string? FindPlaceName(int sceneid, Vector3 place)
    {
        var near = GetSceneIDComparisionData(sceneid)?.SpecialPoints.MinBy(point => Distance(point, place));
        return PutInText(near is not null && Distance(near, place) < AtPlace ? TextManager.GetNameString(near.REM2)
            : sceneid != GameSceneManager.sceneID ? GetNationNameAndSceneNameBySceneId(sceneid)
            : null);
    }

    internal static Vector2 Turn(Vector2 pos, float degrees)
    {
        var (sine, cosine) = MathF.SinCos(degrees * Angles.DegreesToRadians);
        return new(pos.X * cosine - pos.Y * sine, pos.X * sine + pos.Y * cosine);
    }

    private static string? PutInText(string? name) => name?.StartsWith("The ", StringComparison.Ordinal) == true ? $"t{name[1..]}" : name;

    private static float Distance(SpecialPoint point, Vector3 place) =>
        Vector2.Distance(new(point.PosX, point.PosZ), new(place.X, place.Z));
}
