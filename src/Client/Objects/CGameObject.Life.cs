using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>How an object comes into the scene, is shown and hidden, and leaves.</summary>
public partial class CGameObject
{
    private const float BodyRadius = 0.5f;

    /// <summary>Nearer destinations aren't worth a step.</summary>
    private const float NearDestination = 0.5f;

    private const float TurnOfRole = 0.35f;
    private const float TurnOfOthers = 0.1f;
    private const string DeathState = "Die";

    /// <summary>It has been removed while it fell: gives its body back.</summary>
    private Action? _afterFall;

    /// <summary>Called by the registry once the object knows what the server tells of it. Without a scene it gets no body.</summary>
    public virtual void on_add_object()
    {
        if (GameScene.mainScene is not { } scene || mDataObject is not { } data)
            return;
        mDestPos = PositionOf(data);
        orient = data.GetOrient();
        MakeBody(scene);
        RegistPropsChange();
        Join(mDynamicUnit!);
    }

    /// <summary>The player's role is there: once for each role, whoever of both came first.</summary>
    internal virtual void MeetRole(CRoleObject role) { }

    /// <summary>The scene has shown or hidden its body.</summary>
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

    /// <summary>The node of its body came or goes.</summary>
    public virtual void CreateState(bool flag) { }

    /// <summary>Lets go of all it has and gives its body back to the scene.</summary>
    /// <param name="bImmediatelyDelete">Doesn't wait until it has died in view.</param>
    public virtual void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        ClearSoulEffect();
        RemoveName();
        PartFromLinks();
        _linkTargetID = "";
        GetOffAll();
        mbCanAssemble = false;
        RemoveGVG_SkillEffectObject();
        if (mDynamicUnit is { scene: { } scene } unit)
        {
            GiveBack(unit, scene, bImmediatelyDelete);
            return;
        }
        LogSystem.LogWarning("OnRemoveObjectBefore Error", mDynamicUnit != null, GameSceneManager.scene != null,
            mstrIdent, " ", mConfig, " ", this);
        OnDestroyIns();
    }

    /// <summary>Called after all objects were removed together.</summary>
    public virtual void OnRemoveObject() { }

    /// <summary>Tells the scene how dear the body's model is.</summary>
    public void SetDynamicUnitType(GameObjectUnit unit)
    {
        if (unit is DynamicUnit body)
            body.dynamicUnitType = KindOfBody;
    }

    private DynamicUnitType KindOfBody => this switch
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

    private void Join(DynamicUnit unit)
    {
        SetDynamicUnitType(unit);
        unit.lerpRotation = this is CRoleObject ? TurnOfRole : TurnOfOthers;
        unit.createInsListener = OnCreateIns;
        unit.destroyInsListener = OnDestroyIns;
        unit.activeListener = OnActive;
        unit.createFbxListene = OnCreateFBX;
        unit.destroyFbxListene = OnDestroyFBX;
        unit.RotaionY(orient, false);
        InitYMoveControl();

        var destination = DestinationOf(mDataObject!);
        if (MathUtils.Distance2DLessEqual(mDestPos, destination, NearDestination))
            return;
        mDestPos = destination;
        unit.Move(destination, SpeedOf(mDataObject!), bPlayMove: true, bRot: true);
    }

    /// <summary>The scene has made the node of its body.</summary>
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
                LieDead();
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

    private void GiveBack(DynamicUnit unit, GameScene scene, bool atOnce)
    {
        var death = atOnce || !unit.visible || !IsDying ? null : mAnimator?.GetBehaviour<DeadBehaviour>();
        if (death == null)
        {
            scene.RemoveDynamicUnit(unit, cache: true, immediately: atOnce);
            return;
        }

        // Who dies in view is seen to fall, and ordinary creatures fade away after that.
        mstrCurActionName = 0;
        death.callAction = EndFall;
        _afterFall = () =>
        {
            death.callAction = null;
            if (this is CNpcObject { FadesAfterDeath: true } npc)
                npc.TweenAlpha(SetAlpha.FadeType.FadeOut, Leave);
            else
                Leave();
        };
        if (!IsPlayingAnimState(DeathState))
            DoAction(ActionName.AC_DIE, 1);
        else if (death.bStopCheck)
            EndFall();

        void Leave() => scene.RemoveDynamicUnit(unit, cache: true, immediately: false);
    }

    /// <summary>It lies, or nobody sees it fall any more.</summary>
    private void EndFall()
    {
        var after = _afterFall;
        _afterFall = null;
        after?.Invoke();
    }

    private bool IsDying => IsPlayingAnimState(DeathState) || mstrCurActionName == ActionName.AC_DIE;

    /// <summary>The body ends: nothing may call the object any more, since the scene uses bodies again.</summary>
    private void OnDestroyIns()
    {
        if (mDynamicUnit is { } unit)
        {
            unit.activeListener = null;
            unit.createInsListener = unit.destroyInsListener = unit.createFbxListene = unit.destroyFbxListene = null;
            unit.moveListener = null;
        }

        // Who has left and come back at once has a new plate under the same identity.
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
