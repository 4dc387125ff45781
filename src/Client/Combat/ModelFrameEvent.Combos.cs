using Orrin.Engine.Animation;

namespace Orrin.Client.Combat;

// The combo of basic attacks. Each attack has a "better" moment, from which the next one can follow. If the player presses the key earlier,
// the next attack follows at that moment.
public sealed partial class ModelFrameEvent
{
    /// <summary>If the key is pressed at most this long before the role stands or runs again, a combo starts at that moment.</summary>
    private const double EarlyPressSeconds = 0.4;

    private double _attackStartTime;
    private double _attackBetterTime;
    private double _attackEndTime;
    private double _earlyPressTime = double.NegativeInfinity;
    private bool _isComboOver = true;
    private string _nextSkillName = "";

    public void SetNextSkillName(string skill) => _nextSkillName = skill;

    /// <summary>Called while the player holds the key for basic attacks.</summary>
    public void ClickNormalAtk(double time)
    {
        if (CanReserveNextAtk(time) && _nextSkillName.Length == 0)
            _nextSkillName = SkillControl.GetHitSkillName();
    }

    /// <summary>Starts the next attack if that is possible. Otherwise returns whether it can be queued.</summary>
    public bool CanReserveNextAtk(double time)
    {
        if (_attackStartTime == 0)
        {
            StartCombo(time);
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
        if (_isOwnRole)
            (_attackStartTime, _attackBetterTime, _attackEndTime) = (SkillControl.Now, 0, 0);
    }

    /// <summary>
    /// Only events of the current animation count. An animation that is fading out would otherwise interrupt the next skill.
    /// </summary>
    public void OnAttackBetter(ClipEvent clipEvent)
    {
        if (!_isOwnRole || GetEffectInfo(clipEvent) != _owner?.PlayEffectInfo)
            return;
        (_attackBetterTime, _attackEndTime) = (SkillControl.Now, 0);
        if (_nextSkillName.Length == 0)
            return;
        string next = _nextSkillName;
        (_nextSkillName, _attackBetterTime) = ("", 0);
        SkillControl.CastSkill(next);
    }

    /// <summary>Only events of the current animation count, since another attack may have followed.</summary>
    public void OnAttackEnd(ClipEvent clipEvent)
    {
        if (_isOwnRole && GetEffectInfo(clipEvent) is { } ended && ended == _owner?.PlayEffectInfo)
            (_attackStartTime, _attackBetterTime, _attackEndTime) = (0, 0, SkillControl.Now);
    }

    private void StartCombo(double time)
    {
        if (!_isComboOver || ObjectManager.mRole is not { IsPlaySkill: false })
        {
            _earlyPressTime = time;
            return;
        }

        (_isComboOver, _earlyPressTime) = (false, double.NegativeInfinity);
        SkillControl.CastSkill(SkillControl.FirstBasicAttack);
    }

    /// <summary>
    /// Called when the role begins to stand or run. The next attack is the first of a combo. If the key was pressed just before, it starts
    /// now.
    /// </summary>
    private void EndCombo()
    {
        SkillControl.mLastSkillInfo = null;
        (_attackStartTime, _attackEndTime, _isComboOver) = (0, 0, true);
        if (SkillControl.Now - _earlyPressTime < EarlyPressSeconds)
            StartCombo(SkillControl.Now);
    }

    private void ResetAttack()
    {
        ResetAttackTimes();
        _nextSkillName = "";
    }

    private void ResetAttackTimes() => (_attackStartTime, _attackBetterTime, _attackEndTime) = (0, 0, 0);
}
