using System.Numerics;
using Orrin.Engine.Sound;

namespace Orrin.Client.Movement;

/// <summary>The camera's audio listener, its shaking and its field of view.</summary>
public partial class FirstPersonCameraControl
{
    private const int DefaultFieldOfView = 30;

    /// <summary>The part of the screen by which windows move for a unit of their shaking.</summary>
    private const float WindowShiftPerUnit = 0.1f;

    private readonly CameraShake _shake = new();
    private AudioListener? _defaultListener;
    private AudioListener? _listener;

    /// <summary>The vertical field of view in degrees. A negative value sets the default.</summary>
    public int ViewField
    {
        get;
        set
        {
            field = value < 0 ? DefaultFieldOfView : value;
            _camera.FieldOfView = field;
        }
    }

    /// <summary>Replaces the audio listener.</summary>
    public void ChangeAL(AudioListener? al)
    {
        if (al == null)
            return;
        if (_listener != null)
            _listener.Enabled = false;
        _listener = al;
        _listener.Enabled = true;
    }

    /// <summary>Returns to the audio listener of the role or, without one, to the camera's own.</summary>
    public void ResetAL() => ChangeAL(ObjectManager.mRole?.al.OrNull() ?? _defaultListener);

    /// <param name="shakeAmount">The amplitude of the position, along the camera's axes.</param>
    /// <param name="rotationAmount">In degrees.</param>
    /// <param name="distance">A factor for both amplitudes.</param>
    /// <param name="speed">The angular frequency in radians per second.</param>
    /// <param name="decay">The part of its strength that each oscillation loses, from 0 to 1.</param>
    /// <param name="shakeUI">Whether the windows shake, too.</param>
    public void StartShakeCamera(
        int numberOfShakes, Vector3 shakeAmount, Vector3 rotationAmount, float distance, float speed, float decay, bool shakeUI,
        float guiShakeModifier, bool multiplyByTimeScale, Action? callback = null) =>
        _shake.Start(new(numberOfShakes, shakeAmount, rotationAmount, distance, speed, decay, shakeUI ? guiShakeModifier : 0, callback));

    /// <summary>Moves the windows by moving the viewport of their camera.</summary>
    private void ShakeWindows()
    {
        var viewport = new Rect(_shake.WindowOffset.X * WindowShiftPerUnit, _shake.WindowOffset.Y * WindowShiftPerUnit, 1, 1);
        if (UIManager.uiCamera.OrNull() is { } camera && camera.Viewport != viewport)
            camera.Viewport = viewport;
    }

    /// <summary>Changes the field of view for a moment.</summary>
    /// <param name="zoomDist">In degrees.</param>
    public void AutoZoomInAndZoomOutCamera(float zoomInTime, float zoomWaitTime, float zoomOutTime, float zoomDist, float angle)
    {
        mbInterruption = false;
        StopRoutine(nameof(Pulse));
        StartRoutine(Pulse(zoomInTime, zoomWaitTime, zoomOutTime, ViewField + zoomDist));
    }

    /// <summary>Doesn't zoom: the field of view returns by itself.</summary>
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
