using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>How the places of a scene lie on the picture of its region. Points of a map count from the middle of the picture.</summary>
/// <param name="Scale">Metres for each unit of the picture.</param>
/// <param name="Offset">Where the middle of the scene lies.</param>
/// <param name="Rotation">By how many degrees the picture is turned.</param>
public sealed record MapProjection(float Scale, Vector2 Offset, float Rotation)
{
    /// <summary>Null for a scene without a map.</summary>
    /// <param name="index">As in <see cref="MapConfigManager.GetMapProperty"/>.</param>
    public static MapProjection? Of(int sceneid, int index = 0)
    {
        if (MapConfigManager.GetSceneIDComparisionData(sceneid) is not { } scene
            || MapConfigManager.GetMapProperty(scene.RegionId, index) is not { scaleToReal: > 0 } map
            || TemplateManager.GetTemplateData<SceneClientData>()?.Find(sceneid) is not { } client)
            return null;
        return new(map.scaleToReal, new(map.offsetX, map.offsetY), Scene.SceneConfigManager.GetCameraInfo(client.resource)?.rotate ?? 0);
    }

    public Vector2 ToMap(float x, float z) => MapConfigManager.Turn(new(x, z), Rotation) / Scale + Offset;

    public Vector2 ToMap(Vector3 place) => ToMap(place.X, place.Z);

    /// <summary>The place under a point, on unknown ground.</summary>
    public Vector3 ToWorld(Vector2 point)
    {
        var place = MapConfigManager.Turn((point - Offset) * Scale, -Rotation);
        return new(place.X, 0, place.Y);
    }
}
