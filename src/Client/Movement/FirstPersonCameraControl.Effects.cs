using System.Numerics;
using Orrin.Engine.Sound;

namespace Orrin.Client.Movement;

/// <summary>What the camera hears, and what changes its view for a moment.</summary>
public partial class FirstPersonCameraControl
{
    private const int UsualField = 30;

    /// <summary>The part of the screen that windows move when the camera moves by a unit.</summary>
    private const float WindowSway = 0.1f;

    private readonly CameraShake _shake = new();
    private AudioListener? _ownEar;
    private AudioListener? _ear;

    /// <summary>Vertical angle in degrees. Below 0 stands for the usual one.</summary>
    public int ViewField
    {
        get;
        set
        {
            field = value < 0 ? UsualField : value;
            _camera.FieldOfView = field;
        }
    }

    /// <summary>Hears from somewhere else.</summary>
    public void ChangeAL(AudioListener? al)
    {
        if (al == null)
            return;
        if (_ear != null)
            _ear.Enabled = false;
        _ear = al;
        _ear.Enabled = true;
    }

    /// <summary>Hears from the role again.</summary>
    public void ResetAL() => ChangeAL(ObjectManager.mRole?.al.OrNull() ?? _ownEar);

    /// <param name="shakeAmount">How far it swings to each side, by its own directions.</param>
    /// <param name="rotationAmount">In degrees.</param>
    /// <param name="distance">The strength of the first swing.</param>
    /// <param name="speed">Radians of a swing in a second.</param>
    /// <param name="decay">What each swing loses of the one before, from 0 to 1.</param>
    /// <param name="shakeUI">Windows shake too.</param>
    public void StartShakeCamera(
        int numberOfShakes, Vector3 shakeAmount, Vector3 rotationAmount, float distance, float speed, float decay, bool shakeUI,
        float guiShakeModifier, bool multiplyByTimeScale, Action? callback = null) =>
        _shake.Start(new(numberOfShakes, shakeAmount, rotationAmount, distance, speed, decay, shakeUI ? guiShakeModifier : 0, callback));

    /// <summary>Windows move within their picture.</summary>
    private void ShakeWindows()
    {
        var place = new Rect(_shake.WindowOffset.X * WindowSway, _shake.WindowOffset.Y * WindowSway, 1, 1);
        if (UIManager.uiCamera.OrNull() is { } camera && camera.Viewport != place)
            camera.Viewport = place;
    }

    /// <summary>Changes the angle of view for a moment.</summary>
    /// <param name="zoomDist">In degrees.</param>
    public void AutoZoomInAndZoomOutCamera(float zoomInTime, float zoomWaitTime, float zoomOutTime, float zoomDist, float angle)
    {
        mbInterruption = false;
        StopRoutine(nameof(Pulse));
        StartRoutine(Pulse(zoomInTime, zoomWaitTime, zoomOutTime, ViewField + zoomDist));
    }

    /// <summary>Kept for who gets off a mount: the camera swings back by itself.</summary>
    public void ZoomOutCamera(float zoomTime, float zoomDist) => mbInterruption = false;

    private IEnumerator<Wait?> Pulse(float inTime, float waitTime, float outTime, float field)
    {
        float start = _camera.FieldOfView;
        for (float time = 0; time < inTime && !mbInterruption; time += (float)World.Clock.FrameTime)
        {
            _camera.FieldOfView = float.Lerp(start, field, time / inTime);
            yield return null;
        }
        for (float time = 0; time < waitTime && !mbInterruption; time += (float)World.Clock.FrameTime)
            yield return null;

        float end = _camera.FieldOfView;
        for (float time = 0; time < outTime; time += (float)World.Clock.FrameTime)
        {
            _camera.FieldOfView = float.Lerp(end, ViewField, time / outTime);
            yield return null;
        }
        _camera.FieldOfView = ViewField;
    }
}
