using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.App;

/// <summary>What is there before anything is loaded: the cameras, the clock of the timers, and the launch.</summary>
public static class FirstScene
{
    /// <param name="profile">Used in place of the profile that came with the program.</param>
    public static Launch Build(Platform? profile = null)
    {
        GameHooks.Set();
        MakeCameras();
        new Node("Timers") { KeepsAcrossScenes = true }.AddComponent<TimerDriver>();
        new Node("Log") { KeepsAcrossScenes = true }.AddComponent<LogRedirect>();
        var launch = new Node(Config.LaunchName).AddComponent<Launch>();
        launch.platformObj = profile;
        return launch;
    }

    /// <summary>One for the world and one for the windows. Whoever leads the first moves the rig above it; clips and shakes move the camera itself.</summary>
    internal static void MakeCameras()
    {
        var rig = new Node("FirstPersonCamera") { KeepsAcrossScenes = true };
        Camera view = new Node("MainCamera", rig) { Tag = "MainCamera" }.AddComponent<Camera>();
        (view.Background, view.Clear) = (Color.Black, CameraClear.Color);
        view.Node.AddComponent<ScreenCapturer>();

        Camera eye = new Node("UICamera", new Node("UI") { KeepsAcrossScenes = true }) { Tag = "UICamera" }.AddComponent<Camera>();
        (eye.IsOrthographic, eye.Clear, eye.Depth) = (true, CameraClear.Depth, 10);
        eye.BaseMask = GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel;
    }
}
