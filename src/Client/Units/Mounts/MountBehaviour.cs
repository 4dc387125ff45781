using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units.Mounts;

/// <summary>Seats a rider on a mount. A component of the mount's model.</summary>
public class MountBehaviour : Component
{
    /// <summary>The rider sits after this time, even without an event from the mounting animation.</summary>
    private const float MountSeconds = 1.5f;

    /// <summary>The speed of a role on foot, and of a mount without a speed bonus.</summary>
    private const float RunSpeedOnFoot = 8;

    private readonly List<Node> _effects = [];
    private Animator? _animator;
    private Node? _seat;
    private MountSkinClientTpl? _skin;
    private string _timer = "";

    /// <summary>The number of times that its effects were removed. Effects that were requested before are dropped.</summary>
    private int _effectVersion;

    /// <summary>Whether the rider's model follows the mount's back.</summary>
    public bool bSyncRidePos;

    /// <summary>The rider.</summary>
    protected CGameObject? cObj { get; set; }

    private bool IsOfPlayersRole => cObj is CRoleObject;

    /// <summary>Sets a parameter of the mount's animator.</summary>
    /// <param name="val">For a bool: 0 or 1.</param>
    public virtual void PlayAnim(int animHash, ParameterKind type, int val)
    {
        if (_animator == null || !_animator.IsInitialized)
            return;
        if (type == ParameterKind.Bool)
            _animator.SetBool(animHash, val != 0);
        else
            _animator.SetTrigger(animHash);
    }

    /// <summary>Moves the rider's model to the mount's back.</summary>
    public virtual void UpdateRoleRidePoint()
    {
        if (bSyncRidePos && _seat != null && cObj?.mFBX.OrNull() is { } rider)
            rider.Position = _seat.Position;
    }

    /// <param name="immediately">Whether the rider already sits, as when the rider comes into view.</param>
    public virtual void UpMountStart(CGameObject? cObj, bool immediately)
    {
        if (cObj is null || cObj.mReadyRide)
            return;
        (this.cObj, bSyncRidePos) = (cObj, immediately);
        SetSkin(cObj.mstrAssembleMountSkin);
        _seat = Node.FindRecursively("RidePoint");
        if (_seat == null)
            LogSystem.LogError("Ride Point Not Found,无法同步人物骑座骑正确姿势");

        if (immediately)
        {
            Fade().AddOverlayEffect(IsOfPlayersRole);
            UpMountEnd(cObj);
        }
        else
        {
            cObj.mReadyRide = true;
            _timer = "UpMountTimer" + cObj.Name;
            TimerManager.AddDelayTimer(_timer, MountSeconds, _ =>
            {
                if (cObj.mReadyRide)
                    SyncRidePosForRoleModle(cObj);
            });
            PlayAnim(ActionName.AC_MOUNT_FADE_IN, ParameterKind.Trigger, 0);
            Fade().StartAlphaTween(SetAlpha.FadeType.FadeIn, FindRenderers(), IsOfPlayersRole, null);
        }
        PlayMountEffect();
    }

    /// <summary>Ends mounting: the rider sits.</summary>
    public virtual void UpMountEnd(CGameObject? cObj)
    {
        if (cObj is null)
            return;
        bSyncRidePos = true;
        cObj.mReadyRide = false;
        cObj.rideT = RideState.Rided;
        cObj.ResetHeadPoint(true);
        if (cObj.mDynamicUnit is { } unit)
            unit.isRideMount = true;
        if (cObj is CRoleObject)
            PlayerMainPanel.Get<RideButtons>()?.ShowRideBtnState(true);
        UpdateRoleRidePoint();
        CalculateMountAnimatorSpeed();
        PlayAnim(ActionName.AC_MOUNT_RUN, ParameterKind.Bool, cObj.mDynamicUnit is { moving: true } ? 1 : 0);
    }

    /// <summary>Ends mounting. A role with a cart gets the cart's buttons.</summary>
    public virtual void SyncRidePosForRoleModle(CGameObject? cObj)
    {
        UpMountEnd(cObj);
        if (cObj is CRoleObject { linkNPC: not null } role && role.mPlayerMainPanel != null)
            PlayerMainPanel.Get<EscortButtons>()?.SetBtnStateForEscort(true);
    }

    /// <summary>Dismounts. The mount dissolves, or disappears at once, and returns to its pool.</summary>
    public virtual void DownMount(CGameObject? mCObj, bool immediately)
    {
        if (_animator != null)
            _animator.Speed = 1;
        PlayAnim(ActionName.AC_MOUNT_FADE_OUT, ParameterKind.Trigger, 0);
        DownMount4UI();
        ReleaseRider(mCObj);
        if (immediately)
        {
            Fade().AddOverlayEffect(needOverlay: false);
            ReturnToPool();
            return;
        }
        Node.SetParent(null);
        Fade().StartAlphaTween(SetAlpha.FadeType.FadeOut, FindRenderers(), needOverlay: false, ReturnToPool);
    }

    /// <summary>Updates the skill buttons and the ride button of the main window.</summary>
    public virtual void ShowRightBottomPanel(CGameObject? cObj, bool bShow, bool bRide)
    {
        if (cObj is not CRoleObject)
            return;
        PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(bShow);
        PlayerMainPanel.Get<RideButtons>()?.ShowRideBtnState(bRide);
    }

    /// <summary>Does nothing: the rider's model has the dust effect.</summary>
    public virtual void RunEffect(CGameObject? cObj, int state) { }

    /// <summary>Matches the mount's animation to the rider's speed.</summary>
    public void CalculateMountAnimatorSpeed()
    {
        if (_animator == null || cObj?.mDataObject?.QueryPropString("ActivatedRide", out string id) != true
            || ModelLoader.FindSkin(id) is not { } skin)
            return;
        float speed = cObj.mfMoveSpeed / ((skin.speedAdd / 100f + 1) * RunSpeedOnFoot);
        _animator.SetFloat(ActionName.RunSpeed, speed > 0 ? speed : 1);
    }

    public void PlayMountEffect()
    {
        DownMount4UI();
        int version = _effectVersion;
        int layer = IsOfPlayersRole ? GameLayer.Layer_Player : GameLayer.Layer_Effect;
        foreach (string effect in _skin?.Effects.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [])
            EffectControl.PlayPosEffect(effect, Vector3.Zero, layer, AddEffect, Node, destroyTime: -1);

        void AddEffect(Node effect)
        {
            if (version == _effectVersion)
                _effects.Add(effect);
            else
                EffectControl.DestroyEffect(effect);
        }
    }

    /// <summary>Prepares the mount for a window.</summary>
    public void UpMount4UI(string skinId)
    {
        SetSkin(skinId);
        cObj = ObjectManager.mRole;
        bSyncRidePos = false;
        Node.SetLayerRecursively(GameLayer.Layer_Player);
        PlayMountEffect();
    }

    public void DownMount4UI()
    {
        _effectVersion++;
        _effects.ForEach(EffectControl.DestroyEffect);
        _effects.Clear();
    }

    /// <summary>Called by the mount's animation at the moment when the rider leaps on.</summary>
    public void OnRide()
    {
        if (cObj is null)
            return;
        if (!cObj.mReadyRide)
        {
            cObj.rideT = RideState.Normal;
            cObj.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
            return;
        }

        cObj.rideT = RideState.Riding;
        int leap = _skin?.actionID switch
        {
            1 => ActionName.AC_ReadyRide1,
            2 => ActionName.AC_ReadyRide2,
            3 => ActionName.AC_ReadyRide,
            _ => 0,
        };
        if (leap != 0)
            cObj.DoAction(leap, speed: 1);
        cObj.AnimatorStateChange((int)IdleType.RideIdle, (int)RunType.RideRun);
    }

    public void OnPlaySound(ClipEvent clipEvent) => cObj?.frameEvt.OrNull()?.OnPlaySound(clipEvent);

    protected override void OnCreated() => _animator = Node.GetComponentBelow<Animator>(includeInactive: true);

    /// <summary>After the animations, since these move the mount's back.</summary>
    protected override void OnLateFrame()
    {
        UpdateRoleRidePoint();
        if (!bSyncRidePos || cObj?.mDynamicUnit is not { underwater: true })
            return;
        if (cObj is CRoleObject role)
            role.Get<Features.Mounts>().DownMount(immediately: true, bForce: true);
        else
            cObj.DownMountForPlayer(immediately: true);
    }

    /// <summary>When hidden, skips the rest of the mounting animation.</summary>
    protected override void OnDisabled()
    {
        EndTimer();
        if (_seat != null && cObj is { mReadyRide: true })
            UpMountEnd(cObj);
    }

    private void SetSkin(string skinId) => _skin = ModelLoader.FindSkin(skinId);

    private SetAlpha Fade() => Node.GetComponent<SetAlpha>() ?? Node.AddComponent<SetAlpha>();

    private Renderer[] FindRenderers()
    {
        var renderers = new List<SkinnedMeshRenderer>();
        Node.GetComponentsBelow(renderers, includeInactive: true);
        return [.. renderers];
    }

    private void ReleaseRider(CGameObject? rider)
    {
        EndTimer();
        (cObj, bSyncRidePos) = (null, false);
        // The pool will give the mount to another rider.
        if (rider != null && rider.mMount == Node)
            rider.mMount = null;
        if (rider?.mDynamicUnit is not { } unit)
            return;
        rider.rideT = RideState.Normal;
        rider.mReadyRide = false;
        rider.mstrAssembleMountSkin = "";
        unit.isRideMount = false;
        unit.UpdateRotationX(immediately: true);
        if (rider.mFBX.OrNull() is { } model)
            (model.LocalPosition, model.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        rider.ResetHeadPoint(false);
        if (rider is CRoleObject)
            PlayerMainPanel.Get<RideButtons>()?.ShowRideBtnState(false);
    }

    /// <summary>Must run before the rider's next mount starts its timer, because that has the same key.</summary>
    private void EndTimer()
    {
        TimerManager.Destroy(_timer);
        _timer = "";
    }

    private void ReturnToPool()
    {
        if (IsDestroyed)
            return;
        AnimatorProxy.Rewind(Node);
        ModelLoader.GiveBack(Node);
    }
}
