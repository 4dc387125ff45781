using Orrin.Client.Presentation;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>The camera's initial and default views.</summary>
public partial class FirstPersonCameraControl
{
    /// <summary>Reads the camera's settings, and sets the initial view.</summary>
    public void InitCamera()
    {
        // The tables may have been loaded after the camera was created.
        _tuning = new();
        _fightStand = _tuning.Fight;
        bool isFree = SceneConfigManager.GetCameraInfo(GameSceneManager.mstrSceneID)?.CameraView == (int)EnumView.Free;
        SetCameraImmediately();
        if (!SystemSetting.BCameraFree && isFree)
            ResetFixedView();
        SkipTransition();
    }

    public void SetCameraOffSet(string pos, string rot)
    {
        (mOffsetPos, mOffsetRot) = (UtilTools.ParseVector3(pos), UtilTools.ParseVector3(rot));
        SetCameraImmediately();
    }

    /// <summary>Turns the camera to the initial view of the target, without a transition.</summary>
    public void SetCameraImmediately()
    {
        if (target == null)
            return;
        var angles = target.EulerAngles + mOffsetRot;
        Rotation = angles.Y;
        Tilt = Math.Clamp(angles.X, _tuning.MinTilt, _tuning.MaxTilt);
        Distance = (mOffsetPos - s_focus).Length();
        SkipTransition();
    }

    public void ResetFixedView() => (Distance, Tilt) = _tuning.Fixed;

    public void ResetFreeView() => (Distance, Tilt) = _tuning.Free;

    /// <summary>Returns the camera to behind its target, with the default distance and tilt of the player's view.</summary>
    public void ResetCameraView()
    {
        if (SystemSetting.CameraView == EnumView.Fixed)
            ResetFixedView();
        else if (SystemSetting.CameraView == EnumView.Free)
            ResetFreeView();
        if (target != null)
            Rotation = target.EulerAngles.Y;
    }

    private void SkipTransition()
    {
        if (target == null)
            return;
        (_rotationNow, _tiltNow, _distanceNow) = (Rotation, Tilt, Distance);
        _focusNow = target.Position + s_focus;
        UpdateCamera(0);
    }
}
