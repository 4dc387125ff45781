using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// A thing that stands in the scene. The scene says when it is seen; its model is loaded the first time. This file holds what it is, the
/// life of its model is in GameObjectUnit.Showing.cs.
/// </summary>
public partial class GameObjectUnit(int createID)
{
    /// <summary>Things are shown when the viewer is nearer than this and hidden when he is so much further away.</summary>
    internal const float HideMargin = 2;

    private const float Unlimited = 10000;

    /// <summary>Its number in the scene.</summary>
    public int createID = createID;

    /// <summary>Null after its end.</summary>
    public GameScene? scene;

    /// <summary>The template of its model.</summary>
    public string prePath = "";
    public Vector3 position;
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 localScale = Vector3.One;
    public List<LightmapPrototype> lightmapPrototypes = [];

    /// <summary>The node in the scene; null until the unit is shown for the first time.</summary>
    public Node? ins;

    /// <summary>Called each time the unit is shown with its node.</summary>
    public Action<Node>? ActiveWorshipCallBack;

    // How it is seen.
    public bool isStatic = true;
    public StaticUnitType staticUnitType;
    public bool visible;

    /// <summary>The scene keeps the unit in view. Otherwise its tile brings it back when the viewer comes near.</summary>
    public bool active;

    /// <summary>The scene is about to drop it.</summary>
    public bool willRemoved;
    public bool destroyed;

    /// <summary>Distances are measured to here.</summary>
    public Vector3 center;
    public float near;
    public float far;
    public float viewDistance;
    public float cullingFactor;
    public float cullingDistanceOffset;

    /// <summary>Who made the unit has set its distances, and it stays in the scene when it is hidden.</summary>
    public bool needExtendCulling;

    /// <summary>The unit into which this one was merged; -1 for none.</summary>
    public int combineParentUnitID = -1;

    /// <summary>Consecutive scenes hand the model over under this key; -1 for none.</summary>
    public int shareID = -1;

    // Where it stands in the way.
    public float radius = 0.5f;

    /// <summary>How many cells it takes to each side.</summary>
    public int collisionSize = 1;

    /// <summary>The cells that it blocks, by x and z; null for none.</summary>
    public int[,]? grids;

    /// <summary>Makes the unit that a region's file tells.</summary>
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

    /// <summary>Works out how far the unit is seen.</summary>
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
            StaticUnitType.NoCulling or StaticUnitType.PreLoadAndNoCulling => Unlimited,
            _ => config.cullingBaseDistance * cullingFactor + config.unitCullingDistance + cullingDistanceOffset,
        };
        far = near + HideMargin;
    }

    /// <summary>Turns to a point on the ground and returns the yaw in degrees; 0 when the point is where the unit stands.</summary>
    public float LookAt(Vector3 target)
    {
        var way = target - position;
        if (MathF.Abs(way.X) < 0.01f && MathF.Abs(way.Z) < 0.01f)
            return 0;
        float yaw = MathF.Atan2(way.X, way.Z) / Angles.DegreesToRadians;
        rotation = Angles.FromEuler(new(0, yaw, 0));
        return yaw;
    }

    /// <summary>Turns to a direction in radians, its node too if that shall not wait for the next step.</summary>
    public void RotaionY(float deg, bool immediately)
    {
        rotation = Quaternion.CreateFromYawPitchRoll(deg, 0, 0);
        if (immediately && ins != null)
            ins.Rotation = rotation;
    }

    public void SetRotation(Quaternion rotation) => this.rotation = rotation;

    private void ApplyLightmaps(Node node)
    {
        foreach (var place in lightmapPrototypes)
        {
            if (place.rendererChildIndex >= node.ChildCount)
                continue;
            var holder = place.rendererChildIndex < 0 ? node : node.GetChild(place.rendererChildIndex);
            if (holder.GetComponent<Renderer>() is { } renderer)
                place.ApplyTo(renderer);
        }
    }
}
