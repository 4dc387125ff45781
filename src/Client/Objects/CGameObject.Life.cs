using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>How an object enters the scene, is shown and hidden, and leaves.</summary>
public partial class CGameObject
{
    private const float BodyRadius = 0.5f;

    /// <summary>An object that appears this near to its destination stands still.</summary>
    private const float MinMoveDistance = 0.5f;

    private const float RoleTurnSharePerStep = 0.35f;
    private const float OtherTurnSharePerStep = 0.1f;
    private const string DeathState = "Die";

    /// <summary>Removes the body, if the object was removed while it was dying.</summary>
    private Action? _afterFall;

    /// <summary>Called when the object has its properties. If no scene is loaded, it gets no body.</summary>
    public virtual void on_add_object()
    {
        if (GameScene.mainScene is not { } scene || mDataObject is not { } data)
            return;
        mDestPos = PositionOf(data);
        orient = data.GetOrient();
        MakeBody(scene);
        RegistPropsChange();
        SetUpUnit(mDynamicUnit!);
    }

    /// <summary>Called when both the player's role and this object are there.</summary>
    internal virtual void MeetRole(CRoleObject role) { }

    /// <summary>Updates the object when its body is shown or hidden.</summary>
    public virtual void OnActive(bool flag)
    {
        if (flag)
            Appear();
        else
            Disappear();
        if (mVisualTrans != null)
            mVisualTrans.LocalScale = Vector3.One * (flag ? scale / 100f : 1);
        CheckGVG_SkillEffect(flag);
    }

    /// <summary>Called when the node of the body has been made, and before it is removed.</summary>
    public virtual void CreateState(bool flag) { }

    /// <summary>Ends what the object does, and removes its body from the scene.</summary>
    /// <param name="bImmediatelyDelete">Doesn't wait until a dying object lies on the ground.</param>
    public virtual void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        ClearSoulEffect();
        RemoveName();
        DetachLinks();
        _linkTargetID = "";
        EndAllRides();
        mbCanAssemble = false;
        RemoveGVG_SkillEffectObject();
        if (mDynamicUnit is { scene: { } scene } unit)
        {
            ReturnUnit(unit, scene, bImmediatelyDelete);
            return;
        }
        LogSystem.LogWarning("OnRemoveObjectBefore Error", mDynamicUnit != null, GameSceneManager.scene != null,
            mstrIdent, " ", mConfig, " ", this);
        OnDestroyIns();
    }

    /// <summary>
    /// Called after the client itself has removed the object, such as at the end of a scene. A removal by the server doesn't call it.
    /// </summary>
    public virtual void OnRemoveObject() { }

    /// <summary>Sets the type by which the scene decides which units get a model.</summary>
    public void SetDynamicUnitType(GameObjectUnit unit)
    {
        if (unit is DynamicUnit dynamicUnit)
            dynamicUnit.dynamicUnitType = UnitType;
    }

    private DynamicUnitType UnitType => this switch
    {
        _ when CNpcObject.bObjIsPet(this) => DynamicUnitType.Partner,
        _ when CNpcObject.bBattleNpc(this) || CNpcObject.bCustomNpc(this) || CNpcObject.bPuppetNpc(this) => DynamicUnitType.LowPlayer,
        _ when CPlayerObject.IsEscortLeaderForRole(this) || CPlayerObject.IsEscortMemberForRole(this) => DynamicUnitType.Other,
        CPlayerObject or CRoleObject => DynamicUnitType.Player,
        _ => DynamicUnitType.Other,
    };

    private void MakeBody(GameScene scene)
    {
        mDynamicUnit = scene.CreateDynamicUnit(mDestPos, mstrRes, BodyRadius);
        miCreateID = mDynamicUnit.createID;
        SetDynamicUnitType(mDynamicUnit);
    }

    private void SetUpUnit(DynamicUnit unit)
    {
        SetDynamicUnitType(unit);
        unit.lerpRotation = this is CRoleObject ? RoleTurnSharePerStep : OtherTurnSharePerStep;
        unit.createInsListener = OnCreateIns;
        unit.destroyInsListener = OnDestroyIns;
        unit.activeListener = OnActive;
        unit.createFbxListene = OnCreateFBX;
        unit.destroyFbxListene = OnDestroyFBX;
        unit.RotaionY(orient, false);
        InitYMoveControl();

        var destination = DestinationOf(mDataObject!);
        if (MathUtils.Distance2DLessEqual(mDestPos, destination, MinMoveDistance))
            return;
        mDestPos = destination;
        unit.Move(destination, SpeedOf(mDataObject!), bPlayMove: true, bRot: true);
    }

    /// <summary>Called when the scene has made the node of the body.</summary>
    private void OnCreateIns()
    {
        if (mDynamicUnit?.ins.OrNull() is not { } node)
            return;
        mVisualTrans = node;
        ObjectManager.AddObject(node, this);
        CreateState(true);
        InitHeadPointObj();
        AddObjName();
    }

    private void Appear()
    {
        if (mFBX != null)
        {
            if (Dead)
                ShowDead();
            else if (mDynamicUnit != null)
                MoveState(mDynamicUnit.moving);
            SyncQinggongAnim();
        }
        SetBuffID();
    }

    private void Disappear()
    {
        DeleteModelEffect();
        EndFall();
    }

    private void ReturnUnit(DynamicUnit unit, GameScene scene, bool atOnce)
    {
        var death = atOnce || !unit.visible || !IsDying ? null : mAnimator?.GetBehaviour<DeadBehaviour>();
        if (death == null)
        {
            scene.RemoveDynamicUnit(unit, cache: true, immediately: atOnce);
            return;
        }

        // If the player can see the dying object, its death plays to the end. Most monsters then fade away.
        mstrCurActionName = 0;
        death.callAction = EndFall;
        _afterFall = () =>
        {
            death.callAction = null;
            if (this is CNpcObject { FadesAfterDeath: true } npc)
                npc.TweenAlpha(SetAlpha.FadeType.FadeOut, RemoveUnit);
            else
                RemoveUnit();
        };
        if (!IsPlayingAnimState(DeathState))
            DoAction(ActionName.AC_DIE, 1);
        else if (death.bStopCheck)
            EndFall();

        void RemoveUnit() => scene.RemoveDynamicUnit(unit, cache: true, immediately: false);
    }

    /// <summary>
    /// Called when a dying object lies on the ground or can't be seen any more. Removes its body if the object was removed.
    /// </summary>
    private void EndFall()
    {
        var after = _afterFall;
        _afterFall = null;
        after?.Invoke();
    }

    private bool IsDying => IsPlayingAnimState(DeathState) || mstrCurActionName == ActionName.AC_DIE;

    private void OnDestroyIns()
    {
        if (mDynamicUnit is { } unit)
        {
            unit.activeListener = null;
            unit.createInsListener = unit.destroyInsListener = unit.createFbxListene = unit.destroyFbxListene = null;
            unit.moveListener = null;
        }

        // If the object has left and come back at once, the new one has a name plate under the same id, which must stay.
        if (ObjectManager.FindObject(mstrIdent) is not { } known || known == this)
            mPlayerHeadPanel?.RemoveInfo(mstrIdent);
        ObjectManager.RemoveObject(mVisualTrans);
        EffectControl.DestroyObjectEffect(this);
        CreateState(false);
        OnDestroyFBX();
        ObjectManager.mRole?.RemoveCGameObj(this);
        mVisualTrans = null;
        (mDataObject, mDynamicUnit, PlayEffectInfo) = (null, null, null);
        _bPlaySkill = bHitRecover = _randomAssemble = false;
    }
}
