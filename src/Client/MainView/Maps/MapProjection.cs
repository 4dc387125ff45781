using System.Numerics;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// Converts between positions in a scene and points on the picture of its region. Points are relative to the centre of the picture.
/// </summary>
/// <param name="Scale">The metres per unit of the picture.</param>
/// <param name="Offset">The point of the scene's origin.</param>
/// <param name="Rotation">The rotation of the picture in degrees.</param>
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

    public Vector2 ToMap(float x, float z) => MapConfigManager.Rotate(new(x, z), Rotation) / Scale + Offset;

    public Vector2 ToMap(Vector3 position) => ToMap(position.X, position.Z);

    /// <summary>The position of a point in the scene, without its height.</summary>
    public Vector3 ToWorld(Vector2 point)
    {
        var position = MapConfigManager.Rotate((point - Offset) * Scale, -Rotation);
        return new(position.X, 0, position.Y);
    }
}
