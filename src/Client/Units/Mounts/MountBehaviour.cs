using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units.Mounts;

/// <summary>Carries a rider. Sits on the model of a mount, below the rider's node.</summary>
public class MountBehaviour : Component
{
    /// <summary>The rider sits by then, whether his animation has told so or not.</summary>
    private const float GettingOn = 1.5f;

    /// <summary>A role on foot runs so fast; a mount that is not faster runs at its usual pace with it.</summary>
    private const float UsualSpeed = 8;

    private readonly List<Node> _effects = [];
    private Animator? _animator;
    private Node? _seat;
    private MountSkinClientTpl? _skin;
    private string _timer = "";

    /// <summary>Counts how often its effects were ended: one that comes afterwards isn't wanted.</summary>
    private int _endings;

    /// <summary>The rider sits: his model follows the mount's back.</summary>
    public bool bSyncRidePos;

    /// <summary>The rider.</summary>
    protected CGameObject? cObj { get; set; }

    private bool IsPlayers => cObj is CRoleObject;

    /// <summary>Gives a command to the mount's animation.</summary>
    /// <param name="val">For a switch: 0 or 1.</param>
    public virtual void PlayAnim(int animHash, ParameterKind type, int val)
    {
        if (_animator == null || !_animator.IsInitialized)
            return;
        if (type == ParameterKind.Bool)
            _animator.SetBool(animHash, val != 0);
        else
            _animator.SetTrigger(animHash);
    }

    /// <summary>Puts the rider's model on the mount's back.</summary>
    public virtual void UpdateRoleRidePoint()
    {
        if (bSyncRidePos && _seat != null && cObj?.mFBX.OrNull() is { } rider)
            rider.Position = _seat.Position;
    }

    /// <summary>Begins to get on.</summary>
    /// <param name="immediately">He sits already when he comes into view.</param>
    public virtual void UpMountStart(CGameObject? cObj, bool immediately)
    {
        if (cObj is null || cObj.mReadyRide)
            return;
        (this.cObj, bSyncRidePos) = (cObj, immediately);
        Dress(cObj.mstrAssembleMountSkin);
        _seat = Node.FindRecursively("RidePoint");
        if (_seat == null)
            LogSystem.LogError("Ride Point Not Found,无法同步人物骑座骑正确姿势");

        if (immediately)
        {
            Fade().AddOverlayEffect(IsPlayers);
            UpMountEnd(cObj);
        }
        else
        {
            cObj.mReadyRide = true;
            _timer = "UpMountTimer" + cObj.Name;
            TimerManager.AddDelayTimer(_timer, GettingOn, _ =>
            {
                if (cObj.mReadyRide)
                    SyncRidePosForRoleModle(cObj);
            });
            PlayAnim(ActionName.AC_MOUNT_FADE_IN, ParameterKind.Trigger, 0);
            Fade().StartAlphaTween(SetAlpha.FadeType.FadeIn, FindSkins(), IsPlayers, null);
        }
        PlayMountEffect();
    }

    /// <summary>The rider sits.</summary>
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

    /// <summary>The rider's leap onto the mount is over.</summary>
    public virtual void SyncRidePosForRoleModle(CGameObject? cObj)
    {
        UpMountEnd(cObj);
        if (cObj is CRoleObject { linkNPC: not null } role && role.mPlayerMainPanel != null)
            PlayerMainPanel.Get<EscortButtons>()?.SetBtnStateForEscort(true);
    }

    /// <summary>Gets off. The mount dissolves, or is gone at once, and returns to its pool.</summary>
    public virtual void DownMount(CGameObject? mCObj, bool immediately)
    {
        if (_animator != null)
            _animator.Speed = 1;
        PlayAnim(ActionName.AC_MOUNT_FADE_OUT, ParameterKind.Trigger, 0);
        DownMount4UI();
        Release(mCObj);
        if (immediately)
        {
            Fade().AddOverlayEffect(needOverlay: false);
            GiveBack();
            return;
        }
        Node.SetParent(null);
        Fade().StartAlphaTween(SetAlpha.FadeType.FadeOut, FindSkins(), needOverlay: false, GiveBack);
    }

    /// <summary>Shows what the player's main window offers to a rider.</summary>
    public virtual void ShowRightBottomPanel(CGameObject? cObj, bool bShow, bool bRide)
    {
        if (cObj is not CRoleObject)
            return;
        PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(bShow);
        PlayerMainPanel.Get<RideButtons>()?.ShowRideBtnState(bRide);
    }

    /// <summary>Mounts raise no dust of their own.</summary>
    public virtual void RunEffect(CGameObject? cObj, int state) { }

    /// <summary>Lets the mount run as fast as its rider goes.</summary>
    public void CalculateMountAnimatorSpeed()
    {
        if (_animator == null || cObj?.mDataObject?.QueryPropString("ActivatedRide", out string id) != true
            || ModelLoader.FindSkin(id) is not { } skin)
            return;
        float speed = cObj.mfMoveSpeed / ((skin.speedAdd / 100f + 1) * UsualSpeed);
        _animator.SetFloat(ActionName.RunSpeed, speed > 0 ? speed : 1);
    }

    public void PlayMountEffect()
    {
        DownMount4UI();
        int endings = _endings;
        int layer = IsPlayers ? GameLayer.Layer_Player : GameLayer.Layer_Effect;
        foreach (string effect in _skin?.Effects.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [])
            EffectControl.PlayPosEffect(effect, Vector3.Zero, layer, Keep, Node, destroyTime: -1);

        void Keep(Node effect)
        {
            if (endings == _endings)
                _effects.Add(effect);
            else
                EffectControl.DestroyEffect(effect);
        }
    }

    /// <summary>Shows the mount in a window, without a rider.</summary>
    public void UpMount4UI(string skinId)
    {
        Dress(skinId);
        cObj = ObjectManager.mRole;
        bSyncRidePos = false;
        Node.SetLayerRecursively(GameLayer.Layer_Player);
        PlayMountEffect();
    }

    public void DownMount4UI()
    {
        _endings++;
        _effects.ForEach(EffectControl.DestroyEffect);
        _effects.Clear();
    }

    /// <summary>The mount's animation has come to where the rider leaps on.</summary>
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

    public void OnPlaySound(ClipEvent news) => cObj?.frameEvt.OrNull()?.OnPlaySound(news);

    protected override void OnCreated() => _animator = Node.GetComponentBelow<Animator>(includeInactive: true);

    /// <summary>After the animations, which move the mount's back.</summary>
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

    /// <summary>Out of sight nobody sees him get on: he sits when he comes back.</summary>
    protected override void OnDisabled()
    {
        EndTimer();
        if (_seat != null && cObj is { mReadyRide: true })
            UpMountEnd(cObj);
    }

    private void Dress(string skinId) => _skin = ModelLoader.FindSkin(skinId);

    private SetAlpha Fade() => Node.GetComponent<SetAlpha>() ?? Node.AddComponent<SetAlpha>();

    private Renderer[] FindSkins()
    {
        var skins = new List<SkinnedMeshRenderer>();
        Node.GetComponentsBelow(skins, includeInactive: true);
        return [.. skins];
    }

    private void Release(CGameObject? rider)
    {
        EndTimer();
        (cObj, bSyncRidePos) = (null, false);
        // Soon somebody else rides it.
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

    /// <summary>The rider's next mount uses the same key, while this one still fades.</summary>
    private void EndTimer()
    {
        TimerManager.Destroy(_timer);
        _timer = "";
    }

    private void GiveBack()
    {
        if (IsDestroyed)
            return;
        AnimatorProxy.Rewind(Node);
        ModelLoader.GiveBack(Node);
    }
}
