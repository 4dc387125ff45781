using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Input;

namespace Orrin.Client.Movement;

/// <summary>
/// How the player turns, tilts and zooms: with the mouse as far as he moves it, with fingers as long as they pull. What begins on a window
/// or on the joystick doesn't count.
/// </summary>
public partial class FirstPersonCameraControl
{
    private const int LeftButton = 0;
    private const int RightButton = 1;

    /// <summary>The mouse's unit counts as much as a finger that pulls for so long.</summary>
    private const float MouseSeconds = 1 / 30f;

    private readonly List<Touch> _pulls = [];
    private Joystick? _joystick;
    private bool _isMousePulling;
    private float _span;

    /// <summary>Where pulling on at the lowest tilt has begun to bring the camera nearer; 0 when it hasn't.</summary>
    private float _zoomedFrom;

    /// <summary>
    /// Tries other values than the table's, in the order of <see cref="Tools.CameraDebug"/>. The sixth is the player's own setting.
    /// </summary>
    public void DebugSetCamera(string[] showParams)
    {
        (_tuning.ScaleRate, _tuning.RotateRate, _tuning.TiltRate) = (At(0), At(1), At(2));
        (_tuning.ScaleSpeed, _tuning.TiltSpeed, _tuning.TiltScaleSpeed) = (At(3), At(4), At(6));

        float At(int index) => UtilTools.FloatParse(showParams[index]);
    }

    private void TakeHand(float seconds)
    {
        TakeMouse();
        CollectPulls();
        if (_pulls.Count >= 2)
            Pinch(_pulls[0], _pulls[1], seconds);
        else
            _span = 0;
        if (_pulls.Count == 1 && _pulls[0] is { Phase: TouchPhase.Moved } touch)
            Pull(touch.Movement, seconds);
    }

    private void TakeMouse()
    {
        var input = World.Input;
        if (input.Read(Axis.MouseWheel) is not 0 and float turns && !IsOnWindow(input.PointerPosition))
            Distance -= turns * _tuning.ScaleSpeed * MouseSeconds;

        // The way to where the button went down is no pull.
        if (input.WasButtonPressed(LeftButton) || input.WasButtonPressed(RightButton))
        {
            _isMousePulling = !IsOnWindow(input.PointerPosition);
            return;
        }

        _isMousePulling &= input.IsButtonHeld(LeftButton) || input.IsButtonHeld(RightButton);
        var way = new Vector2(input.Read(Axis.MouseX), input.Read(Axis.MouseY));
        if (!_isMousePulling)
            input.Device.CapturesMouse = false;
        if (!_isMousePulling || way == Vector2.Zero)
            return;
        input.Device.CapturesMouse = true;
        LeaveRole();
        Rotation += way.X * SystemSetting.CameraSpeed * MouseSeconds;
        TiltBy(way.Y * MouseSeconds);
    }

    /// <summary>Nobody is followed any more: the mouse is free again, and the windows are in their place.</summary>
    private void LetGo()
    {
        if (_isMousePulling)
            World.Input.Device.CapturesMouse = false;
        _isMousePulling = false;
        _camera.Subject = null;
        _shake.Stop();
        ShakeWindows();
    }

    /// <summary>The fingers in the world, without that on the joystick. The mouse counts for itself.</summary>
    private void CollectPulls()
    {
        _pulls.Clear();
        if (World.Input.IsButtonHeld(LeftButton))
            return;
        if (_joystick == null)
            _joystick = Joystick.Find("stick");
        int steering = _joystick.OrNull()?.Finger ?? -1;
        foreach (var touch in World.Input.Touches)
        {
            if (touch.Finger != steering && !World.Pointers.IsOverWindow(touch))
                _pulls.Add(touch);
        }
    }

    private void Pinch(Touch one, Touch other, float seconds)
    {
        float span = Vector2.Distance(one.Position, other.Position);
        if (_span > 0 && span != _span)
            Distance -= MathF.Sign(span - _span) * _tuning.ScaleSpeed * seconds;
        _span = span;
    }

    private void Pull(Vector2 way, float seconds)
    {
        LeaveRole();
        float fromUpright = MathF.Atan2(MathF.Abs(way.X), MathF.Abs(way.Y)) / Angles.DegreesToRadians;
        if (fromUpright >= _tuning.TiltJudgeAngle)
            Rotation += MathF.Sign(way.X) * SystemSetting.CameraSpeed * seconds;
        if (fromUpright <= 90 - _tuning.RotateJudgeAngle)
            TiltBy(MathF.Sign(way.Y) * seconds);
    }

    /// <summary>Up the screen lowers the camera. As low as it can be, it comes nearer instead, and goes back the same way.</summary>
    private void TiltBy(float amount)
    {
        if (Distance >= _zoomedFrom)
            _zoomedFrom = 0;
        if (_zoomedFrom == 0 || Tilt > _tuning.MinTilt)
            Tilt -= amount * _tuning.TiltSpeed;
        else
            Distance -= amount * _tuning.TiltScaleSpeed;
        if (Tilt >= _tuning.MinTilt)
            return;
        if (_zoomedFrom == 0)
            _zoomedFrom = Distance;
        Distance -= amount * _tuning.TiltScaleSpeed;
    }

    private void LeaveRole()
    {
        if (bEnableRotateFollow)
            bEnableRotateFollow = false;
    }

    private bool IsOnWindow(Vector2 place) => World.Pointers.IsOverWindow(new(-1, place, Vector2.Zero, TouchPhase.Began));
}
