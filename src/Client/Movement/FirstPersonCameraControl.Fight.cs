using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Presentation;

namespace Orrin.Client.Movement;

/// <summary>
/// In a fight the camera comes nearer and lower, looks between the role and its target, and turns slowly until neither hides the other. How
/// the player tilts and zooms then is remembered for his next fight; what he had before comes back with peace.
/// </summary>
public partial class FirstPersonCameraControl
{
    /// <summary>Seconds in which it goes over from one view to the other.</summary>
    private const float Change = 1.2f;

    /// <summary>So long after the player has turned the camera it doesn't turn by itself.</summary>
    private const float HandsOff = 3;

    // How far from the middle the target may be, in degrees. Straight ahead, the role would hide it.
    private const float Least = 14, Most = 38;
    private const float Beside = 24;
    private const float TurnRate = 1.6f;
    private const float Swiftest = 70;

    /// <summary>Of the way to the target, how far it looks past the role.</summary>
    private const float Share = 0.4f;
    private const float Farthest = 3;
    private const float Lower = 1.1f;

    /// <summary>For each metre between them it stands so much farther away.</summary>
    private const float Room = 0.35f;

    private CameraTuning.Stand _fightStand;
    private CameraTuning.Stand _walkStand;
    private float _closeness;
    private float _handsOff;
    private Vector3 _between;

    /// <summary>Brings whoever stands there into view, beside the role.</summary>
    public void TurnTo(Vector3 place)
    {
        if (target != null)
            Rotation = Heading(place - target.Position) + Beside;
    }

    private bool IsInFight =>
        ObjectManager.mRole is { Dead: false, fightState: not 0, isOnMount: false } && FollowingTarget && !_keepsBehind;

    /// <summary>From here to <see cref="EndFightView"/> distance and tilt are those of the fight.</summary>
    private void BeginFightView(float seconds)
    {
        _walkStand = new(Distance, Tilt);
        _closeness = Math.Clamp(_closeness + (IsInFight ? seconds : -seconds) / Change, 0, 1);
        _handsOff -= seconds;
        if (_closeness > 0)
            (Distance, Tilt) = _fightStand;
    }

    private void TurnToEnemy(float turnBefore, float seconds)
    {
        if (_closeness == 0)
            return;
        _fightStand = SystemSetting.CameraView == EnumView.Fixed ? _tuning.Fight : new(Distance, Tilt);
        if (Rotation != turnBefore)
            _handsOff = HandsOff;
        var way = IsInFight && SkillControl.CurrentLock is { } enemy ? (enemy.Position - target!.Position) with { Y = 0 } : default;
        float far = way.Length();
        var aim = far > 0.1f ? way / far * Math.Min(far * Share, Farthest) : default;
        _between = Vector3.Lerp(_between, aim - new Vector3(0, Lower, 0), Math.Min(3 * seconds, 1));
        float share = _closeness * _closeness * (3 - (2 * _closeness));
        Distance = float.Lerp(_walkStand.Distance, _fightStand.Distance + (far * Room), share);
        Tilt = float.Lerp(_walkStand.Tilt, _fightStand.Tilt, share);
        if (far < 0.5f || _handsOff > 0)
            return;
        float aside = MathF.IEEERemainder(Heading(way) - Rotation, 360);
        float wanted = MathF.CopySign(Math.Clamp(MathF.Abs(aside), Least, Most), aside);
        Rotation += Math.Clamp((aside - wanted) * TurnRate, -Swiftest, Swiftest) * seconds;
    }

    private static float Heading(Vector3 way) => MathF.Atan2(way.X, way.Z) / Angles.DegreesToRadians;

    private void EndFightView()
    {
        if (_closeness > 0)
            (Distance, Tilt) = _walkStand;
    }
}
