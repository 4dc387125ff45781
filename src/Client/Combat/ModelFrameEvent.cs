using System.Numerics;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

/// <summary>
/// Hears the events of a model's animations and plays a skill by them. The names of its methods stand in the clips. This file holds who
/// acts and how a skill begins and ends; the others the chain of strokes, the hits, the states of the body, and all that is seen and heard.
/// </summary>
public sealed partial class ModelFrameEvent : Component
{
    /// <summary>How far a dead body has fallen when it comes into view.</summary>
    private const float AlmostOver = 0.95f;

    private readonly LastingCues _cues = new();

    /// <summary>The player may move while he strikes.</summary>
    public bool bAttackMove;

    /// <summary>Lets all events pass.</summary>
    public bool bIgnoreEvent;

    private Animator? _animator;
    private CGameObject? _cObj;
    private CGameObject? _targetObj;
    private Vector3 _dest;
    private SkillInfo? _curSkillInfo;
    private FarSkillAttack? _fsa;

    /// <summary>The player moves this model himself.</summary>
    private bool _bMyRole;

    public FarSkillAttack? FSA => _fsa;

    private bool HasUnit => _cObj?.mDynamicUnit != null;

    /// <summary>Says who acts with this model.</summary>
    public void SetPlayObj(CGameObject? cObj)
    {
        _cObj = cObj;
        if (cObj?.IntOf(ObjPropDefine.PropDead, 0) == 1 && FindAnimator() is { } animator)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, AlmostOver);
    }

    /// <summary>Whose identity the model has, after who acts with it.</summary>
    public void SetIdent(string ident)
    {
        bool wasMine = _bMyRole;
        _bMyRole = ident == ObjectManager.mRole?.mstrIdent || _cObj is CRoleObject || CNpcObject.bBallisterNpc(_cObj);
        if (wasMine != _bMyRole && IsLive)
            InitAnimState();
    }

    /// <summary>Says who acts, without a place at which the effects aim.</summary>
    public void SetEffect(CGameObject? mcObj) => (_cObj, _dest) = (mcObj, default);

    /// <summary>A skill begins. Its action follows.</summary>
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

    /// <summary>Ends what a skill has begun: the caster may move again.</summary>
    public void OnSkillEnd(ClipEvent news)
    {
        if (!_bMyRole || _cObj == null || !HasUnit)
            return;
        var ended = GetEffectInfo(news);
        if (ended == null || _cObj.PlayEffectInfo == null || ended == _cObj.PlayEffectInfo)
            _cObj.IsPlaySkill = false;
        _cObj.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
    }

    /// <summary>Ends at once whatever lasts of the current skill.</summary>
    public void BreakCurrentSkill()
    {
        foreach (var strike in _strikes)
            strike.StopEvaluateSpeed(false);
        if (FindAnimator() is { } animator)
            animator.Speed = 1;
        _cues.CloseAll();
        ShowHeldHits();
    }

    /// <summary>Lets go of everybody, and ends what still flies.</summary>
    public void DestroyRefObj()
    {
        // What lasts needs to know whose it is.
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

    /// <summary>What an event shows: what it names, or else what is on.</summary>
    private PlayEffectInfo? GetEffectInfo(ClipEvent news) =>
        news.Text.Length > 0 ? PlayEffectContorl.GetEffectInfo(news.Text) : _cObj?.PlayEffectInfo;

    /// <summary>The step that an event means, or null.</summary>
    private EffectVo? GetEffectVO(ClipEvent news) => GetEffectInfo(news)?.Effects.ElementAtOrDefault(news.Int);

    [LiveResult]
    private Animator? FindAnimator()
    {
        if (_animator == null)
            _animator = Node.GetComponent<Animator>();
        return _animator.OrNull();
    }
}
