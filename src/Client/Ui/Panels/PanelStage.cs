using System.Numerics;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Client.Ui;

/// <summary>
/// A place for a window of the game: the manager, the texts and the tables are there, and behind it a bit of the world. A window's own stage
/// only opens it, with data to look at.
/// </summary>
public abstract class PanelStage : Stage
{
    private const double Frame = 1 / 60.0;

    private static readonly Color s_haze = new(0.62f, 0.71f, 0.71f);

    public sealed override void Build()
    {
        BuildWorld();
        Camera eye = new Node("UICamera", new Node("UI")) { Tag = "UICamera" }.AddComponent<Camera>();
        (eye.IsOrthographic, eye.Clear, eye.Depth) = (true, CameraClear.Depth, 10);
        eye.BaseMask = GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel;
        new Node("timers").AddComponent<TimerDriver>().Node.AddComponent<CounterDriver>();

        (Config.assetLoadFrom, Config.mbDynamicRes) = (AssetLoadFrom.Bundle, true);
        GameLoader.Create();
        PoolManagerUtils.Init();
        TemplateManager.Init(null);
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        TextManager.SetQueryString();
        Settle();
        UIManager.Init();
        Open();
        Settle();
    }

    /// <summary>Opens the window as the game does.</summary>
    protected abstract void Open();

    /// <summary>Steps until everything that was asked for is there. An answer may ask for more in the next frames.</summary>
    protected static void Settle()
    {
        var world = World.Current;
        for (int quiet = 0; quiet < 3; quiet++)
        {
            world.Step(Frame);
            if (!world.Bundles.IsLoading)
                continue;
            quiet = -1;
            Thread.Sleep(1);
        }
    }

    /// <summary>Ticks the counters of texts, as the game's step does.</summary>
    private sealed class CounterDriver : Component
    {
        protected override void OnFrame() => Instance.Get<Game>()!.PerTimerCounter.Tick((int)(World.Clock.FrameTime * 1000));
    }

    /// <summary>Makes the main camera and what it sees: a hill with a few stones under a low sun.</summary>
    protected virtual void BuildWorld()
    {
        Camera camera = new Node("camera") { Tag = "MainCamera", Position = new(0, 3, -12), EulerAngles = new(8, 0, 0) }.AddComponent<Camera>();
        (camera.BaseMask, camera.Clear, camera.Background) = (GameLayer.Mask_Default, CameraClear.Color, s_haze);
        camera.Node.AddComponent<ScreenCapturer>();
        (World.Current.Atmosphere.Fog, World.Current.Atmosphere.FogColor, World.Current.Atmosphere.FogEnd) = (FogKind.Linear, s_haze, 60);
        new Node("sun") { LocalEulerAngles = new(30, 30, 0) }.AddComponent<Light>();
        Add(MeshShapes.Sphere, new(0, -40, 10), new(80), new(0.36f, 0.46f, 0.3f));
        for (int i = 0; i < 7; i++)
            Add(MeshShapes.Cube, new(i * 3 - 9, 0.6f, i * i % 5 * 2), new(1 + i % 3 * 0.5f, 2 + i % 2, 1), new(0.55f, 0.5f, 0.44f));
    }

    private static void Add(Mesh mesh, Vector3 place, Vector3 size, Color color)
    {
        MeshRenderer thing = new Node("thing") { Position = place, LocalScale = size }.AddComponent<MeshRenderer>();
        (thing.Mesh, thing.Material) = (mesh, new Material("Vururodidi/Diffuse") { Color = color });
    }
}
