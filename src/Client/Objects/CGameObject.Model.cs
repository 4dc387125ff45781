using System.Numerics;
using Orrin.Client.Role;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Client.Objects;

/// <summary>The model. The scene decides when the object may have one, and the model loader builds it.</summary>
public partial class CGameObject
{
    private const string GrassBone = "Bip001";

    private static readonly Vector3 s_personSize = new(1, 3, 1);

    /// <summary>The model that the model loader has loaded or is loading.</summary>
    public string mstrAssembleModel = "";
    public string mstrAssembleMark = "";

    public Node? moMark;
    public Node? mMount;
    public MountSkinClientTpl? mMountSkinVo => ModelLoader.FindSkin(mstrAssembleMountSkin);

    /// <summary>The sack with a hostage that it carries.</summary>
    public Engine.Animation.Animator? mSackAnimtor;

    /// <summary>False once its removal has begun.</summary>
    public bool mbCanAssemble = true;

    /// <summary>Whether the player is trying on clothes. Then the clothes that the server sets aren't shown.</summary>
    public bool inFashionEditMode;

    /// <summary>Called when the parts of the role's model were merged.</summary>
    public Action? meshCombineCallBack;

    /// <summary>Its own model, while that of the ram that it drives is shown instead.</summary>
    public Node? mainRoleFBX;

    private Node? _fbx;

    public List<Node> markEffectList { get; } = [];

    public string mstrAssembleMountSkin { get; set; } = "";

    /// <summary>The current model; null while there is none.</summary>
    public Node? mFBX
    {
        get => _fbx;
        set
        {
            _fbx = value;
            ResetAnimatorRef();
            if (mDynamicUnit is { } unit)
                unit.fbx = value;
            AddBoxCollider();
            PlaySoulClothEffect();
            PlaySoulWeaponEffect();
        }
    }

    /// <summary>The skinned parts, hidden ones too.</summary>
    public List<SkinnedMeshRenderer> skinnedMeshRenderers { get; } = [];

    /// <summary>Whether it has a body and a model, so that it can carry others or be carried.</summary>
    public bool IsWhole => mVisualTrans != null && mDynamicUnit != null && mFBX != null;

    public void GetFBXSkinnedMeshRenderer()
    {
        skinnedMeshRenderers.Clear();
        if (mFBX != null)
            mFBX.GetComponentsBelow(skinnedMeshRenderers, includeInactive: true);
    }

    /// <summary>Called by the scene repeatedly while the object may have a model.</summary>
    public void OnCreateFBX()
    {
        if (mFBX != null || IsHidden || mDynamicUnit is not { noFbxNPC: false } unit || unit.ins == null)
            return;
        if (unit.BelongTosPlayer() && !ObjectManager.AddPlayerNum(this))
            return;
        ModelLoader.LoadModel(unit.ins, this, mDataObject);
        SyncQinggongAnim();
    }

    /// <summary>Removes the model, also while it is still loading.</summary>
    public void OnDestroyFBX()
    {
        ObjectManager.DecPlayerNum(this);
        mstrAssembleModel = "";
        if (mFBX == null)
            return;
        DestroyRoleArrow();
        DeleteObjModel();
    }

    /// <summary>Removes the model with everything that is attached to it.</summary>
    public void DeleteObjModel()
    {
        EndFall();
        DetachLinks();
        EndAllRides();
        if (mFBX != null)
            Strip(mFBX);
        ModelLoader.DelUnuseRes(this);
        _hurtTrans = _markNodeTrans = _headPoint = null;
        skinnedMeshRenderers.Clear();
    }

    /// <summary>Called by the model loader when the model's basic part is there, before clothes and weapons.</summary>
    public virtual void OnAssembleReady()
    {
        ObjectManager.mRole?.AddCGameObj(this);
        if (CNpcObject.bOutBossNpc(this))
            Trigger(ActionName.Idle2);
        Read(ObjPropDefine.PropDead, ref mDead);
        if (mDynamicUnit is { } unit)
        {
            MoveState(unit.moving);
            if (unit.moving && unit.target != default)
                unit.LookAt(unit.target);
            if (Dead)
                unit.Stop();
        }
        if (Dead)
            ShowDead();
        InitHeadPointObj();
        BornAction();
        PlayPendingEffects();

        // If the object is carried, its new model has to be attached again.
        linkParent?.Release(this);

        // The other parts of the model may still come in this frame.
        AsyncTrigger.CreateFrameTrigger(1, _ => ObjectManager.RaiseModelReady(this));
    }

    /// <summary>Called by the model loader after clothes and weapons.</summary>
    public void CombineFBXMesh()
    {
        if (mFBX == null)
            return;
        if (!HasParts)
        {
            InitMoveOnGrass();
            return;
        }
        if (mFBX.GetComponent<CharacterCombineCustom>().OrNull() is not { } parts)
            return;
        parts.Combine(this is CRoleObject ? RoleTypeForCombine.MainRole : RoleTypeForCombine.Other, () => OnCombined(parts));
        InitMoveOnGrass();
    }

    /// <summary>Makes the model clickable, if the player can select this kind of object.</summary>
    public virtual void AddBoxCollider() { }

    public virtual void BornAction() { }

    /// <summary>Lets grass bend where it goes.</summary>
    public void InitMoveOnGrass()
    {
        if (mFBX.OrNull()?.FindRecursively(GrassBone) is { } bone && bone.GetComponent<MoveOnGrass>() == null)
            bone.AddComponent<MoveOnGrass>();
    }

    /// <summary>Whether it is a player or an NPC that looks like one. Their models are made of parts, unless transformed.</summary>
    private bool HasParts => this is CRoleObject or CPlayerObject
        || CNpcObject.bBattleNpc(this) || CNpcObject.bPuppetNpc(this) || CNpcObject.bPrisonerNpc(this) || CNpcObject.bCustomNpc(this);

    /// <summary>Whether it gets no model, although the scene allows one.</summary>
    protected virtual bool IsHidden => false;

    /// <summary>Removes from a model everything that belongs to this object.</summary>
    protected virtual void Strip(Node model)
    {
        RemoveModelEffects();
        ModelLoader.DestroyAssembleKidnap(model, this);
        if (runT == RunType.NormalRun && mAnimator is { } animator)
            Gait.Reset(animator);
        frameEvt?.DestroyRefObj();
    }

    /// <param name="fitsModel">Whether the clickable box has the size of the model. Otherwise it has the size of a person.</param>
    protected void SetClickable(bool flag, bool fitsModel = false)
    {
        if (mFBX == null)
            return;
        var box = mFBX.GetOrAddComponent<BoxCollider>();
        (box.Centre, box.Size) = fitsModel && Measure(mFBX) is { } shape
            ? (shape.Centre, shape.Extents * 2)
            : (s_personSize with { X = 0, Z = 0 } / 2, s_personSize);
        box.Enabled = flag;
    }

    /// <summary>The bounds of a model in its own space; null for one without meshes.</summary>
    public static Bounds? Measure(Node model)
    {
        Matrix4x4.Invert(model.WorldMatrix, out var toModel);
        var parts = new List<MeshRenderer>();
        model.GetComponentsBelow(parts);
        Bounds? all = null;
        foreach (var part in parts)
        {
            if (part.Mesh == null)
                continue;
            var shape = part.Mesh.Bounds.Transform(part.Node.WorldMatrix * toModel);
            all = all?.Join(shape) ?? shape;
        }
        return all;
    }

    private void OnCombined(CharacterCombineCustom parts)
    {
        if (parts == null || mFBX == null)
            return;
        if (this is CRoleObject)
            meshCombineCallBack?.Invoke();
        GetFBXSkinnedMeshRenderer();
        if (IntOf(ObjPropDefine.PropInvisible, 0) > 0)
            OnPropInvisible("");
    }
}
