using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The chain of plain strokes. Each stroke has a "better" moment, from which the next one can follow. If the player presses earlier, the
// next stroke follows at that moment.
public sealed partial class ModelFrameEvent
{
    /// <summary>If the player presses this many seconds before the last stroke ends, the press still counts.</summary>
    private const double PressLasts = 0.4;

    private double _attackStartTime;
    private double _attackBetterTime;
    private double _attackEndTime;
    private double _pressed = double.NegativeInfinity;
    private bool _bFirstAttack = true;
    private string _nextSkillName = "";

    public void SetNextSkillName(string skill) => _nextSkillName = skill;

    /// <summary>Called when the player presses the key for strokes.</summary>
    public void ClickNormalAtk(double time)
    {
        if (CanReserveNextAtk(time) && _nextSkillName.Length == 0)
            _nextSkillName = SkillControl.GetHitSkillName();
    }

    /// <summary>Begins the next stroke if that is possible. Otherwise returns whether the press is remembered for it.</summary>
    public bool CanReserveNextAtk(double time)
    {
        if (_attackStartTime == 0)
        {
            BeginChain(time);
            return false;
        }

        if (time < _attackStartTime || (_attackEndTime > 0 && _attackEndTime < time))
            return false;
        if (_attackBetterTime <= 0 || _attackBetterTime >= time)
            return true;
        _attackBetterTime = 0;
        SkillControl.CastSkill(SkillControl.GetHitSkillName());
        return false;
    }

    public void OnAttackStart()
    {
        if (_bMyRole)
            (_attackStartTime, _attackBetterTime, _attackEndTime) = (SkillControl.Now, 0, 0);
    }

    /// <summary>
    /// Only events of the current animation count. An animation that is fading out would otherwise interrupt the next skill.
    /// </summary>
    public void OnAttackBetter(ClipEvent news)
    {
        if (!_bMyRole || GetEffectInfo(news) != _cObj?.PlayEffectInfo)
            return;
        (_attackBetterTime, _attackEndTime) = (SkillControl.Now, 0);
        if (_nextSkillName.Length == 0)
            return;
        string next = _nextSkillName;
        (_nextSkillName, _attackBetterTime) = ("", 0);
        SkillControl.CastSkill(next);
    }

    /// <summary>Only events of the current animation count, since another stroke may have followed.</summary>
    public void OnAttackEnd(ClipEvent news)
    {
        if (_bMyRole && GetEffectInfo(news) is { } ended && ended == _cObj?.PlayEffectInfo)
            (_attackStartTime, _attackBetterTime, _attackEndTime) = (0, 0, SkillControl.Now);
    }

    private void BeginChain(double time)
    {
        if (!_bFirstAttack || ObjectManager.mRole is not { IsPlaySkill: false })
        {
            _pressed = time;
            return;
        }

        (_bFirstAttack, _pressed) = (false, double.NegativeInfinity);
        SkillControl.CastSkill(SkillControl.FirstStroke);
    }

    /// <summary>
    /// The role has stopped or is running, so the next stroke is the first of a chain again. That includes one that was requested just
    /// before.
    /// </summary>
    private void EndChain()
    {
        SkillControl.mLastSkillInfo = null;
        (_attackStartTime, _attackEndTime, _bFirstAttack) = (0, 0, true);
        if (SkillControl.Now - _pressed < PressLasts)
            BeginChain(SkillControl.Now);
    }

    private void ForgetStroke()
    {
        ForgetMoments();
        _nextSkillName = "";
    }

    private void ForgetMoments() => (_attackStartTime, _attackBetterTime, _attackEndTime) = (0, 0, 0);
}
