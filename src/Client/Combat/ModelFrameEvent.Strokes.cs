using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The chain of strokes. A stroke can be followed from its "better" moment on; who presses before that strikes just then.
public sealed partial class ModelFrameEvent
{
    /// <summary>A press shortly before the role has come to rest still counts.</summary>
    private const double PressLasts = 0.4;

    private double mAttackStartTime;
    private double mAttackBetterTime;
    private double mAttackEndTime;
    private double _pressed = double.NegativeInfinity;
    private bool bFirstAttack = true;
    private string nextSkillName = "";

    public void SetNextSkillName(string skill) => nextSkillName = skill;

    /// <summary>The key of strokes is pressed.</summary>
    public void ClickNormalAtk(double time)
    {
        if (CanReserveNextAtk(time) && nextSkillName.Length == 0)
            nextSkillName = SkillControl.GetHitSkillName();
    }

    /// <summary>Strikes at once where that is possible. Otherwise tells whether the press counts for the next stroke.</summary>
    public bool CanReserveNextAtk(double time)
    {
        if (mAttackStartTime == 0)
        {
            BeginChain(time);
            return false;
        }

        if (time < mAttackStartTime || (mAttackEndTime > 0 && mAttackEndTime < time))
            return false;
        if (mAttackBetterTime <= 0 || mAttackBetterTime >= time)
            return true;
        mAttackBetterTime = 0;
        SkillControl.CastSkill(SkillControl.GetHitSkillName());
        return false;
    }

    public void OnAttackStart()
    {
        if (bMyRole)
            (mAttackStartTime, mAttackBetterTime, mAttackEndTime) = (SkillControl.Now, 0, 0);
    }

    /// <summary>Only the moment of what is on counts: a clip that is fading out would break off the skill that has followed it.</summary>
    public void OnAttackBetter(ClipEvent news)
    {
        if (!bMyRole || GetEffectInfo(news) != mCObj?.PlayEffectInfo)
            return;
        (mAttackBetterTime, mAttackEndTime) = (SkillControl.Now, 0);
        if (nextSkillName.Length == 0)
            return;
        string next = nextSkillName;
        (nextSkillName, mAttackBetterTime) = ("", 0);
        SkillControl.CastSkill(next);
    }

    /// <summary>Only the end of what is on counts: a stroke may have been followed by another.</summary>
    public void OnAttackEnd(ClipEvent news)
    {
        if (bMyRole && GetEffectInfo(news) is { } ended && ended == mCObj?.PlayEffectInfo)
            (mAttackStartTime, mAttackBetterTime, mAttackEndTime) = (0, 0, SkillControl.Now);
    }

    private void BeginChain(double time)
    {
        if (!bFirstAttack || ObjectManager.mRole is not { IsPlaySkill: false })
        {
            _pressed = time;
            return;
        }

        (bFirstAttack, _pressed) = (false, double.NegativeInfinity);
        SkillControl.CastSkill(SkillControl.FirstStroke);
    }

    /// <summary>The role rests or runs: the next stroke is the first of a chain, also one that was asked for just before.</summary>
    private void EndChain()
    {
        SkillControl.mLastSkillInfo = null;
        (mAttackStartTime, mAttackEndTime, bFirstAttack) = (0, 0, true);
        if (SkillControl.Now - _pressed < PressLasts)
            BeginChain(SkillControl.Now);
    }

    private void ForgetStroke()
    {
        ForgetMoments();
        nextSkillName = "";
    }

    private void ForgetMoments() => (mAttackStartTime, mAttackBetterTime, mAttackEndTime) = (0, 0, 0);
}
