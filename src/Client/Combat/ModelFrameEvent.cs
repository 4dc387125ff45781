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
    private CGameObject? mCObj;
    private CGameObject? mTargetObj;
    private Vector3 mDest;
    private SkillInfo? curSkillInfo;
    private FarSkillAttack? _fsa;

    /// <summary>The player moves this model himself.</summary>
    private bool bMyRole;

    public FarSkillAttack? FSA => _fsa;

    private bool HasUnit => mCObj?.mDynamicUnit != null;

    /// <summary>Says who acts with this model.</summary>
    public void SetPlayObj(CGameObject? cObj)
    {
        mCObj = cObj;
        if (cObj?.IntOf(ObjPropDefine.PropDead, 0) == 1 && FindAnimator() is { } animator)
            animator.CrossFade(ActionName.AC_DIE, 0, 0, AlmostOver);
    }

    /// <summary>Whose identity the model has, after who acts with it.</summary>
    public void SetIdent(string ident)
    {
        bool wasMine = bMyRole;
        bMyRole = ident == ObjectManager.mRole?.mstrIdent || mCObj is CRoleObject || CNpcObject.bBallisterNpc(mCObj);
        if (wasMine != bMyRole && IsLive)
            InitAnimState();
    }

    /// <summary>Says who acts, without a place at which the effects aim.</summary>
    public void SetEffect(CGameObject? mcObj) => (mCObj, mDest) = (mcObj, default);

    /// <summary>A skill begins. Its action follows.</summary>
    public void PlayEffectForObject(CGameObject caster, CGameObject? target, Vector3 destination, SkillInfo? skill)
    {
        if (skill == null)
            return;
        BreakCurrentSkill();
        (mCObj, mTargetObj, mDest, curSkillInfo) = (caster, target, destination, skill);
        HitIndexDict[skill.ID] = _CurrentHitIndex = BeforeFirstHit;
        if (skill.Type == SkillT.NormalAttack)
            ForgetStroke();
        else if (skill.Type == SkillT.Skill)
            ForgetMoments();
        if (skill.deliverMethod != DeliveryMethod.Projectile)
            return;
        if (bMyRole)
            SkillProjectile.hitIndex = BeforeFirstHit;
        if (_fsa == null)
            _fsa = Node.GetOrAddComponent<FarSkillAttack>();
    }

    /// <summary>Ends what a skill has begun: the caster may move again.</summary>
    public void OnSkillEnd(ClipEvent news)
    {
        if (!bMyRole || mCObj == null || !HasUnit)
            return;
        var ended = GetEffectInfo(news);
        if (ended == null || mCObj.PlayEffectInfo == null || ended == mCObj.PlayEffectInfo)
            mCObj.IsPlaySkill = false;
        mCObj.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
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
        (mCObj, mTargetObj, curSkillInfo) = (null, null, null);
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
        news.Text.Length > 0 ? PlayEffectContorl.GetEffectInfo(news.Text) : mCObj?.PlayEffectInfo;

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
