using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Close-ups: the camera moves in front of a character for a moment and back. The player's own distance and angles stay.</summary>
public partial class FirstPersonCameraControl
{
    private const float CloseUpBlendSeconds = 0.9f;

    /// <summary>Degrees away from the front of the face, then the distance and the angle downwards.</summary>
    private const float SideAngle = 32, CloseUpDistance = 4.4f, CloseUpTilt = 7;

    private static readonly Vector3 s_chestOffset = new(0, 1.25f, 0);

    private Node? _closeUpTarget;
    private float _closeUpBlend;
    private Vector3 _closeUpFocus;
    private float _closeUpRotation;

    /// <param name="person">Null ends the close-up.</param>
    public void Present(Node? person)
    {
        _closeUpTarget = person;
        if (person == null)
            return;
        float front = person.EulerAngles.Y + 180;
        float side = MathF.IEEERemainder(_rotationNow - front, 360) < 0 ? -SideAngle : SideAngle;
        float angle = ClearView.Choose(
            [side, -side, 2 * side, -2 * side], angle => CloseUpPosition(person, front + angle), person.Position);
        _closeUpRotation = MathF.IEEERemainder(front + angle - _rotationNow, 360);
    }

    private static Vector3 CloseUpPosition(Node person, float rotation) =>
        person.Position + s_chestOffset + Vector3.Transform(new(0, 0, -CloseUpDistance), Angles.FromEuler(new(CloseUpTilt, rotation, 0)));

    /// <summary>Blends the view that follows the role with the close-up.</summary>
    private (Vector3 Focus, float Distance, float Tilt, float Rotation) BlendCloseUp(float seconds)
    {
        _closeUpBlend = Math.Clamp(_closeUpBlend + ((_closeUpTarget.OrNull() != null ? seconds : -seconds) / CloseUpBlendSeconds), 0, 1);
        if (_closeUpTarget != null)
            _closeUpFocus = _closeUpTarget.Position + s_chestOffset;
        _camera.SetCloseUp(this, _closeUpBlend > 0);
        float blend = _closeUpBlend * _closeUpBlend * (3 - (2 * _closeUpBlend));
        return (Vector3.Lerp(_focusNow, _closeUpFocus, blend), float.Lerp(_distanceNow, CloseUpDistance, blend),
            float.Lerp(_tiltNow, CloseUpTilt, blend), _rotationNow + (_closeUpRotation * blend));
    }
}
