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
    /// Lets the player notice attacks while a window hides the role: the edges of the screen turn red, and the remaining health shows.
    /// Health that is only lost because its maximum has changed doesn't count.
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
