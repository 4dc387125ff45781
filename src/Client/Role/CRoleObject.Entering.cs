using Orrin.Client.Movement;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>What the player sees and hears first of a scene.</summary>
public partial class CRoleObject
{
    /// <summary>The ear through which the player hears the scene; null before the role is ready.</summary>
    public AudioListener? al;

    [LiveResult]
    private static FirstPersonCameraControl? Camera => Instance.Get<FirstPersonCameraControl>().OrNull();

    private static void InitCamera() => Camera?.InitCamera();

    private void HearThroughRole()
    {
        if (al == null && mVisualTrans != null)
            al = mVisualTrans.AddComponent<AudioListener>();
        if (Camera is not { } camera)
            return;
        camera.Enabled = true;

        // What is on the left of the picture is heard there, however the role stands.
        if (al != null)
            al.View = camera.Node;
        camera.ChangeAL(al);
    }

    private void StopListening()
    {
        al.OrNull()?.Destroy();
        al = null;
        Camera?.ResetAL();
    }
}
