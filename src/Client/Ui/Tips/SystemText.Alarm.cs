using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    private const double AlarmSeconds = 2.5;

    private long _health;
    private long _missing;

    protected override void OnRole(CRoleObject role)
    {
        (_health, _missing) = (role.mHp, role.mMaxHP - role.mHp);
        role.Changes(ObjPropDefine.PropHP).Add(this, _ => OnHealth(role));
    }

    /// <summary>
    /// Warns a player who has a window open and doesn't see that his role is attacked. The edges of the screen turn red, and the remaining
    /// health shows. There is no warning for windows that leave the world visible, and none if health is only lost because its maximum has
    /// changed.
    /// </summary>
    private void OnHealth(CRoleObject role)
    {
        long missing = role.mMaxHP - role.mHp;
        bool isStruck = role.mHp < _health && missing > _missing;
        (_health, _missing) = (role.mHp, missing);
        var alarm = Need<OpacityGroup>("Alarm");
        if (!isStruck || role.mHp <= 0 || IsWorldInSight || SequenceControl.isTotlePlaying)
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
