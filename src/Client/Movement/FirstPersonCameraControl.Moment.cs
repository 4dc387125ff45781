using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>
/// For a moment the camera comes around to somebody's face, and goes back by itself. What the player has chosen stays as it is.
/// </summary>
public partial class FirstPersonCameraControl
{
    private const float ComeAround = 0.9f;

    /// <summary>How far from the front it stands, and how it looks from there.</summary>
    private const float BesideFace = 32, StarDistance = 4.4f, StarTilt = 7;

    private static readonly Vector3 s_chest = new(0, 1.25f, 0);

    private Node? _star;
    private float _starShare;
    private Vector3 _starPlace;
    private float _starTurn;

    /// <summary>Shows somebody, or nobody any more.</summary>
    public void Present(Node? star)
    {
        _star = star;
        if (star == null)
            return;
        float front = star.EulerAngles.Y + 180;
        float side = MathF.IEEERemainder(_rotationNow - front, 360) < 0 ? -BesideFace : BesideFace;
        float turn = Outlook.Choose([side, -side, 2 * side, -2 * side], turn => PlaceBeside(star, front + turn), star.Position);
        _starTurn = MathF.IEEERemainder(front + turn - _rotationNow, 360);
    }

    private static Vector3 PlaceBeside(Node star, float turn) =>
        star.Position + s_chest + Vector3.Transform(new(0, 0, -StarDistance), Angles.FromEuler(new(StarTilt, turn, 0)));

    /// <summary>Between where it follows the role from and where it shows the star from.</summary>
    private (Vector3 Focus, float Distance, float Tilt, float Turn) Blend(float seconds)
    {
        _starShare = Math.Clamp(_starShare + ((_star.OrNull() != null ? seconds : -seconds) / ComeAround), 0, 1);
        if (_star != null)
            _starPlace = _star.Position + s_chest;
        _camera.ViewClosely(this, _starShare > 0);
        float share = _starShare * _starShare * (3 - (2 * _starShare));
        return (Vector3.Lerp(_focusNow, _starPlace, share),
            float.Lerp(_distanceNow, StarDistance, share), float.Lerp(_tiltNow, StarTilt, share), _rotationNow + (_starTurn * share));
    }
}
