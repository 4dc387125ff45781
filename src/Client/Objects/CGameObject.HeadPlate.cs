using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>What is shown above its head: name, health and damage numbers. Also the role's direction arrow.</summary>
public partial class CGameObject
{
    /// <summary>How much lower a rider's plate is, if <see cref="SetRoleNameHeight"/> has found its node.</summary>
    private const float MountedOffset = 1.8f;

    // The positions of the model's nodes for the plate and the mark, on foot and on a mount.
    public Vector3 mvHeadRolePos;
    public Vector3 mvMarkNodePos;
    public Vector3 mvHeadHorsePos;
    public Vector3 mvMarkNodeHorsePos;

    private Node? _headPoint;
    private Node? _hurtTrans;
    private Node? _markNodeTrans;
    private DirectionArrowForWorld? _dirArrow;
    private bool _bShowArrowModel;

    /// <summary>The window with all plates; null if it isn't loaded.</summary>
    [LiveResult]
    public PlayerHeadPanel? mPlayerHeadPanel => UIManager.GetPanelScript<PlayerHeadPanel>();

    /// <summary>The node above its head.</summary>
    public Node? headpoint
    {
        get
        {
            if (_headPoint == null)
                _headPoint = ShownModel.OrNull()?.FindChild(ObjPropDefine.HeadPoint);
            return _headPoint.OrNull();
        }
    }

    /// <summary>
    /// Stores the positions of a new model's nodes for the plate and the mark, if they lie directly below it. In the game's own models they
    /// don't.
    /// </summary>
    public void SetRoleNameHeight(Node fbx)
    {
        _hurtTrans = fbx.Find(ObjPropDefine.HeadPoint);
        _markNodeTrans = fbx.Find(ObjPropDefine.MarkNodePoint);
        mvHeadRolePos = _hurtTrans.OrNull()?.LocalPosition ?? mvHeadRolePos;
        mvMarkNodePos = _markNodeTrans.OrNull()?.LocalPosition ?? mvMarkNodePos;
    }

    public void InitHeadPointObj()
    {
        _headPoint = null;
        _ = headpoint;
        ResetHeadPoint(false);
    }

    /// <summary>Sets the height of the plate for walking or riding, if <see cref="SetRoleNameHeight"/> has found its node.</summary>
    public void ResetHeadPoint(bool bMount)
    {
        bool rides = mMount != null || linkNPC != null;
        var lower = new Vector3(0, rides ? MountedOffset : 0, 0);
        mvHeadHorsePos = mvHeadRolePos - lower;
        mvMarkNodeHorsePos = mvMarkNodePos - lower;
        if (_hurtTrans != null)
            _hurtTrans.LocalPosition = bMount ? mvHeadHorsePos : mvHeadRolePos;
        if (_markNodeTrans != null)
            _markNodeTrans.LocalPosition = bMount ? mvMarkNodeHorsePos : mvMarkNodePos;
    }

    /// <summary>Shows its plate, if its kind has one.</summary>
    public virtual void AddObjName() => ShowObjName();

    public void ShowObjName()
    {
        if (mVisualTrans != null && !Dead)
            mPlayerHeadPanel?.AddInfo(this);
    }

    public void ShowObjHP()
    {
        if (mVisualTrans != null)
            mPlayerHeadPanel?.ShowHP(this);
    }

    public virtual void RemoveName()
    {
        mPlayerHeadPanel?.HideHP(this);
        mPlayerHeadPanel?.RemoveInfo(mstrIdent);
    }

    public void SkillHideName() => mPlayerHeadPanel?.HideInfo(mstrIdent);

    public void SkillShowName() => mPlayerHeadPanel?.ShowInfo(mstrIdent);

    /// <summary>Shows a number or a word above it.</summary>
    /// <param name="damageType">A value of MessageDefine.EHIT_TYPE.</param>
    public virtual void DisplayInfo(string hurt, int damageType, bool camerShake, bool bPetHit)
    {
        UIManager.GetPanelScript<HurtTextPanel>()?.AddHurtInfo(hurt, damageType, this);
        if (damageType == (int)MessageDefine.EHIT_TYPE.BUFF_HIT_DECHP)
            SetBuffID();
    }

    /// <summary>Creates its direction arrow.</summary>
    public void InitRoleArrow()
    {
        if (mVisualTrans == null)
            return;
        _dirArrow = mVisualTrans.GetOrAddComponent<DirectionArrowForWorld>();
        _dirArrow.Init();
    }

    public void DisplayRoleArrow() => _dirArrow.OrNull()?.SetArrowState(true);

    /// <summary>Shows the arrow again when it was on.</summary>
    public virtual void CheckRoleArrow()
    {
        if (_bShowArrowModel)
            DisplayRoleArrow();
    }

    public void HideRoleArrow()
    {
        _bShowArrowModel = false;
        _dirArrow.OrNull()?.SetArrowState(false);
    }

    /// <param name="dirType">A value of DirectionArrowForWorld.ArrowDirType.</param>
    public void SetRoleArrowTarget(Node targetIns, int dirType) =>
        PointTo(DirectionArrowForWorld.ArrowTargetType.Transform, dirType, targetIns);

    /// <inheritdoc cref="SetRoleArrowTarget(Node, int)"/>
    public void SetRoleArrowTarget(Vector3 targetPos, int dirType) =>
        PointTo(DirectionArrowForWorld.ArrowTargetType.Vector, dirType, targetPos);

    public void DestroyRoleArrow()
    {
        _bShowArrowModel = false;
        _dirArrow.OrNull()?.Destroy();
        _dirArrow = null;
    }

    /// <summary>The visible model. The scene itself shows statues and the NPCs of <see cref="SceneFuncNpcData"/>.</summary>
    private Node? ShownModel => this switch
    {
        _ when CNpcObject.bWorshipNpc(this) => SpecialCullingManager.woshipNpcModelDic.GetValueOrDefault(mstrIdent),
        _ when CNpcObject.bTaskNpc(this) => SpecialCullingManager.taskNpcDic.GetValueOrDefault(mConfig)?.ins,
        _ => mFBX,
    };

    private void PointTo(DirectionArrowForWorld.ArrowTargetType type, int dirType, object target)
    {
        if (_dirArrow == null)
            return;
        _bShowArrowModel = true;
        DirectionArrowForWorld.SetTarget(type, (DirectionArrowForWorld.ArrowDirType)dirType, target);
    }
}
