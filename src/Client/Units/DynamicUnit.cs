using System.Numerics;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Scene;

namespace Orrin.Client.Units;

public enum DynamicUnitType
{
    None = 0,
    Player = 1,
    LowPlayer = 2,
    Partner = 3,
    Other = 4,
}

/// <summary>
/// The unit of an object that isn't in the scene's files, such as a character. This file holds its state and settings; the others hold
/// movement, paths and obstacles.
/// </summary>
public partial class DynamicUnit : GameObjectUnit
{
    public DynamicUnit(int createID) : base(createID) => isStatic = false;

    public DynamicUnitType dynamicUnitType;

    // What it is, and its relation to the player.
    public bool isMainUint;
    public bool isMainPartner;
    public bool isTeammate;
    public bool isEnemy;
    public bool isPlayer;
    public bool isPartner;

    public bool Dead;

    // The model, which the owner puts below the unit's node.
    public Node? fbx;
    public bool hasFBXIns => fbx != null;

    /// <summary>Flashes the model when it is hit.</summary>
    public ObjectFlash? objectFlash;

    /// <summary>It gets no model, since the client itself places one.</summary>
    public bool noFbxNPC;

    public bool noNeedShadowNPC;

    /// <summary>The priority of its model when only some units get one.</summary>
    public float cullingCount;

    /// <summary>Whether it can block cells.</summary>
    public bool isCollider = true;

    /// <summary>Its height comes from <see cref="yMoveControl"/>, which can make it leap.</summary>
    public bool canQinggong;

    /// <summary>Checks for water in every fixed step.</summary>
    public bool canSwim;
    public bool underwater;

    /// <summary>Whether it makes rings in water, and the number of fixed steps from one ring to the next.</summary>
    public bool genRipple;
    public int genRippleDelayTick = 50;

    /// <summary>Whether it sits on a mount or a cart, which leans with the slope.</summary>
    public bool isRideMount;

    /// <summary>Controls leaps and the unit's height.</summary>
    public YMoveControl? yMoveControl;

    private Node? _blobShadow;

    /// <summary>Called when the unit's node has been created.</summary>
    public Action? createInsListener;

    /// <summary>Called when the unit is destroyed.</summary>
    public Action? destroyInsListener;

    /// <summary>Called when the unit is shown or hidden.</summary>
    public Action<bool>? activeListener;

    /// <summary>Asks the owner to create or destroy the model.</summary>
    public Action? createFbxListene;
    public Action? destroyFbxListene;

    public static DynamicUnit Create(
        GameScene scene, Vector3 position, int createID, string prePath, float radius, float dynamiCullingDistance)
    {
        var unit = new DynamicUnit(createID) { scene = scene, position = position, prePath = prePath, radius = radius };
        unit.SetCullingDistance(dynamiCullingDistance);
        return unit;
    }

    /// <summary>Sets the distance within which the unit is shown; 0 or less uses the scene's setting.</summary>
    public void SetCullingDistance(float dynamiCullingDistance)
    {
        var config = scene!.terrainConfig;
        near = dynamiCullingDistance > 0 ? dynamiCullingDistance : config.dynamiCullingDistance * config.dynamicCullingFactor;
        far = near + HideMargin;
    }

    /// <summary>Makes it the unit of the player's role.</summary>
    public void AsMainUint()
    {
        scene!.mainUnit = this;
        isMainUint = canSwim = canQinggong = genRipple = true;
        isCollider = dontComputeCollision = false;
    }

    /// <summary>Enables leaps, or resets them.</summary>
    /// <param name="job">The career whose leaps it gets; an empty text does nothing.</param>
    public void InitYMoveControl(string job, bool isRole)
    {
        if (string.IsNullOrEmpty(job))
            return;
        yMoveControl ??= new();
        yMoveControl.Init(this, isRole, job);
    }

    public void SetCullingWeight() => cullingCount = this switch
    {
        { isMainUint: true } => 11,
        { isMainPartner: true } => 9,
        { isTeammate: true } => 7,
        { isPlayer: true } => 3,
        { isPartner: true } => 1,
        _ => 0,
    };

    /// <summary>Shows or hides the blob shadow, which stands in for a real one.</summary>
    public void UpdateShadow()
    {
        if (_blobShadow == null || !noFbxNPC && fbx == null)
            return;
        bool isOnGround = !underwater && yMoveControl?.CheckQingGonging() != true;
        bool hasRealShadow = isMainUint ? ObjectManager.openRealtimeShadowForMain : ObjectManager.openRealtimeShadowForNPC;
        bool isShown = isOnGround && !hasRealShadow && !(noNeedShadowNPC && !isMainUint);
        if (_blobShadow.Active != isShown)
            _blobShadow.Active = isShown;
    }

    /// <summary>Updates whether it is in or above water. A unit on a bridge isn't.</summary>
    public bool OnWater()
    {
        if (scene is null)
            return underwater = false;
        scene.SampleHeight(position, out int floor, CanMoveHeight, interpolation: false);
        return underwater = scene.Underwater(position, floor);
    }

    public override void Destroy()
    {
        if (destroyed)
            return;
        Notify(destroyInsListener);
        yMoveControl?.Release();
        yMoveControl = null;
        moving = false;
        ClearPath();
        (moveListener, pathNextPointListener, pathInterruptedListener, pathEndListener, pathFindOkListener) =
            (null, null, null, null, null);
        (createInsListener, destroyInsListener, activeListener, createFbxListene, destroyFbxListene) = (null, null, null, null, null);
        (fbx, objectFlash, _blobShadow) = (null, null, null);
        base.Destroy();
    }

    protected override void PlaceModel(Node model)
    {
        position.Y = GroundAt(position);
        model.Position = position;
        model.Rotation = rotation;
        model.Name = "Unit_" + createID;
        _blobShadow = model.FindRecursively("BlobShadowProjector");
        Notify(createInsListener);
    }

    /// <summary>The template is only a parent for the model, so an empty node can replace it.</summary>
    protected override Node CreatePlaceholder() => new("Unit");

    protected override void Appear(Node model) => Show(model, true);

    protected override void Vanish(Node model) => Show(model, false);

    /// <summary>A listener's error must not interrupt the unit's own work.</summary>
    private static void Notify(Action? listener)
    {
        try
        {
            listener?.Invoke();
        }
        catch (Exception error)
        {
            Faults.Report("监听创建单位函数中出错!" + error);
        }
    }

    private void Show(Node model, bool isShown)
    {
        model.Active = isShown;
        Notify(() => activeListener?.Invoke(isShown));
    }
}
