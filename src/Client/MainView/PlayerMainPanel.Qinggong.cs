using Orrin.Client.Movement.Keys;
using Orrin.Engine.Tweens;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.MainView;

// The button for leaps, with the remaining energy.
public partial class PlayerMainPanel
{
    public enum QinggongBtnState
    {
        CanUse = 0,
        NoCanUse = 1,
        Lock = 2,
        Unlock = 3,
    }

    private float _oldPercent = 1;
    private Tween? _energyTween;
    private bool _isSprintShown;

    /// <summary>The button with its picture and energy.</summary>
    public Node SkillQingGong => Need("skill05");

    public Image QinggongImg => Need<Image>("Qinggong");

    public Image QingGongSlider => Need<Image>("QingGongCao");

    /// <summary>Whether the role has learned to leap, and the button is visible.</summary>
    public bool CanLeap => SkillBar.Keys.GetLockState(CustomKeyCode.Skill6) != VirtualKeyLock.Lock && SkillQingGong.ActiveInTree;

    /// <summary>Changes the state of the button. Does nothing before the role has learned to leap.</summary>
    public void SetQinggongBtnState(QinggongBtnState state)
    {
        // The window may be destroyed already: a role that leaves during auto combat unlocks its leaps only after that.
        if (Node == null || SkillBar.Keys.GetLockState(CustomKeyCode.Skill6) == VirtualKeyLock.Lock)
            return;
        if (state is QinggongBtnState.CanUse or QinggongBtnState.NoCanUse)
            SkillQingGong.Active = state == QinggongBtnState.CanUse;
        if (state == QinggongBtnState.NoCanUse || (state != QinggongBtnState.CanUse && !SkillQingGong.Active))
            return;
        bool isLocked = state == QinggongBtnState.Lock;
        Need("QinggongMask").Active = isLocked;
        QinggongImg.Touchable = !isLocked;
    }

    private void UpdateQingGongSlider()
    {
        if (Role is not { MaxQinggongEnergy: > 0 } role)
            return;
        if (role.Sprint != _isSprintShown)
            ShowSprint(role.Sprint);
        float percent = (float)role.LastQinggongEnergy / role.MaxQinggongEnergy;
        if (percent != _oldPercent)
            AnimateEnergy(percent);
    }

    private void ShowSprint(bool isOn)
    {
        _isSprintShown = isOn;
        Need<UISprite>("Qinggong").spriteName = isOn ? "sprint" : "leap";
        QingGongSlider.Color = isOn ? Palette.GoldLight : Palette.Jade;
    }

    private void AnimateEnergy(float percent)
    {
        var slider = QingGongSlider;
        _energyTween?.Stop();
        _energyTween = Tween.Value(
            slider.FillAmount, percent, percent > _oldPercent ? 1 : 0.2, (float value) => slider.FillAmount = value, slider);
        _oldPercent = percent;
    }
}
