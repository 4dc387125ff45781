using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Combat;

// How a body stops moving, and the effects of its steps: dust on the ground and rings on water.
public sealed partial class ModelFrameEvent
{
    private const float AtRest = 0.9f;
    private const int Dust = 0;
    private const int Wading = 1;
    private const int Swimming = 2;

    private static readonly string[] s_runEffects = ["EPublic_Dust01", "EPublic_Water01", "EPublic_Swimming"];

    /// <summary>A mount's steps are below its rider.</summary>
    private static readonly System.Numerics.Vector3 s_effectPosOnMount = new(0, -3.3f, 0);

    private readonly List<AttackBehaviour> _strikes = [];
    private readonly ParticleSystem?[] _runEffs = new ParticleSystem?[s_runEffects.Length];
    private bool _hasAskedForRunEffects;
    private Node? _effectObj;

    /// <summary>Asks the states of the animation to report back. States that aren't connected yet ask for this themselves.</summary>
    public void InitAnimState()
    {
        if (FindAnimator() is not { } animator)
            return;
        _strikes.Clear();
        animator.GetBehaviours(_strikes);
        var rests = new List<IdleBehaviour>();
        animator.GetBehaviours(rests);
        foreach (var rest in rests)
        {
            rest.OnAnimatorIdleEnter = _bMyRole ? OnRest : OnOthersRest;
            rest.OnAnimatorIdleUpdate = _bMyRole ? OnResting : null;
        }

        var runs = new List<RunBehaviour>();
        animator.GetBehaviours(runs);
        foreach (var run in runs)
        {
            run.bMyRole = _bMyRole;
            run.animatorEnter = _bMyRole ? OnRun : null;
            run.animatorUpdate = _bMyRole ? OnRunning : null;
            run.animatorExit = _bMyRole ? OnRunEnd : null;
        }

        if (!_bMyRole)
        {
            // Only the player's own blows move along curves.
            _strikes.ForEach(static strike => strike.ac = null);
            return;
        }

        if (animator.GetBehaviour<CollectionBehaviour>() is { } gathering)
            (gathering.Enter, gathering.Exit) = (OnGather, OnGatherEnd);
        LoadRunEffects();
    }

    /// <summary>
    /// Returns to the normal pose when the model has stopped and the fight is over. In the fitting room, the model keeps its weapons in its
    /// hands.
    /// </summary>
    public void RebackToIdleState()
    {
        if (_cObj is not { } owner || FindAnimator() is not { } animator || animator.IsBlending(0) || animator.IsBlending(1))
            return;
        if ((owner.idleT != IdleType.BattleIdle && owner.runT != RunType.BattleRun) || animator.GetState().Time % 1 <= AtRest
            || owner.IntOf(ObjPropDefine.PropFightState, 0) != 0 || owner.inFashionEditMode)
            return;
        owner.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        owner.DoAction(ActionName.AC_Put, 1);
    }

    public void OnAttackDown() => _cObj?.mDynamicUnit?.yMoveControl?.SetYMoveStage(Movement.Leaps.YMoveStage.AttackDown);

    /// <summary>Puts the rider into the saddle.</summary>
    public void OnRoleRideEnd() => _cObj?.mMountBehaviour.OrNull()?.SyncRidePosForRoleModle(_cObj);

    private void OnRest()
    {
        if (_cObj is CRoleObject role)
        {
            role.bFloat = role.bHitRecover = false;
            role.OnPropFightStateChange();
            StayDown();
            SitAgain();
        }

        EndChain();
        ShowSteps(IsInWater ? Wading : null);
    }

    private void OnResting()
    {
        RebackToIdleState();
        ShowSteps(IsInWater ? Wading : null);
    }

    private void OnOthersRest()
    {
        if (_cObj is not { } owner)
            return;
        owner.IsPlaySkill = owner.bHitRecover = owner.bFloat = false;
        ShowHeldHits();
        SitAgain();
    }

    private void OnRun()
    {
        EndChain();
        Instance.Get<BufferDataView>()!.SetMoveEffectState(true);
        OnRunning();
    }

    private void OnRunning()
    {
        ShowSteps(IsInWater ? Swimming : Dust);
        RebackToIdleState();
    }

    private void OnRunEnd()
    {
        ShowSteps(null);
        Instance.Get<BufferDataView>()!.SetMoveEffectState(false);
    }

    private void OnGather() => EffectControl.PlayEffect("EModel_TaskItem01", _cObj, -1, 1, 0, effect =>
    {
        OnGatherEnd();
        _effectObj = effect;
    });

    private void OnGatherEnd()
    {
        EffectControl.DestroyEffect(_effectObj);
        _effectObj = null;
    }

    /// <summary>When a body stops, its animation is reset. A dead one must be told again to stay on the ground.</summary>
    private void StayDown()
    {
        if (_cObj is { Dead: true })
            FindAnimator()?.CrossFade(ActionName.AC_DIE, 0, 0, AlmostOver);
    }

    private void SitAgain()
    {
        if (_cObj is { mMountBehaviour: { } mount } rider && (rider.idleT == IdleType.RideIdle || rider.runT == RunType.RideRun)
            && mount != null && !mount.bSyncRidePos)
            OnRoleRideEnd();
    }

    private static bool IsInWater => ObjectManager.mRole?.mDynamicUnit?.underwater == true;

    /// <summary>Shows one of the step effects, or none.</summary>
    private void ShowSteps(int? wanted)
    {
        for (int i = 0; i < _runEffs.Length; i++)
        {
            if (_runEffs[i].OrNull() is not { } effect)
                continue;
            if (i != wanted)
                effect.Stop();
            if (i != wanted || effect.IsPlaying)
                continue;

            effect.Node.LocalPosition = i == Dust && ObjectManager.mRole?.isOnMount == true ? s_effectPosOnMount : default;
            effect.Play();
        }
    }

    private void LoadRunEffects()
    {
        if (_hasAskedForRunEffects)
            return;
        _hasAskedForRunEffects = true;
        for (int i = 0; i < _runEffs.Length; i++)
        {
            int slot = i;
            EffectControl.LoadEffectAsset(s_runEffects[i], args => TakeRunEffect(slot, args[0] as Node), ignore: true);
        }
    }

    private void TakeRunEffect(int slot, Node? effect)
    {
        if (effect == null)
            return;
        if (IsDestroyed || effect.GetComponentBelow<ParticleSystem>() is not { } particles)
        {
            EffectControl.DestroyEffect(effect);
            return;
        }

        effect.SetParent(Node, keepWorldPlacement: false);
        effect.ResetLocal();
        particles.Stop();
        _runEffs[slot] = particles;
    }

    private void DropRunEffects()
    {
        foreach (var effect in _runEffs)
            if (effect != null)
                EffectControl.DestroyEffect(effect.Node);
        Array.Clear(_runEffs);
    }
}
