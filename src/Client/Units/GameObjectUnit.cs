using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// An object of the scene. The scene decides when it is visible. This file holds its state; its model is handled in
/// GameObjectUnit.Showing.cs.
/// </summary>
public partial class GameObjectUnit(int createID)
{
    /// <summary>
    /// Units are shown when the viewer is nearer than their distance, and hidden when the viewer is this much further away.
    /// </summary>
    internal const float HideMargin = 2;

    private const float UnlimitedDistance = 10000;

    /// <summary>Its number in the scene.</summary>
    public int createID = createID;

    /// <summary>Null once the unit is destroyed.</summary>
    public GameScene? scene;

    /// <summary>The template of its model.</summary>
    public string prePath = "";
    public Vector3 position;
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 localScale = Vector3.One;
    public List<LightmapPrototype> lightmapPrototypes = [];

    /// <summary>The node in the scene; null while its model isn't loaded.</summary>
    public Node? ins;

    /// <summary>Called each time a statue is shown.</summary>
    public Action<Node>? ActiveWorshipCallBack;

    // Visibility.
    public bool isStatic = true;
    public StaticUnitType staticUnitType;
    public bool visible;

    /// <summary>The scene shows it or will soon, so its tile needn't add it.</summary>
    public bool active;

    /// <summary>Marked for removal from the scene.</summary>
    public bool willRemoved;
    public bool destroyed;

    /// <summary>The point to which the distance of a fixed object is measured.</summary>
    public Vector3 center;
    public float near;
    public float far;
    public float viewDistance;
    public float cullingFactor;
    public float cullingDistanceOffset;

    /// <summary>Its creator has set the distances, and it stays in the scene when hidden.</summary>
    public bool needExtendCulling;

    /// <summary>The unit into which this one was merged; -1 for none.</summary>
    public int combineParentUnitID = -1;

    /// <summary>The key under which consecutive scenes share the model; -1 for none.</summary>
    public int shareID = -1;

    // Collision.
    public float radius = 0.5f;

    /// <summary>The number of cells that it blocks to each side.</summary>
    public int collisionSize = 1;

    /// <summary>The fixed cells that it can block, such as those of a gate, as rows of x and z; null for none.</summary>
    public int[,]? grids;

    /// <summary>Creates a unit from a record of a region's file.</summary>
    public static GameObjectUnit Create(GameScene scene, UnitRecord record)
    {
        var unit = new GameObjectUnit(record.Id)
        {
            scene = scene,
            prePath = record.Template,
            position = record.Position,
            rotation = record.Rotation,
            localScale = record.Scale,
            lightmapPrototypes = record.Lightmaps,
            staticUnitType = record.Size,
            center = record.Centre ?? record.Position,
            cullingFactor = record.CullingFactor > 0.01f ? record.CullingFactor : scene.terrainConfig.defautCullingFactor,
            cullingDistanceOffset = record.DistanceOffset,
            combineParentUnitID = record.MergedInto,
            shareID = record.ShareId,
        };
        unit.UpdateViewRange();
        return unit;
    }

    /// <summary>Calculates the distances at which the unit is shown and hidden.</summary>
    public void UpdateViewRange()
    {
        if (needExtendCulling || scene is null)
            return;
        var config = scene.terrainConfig;
        float tiles = config.tileCullingDistance * config.tileCullingFactor;
        near = staticUnitType switch
        {
            StaticUnitType.Small => tiles * 0.1f + cullingDistanceOffset,
            StaticUnitType.Medium => tiles * 0.5f + cullingDistanceOffset,
            StaticUnitType.Large => tiles * 1.2f + cullingDistanceOffset,
            StaticUnitType.NoCulling or StaticUnitType.PreLoadAndNoCulling => UnlimitedDistance,
            _ => config.cullingBaseDistance * cullingFactor + config.unitCullingDistance + cullingDistanceOffset,
        };
        far = near + HideMargin;
    }

    /// <summary>Turns to a point on the ground and returns the yaw in degrees; 0 when the point is where the unit stands.</summary>
    public float LookAt(Vector3 target)
    {
        var offset = target - position;
        if (MathF.Abs(offset.X) < 0.01f && MathF.Abs(offset.Z) < 0.01f)
            return 0;
        float yaw = MathF.Atan2(offset.X, offset.Z) / Angles.DegreesToRadians;
        rotation = Angles.FromEuler(new(0, yaw, 0));
        return yaw;
    }

    /// <summary>Turns to a heading in radians; its node too, if that can't wait for the next step.</summary>
    public void RotaionY(float deg, bool immediately)
    {
        rotation = Quaternion.CreateFromYawPitchRoll(deg, 0, 0);
        if (immediately && ins != null)
            ins.Rotation = rotation;
    }

    public void SetRotation(Quaternion rotation) => this.rotation = rotation;

    private void ApplyLightmaps(Node node)
    {
        foreach (var lightmap in lightmapPrototypes)
        {
            if (lightmap.rendererChildIndex >= node.ChildCount)
                continue;
            var target = lightmap.rendererChildIndex < 0 ? node : node.GetChild(lightmap.rendererChildIndex);
            if (target.GetComponent<Renderer>() is { } renderer)
                lightmap.ApplyTo(renderer);
        }
    }
}
