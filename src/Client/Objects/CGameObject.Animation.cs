using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;

namespace Orrin.Client.Objects;

/// <summary>The animations: standing, running, riding and actions.</summary>
public partial class CGameObject
{
    private const float DeathPoseProgress = 0.95f;

    private static readonly HashSet<int> s_mountActions = [ActionName.AC_ReadyRide, ActionName.AC_ReadyRide1, ActionName.AC_ReadyRide2];

    private static readonly int s_sackRunning = Animator.Hash("Running");

    public RunType runT;
    public IdleType idleT;

    /// <summary>Whether it walks; true at first.</summary>
    public bool mMoveState = true;

    /// <summary>The hash of its last action.</summary>
    public int mstrCurActionName;

    /// <summary>What carries it: a mount or an escort cart.</summary>
    public MountBehaviour? mMountBehaviour;

    private Animator? _animator;
    private AnimatorProxy? _ap;
    private ModelFrameEvent? _frameEvt;
    private RideState _rideT;
    private PlayEffectInfo? _playEffectInfo;
    protected double mSkillCurPlayTime;
    private bool _bPlaySkill;

    /// <summary>The speed and the type of running to which the run animation was matched last.</summary>
    private (float Speed, RunType Type) _pace;

    /// <summary>Null until it is initialized.</summary>
    [LiveResult]
    public Animator? mAnimator
    {
        get
        {
            if (_animator == null)
                _animator = mFBX.OrNull()?.GetComponentBelow<Animator>(includeInactive: true);
            return _animator.OrNull() is { IsInitialized: true } animator ? animator : null;
        }
        set => _animator = value;
    }

    /// <summary>Drives its animations.</summary>
    [LiveResult]
    public AnimatorProxy? ap
    {
        get
        {
            if (_ap == null)
                _ap = mFBX.OrNull()?.GetComponent<AnimatorProxy>();
            return _ap.OrNull();
        }
        set
        {
            if (value == null)
                ap.OrNull()?.Destroy();
            _ap = value;
        }
    }

    /// <summary>Handles the events of its model's animations.</summary>
    [LiveResult]
    public ModelFrameEvent? frameEvt
    {
        get
        {
            if (_frameEvt == null)
                _frameEvt = mFBX.OrNull()?.GetComponent<ModelFrameEvent>();
            return _frameEvt.OrNull();
        }
        set => _frameEvt = value;
    }

    public RideState rideT
    {
        get => _rideT;
        set
        {
            if (value == _rideT)
                return;
            _rideT = value;
            if (value == RideState.Riding)
                ap?.PlayAnim(ActionName.AC_MoveState, ParameterKind.Bool, false);
            else if (value == RideState.Rided)
                AnimatorStateChange((int)IdleType.RideIdle, (int)RunType.RideRun);
            else
                AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        }
    }

    public bool isOnMount => mDynamicUnit is { isRideMount: true } && mMountBehaviour != null;

    /// <summary>Whether it is mounting.</summary>
    public bool mReadyRide { get; set; }

    /// <summary>The effects of its last skill.</summary>
    public PlayEffectInfo? PlayEffectInfo
    {
        get => _playEffectInfo;
        set
        {
            _playEffectInfo = value;
            mSkillCurPlayTime = value == null ? 0 : World.Current.Clock.RealTime;
        }
    }

    /// <summary>Whether it is using a skill.</summary>
    public bool IsPlaySkill
    {
        get =>
            _bPlaySkill && _playEffectInfo is { PlayTime: > 0 } skill && World.Current.Clock.RealTime - mSkillCurPlayTime < skill.PlayTime;
        set => _bPlaySkill = value;
    }

    /// <summary>Forgets the animation components of a model that was replaced.</summary>
    public void ResetAnimatorRef()
    {
        _animator = null;
        _ap = null;
        _frameEvt = null;
        _pace = default;
    }

    /// <summary>Sets the idle and run animations. Riding, carrying and swimming can change the choice. −1 keeps the current one.</summary>
    public virtual void AnimatorStateChange(int idleT, int runT)
    {
        if (mAnimator == null)
            return;
        var idle = idleT < 0 ? this.idleT : (IdleType)idleT;
        var run = runT < 0 ? this.runT : (RunType)runT;
        (this.idleT, this.runT) = _rideT == RideState.Normal ? AnimationsOnFoot(idle, run) : RidingAnimations();
        ap?.PlayAnim(ActionName.AC_IdleT, ParameterKind.Int, (int)this.idleT, this);
        ap?.PlayAnim(ActionName.AC_RunT, ParameterKind.Int, (int)this.runT, this);
    }

    public virtual void MoveState(bool flag)
    {
        mMoveState = flag;
        if (Dead || IsPlaySkill && this is not CNpcObject)
            return;
        if (_rideT != RideState.Riding)
            SetMoving(flag);
        if (flag)
            MatchRunSpeed();
        if (oriLinkNpc.IsNull())
            return;
        foreach (var carried in linkChilds)
            carried.SetMoving(flag);
    }

    /// <summary>Plays an action. A dead object plays only its death. While leaping onto a mount, others ignore most actions.</summary>
    public void DoAction(int animHash, float speed)
    {
        if (Dead && animHash != ActionName.AC_DIE)
            return;
        if (Dead && isOnMount)
            DownMountProcess(true);
        mstrCurActionName = animHash;
        if (!Dead && _rideT == RideState.Riding && !s_mountActions.Contains(animHash))
            return;
        if (ap is not { } animation)
            return;
        if (animation.GetAnimator() is { } animator)
            animator.Speed = speed;
        Trigger(animHash);
    }

    public bool IsPlayingAnimTag(string stateTag) => mAnimator?.GetState().Tag == stateTag;

    public bool IsPlayingAnimState(string stateName) => mAnimator?.GetState().Name == stateName;

    /// <summary>Loads its mount. Without one, the object dismounts.</summary>
    public void LoadMount(bool immediately)
    {
        if (mDynamicUnit is { } unit)
            ModelLoader.AssembleMount(unit.ins, this, mDataObject, immediately);
    }

    /// <summary>Called when the model of its mount or cart is there. Starts mounting.</summary>
    public virtual void OnMount(bool immediately)
    {
        if (mMountBehaviour == null)
            mMountBehaviour = mMount.OrNull()?.GetComponentBelow<MountBehaviour>(includeInactive: true);
        mMountBehaviour.OrNull()?.UpMountStart(this, immediately);
    }

    public void DownMountProcess(bool immediately)
    {
        if (mMountBehaviour == null)
            return;

        // A mount returns itself to its pool.
        mMountBehaviour.DownMount(this, immediately);
        (mMountBehaviour, mMount) = (null, null);
    }

    /// <summary>Calls back as soon as the animator of its current model is initialized.</summary>
    protected void WhenAnimated(Action<Animator> action)
    {
        if (mAnimator is { } running)
        {
            action(running);
            return;
        }
        var model = mFBX;
        _animator.OrNull()?.WhenInitialized(() =>
        {
            if (mFBX == model && mAnimator is { } started)
                action(started);
        });
    }

    protected void Trigger(int animHash) => ap?.PlayAnim(animHash, ParameterKind.Trigger, this);

    /// <summary>Updates the animations of its mount and of the sack that it carries.</summary>
    protected void ShowCarriersMove()
    {
        mMountBehaviour.OrNull()?.PlayAnim(ActionName.AC_MOUNT_RUN, ParameterKind.Bool, mMoveState ? 1 : 0);
        mSackAnimtor.OrNull()?.SetBool(s_sackRunning, mMoveState);
    }

    /// <summary>Shows it lying dead, without the fall.</summary>
    private void ShowDead() => WhenAnimated(animator =>
    {
        if (Dead)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, DeathPoseProgress);
    });

    /// <summary>Sets the speed of the run animation. The player's role has its own code for this.</summary>
    private void MatchRunSpeed()
    {
        if (this is CRoleObject || mDynamicUnit is not { } unit || _pace == (unit.speed, runT) || mAnimator is not { } animator)
            return;
        _pace = (unit.speed, runT);
        if (runT == RunType.NormalRun)
            Gait.Match(animator, unit.speed * 100 / Math.Max(scale, 1));
        else
            animator.SetFloat(ActionName.RunSpeed, 1);
    }

    private void SetMoving(bool flag)
    {
        if (mAnimator is not { } animator || animator.GetBool(ActionName.AC_MoveState) == flag)
            return;
        if (ap is { } animation)
            animation.PlayAnim(ActionName.AC_MoveState, ParameterKind.Bool, flag);
        else
            animator.SetBool(ActionName.AC_MoveState, flag);
    }

    private (IdleType, RunType) AnimationsOnFoot(IdleType idle, RunType run) => this switch
    {
        { bKidnap: true } => (IdleType.CarryIdle, RunType.CarryRun),
        _ when isOnMount || isOnEscort => (idle, run),
        { mDynamicUnit.underwater: true } =>
            (IdleType.SwimIdle, run is RunType.FastRun or RunType.SwimFastRun ? RunType.SwimFastRun : RunType.SwimRun),
        { idleT: IdleType.SwimIdle or IdleType.CarryIdle } => (IdleType.NormalIdle, RunType.NormalRun),
        _ => (idle, run),
    };

    private (IdleType, RunType) RidingAnimations() => this switch
    {
        _ when _cart != null && IsEscortLeader() => (IdleType.SitLeader, RunType.SitRunLeader),
        _ when _cart != null && IsEscortMumber() => (IdleType.SitMumber, RunType.SitRunMumber),
        _ => (IdleType.RideIdle, RunType.RideRun),
    };
}
