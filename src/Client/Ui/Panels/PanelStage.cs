using System.Numerics;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;

namespace Orrin.Client.Ui;

/// <summary>
/// A stage that opens a window. The window manager, texts and tables are ready. Derived stages open their window and give it sample data.
/// </summary>
public abstract class PanelStage : Stage
{
    private const double FrameSeconds = 1 / 60.0;

    private static readonly Color s_haze = new(0.62f, 0.71f, 0.71f);

    public sealed override void Build()
    {
        BuildWorld();
        Camera uiCamera = new Node("UICamera", new Node("UI")) { Tag = "UICamera" }.AddComponent<Camera>();
        (uiCamera.IsOrthographic, uiCamera.Clear, uiCamera.Depth) = (true, CameraClear.Depth, 10);
        uiCamera.BaseMask = GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel;
        new Node("timers").AddComponent<TimerDriver>().Node.AddComponent<CounterDriver>();

        (Config.assetLoadFrom, Config.mbDynamicRes) = (AssetLoadFrom.Bundle, true);
        GameLoader.Create();
        PoolManagerUtils.Init();
        TemplateManager.Init(null);
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        TaskManager.Init(null);
        TextManager.SetQueryString();
        // The last stage may have been in a battle, which would delay some windows.
        GameSceneManager.sceneID = -1;
        FinishLoading();
        UIManager.Init();
        FinishLoading();
        Open();
        FinishLoading();
    }

    protected abstract void Open();

    /// <summary>Runs frames until several in a row have loaded nothing, because what has loaded may request more.</summary>
    protected static void FinishLoading()
    {
        var world = World.Current;
        for (int idleFrames = 0; idleFrames < 3; idleFrames++)
        {
            world.Step(FrameSeconds);
            if (!world.Bundles.IsLoading)
                continue;
            idleFrames = -1;
            Thread.Sleep(1);
        }
    }

    /// <summary>Updates the counters in texts, which otherwise the game's main loop does.</summary>
    private sealed class CounterDriver : Component
    {
        protected override void OnFrame() => Instance.Get<Game>()!.PerTimerCounter.Tick((int)(World.Clock.FrameTime * 1000));
    }

    /// <summary>Makes the main camera and what it sees. By default, this is a plain with hills in the haze.</summary>
    protected virtual void BuildWorld()
    {
        Camera camera = new Node("camera") { Tag = "MainCamera", Position = new(0, 3, -12), EulerAngles = new(8, 0, 0) }
            .AddComponent<Camera>();
        (camera.BaseMask, camera.Background) = (GameLayer.Mask_Default, s_haze);
        camera.Node.AddComponent<ScreenCapturer>();
        var atmosphere = World.Current.Atmosphere;
        (atmosphere.Fog, atmosphere.FogColor, atmosphere.FogEnd, atmosphere.Sky) = (FogKind.Linear, s_haze, 300,
            new Material("Vururodidi/Skybox/Procedural"));
        new Node("sun") { LocalEulerAngles = new(30, 70, 0) }.AddComponent<Light>().Color = new(1, 0.92f, 0.78f);
        Add(MeshShapes.Cube, new(0, -0.5f, 0), new(900, 1, 900), new(0.36f, 0.44f, 0.28f));
        var random = new Random(3);
        for (int i = 0; i < 60; i++)
        {
            float range = 1 + i % 4, height = range * (8 + 14 * random.NextSingle());
            Vector3 position = new((i / 4 - 7 + random.NextSingle()) * 15 * range, -height / 6, 55 * range);
            Add(MeshShapes.Sphere, position, new((24 + 12 * random.NextSingle()) * range, height, 30), new(0.2f, 0.33f, 0.27f));
        }
    }

    private static void Add(Mesh mesh, Vector3 position, Vector3 size, Color color)
    {
        MeshRenderer renderer = new Node("thing") { Position = position, LocalScale = size }.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.Material) = (mesh, new Material("Vururodidi/Diffuse") { Color = color });
    }
}
