using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Input;

namespace Orrin.Client.Movement;

/// <summary>Orbits the main camera around a unit, for the fitting room.</summary>
public sealed class TFirstPersonCameraControl : Component
{
    private const int RightButton = 1;

    /// <summary>One unit of mouse movement counts as much as a finger that drags for this many frames.</summary>
    private const float MouseSensitivity = 4.5f;

    /// <summary>Keeps the ground from hiding the unit.</summary>
    private const float MinHeightAboveGround = 0.35f;

    private Vector3 _centre;
    private bool _isDragging;
    private float _yaw;
    private float _pitch;

    /// <summary>The unit in the centre; null stops the camera.</summary>
    public DynamicUnit? target;

    /// <summary>From the unit's feet to the centre of the orbit.</summary>
    public Vector3 pointOffset;

    /// <summary>The camera's sideways offset.</summary>
    public float offset;

    /// <summary>How far the camera is behind the centre.</summary>
    public float zoomMax;

    /// <summary>The turning speed: degrees per frame while a finger drags.</summary>
    public float xSpeed;

    public void SetPose(Vector3 eulerAngles)
    {
        (_pitch, _yaw) = (eulerAngles.X, eulerAngles.Y);
        CalDistance();
    }

    /// <summary>Puts the camera on its orbit around the unit's current position.</summary>
    public void CalDistance()
    {
        _centre = (target?.position ?? Vector3.Zero) + pointOffset;
        UpdatePosition();
    }

    protected override void OnLateFrame()
    {
        if (target is null)
            return;
        float drag = ReadDrag(World.Input);
        if (drag == 0)
            return;
        _yaw += drag * xSpeed;
        UpdatePosition();
    }

    /// <summary>
    /// The horizontal drag in this frame: how far with the right button, only the direction with one finger. A drag that starts on a window
    /// doesn't count.
    /// </summary>
    private float ReadDrag(PlayerInput input)
    {
        if (input.WasButtonPressed(RightButton))
        {
            // The movement before the button went down is no drag.
            _isDragging = !World.Pointers.IsOverWindow(new(-1, input.PointerPosition, Vector2.Zero, TouchPhase.Began));
            return 0;
        }

        if (input.IsButtonHeld(RightButton))
            return _isDragging ? input.Read(Axis.MouseX) * MouseSensitivity : 0;
        if (input.TouchCount != 1)
            return 0;
        var touch = input.Touches[0];
        if (touch.Phase == TouchPhase.Began)
            _isDragging = !World.Pointers.IsOverWindow(touch);
        return _isDragging && touch.Phase == TouchPhase.Moved ? MathF.Sign(touch.Movement.X) : 0;
    }

    private void UpdatePosition()
    {
        Node.Rotation = Angles.FromEuler(new(_pitch, _yaw, 0));
        var position = _centre + Vector3.Transform(new(offset, 0, -zoomMax), Node.Rotation);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene
            && scene.SampleHeight(position, interpolation: true) + MinHeightAboveGround - position.Y is > 0 and var lift)
        {
            position.Y += lift;
            Node.Rotation = Angles.FromEuler(new(_pitch + (MathF.Atan2(lift, zoomMax) / Angles.DegreesToRadians), _yaw, 0));
        }
        Node.Position = position;
    }
}
