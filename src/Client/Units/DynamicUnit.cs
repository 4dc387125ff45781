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
/// The body of an object that the server moves. This file holds what it is and what its owner sets; the others show how it moves, finds its
/// way, steers around obstacles and is drawn.
/// </summary>
public partial class DynamicUnit : GameObjectUnit
{
    public DynamicUnit(int createID) : base(createID) => isStatic = false;

    public DynamicUnitType dynamicUnitType;

    // What it is to the player.
    public bool isMainUint;
    public bool isMainPartner;
    public bool isTeammate;
    public bool isEnemy;
    public bool isPlayer;
    public bool isPartner;

    /// <summary>Set by the owner when the object dies.</summary>
    public bool Dead;

    // The model, which the owner hangs below the unit's node.
    public Node? fbx;
    public bool hasFBXIns => fbx != null;

    /// <summary>Lets the model flash when it is hit.</summary>
    public ObjectFlash? objectFlash;

    /// <summary>It needs no model of its own: the unit's node has one.</summary>
    public bool noFbxNPC;

    public bool noNeedShadowNPC;

    /// <summary>How dear its model is when only some can be kept.</summary>
    public float cullingCount;

    /// <summary>It blocks the cells on which it stands.</summary>
    public bool isCollider = true;

    /// <summary>Its height comes from <see cref="yMoveControl"/> alone.</summary>
    public bool canQinggong;

    /// <summary>It looks for water in every step.</summary>
    public bool canSwim;
    public bool underwater;

    /// <summary>In water, rings run from it, one each time after so many steps.</summary>
    public bool genRipple;
    public int genRippleDelayTick = 50;

    /// <summary>Set while it sits on a mount, which leans with the slope.</summary>
    public bool isRideMount;

    /// <summary>Leaps, and how high it is.</summary>
    public YMoveControl? yMoveControl;

    private Node? _blobShadow;

    /// <summary>Tells the owner that the node of its body is there.</summary>
    public Action? createInsListener;

    /// <summary>Tells the owner that the unit ends.</summary>
    public Action? destroyInsListener;

    /// <summary>Tells the owner that the body was shown or hidden.</summary>
    public Action<bool>? activeListener;

    /// <summary>Ask the owner to build or to drop the model.</summary>
    public Action? createFbxListene;
    public Action? destroyFbxListene;

    public static DynamicUnit Create(
        GameScene scene, Vector3 position, int createID, string prePath, float radius, float dynamiCullingDistance)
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

    /// <summary>Makes it the body of the player's own role.</summary>
    public void AsMainUint()
    {
        scene!.mainUnit = this;
        isMainUint = canSwim = canQinggong = genRipple = true;
        isCollider = dontComputeCollision = false;
    }

    /// <summary>Gives it leaps, and begins them anew if it has them.</summary>
    /// <param name="job">Whose leaps; none for an empty text.</param>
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

    /// <summary>Shows the dark spot below it where no real shadow falls.</summary>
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

    /// <summary>Looks whether it is in water or over it. Who is on a bridge isn't.</summary>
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
        Tell(destroyInsListener);
        yMoveControl?.Release();
        yMoveControl = null;
        moving = false;
        ForgetPath();
        (moveListener, pathNextPointListener, pathInterruptedListener, pathEndListener, pathFindOkListener) =
            (null, null, null, null, null);
        (createInsListener, destroyInsListener, activeListener, createFbxListene, destroyFbxListene) = (null, null, null, null, null);
        (fbx, objectFlash, _blobShadow) = (null, null, null);
        base.Destroy();
    }

    protected override void Place(Node model)
    {
        position.Y = GroundAt(position);
        model.Position = position;
        model.Rotation = rotation;
        model.Name = "Unit_" + createID;
        _blobShadow = model.FindRecursively("BlobShadowProjector");
        Tell(createInsListener);
    }

    /// <summary>Its template is only a holder for the model, which can stand on a bare node as well.</summary>
    protected override Node MakeSubstitute() => new("Unit");

    protected override void Appear(Node model) => Show(model, true);

    protected override void Vanish(Node model) => Show(model, false);

    /// <summary>An owner's error must not keep the unit from its own work.</summary>
    private static void Tell(Action? listener)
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
        Tell(() => activeListener?.Invoke(isShown));
    }
}
