using System.Numerics;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

/// <summary>
/// Handles the events in a model's animations, which control its skills. Animations call the methods by name. This file has the caster, and
/// the beginning and end of skills. The other files have the chain of strokes, the hits, the states of the body, and effects and sounds.
/// </summary>
public sealed partial class ModelFrameEvent : Component
{
    /// <summary>How far the falling animation is when a dead body comes into view.</summary>
    private const float AlmostOver = 0.95f;

    private readonly LastingCues _cues = new();

    /// <summary>Whether the player can move during the blow.</summary>
    public bool bAttackMove;

    /// <summary>Whether events no longer stop the animation, and warnings of strong blows end by themselves.</summary>
    public bool bIgnoreEvent;

    private Animator? _animator;
    private CGameObject? _cObj;
    private CGameObject? _targetObj;
    private Vector3 _dest;
    private SkillInfo? _curSkillInfo;
    private FarSkillAttack? _fsa;

    /// <summary>Whether the model belongs to the player's role.</summary>
    private bool _bMyRole;

    public FarSkillAttack? FSA => _fsa;

    private bool HasUnit => _cObj?.mDynamicUnit != null;

    /// <summary>Sets the object that uses this model.</summary>
    public void SetPlayObj(CGameObject? cObj)
    {
        _cObj = cObj;
        if (cObj?.IntOf(ObjPropDefine.PropDead, 0) == 1 && FindAnimator() is { } animator)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, AlmostOver);
    }

    /// <summary>Sets the id of the model's owner, in addition to the object that uses it.</summary>
    public void SetIdent(string ident)
    {
        bool wasMine = _bMyRole;
        _bMyRole = ident == ObjectManager.mRole?.mstrIdent || _cObj is CRoleObject || CNpcObject.bBallisterNpc(_cObj);
        if (wasMine != _bMyRole && IsLive)
            InitAnimState();
    }

    /// <summary>Sets the object that uses this model, without a target place.</summary>
    public void SetEffect(CGameObject? mcObj) => (_cObj, _dest) = (mcObj, default);

    /// <summary>Called when a skill begins, before its animation.</summary>
    public void PlayEffectForObject(CGameObject caster, CGameObject? target, Vector3 destination, SkillInfo? skill)
    {
        if (skill == null)
            return;
        BreakCurrentSkill();
        (_cObj, _targetObj, _dest, _curSkillInfo) = (caster, target, destination, skill);
        _hitIndexDict[skill.ID] = _currentHitIndex = BeforeFirstHit;
        if (skill.Type == SkillT.NormalAttack)
            ForgetStroke();
        else if (skill.Type == SkillT.Skill)
            ForgetMoments();
        if (skill.deliverMethod != DeliveryMethod.Projectile)
            return;
        if (_bMyRole)
            SkillProjectile.hitIndex = BeforeFirstHit;
        if (_fsa == null)
            _fsa = Node.GetOrAddComponent<FarSkillAttack>();
    }

    /// <summary>Called when a skill ends. The caster can move again.</summary>
    public void OnSkillEnd(ClipEvent news)
    {
        if (!_bMyRole || _cObj == null || !HasUnit)
            return;
        var ended = GetEffectInfo(news);
        if (ended == null || _cObj.PlayEffectInfo == null || ended == _cObj.PlayEffectInfo)
            _cObj.IsPlaySkill = false;
        _cObj.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
    }

    /// <summary>Ends all lasting effects of the current skill.</summary>
    public void BreakCurrentSkill()
    {
        foreach (var strike in _strikes)
            strike.StopEvaluateSpeed(false);
        if (FindAnimator() is { } animator)
            animator.Speed = 1;
        _cues.CloseAll();
        ShowHeldHits();
    }

    /// <summary>Forgets all objects and ends projectiles that are still flying.</summary>
    public void DestroyRefObj()
    {
        // Lasting effects must be ended before the caster is forgotten.
        _cues.CloseAll();
        ShowSteps(null);
        _fsa.OrNull()?.EndAll();
        (_cObj, _targetObj, _curSkillInfo) = (null, null, null);
        _held.Clear();
        ForgetStroke();
    }

    protected override void OnFirstFrame() => InitAnimState();

    protected override void OnDestroyed()
    {
        DestroyRefObj();
        DropRunEffects();
    }

    /// <summary>The effect that the event names or, without a name, the current one.</summary>
    private PlayEffectInfo? GetEffectInfo(ClipEvent news) =>
        news.Text.Length > 0 ? PlayEffectContorl.GetEffectInfo(news.Text) : _cObj?.PlayEffectInfo;

    /// <summary>The step of the effect that the event means, or null.</summary>
    private EffectVo? GetEffectVO(ClipEvent news) => GetEffectInfo(news)?.Effects.ElementAtOrDefault(news.Int);

    [LiveResult]
    private Animator? FindAnimator()
    {
        if (_animator == null)
            _animator = Node.GetComponent<Animator>();
        return _animator.OrNull();
    }
}
