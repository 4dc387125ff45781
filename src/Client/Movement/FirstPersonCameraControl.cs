using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Sound;

namespace Orrin.Client.Movement;

/// <summary>The camera that follows the player's role.</summary>
public partial class FirstPersonCameraControl : Component
{
    public Vector3 mOffsetPos;
    public Vector3 mOffsetRot;

    /// <summary>Moved by windows that take part of the screen, in the camera's own directions.</summary>
    public Vector3 CameraOffsetPos;

    /// <summary>It doesn't follow for now.</summary>
    public bool mbInterruption;

    /// <summary>Off, it stays where it is and only turns.</summary>
    public bool FollowingTarget = true;

    /// <summary>Written by the main window when it hides.</summary>
    public bool bShowResetCam = true;

    /// <summary>Told the camera's angles in every step, for the small map.</summary>
    public Action<Vector3>? drugRotateAction;

    /// <summary>How far away the player wants it.</summary>
    public float Distance;

    /// <summary>From where he wants to look, in degrees.</summary>
    public float Rotation;

    /// <summary>Downwards, in degrees.</summary>
    public float Tilt;

    /// <summary>Whom it follows; the player's own role when it is null.</summary>
    public Node? target { get; set; }

    /// <summary>Vertical angle in degrees.</summary>
    public int ViewField { get; set; }

    /// <summary>Turns slowly behind the role while it walks by itself, until the player turns the camera.</summary>
    public bool bEnableRotateFollow { get; set; }

    /// <summary>Off, the world isn't drawn.</summary>
    public bool CameraRender { get; set; } = true;

    /// <summary>Keeps behind the role, as in a leap.</summary>
    /// <param name="bChangeDis">At the distance for leaps.</param>
    public void SetFixedTarget(bool fixTarget, bool bChangeDis) => Unbuilt.Here();

    /// <summary>Hears from somewhere else.</summary>
    public void ChangeAL(AudioListener? al) => Unbuilt.Here();

    /// <summary>Hears from the role again.</summary>
    public void ResetAL() => Unbuilt.Here();

    /// <summary>Begins behind its target.</summary>
    public void InitCamera() => Unbuilt.Here();

    public void SetCameraOffSet(string pos, string rot) => Unbuilt.Here();

    /// <summary>Goes to its place without a swing.</summary>
    public void SetCameraImmediately() => Unbuilt.Here();

    public void ResetFixedView() => Unbuilt.Here();

    public void ResetFreeView() => Unbuilt.Here();

    public void ResetCameraView() => Unbuilt.Here();

    /// <param name="shakeUI">Windows shake too.</param>
    public void StartShakeCamera(
        int numberOfShakes, Vector3 shakeAmount, Vector3 rotationAmount, float distance, float speed, float decay, bool shakeUI,
        float guiShakeModifier, bool multiplyByTimeScale, Action? callback = null) => Unbuilt.Here();

    /// <summary>Changes the angle of view for a moment.</summary>
    public void AutoZoomInAndZoomOutCamera(float zoomInTime, float zoomWaitTime, float zoomOutTime, float zoomDist, float angle) => Unbuilt.Here();

    public void ZoomOutCamera(float zoomTime, float zoomDist) => Unbuilt.Here();
}
