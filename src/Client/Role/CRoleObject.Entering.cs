using Orrin.Client.Movement;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>The camera and the audio listener that follow the role.</summary>
public partial class CRoleObject
{
    /// <summary>The audio listener on the role's model; null before the role is ready.</summary>
    public AudioListener? al;

    [LiveResult]
    private static FirstPersonCameraControl? Camera => Instance.Get<FirstPersonCameraControl>().OrNull();

    private static void InitCamera() => Camera?.InitCamera();

    private void AddAudioListener()
    {
        if (al == null && mVisualTrans != null)
            al = mVisualTrans.AddComponent<AudioListener>();
        if (Camera is not { } camera)
            return;
        camera.Enabled = true;

        // Sounds come from the left or right as the camera sees it, wherever the role looks.
        if (al != null)
            al.View = camera.Node;
        camera.ChangeAL(al);
    }

    private void RemoveAudioListener()
    {
        al.OrNull()?.Destroy();
        al = null;
        Camera?.ResetAL();
    }
}
