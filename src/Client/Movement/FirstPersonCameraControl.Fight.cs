using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Presentation;

namespace Orrin.Client.Movement;

/// <summary>
/// The view of a fight: focused between the role and its target, and turned until neither hides the other. The player's own zoom and tilt
/// are kept apart for fights and for walking.
/// </summary>
public partial class FirstPersonCameraControl
{
    private const float BlendSeconds = 1.2f;

    /// <summary>After the player has turned the camera, it doesn't turn by itself for this long.</summary>
    private const float ManualSeconds = 3;

    // Degrees between the view's direction and the target. At 0 the role would hide it.
    private const float MinTargetAngle = 14, MaxTargetAngle = 38;
    private const float InitialTargetAngle = 24;
    private const float TurnRate = 1.6f;
    private const float MaxTurnDegreesPerSecond = 70;

    /// <summary>The focus moves this part of the way from the role to its target, but no farther than the limit.</summary>
    private const float FocusShare = 0.4f;
    private const float MaxFocusOffset = 3;
    private const float FocusDrop = 1.1f;

    /// <summary>Extra camera distance for each metre between role and target.</summary>
    private const float DistancePerMetre = 0.35f;

    private CameraTuning.Stand _fightStand;
    private CameraTuning.Stand _walkStand;

    /// <summary>0 is the walking view, 1 that of a fight.</summary>
    private float _fightBlend;
    private float _manualSecondsLeft;
    private Vector3 _focusOffset;

    /// <summary>Turns until a character at this position is visible beside the role.</summary>
    public void TurnTo(Vector3 position)
    {
        if (target != null)
            Rotation = Heading(position - target.Position) + InitialTargetAngle;
    }

    private bool IsInFight =>
        ObjectManager.mRole is { Dead: false, fightState: not 0, isOnMount: false } && FollowingTarget && !_keepsBehind;

    /// <summary>
    /// If a fight is shown, <see cref="Distance"/> and <see cref="Tilt"/> are those of the fight's view until <see cref="EndFightView"/>.
    /// </summary>
    private void BeginFightView(float seconds)
    {
        _walkStand = new(Distance, Tilt);
        _fightBlend = Math.Clamp(_fightBlend + (IsInFight ? seconds : -seconds) / BlendSeconds, 0, 1);
        _manualSecondsLeft -= seconds;
        if (_fightBlend > 0)
            (Distance, Tilt) = _fightStand;
    }

    private void TurnToEnemy(float rotationBefore, float seconds)
    {
        if (_fightBlend == 0)
            return;
        _fightStand = SystemSetting.CameraView == EnumView.Fixed ? _tuning.Fight : new(Distance, Tilt);
        if (Rotation != rotationBefore)
            _manualSecondsLeft = ManualSeconds;
        var toEnemy = IsInFight && SkillControl.CurrentLock is { } enemy ? (enemy.Position - target!.Position) with { Y = 0 } : default;
        float distance = toEnemy.Length();
        var focusOffset = distance > 0.1f ? toEnemy / distance * Math.Min(distance * FocusShare, MaxFocusOffset) : default;
        _focusOffset = Vector3.Lerp(_focusOffset, focusOffset - new Vector3(0, FocusDrop, 0), Math.Min(3 * seconds, 1));
        float blend = _fightBlend * _fightBlend * (3 - (2 * _fightBlend));
        Distance = float.Lerp(_walkStand.Distance, _fightStand.Distance + (distance * DistancePerMetre), blend);
        Tilt = float.Lerp(_walkStand.Tilt, _fightStand.Tilt, blend);
        if (distance < 0.5f || _manualSecondsLeft > 0)
            return;
        float angle = MathF.IEEERemainder(Heading(toEnemy) - Rotation, 360);
        float wantedAngle = MathF.CopySign(Math.Clamp(MathF.Abs(angle), MinTargetAngle, MaxTargetAngle), angle);
        Rotation += Math.Clamp((angle - wantedAngle) * TurnRate, -MaxTurnDegreesPerSecond, MaxTurnDegreesPerSecond) * seconds;
    }

    private static float Heading(Vector3 direction) => MathF.Atan2(direction.X, direction.Z) / Angles.DegreesToRadians;

    private void EndFightView()
    {
        if (_fightBlend > 0)
            (Distance, Tilt) = _walkStand;
    }
}
