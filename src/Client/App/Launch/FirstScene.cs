using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>The scene in which the game starts: the cameras, the timers, the log and the launch.</summary>
public static class FirstScene
{
    /// <summary>Loads in the background what the first frames need.</summary>
    public static void Prepare(World world)
    {
        Task.Run(static () => ComponentTypes.Find(nameof(GuideUI)));
        world.Bundles.PrepareBuiltIn(BuiltInWindow.Folder + nameof(GuideUI));
        IconAtlases.Prepare(world.Bundles);
    }

    /// <param name="profile">Replaces the packaged profile.</param>
    public static Launch Build(Platform? profile = null)
    {
        GameHooks.Set();
        CreateCameras();
        new Node("Timers") { KeepsAcrossScenes = true }.AddComponent<TimerDriver>();
        new Node("Log") { KeepsAcrossScenes = true }.AddComponent<LogRedirect>();
        var launch = new Node(Config.LaunchName).AddComponent<Launch>();
        launch.platformObj = profile;
        return launch;
    }

    /// <summary>
    /// Creates one camera for the world and one for the windows. Camera controls move the rig above the first one; clips move the camera
    /// itself.
    /// </summary>
    internal static void CreateCameras()
    {
        var rig = new Node("FirstPersonCamera") { KeepsAcrossScenes = true };
        Camera mainCamera = new Node("MainCamera", rig) { Tag = "MainCamera" }.AddComponent<Camera>();
        (mainCamera.Background, mainCamera.Clear) = (Color.Black, CameraClear.Color);
        mainCamera.Node.AddComponent<ScreenCapturer>();

        Camera uiCamera = new Node("UICamera", new Node("UI") { KeepsAcrossScenes = true }) { Tag = "UICamera" }.AddComponent<Camera>();
        (uiCamera.IsOrthographic, uiCamera.Clear, uiCamera.Depth) = (true, CameraClear.Depth, 10);
        uiCamera.BaseMask = GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel;
    }
}
