using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Input;

namespace Orrin.Client.Movement;

/// <summary>Turning, tilting and zooming by the player. A mouse counts by its movement, a finger by the time for which it drags.</summary>
public partial class FirstPersonCameraControl
{
    private const int LeftButton = 0;
    private const int RightButton = 1;

    /// <summary>One unit of mouse movement counts as much as a finger that drags for this time.</summary>
    private const float MouseSeconds = 1 / 30f;

    private readonly List<Touch> _drags = [];
    private Joystick? _joystick;
    private bool _isMouseDragging;
    private float _pinchDistance;

    /// <summary>The distance at which a drag at the lowest tilt has begun to zoom in; 0 without one.</summary>
    private float _zoomStartDistance;

    /// <summary>
    /// Replaces the table's values, in the order of <see cref="Tools.CameraDebug"/>. The sixth is ignored: it is a setting of the player.
    /// </summary>
    public void DebugSetCamera(string[] showParams)
    {
        (_tuning.ScaleRate, _tuning.RotateRate, _tuning.TiltRate) = (At(0), At(1), At(2));
        (_tuning.ScaleSpeed, _tuning.TiltSpeed, _tuning.TiltScaleSpeed) = (At(3), At(4), At(6));

        float At(int index) => UtilTools.FloatParse(showParams[index]);
    }

    private void HandleDrags(float seconds)
    {
        HandleMouse();
        CollectDrags();
        if (_drags.Count >= 2)
            Pinch(_drags[0], _drags[1], seconds);
        else
            _pinchDistance = 0;
        if (_drags.Count == 1 && _drags[0] is { Phase: TouchPhase.Moved } touch)
            ApplyDrag(touch.Movement, seconds);
    }

    private void HandleMouse()
    {
        var input = World.Input;
        if (input.Read(Axis.MouseWheel) is not 0 and float turns && !IsOnWindow(input.PointerPosition))
            Distance -= turns * _tuning.ScaleSpeed * MouseSeconds;

        // The movement before the button was pressed is no drag.
        if (input.WasButtonPressed(LeftButton) || input.WasButtonPressed(RightButton))
        {
            _isMouseDragging = !IsOnWindow(input.PointerPosition);
            return;
        }

        _isMouseDragging &= input.IsButtonHeld(LeftButton) || input.IsButtonHeld(RightButton);
        var movement = new Vector2(input.Read(Axis.MouseX), input.Read(Axis.MouseY));
        if (!_isMouseDragging)
            input.Device.CapturesMouse = false;
        if (!_isMouseDragging || movement == Vector2.Zero)
            return;
        input.Device.CapturesMouse = true;
        StopTurningWithRole();
        Rotation += movement.X * SystemSetting.CameraSpeed * MouseSeconds;
        TiltBy(movement.Y * MouseSeconds);
    }

    /// <summary>Releases the mouse and ends the shaking.</summary>
    private void StopFollowing()
    {
        if (_isMouseDragging)
            World.Input.Device.CapturesMouse = false;
        _isMouseDragging = false;
        _camera.Subject = null;
        _shake.Stop();
        ShakeWindows();
    }

    /// <summary>Collects the fingers that are neither on a window nor on the joystick. The mouse is handled separately.</summary>
    private void CollectDrags()
    {
        _drags.Clear();
        if (World.Input.IsButtonHeld(LeftButton))
            return;
        if (_joystick == null)
            _joystick = Joystick.Find("stick");
        int steering = _joystick.OrNull()?.Finger ?? -1;
        foreach (var touch in World.Input.Touches)
        {
            if (touch.Finger != steering && !World.Pointers.IsOverWindow(touch))
                _drags.Add(touch);
        }
    }

    private void Pinch(Touch first, Touch second, float seconds)
    {
        float distance = Vector2.Distance(first.Position, second.Position);
        if (_pinchDistance > 0 && distance != _pinchDistance)
            Distance -= MathF.Sign(distance - _pinchDistance) * _tuning.ScaleSpeed * seconds;
        _pinchDistance = distance;
    }

    private void ApplyDrag(Vector2 movement, float seconds)
    {
        StopTurningWithRole();
        float angleFromVertical = MathF.Atan2(MathF.Abs(movement.X), MathF.Abs(movement.Y)) / Angles.DegreesToRadians;
        if (angleFromVertical >= _tuning.TiltJudgeAngle)
            Rotation += MathF.Sign(movement.X) * SystemSetting.CameraSpeed * seconds;
        if (angleFromVertical <= 90 - _tuning.RotateJudgeAngle)
            TiltBy(MathF.Sign(movement.Y) * seconds);
    }

    /// <summary>Dragging up lowers the camera. At the lowest tilt it zooms in instead, and dragging down zooms out again first.</summary>
    private void TiltBy(float amount)
    {
        if (Distance >= _zoomStartDistance)
            _zoomStartDistance = 0;
        if (_zoomStartDistance == 0 || Tilt > _tuning.MinTilt)
            Tilt -= amount * _tuning.TiltSpeed;
        else
            Distance -= amount * _tuning.TiltScaleSpeed;
        if (Tilt >= _tuning.MinTilt)
            return;
        if (_zoomStartDistance == 0)
            _zoomStartDistance = Distance;
        Distance -= amount * _tuning.TiltScaleSpeed;
    }

    private void StopTurningWithRole()
    {
        if (bEnableRotateFollow)
            bEnableRotateFollow = false;
    }

    private bool IsOnWindow(Vector2 position) => World.Pointers.IsOverWindow(new(-1, position, Vector2.Zero, TouchPhase.Began));
}
