using System.Numerics;
using Orrin.Client.Role;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Client.Objects;

/// <summary>
/// Its model: the scene grants it and takes it away, the model loader builds it. What can't be done before it is there, such as joining a
/// cart, is done when <see cref="OnAssembleReady"/> has told everybody.
/// </summary>
public partial class CGameObject
{
    private const string GrassBone = "Bip001";

    private static readonly Vector3 s_touched = new(1, 3, 1);

    /// <summary>What the model loader assembled last.</summary>
    public string mstrAssembleModel = "";
    public string mstrAssembleMark = "";

    public Node? moMark;
    public Node? mMount;
    public MountSkinClientTpl? mMountSkinVo => ModelLoader.FindSkin(mstrAssembleMountSkin);

    /// <summary>The sack in which it is carried off.</summary>
    public Engine.Animation.Animator? mSackAnimtor;

    /// <summary>False once its removal has begun.</summary>
    public bool mbCanAssemble = true;

    /// <summary>The player tries on clothes: they stay on, whatever the server says that he wears.</summary>
    public bool inFashionEditMode;

    /// <summary>Called when the parts of the role's model were merged.</summary>
    public Action? meshCombineCallBack;

    /// <summary>Its own model, while it shows that of a thing it works.</summary>
    public Node? mainRoleFBX;

    private Node? _fbx;

    /// <summary>The effects on its mark.</summary>
    public List<Node> markEffectList { get; } = [];

    public string mstrAssembleMountSkin { get; set; } = "";

    /// <summary>The model; null until it is assembled and after the scene has taken it away.</summary>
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

    /// <summary>The model stands whole, and so others can carry it or be carried by it.</summary>
    public bool IsWhole => mVisualTrans != null && mDynamicUnit != null && mFBX != null;

    public void GetFBXSkinnedMeshRenderer()
    {
        skinnedMeshRenderers.Clear();
        if (mFBX != null)
            mFBX.GetComponentsBelow(skinnedMeshRenderers, includeInactive: true);
    }

    /// <summary>The scene grants it a model. Asked again and again while it is seen.</summary>
    public void OnCreateFBX()
    {
        if (mFBX != null || IsConcealed || mDynamicUnit is not { noFbxNPC: false } unit || unit.ins == null)
            return;
        if (unit.BelongTosPlayer() && !ObjectManager.AddPlayerNum(this))
            return;
        ModelLoader.LoadModel(unit.ins, this, mDataObject);
        SyncQinggongAnim();
    }

    /// <summary>The scene takes the model away, or the right to the one that is on its way.</summary>
    public void OnDestroyFBX()
    {
        ObjectManager.DecPlayerNum(this);
        mstrAssembleModel = "";
        if (mFBX == null)
            return;
        DestroyRoleArrow();
        DeleteObjModel();
    }

    /// <summary>Drops the model so that another one can be built.</summary>
    public void DeleteObjModel()
    {
        EndFall();
        PartFromLinks();
        GetOffAll();
        if (mFBX != null)
            Strip(mFBX);
        ModelLoader.DelUnuseRes(this);
        _hurtTrans = _markNodeTrans = _headPoint = null;
        skinnedMeshRenderers.Clear();
    }

    /// <summary>Called by the model loader when the body stands, before clothes and weapons.</summary>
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
            LieDead();
        InitHeadPointObj();
        BornAction();
        PlayWaitingEffects();

        // A new model in the place of one that was carried is linked anew.
        linkParent?.Release(this);

        // The other parts of the model come in this frame, too.
        AsyncTrigger.CreateFrameTrigger(1, _ => ObjectManager.TellWhole(this));
    }

    /// <summary>Called by the model loader after clothes and weapons.</summary>
    public void CombineFBXMesh()
    {
        if (mFBX == null)
            return;
        if (!IsOfParts)
        {
            InitMoveOnGrass();
            return;
        }
        if (mFBX.GetComponent<CharacterCombineCustom>().OrNull() is not { } parts)
            return;
        parts.Combine(this is CRoleObject ? RoleTypeForCombine.MainRole : RoleTypeForCombine.Other, () => OnCombined(parts));
        InitMoveOnGrass();
    }

    /// <summary>Lets the player choose the model by a click, if its kind can be chosen.</summary>
    public virtual void AddBoxCollider() { }

    public virtual void BornAction() { }

    /// <summary>Lets grass bend where it goes.</summary>
    public void InitMoveOnGrass()
    {
        if (mFBX.OrNull()?.FindRecursively(GrassBone) is { } bone && bone.GetComponent<MoveOnGrass>() == null)
            bone.AddComponent<MoveOnGrass>();
    }

    /// <summary>Players, and those who look like them, are dressed in parts.</summary>
    private bool IsOfParts => this is CRoleObject or CPlayerObject
        || CNpcObject.bBattleNpc(this) || CNpcObject.bPuppetNpc(this) || CNpcObject.bPrisonerNpc(this) || CNpcObject.bCustomNpc(this);

    /// <summary>It gets no model yet, although the scene would grant one.</summary>
    protected virtual bool IsConcealed => false;

    /// <summary>Takes off a model all that is this object's own.</summary>
    protected virtual void Strip(Node model)
    {
        DropEffectsOfModel();
        ModelLoader.DestroyAssembleKidnap(model, this);
        if (runT == RunType.NormalRun && mAnimator is { } animator)
            Gait.Reset(animator);
        frameEvt?.DestroyRefObj();
    }

    /// <param name="isThing">As large as its model, and not as somebody who stands there.</param>
    protected void LetTouch(bool flag, bool isThing = false)
    {
        if (mFBX == null)
            return;
        var box = mFBX.GetOrAddComponent<BoxCollider>();
        (box.Centre, box.Size) = isThing && Measure(mFBX) is { } shape
            ? (shape.Centre, shape.Extents * 2)
            : (s_touched with { X = 0, Z = 0 } / 2, s_touched);
        box.Enabled = flag;
    }

    /// <summary>The room that a model takes, in its own measure; null for one without a shape.</summary>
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
