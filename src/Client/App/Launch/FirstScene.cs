using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.App;

/// <summary>What is there before anything is loaded: the cameras, the clock of the timers, and the launch.</summary>
public static class FirstScene
{
    /// <summary>Has workers read what the first pictures need, while the program still opens its window.</summary>
    public static void Prepare(World world)
    {
        Task.Run(static () => ComponentTypes.Find(nameof(GuideUI)));
        world.Bundles.PrepareBuiltIn(BuiltInWindow.Folder + nameof(GuideUI));
        IconAtlases.Prepare(world.Bundles);
    }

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

    /// <summary>
    /// One for the world and one for the windows. Whoever leads the first moves the rig above it; clips and shakes move the camera itself.
    /// </summary>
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
