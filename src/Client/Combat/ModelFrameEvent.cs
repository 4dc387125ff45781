using System.Numerics;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

/// <summary>
/// Handles the events in a model's animations, which control its skills. Animations call the methods by name. This file has the caster, and
/// the start and end of skills. The other files have the combo of basic attacks, the hits, the states of the model, and effects and sounds.
/// </summary>
public sealed partial class ModelFrameEvent : Component
{
    /// <summary>The progress at which the death animation starts if the owner is dead already.</summary>
    private const float DeathPoseProgress = 0.95f;

    private readonly LastingCues _cues = new();

    /// <summary>Whether the role moves a step forward with its attacks and dodges.</summary>
    public bool bAttackMove;

    /// <summary>Whether the animation ignores events that stop it. Effects of warnings then last as long as their step says.</summary>
    public bool bIgnoreEvent;

    private Animator? _animator;
    private CGameObject? _owner;
    private CGameObject? _target;
    private Vector3 _destination;
    private SkillInfo? _skill;
    private FarSkillAttack? _fsa;

    /// <summary>Whether the model belongs to the player's role or is a ram.</summary>
    private bool _isOwnRole;

    public FarSkillAttack? FSA => _fsa;

    private bool HasUnit => _owner?.mDynamicUnit != null;

    /// <summary>Sets the object that uses this model.</summary>
    public void SetPlayObj(CGameObject? cObj)
    {
        _owner = cObj;
        if (cObj?.IntOf(ObjPropDefine.PropDead, 0) == 1 && FindAnimator() is { } animator)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, DeathPoseProgress);
    }

    /// <summary>Decides whether the model counts as that of the player's role.</summary>
    public void SetIdent(string ident)
    {
        bool wasMine = _isOwnRole;
        _isOwnRole = ident == ObjectManager.mRole?.mstrIdent || _owner is CRoleObject || CNpcObject.bBallisterNpc(_owner);
        if (wasMine != _isOwnRole && IsLive)
            InitAnimState();
    }

    /// <summary>Sets the object that uses this model, and forgets the last skill's destination.</summary>
    public void SetEffect(CGameObject? mcObj) => (_owner, _destination) = (mcObj, default);

    /// <summary>Called when a skill begins, before its animation.</summary>
    public void PlayEffectForObject(CGameObject caster, CGameObject? target, Vector3 destination, SkillInfo? skill)
    {
        if (skill == null)
            return;
        BreakCurrentSkill();
        (_owner, _target, _destination, _skill) = (caster, target, destination, skill);
        _lastHitIndexes[skill.ID] = _currentHitIndex = BeforeFirstHit;
        if (skill.Type == SkillT.NormalAttack)
            ResetAttack();
        else if (skill.Type == SkillT.Skill)
            ResetAttackTimes();
        if (skill.deliverMethod != DeliveryMethod.Projectile)
            return;
        if (_isOwnRole)
            SkillProjectile.hitIndex = BeforeFirstHit;
        if (_fsa == null)
            _fsa = Node.GetOrAddComponent<FarSkillAttack>();
    }

    /// <summary>Called when a skill ends. The player's role can move again, unless another skill has begun.</summary>
    public void OnSkillEnd(ClipEvent clipEvent)
    {
        if (!_isOwnRole || _owner == null || !HasUnit)
            return;
        var ended = GetEffectInfo(clipEvent);
        if (ended == null || _owner.PlayEffectInfo == null || ended == _owner.PlayEffectInfo)
            _owner.IsPlaySkill = false;
        _owner.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
    }

    /// <summary>Ends all lasting effects of the current skill.</summary>
    public void BreakCurrentSkill()
    {
        foreach (var attackState in _attackStates)
            attackState.StopEvaluateSpeed(false);
        if (FindAnimator() is { } animator)
            animator.Speed = 1;
        _cues.CloseAll();
        ShowPendingHits();
    }

    /// <summary>Forgets all objects and ends projectiles that are still flying.</summary>
    public void DestroyRefObj()
    {
        _cues.CloseAll();
        ShowStepEffect(null);
        _fsa.OrNull()?.EndAll();
        (_owner, _target, _skill) = (null, null, null);
        _pendingHits.Clear();
        ResetAttack();
    }

    protected override void OnFirstFrame() => InitAnimState();

    protected override void OnDestroyed()
    {
        DestroyRefObj();
        RemoveRunEffects();
    }

    /// <summary>The effect that the event names or, without a name, the current one.</summary>
    private PlayEffectInfo? GetEffectInfo(ClipEvent clipEvent) =>
        clipEvent.Text.Length > 0 ? PlayEffectContorl.GetEffectInfo(clipEvent.Text) : _owner?.PlayEffectInfo;

    /// <summary>The step of the effect that the event means, or null.</summary>
    private EffectVo? GetEffectVO(ClipEvent clipEvent) => GetEffectInfo(clipEvent)?.Effects.ElementAtOrDefault(clipEvent.Int);

    [LiveResult]
    private Animator? FindAnimator()
    {
        if (_animator == null)
            _animator = Node.GetComponent<Animator>();
        return _animator.OrNull();
    }
}
