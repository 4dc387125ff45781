using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    private const double AlarmSeconds = 2.5;

    private long _lastHealth;
    private long _lastMissingHealth;

    protected override void OnRole(CRoleObject role)
    {
        (_lastHealth, _lastMissingHealth) = (role.mHp, role.mMaxHP - role.mHp);
        role.Changes(ObjPropDefine.PropHP).Add(this, _ => OnHealthChange(role));
    }

    /// <summary>
    /// Warns the player if the role loses health while a window hides the role. The edges of the screen turn red, and the remaining health
    /// shows. There is no warning during cutscenes, for windows that leave the world visible, or if health is only lost because its maximum
    /// has changed.
    /// </summary>
    private void OnHealthChange(CRoleObject role)
    {
        long missingHealth = role.mMaxHP - role.mHp;
        bool isHit = role.mHp < _lastHealth && missingHealth > _lastMissingHealth;
        (_lastHealth, _lastMissingHealth) = (role.mHp, missingHealth);
        var alarm = Need<OpacityGroup>("Alarm");
        if (!isHit || role.mHp <= 0 || IsWorldInSight || SequenceControl.isTotlePlaying)
        {
            if (role.mHp <= 0)
                alarm.Node.Active = false;
            return;
        }

        alarm.Node.Active = true;
        Need<Image>("Alarm/Health").FillAmount = (float)role.mHp / Math.Max(role.mMaxHP, 1);
        Need<Text>("Alarm/Health/Text").Content = $"{role.mHp:N0} / {role.mMaxHP:N0}";
        Tween.Stop(alarm);
        alarm.Opacity = 1;
        alarm.TweenOpacity(0, AlarmSeconds).WithEase(Ease.CubicIn).InRealTime().OnEnd(() => alarm.Node.Active = false);
    }
}
