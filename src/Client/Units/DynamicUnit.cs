using System.Numerics;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Scene;
using Orrin.Engine;
using Orrin.Engine.Animation;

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
/// The body of an object that the server moves. This file holds what it is and what its owner sets; the others show how it moves, finds its way,
/// steers around obstacles and is drawn.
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
    public Animator? anim;
    public bool hasFBXIns;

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

    /// <summary>Set while it sits on a mount, which leans with the slope.</summary>
    public bool isRideMount;

    /// <summary>Leaps, and how high it is.</summary>
    public YMoveControl? yMoveControl;

    /// <summary>Tells the owner that the node of its body is there.</summary>
    public Action? createInsListener;

    /// <summary>Tells the owner that the unit ends.</summary>
    public Action? destroyInsListener;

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

    /// <summary>Makes it the body of the player's own role.</summary>
    public void AsMainUint() => Unbuilt.Here();

    /// <summary>Gives it leaps, and begins them anew if it has them.</summary>
    /// <param name="job">Whose leaps; none for an empty text.</param>
    public void InitYMoveControl(string job, bool isRole) => Unbuilt.Here();

    /// <summary>Shuts or opens the cells of a door or gate.</summary>
    public void SetCustomCollision(bool value) => Unbuilt.Here();

    public void SetCullingWeight() => Unbuilt.Here();

    public void UpdateShadow() => Unbuilt.Here();

    /// <summary>Whether it stands in water.</summary>
    public bool OnWater() => Unbuilt.Here(false);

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
