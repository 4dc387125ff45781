using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine;

namespace Orrin.Client.Units;

public enum DynamicUnitType
{
    None = 0,
    Player = 1,
    LowPlayer = 2,
    Partner = 3,
    Other = 4,
}

/// <summary>The body of an object that the server moves.</summary>
public partial class DynamicUnit : GameObjectUnit
{
    public DynamicUnit(int createID) : base(createID) => isStatic = false;

    public DynamicUnitType dynamicUnitType;

    /// <summary>How dear its model is when only some can be kept.</summary>
    public float cullingCount;

    /// <summary>It blocks the cells on which it stands.</summary>
    public bool isCollider = true;
    public bool underwater;

    /// <summary>Tells the owner that the node of its body is there.</summary>
    public Action? createInsListener;

    /// <summary>Tells the owner that the body was shown or hidden.</summary>
    public Action<bool>? activeListener;

    /// <summary>Ask the owner to build or to drop the model.</summary>
    public Action? createFbxListene;
    public Action? destroyFbxListene;

    public static DynamicUnit Create(GameScene scene, Vector3 position, int createID, string prePath, float radius, float dynamiCullingDistance)
    {
        var unit = new DynamicUnit(createID) { scene = scene, position = position, prePath = prePath, radius = radius };
        unit.SetCullingDistance(dynamiCullingDistance);
        return unit;
    }

    /// <summary>Sets how far the body is seen; 0 leaves it to the scene.</summary>
    public void SetCullingDistance(float dynamiCullingDistance)
    {
        var config = scene!.terrainConfig;
        near = dynamiCullingDistance > 0 ? dynamiCullingDistance : config.dynamiCullingDistance * config.dynamicCullingFactor;
        far = near + HideMargin;
    }

    public void SetCullingWeight() => Unbuilt.Here();

    public void UpdateShadow() => Unbuilt.Here();

    public void Stop() => Unbuilt.Here();

    /// <summary>Moves the body. In every fixed step.</summary>
    public void MoveEngine()
    {
        Unbuilt.Here();
        if (ins == null)
            return;
        ins.Position = position;
        ins.Rotation = rotation;
    }

    protected override void Place(Node model)
    {
        position.Y = scene!.SampleHeight(position, out _, canMoveHeight: 1, interpolation: true);
        model.Position = position;
        model.Name = "Unit_" + createID;
        createInsListener?.Invoke();
    }

    protected override void Appear(Node model) => Show(model, true);

    protected override void Vanish(Node model) => Show(model, false);

    private void Show(Node model, bool isShown)
    {
        model.Active = isShown;
        activeListener?.Invoke(isShown);
    }
}
