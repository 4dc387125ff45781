using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Objects;

/// <summary>Its model, and what hangs on it.</summary>
public partial class CGameObject
{
    /// <summary>What the model loader assembled last.</summary>
    public string mstrAssembleModel = "";
    public string mstrAssembleMark = "";

    public Node? moMark;
    public Node? mMount;
    public MountSkinClientTpl? mMountSkinVo;
    public Animator? mSackAnimtor;

    /// <summary>The effects on its mark.</summary>
    public List<Node> markEffectList { get; } = [];

    /// <summary>False once its removal has begun.</summary>
    public bool mbCanAssemble = true;

    /// <summary>The player tries on clothes: the parts of the model stay apart.</summary>
    public bool inFashionEditMode;

    /// <summary>Called when the parts of the role's model were merged.</summary>
    public Action? meshCombineCallBack;

    /// <summary>Its own model, while it shows that of a thing it works.</summary>
    public Node? mainRoleFBX;

    private Node? _mFBX;

    /// <summary>The model; null until it is assembled and after the scene has taken it away.</summary>
    public Node? mFBX
    {
        get => _mFBX;
        set => _mFBX = value;
    }

    public string mstrAssembleMountSkin { get; set; } = "";

    public Animator? mAnimator { get => Unbuilt.Here<Animator?>(null); set => Unbuilt.Here(); }

    public List<SkinnedMeshRenderer> skinnedMeshRenderers { get; set; } = [];

    /// <summary>Looks for the animation anew in a model that was exchanged.</summary>
    public void ResetAnimatorRef() => Unbuilt.Here();

    /// <summary>Looks for the skinned parts anew.</summary>
    public void GetFBXSkinnedMeshRenderer() => Unbuilt.Here();

    /// <summary>The scene grants it a model.</summary>
    public void OnCreateFBX() => Unbuilt.Here();

    /// <summary>The scene takes the model away.</summary>
    public void OnDestroyFBX() => Unbuilt.Here();

    /// <summary>Drops the model so that another one can be built.</summary>
    public void DeleteObjModel() => Unbuilt.Here();

    /// <summary>Called by the model loader when the body stands, before clothes and weapons.</summary>
    public virtual void OnAssembleReady() => Unbuilt.Here();

    /// <summary>Called by the model loader after clothes and weapons.</summary>
    public void CombineFBXMesh() => Unbuilt.Here();

    public virtual void AddBoxCollider() { }

    public virtual void BornAction() { }

    /// <summary>Lets grass bend where it goes.</summary>
    public void InitMoveOnGrass() => Unbuilt.Here();
}
