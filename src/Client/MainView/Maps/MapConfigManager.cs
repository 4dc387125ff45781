namespace Orrin.Client.MainView.Maps;

/// <summary>What the maps say of scenes.</summary>
public static partial class MapConfigManager
{
    public static SceneIdComparision? GetSceneIDComparisionData(int sceneid) => Unbuilt.Here<SceneIdComparision?>(null);

    /// <summary>A scene's name, after that of its nation.</summary>
    public static string GetNationNameAndSceneNameBySceneId(int sceneid) => Unbuilt.Here("");
}
