using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;

namespace Orrin.Client.Objects;

/// <summary>How it stands, runs, rides and acts.</summary>
public partial class CGameObject
{
    private const float AlmostOver = 0.95f;

    private static readonly HashSet<int> s_waysOntoMounts = [ActionName.AC_ReadyRide, ActionName.AC_ReadyRide1, ActionName.AC_ReadyRide2];

    private static readonly int s_sackRuns = Animator.Hash("Running");

    public RunType runT;
    public IdleType idleT;

    /// <summary>Whether it goes, as its animation was told last.</summary>
    public bool mMoveState = true;

    /// <summary>The last action it was told to play.</summary>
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

    /// <summary>The speed and way of running to which its legs were set last.</summary>
    private (float Speed, RunType Way) _pace;

    /// <summary>Null until it runs.</summary>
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

    /// <summary>Hears the events of its model's animations.</summary>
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

    /// <summary>Gets on its mount now.</summary>
    public bool mReadyRide { get; set; }

    /// <summary>What its present skill shows.</summary>
    public PlayEffectInfo? PlayEffectInfo
    {
        get => _playEffectInfo;
        set
        {
            _playEffectInfo = value;
            mSkillCurPlayTime = value == null ? 0 : World.Current.Clock.RealTime;
        }
    }

    /// <summary>A skill of it is on.</summary>
    public bool IsPlaySkill
    {
        get =>
            _bPlaySkill && _playEffectInfo is { PlayTime: > 0 } skill && World.Current.Clock.RealTime - mSkillCurPlayTime < skill.PlayTime;
        set => _bPlaySkill = value;
    }

    /// <summary>Looks for the animation anew in a model that was exchanged.</summary>
    public void ResetAnimatorRef()
    {
        _animator = null;
        _ap = null;
        _frameEvt = null;
        _pace = default;
    }

    /// <summary>Sets how it stands and runs, as far as riding, carrying and swimming allow; −1 keeps one.</summary>
    public virtual void AnimatorStateChange(int idleT, int runT)
    {
        if (mAnimator == null)
            return;
        var idle = idleT < 0 ? this.idleT : (IdleType)idleT;
        var run = runT < 0 ? this.runT : (RunType)runT;
        (this.idleT, this.runT) = _rideT == RideState.Normal ? AsItWalks(idle, run) : AsItRides();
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
            KeepPace();
        if (oriLinkNpc.IsNull())
            return;
        foreach (var carried in linkChilds)
            carried.SetMoving(flag);
    }

    /// <summary>Plays an action. The dead only die, and who gets on a mount only does that.</summary>
    public void DoAction(int animHash, float speed)
    {
        if (Dead && animHash != ActionName.AC_DIE)
            return;
        if (Dead && isOnMount)
            DownMountProcess(true);
        mstrCurActionName = animHash;
        if (!Dead && _rideT == RideState.Riding && !s_waysOntoMounts.Contains(animHash))
            return;
        if (ap is not { } animation)
            return;
        if (animation.GetAnimator() is { } animator)
            animator.Speed = speed;
        Trigger(animHash);
    }

    public bool IsPlayingAnimTag(string stateTag) => mAnimator?.GetState().Tag == stateTag;

    public bool IsPlayingAnimState(string stateName) => mAnimator?.GetState().Name == stateName;

    /// <summary>Calls the mount that the server has given it.</summary>
    public void LoadMount(bool immediately)
    {
        if (mDynamicUnit is { } unit)
            ModelLoader.AssembleMount(unit.ins, this, mDataObject, immediately);
    }

    /// <summary>The model of its mount is there: gets on.</summary>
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

        // A mount goes back to its pool by itself.
        mMountBehaviour.DownMount(this, immediately);
        (mMountBehaviour, mMount) = (null, null);
    }

    /// <summary>Calls back as soon as the animation of its present model runs.</summary>
    protected void WhenAnimated(Action<Animator> act)
    {
        if (mAnimator is { } running)
        {
            act(running);
            return;
        }
        var model = mFBX;
        _animator.OrNull()?.WhenInitialized(() =>
        {
            if (mFBX == model && mAnimator is { } started)
                act(started);
        });
    }

    protected void Trigger(int animHash) => ap?.PlayAnim(animHash, ParameterKind.Trigger, this);

    /// <summary>What carries it runs with it.</summary>
    protected void ShowCarriersMove()
    {
        mMountBehaviour.OrNull()?.PlayAnim(ActionName.AC_MOUNT_RUN, ParameterKind.Bool, mMoveState ? 1 : 0);
        mSackAnimtor.OrNull()?.SetBool(s_sackRuns, mMoveState);
    }

    /// <summary>It died before anybody looked.</summary>
    private void LieDead() => WhenAnimated(animator =>
    {
        if (Dead)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, AlmostOver);
    });

    /// <summary>Lets its legs move as fast as the ground passes. The role has its own rule for that.</summary>
    private void KeepPace()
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

    private (IdleType, RunType) AsItWalks(IdleType idle, RunType run) => this switch
    {
        { bKidnap: true } => (IdleType.CarryIdle, RunType.CarryRun),
        _ when isOnMount || isOnEscort => (idle, run),
        { mDynamicUnit.underwater: true } =>
            (IdleType.SwimIdle, run is RunType.FastRun or RunType.SwimFastRun ? RunType.SwimFastRun : RunType.SwimRun),
        { idleT: IdleType.SwimIdle or IdleType.CarryIdle } => (IdleType.NormalIdle, RunType.NormalRun),
        _ => (idle, run),
    };

    private (IdleType, RunType) AsItRides() => this switch
    {
        _ when _cart != null && IsEscortLeader() => (IdleType.SitLeader, RunType.SitRunLeader),
        _ when _cart != null && IsEscortMumber() => (IdleType.SitMumber, RunType.SitRunMumber),
        _ => (IdleType.RideIdle, RunType.RideRun),
    };
}
