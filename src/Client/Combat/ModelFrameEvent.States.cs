/*
 * Links the animator's idle, running and gathering states to the unit. InitAnimState hands
 * callbacks to these states: the player's role gets the full set, other models only one for
 * entering idle. From then on the animator drives the code. Entering a state clears up after the
 * last skill, and the updates choose the step effect and try to return to the normal pose. The
 * step effects arrive through loading callbacks and stay in _runEffects until ShowStepEffect
 * starts one.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Combat;

// The idle and running states of a model, and the effects of its steps on the ground and in water.
public sealed partial class ModelFrameEvent
{
    /// <summary>
    /// The part of a loop after which the pose may change. At a state time of 3.95 the loop is at
    /// 0.95 and the change is allowed. At 3.5 it is at 0.5 and has to wait.
    /// </summary>
    private const float LoopEndProgress = 0.9f;
    /// <summary>
    /// This and the next two numbers are indexes into s_runEffectNames and _runEffects, so they
    /// must follow the order of the names.
    /// </summary>
    private const int Dust = 0;
    private const int StillInWater = 1;
    private const int Swimming = 2;

    private static readonly string[] s_runEffectNames = ["EPublic_Dust01", "EPublic_Water01", "EPublic_Swimming"];

    /// <summary>A mount's steps are below its rider.</summary>
    private static readonly System.Numerics.Vector3 s_effectPosOnMount = new(0, -3.3f, 0);

    private readonly List<AttackBehaviour> _attackStates = [];
    /// <summary>
    /// A slot is null until its effect has loaded, and stays null if loading fails.
    /// </summary>
    private readonly StepEffect?[] _runEffects = new StepEffect?[s_runEffectNames.Length];
    private bool _hasRequestedRunEffects;
    private Node? _gatherEffect;

    /// <summary>
    /// Keeps the particle systems beside their node, so that they needn't be searched for at each
    /// update.
    /// </summary>
    private sealed record StepEffect(Node Node, List<ParticleSystem> Parts);

    /// <summary>Connects the animator's states to this component. Idle and mounting states also call this by its name.</summary>
    public void InitAnimState()
    {
        if (FindAnimator() is not { } animator)
            return;
        // The list is reused when the states are connected again, so entries of an earlier
        // animator must go.
        _attackStates.Clear();
        animator.GetBehaviours(_attackStates);
        var idleStates = new List<IdleBehaviour>();
        animator.GetBehaviours(idleStates);
        foreach (var idleState in idleStates)
        {
            idleState.OnAnimatorIdleEnter = _isOwnRole ? OnIdleStart : OnOtherIdleStart;
            // Other models get null here, so they never return to the normal pose or show step
            // effects through this state.
            idleState.OnAnimatorIdleUpdate = _isOwnRole ? OnIdle : null;
        }

        var runStates = new List<RunBehaviour>();
        animator.GetBehaviours(runStates);
        foreach (var runState in runStates)
        {
            runState.bMyRole = _isOwnRole;
            runState.animatorEnter = _isOwnRole ? OnRunStart : null;
            runState.animatorUpdate = _isOwnRole ? OnRunning : null;
            runState.animatorExit = _isOwnRole ? OnRunEnd : null;
        }

        if (!_isOwnRole)
        {
            // The attacks of others don't follow a speed curve.
            _attackStates.ForEach(static attackState => attackState.ac = null);
            return;
        }

        if (animator.GetBehaviour<CollectionBehaviour>() is { } gatherState)
            (gatherState.Enter, gatherState.Exit) = (OnGatherStart, OnGatherEnd);
        LoadRunEffects();
    }

    /// <summary>Returns to the normal pose once the fight is over. In the fitting room, the model keeps its weapons in its hands.</summary>
    public void RebackToIdleState()
    {
        if (_owner is not { } owner || FindAnimator() is not { } animator || animator.IsBlending(0) || animator.IsBlending(1))
            return;
        // Either battle pose is enough to go on. The idle and running updates repeat this call, so
        // a refused change is tried again until the fight state is 0 and the loop is near its end.
        if ((owner.idleT != IdleType.BattleIdle && owner.runT != RunType.BattleRun) || animator.GetState().Time % 1 <= LoopEndProgress
            || owner.IntOf(ObjPropDefine.PropFightState, 0) != 0 || owner.inFashionEditMode)
            return;
        owner.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        owner.DoAction(ActionName.AC_Put, 1);
    }

    public void OnAttackDown() => _owner?.mDynamicUnit?.yMoveControl?.SetYMoveStage(Movement.Leaps.YMoveStage.AttackDown);

    /// <summary>Ends mounting.</summary>
    public void OnRoleRideEnd() => _owner?.mMountBehaviour.OrNull()?.SyncRidePosForRoleModle(_owner);

    private void OnIdleStart()
    {
        if (_owner is CRoleObject role)
        {
            role.bFloat = role.bHitRecover = false;
            role.OnPropFightStateChange();
            KeepDeathPose();
            SyncRidePosition();
        }

        // Comes after the flags are cleared, because EndCombo can cast the next attack at once.
        EndCombo();
        ShowStepEffect(IsInWater ? StillInWater : null);
    }

    private void OnIdle()
    {
        RebackToIdleState();
        ShowStepEffect(IsInWater ? StillInWater : null);
    }

    private void OnOtherIdleStart()
    {
        if (_owner is not { } owner)
            return;
        // IsPlaySkill is cleared before the pending hits are shown. From then on
        // PushHitSkillRangeInfo shows new hits directly, instead of queuing them for events that
        // won't come.
        owner.IsPlaySkill = owner.bHitRecover = owner.bFloat = false;
        ShowPendingHits();
        SyncRidePosition();
    }

    private void OnRunStart()
    {
        EndCombo();
        Instance.Get<BufferDataView>()!.SetMoveEffectState(true);
        // Shows the effect on entering, without waiting for the first update.
        OnRunning();
    }

    private void OnRunning()
    {
        ShowStepEffect(IsInWater ? Swimming : Dust);
        RebackToIdleState();
    }

    private void OnRunEnd()
    {
        ShowStepEffect(null);
        Instance.Get<BufferDataView>()!.SetMoveEffectState(false);
    }

    private void OnGatherStart() => EffectControl.PlayEffect("EModel_TaskItem01", _owner, -1, 1, 0, effect =>
    {
        // Removes the effect of an earlier gathering before the field is overwritten, since its
        // node could not be found again afterwards.
        OnGatherEnd();
        _gatherEffect = effect;
    });

    private void OnGatherEnd()
    {
        EffectControl.DestroyEffect(_gatherEffect);
        _gatherEffect = null;
    }

    /// <summary>The idle state replaces the death animation, so a dead role must play it again.</summary>
    private void KeepDeathPose()
    {
        if (_owner is { Dead: true })
            FindAnimator()?.CrossFade(ActionName.AC_DIE, 0, 0, DeathPoseProgress);
    }

    private void SyncRidePosition()
    {
        // The pattern rules out a missing mount, and the comparison with null one that has been
        // destroyed. A mount that already has bSyncRidePos set is left alone.
        if (_owner is { mMountBehaviour: { } mount } rider && (rider.idleT == IdleType.RideIdle || rider.runT == RunType.RideRun)
            && mount != null && !mount.bSyncRidePos)
            OnRoleRideEnd();
    }

    /// <summary>
    /// Reads the player's role, not _owner, so it suits only callbacks that the player's role gets.
    /// Without a role or unit it is false.
    /// </summary>
    private static bool IsInWater => ObjectManager.mRole?.mDynamicUnit?.underwater == true;

    /// <summary>Shows one of the step effects, or none.</summary>
    private void ShowStepEffect(int? shownIndex)
    {
        // Stops the other effects and starts the chosen one. For Swimming, slots 0 and 1 stop and
        // slot 2 plays. Null differs from every index, so it stops them all.
        for (int i = 0; i < _runEffects.Length; i++)
        {
            if (_runEffects[i] is not { } effect || effect.Node == null)
                continue;
            if (i != shownIndex)
                effect.Parts.ForEach(static part => part.Stop());
            // This runs at each update, so an effect that is still playing must not be started
            // again.
            if (i != shownIndex || effect.Parts.Exists(static part => part.IsPlaying))
                continue;

            // Set at each start, because the player may have mounted or dismounted since the last
            // one.
            effect.Node.LocalPosition = i == Dust && ObjectManager.mRole?.isOnMount == true ? s_effectPosOnMount : default;
            effect.Parts.ForEach(static part => part.Play());
        }
    }

    private void LoadRunEffects()
    {
        if (_hasRequestedRunEffects)
            return;
        // Set before loading begins, so that another InitAnimState doesn't request the effects a
        // second time.
        _hasRequestedRunEffects = true;
        for (int i = 0; i < _runEffects.Length; i++)
        {
            // The callback needs its own copy. It may run after the loop, when i is already 3 and
            // outside the array.
            int slot = i;
            EffectControl.LoadEffectAsset(s_runEffectNames[i], args => AttachRunEffect(slot, args[0] as Node), ignore: true);
        }
    }

    private void AttachRunEffect(int slot, Node? effect)
    {
        if (effect == null)
            return;
        // Loading can finish after this component is destroyed. RemoveRunEffects may then have run
        // already, so the effect is destroyed here.
        if (IsDestroyed)
        {
            EffectControl.DestroyEffect(effect);
            return;
        }

        effect.SetParent(Node, keepWorldPlacement: false);
        effect.ResetLocal();
        var parts = new List<ParticleSystem>();
        effect.GetComponentsBelow(parts, includeInactive: true);
        foreach (var part in parts)
        {
            // Keeps the effect still until ShowStepEffect plays it, even if its node is activated
            // before.
            part.PlaysOnActivation = false;
            part.Stop();
        }

        _runEffects[slot] = new(effect, parts);
    }

    private void RemoveRunEffects()
    {
        foreach (var effect in _runEffects)
        {
            // Takes back the change made in AttachRunEffect before the node is given to
            // DestroyEffect.
            effect?.Parts.ForEach(static part => part.PlaysOnActivation = true);
            EffectControl.DestroyEffect(effect?.Node);
        }

        Array.Clear(_runEffects);
    }
}
