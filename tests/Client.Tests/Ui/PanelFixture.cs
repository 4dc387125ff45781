using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Ui;

/// <summary>
/// For tests of windows. Has the window manager and the packed layouts, but no server and no screen. A test fails if anything reports an
/// error that it doesn't expect.
/// </summary>
public abstract class PanelFixture : IDisposable
{
    private const double FrameSeconds = 1 / 60.0;

    protected PanelFixture()
    {
        Screen.Resize(1136, 640);
        TimerManager.ClearTimer();
        TextManager.clearAllData();
        World = new World { Bundles = { WaitsForWorkers = true } };
        Instance.Clean<FirstPersonCameraControl>(); // that of an earlier test
        Faults.Reported += Errors.Add;
        Config.mstrLocalRootPath = "none";
        (Config.assetLoadFrom, Config.mbDynamicRes) = (AssetLoadFrom.Bundle, true);
        GameLoader.Create();
        PoolManagerUtils.Init();
        new Node("timers").AddComponent<TimerDriver>();
        MainCamera = new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        new Node("UICamera", new Node("UI")) { Tag = "UICamera" }.AddComponent<Camera>().IsOrthographic = true;
        UIManager.Init();
        TrialPanel.Prepare();
        FinishLoading();
    }

    protected World World { get; }

    protected Camera MainCamera { get; }

    protected List<string> Errors { get; } = [];

    protected static Node? NodeOf(string panel) => UIManager.GetPanelScript(panel)?.Node;

    /// <summary>The text of a window's node, which is given by its name or path.</summary>
    protected static string TextOf(string panel, string node) => NodeOf(panel).FindChild(node)!.GetComponent<Text>()!.Content;

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        UIManager.ClearAllPanel();
        World.Step(FrameSeconds);
        Stage.Close(World);
        Faults.Reported -= Errors.Add;
        ResourceManager.Clear();
        TextManager.clearAllData();
        Assert.True(Errors.Count == 0, string.Join('\n', Errors));
    }

    /// <summary>Runs frames until nothing is loading any more. Something that has loaded may request more in the next frame.</summary>
    protected void FinishLoading()
    {
        for (int idleFrames = 0; idleFrames < 3; idleFrames++)
        {
            World.Step(FrameSeconds);
            if (World.Bundles.IsLoading)
                idleFrames = -1;
        }
    }

    protected void Wait(double seconds)
    {
        for (double elapsed = 0; elapsed < seconds; elapsed += FrameSeconds)
            World.Step(FrameSeconds);
    }

    /// <summary>Clicks in the middle of a node of a window.</summary>
    protected void Click(string panel, string node)
    {
        var area = NodeOf(panel)!.FindChild(node)!.Area!;
        ClickAt(area.ToScreen(area.Rect.Centre));
    }

    protected void ClickAt(Vector2 position)
    {
        World.Input.Add(new(InputKind.MouseMove) { Position = position });
        World.Input.Add(new(InputKind.ButtonDown) { Position = position, Clicks = 1 });
        World.Step(FrameSeconds);
        World.Input.Add(new(InputKind.ButtonUp) { Position = position, Clicks = 1 });
        World.Step(FrameSeconds);
    }

    protected void PressKey(Key key)
    {
        World.Input.Add(new(InputKind.KeyDown) { Key = key });
        World.Step(FrameSeconds);
        World.Input.Add(new(InputKind.KeyUp) { Key = key });
        World.Step(FrameSeconds);
    }
}
