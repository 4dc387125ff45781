using Orrin.Client.Presentation;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Where the camera begins.</summary>
public partial class FirstPersonCameraControl
{
    /// <summary>Begins behind its target.</summary>
    public void InitCamera()
    {
        // The tables may have come after the camera.
        _tuning = new();
        _fightStand = _tuning.Fight;
        bool isFree = SceneConfigManager.GetCameraInfo(GameSceneManager.mstrSceneID)?.CameraView == (int)EnumView.Free;
        SetCameraImmediately();
        if (!SystemSetting.BCameraFree && isFree)
            ResetFixedView();
        Settle();
    }

    public void SetCameraOffSet(string pos, string rot)
    {
        (mOffsetPos, mOffsetRot) = (UtilTools.ParseVector3(pos), UtilTools.ParseVector3(rot));
        SetCameraImmediately();
    }

    /// <summary>Goes to its place without a swing.</summary>
    public void SetCameraImmediately()
    {
        if (target == null)
            return;
        var angles = target.EulerAngles + mOffsetRot;
        Rotation = angles.Y;
        Tilt = Math.Clamp(angles.X, _tuning.MinTilt, _tuning.MaxTilt);
        Distance = (mOffsetPos - s_focus).Length();
        Settle();
    }

    public void ResetFixedView() => (Distance, Tilt) = _tuning.Fixed;

    public void ResetFreeView() => (Distance, Tilt) = _tuning.Free;

    /// <summary>Back behind the target, as the view asks.</summary>
    public void ResetCameraView()
    {
        if (SystemSetting.CameraView == EnumView.Fixed)
            ResetFixedView();
        else if (SystemSetting.CameraView == EnumView.Free)
            ResetFreeView();
        if (target != null)
            Rotation = target.EulerAngles.Y;
    }

    /// <summary>Is at once where it is wanted.</summary>
    private void Settle()
    {
        if (target == null)
            return;
        (_rotationNow, _tiltNow, _distanceNow) = (Rotation, Tilt, Distance);
        _focusNow = target.Position + s_focus;
        UpdateCamera(0);
    }
}
