using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests;

/// <summary>Plays the game for a test: starts it, waits for windows and clicks. The screenshots are in artifacts/pictures.</summary>
internal sealed class Player : IDisposable
{
    private static readonly TimeSpan s_timeout = TimeSpan.FromMinutes(3);
    // On a busy machine, three minutes may be few frames, so a timeout needs this many, too.
    private const int TimeoutFrames = 10_000;

    // The game keeps references to its world and window for the whole run, so all tests of a process share them.
    private static readonly GameWindow s_window =
        new(new("launch") { IsOffscreen = true, PrefersSpeed = true, Width = 1280, Height = 720 });
    private static readonly World s_world = new() { Bundles = { WaitsForWorkers = true }, Input = { Device = s_window } };

    private readonly Painter _painter = new(s_window, s_world) { IsPaused = true };
    private readonly string _userData = Directory.CreateTempSubdirectory("orrin").FullName;
    private readonly string _folder;
    private readonly List<Task> _saves = [];

    /// <param name="folder">The folder of the screenshots.</param>
    public Player(Platform profile, string folder)
    {
        Folders.UserData = _userData;
        Texture.DecodesLazily = Bundles.SkipsGarbageCollection = true;
        // The processor draws, so half the resolution has to do.
        Screen.AffordableSceneScale = 0.5f;
        _folder = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "../pictures", folder)).FullName;
        // Without a graphics card, the game would leave out effects by default.
        Preferences.Set(nameof(SystemSetting.ImageQuality), (int)GameQuality.HIGH);
        FirstScene.Build(profile);
    }

    /// <summary>The duration of a frame in seconds while the player waits. A longer one is as on a slow machine.</summary>
    public double FrameTime { get; set; } = 1 / 30.0;

    public void WaitUntil(Func<bool> condition, string description)
    {
        var since = Stopwatch.StartNew();
        for (int frames = 0; !condition(); frames++)
        {
            Assert.True(since.Elapsed < s_timeout || frames < TimeoutFrames,
                $"the player waits for {description}, and the game shows {DescribeWindows()}");
            Step(FrameTime);
            Thread.Sleep(1);
        }
    }

    public void Wait(double seconds)
    {
        double end = s_world.Clock.Time + seconds;
        WaitUntil(() => s_world.Clock.Time >= end, "nothing");
    }

    public void WaitFor<T>() where T : PanelLogic =>
        WaitUntil(() => UIManager.GetPanelScript<T>() is { } panel && panel.IsShow() && panel.Node.Active, typeof(T).Name);

    /// <summary>Clicks a button of a window as soon as it is visible and usable, even if something covers it.</summary>
    public void Click<T>(string button) where T : PanelLogic
    {
        WaitFor<T>();
        Click(UIManager.GetPanelScript<T>()!.Node, button);
    }

    /// <summary>Signs in as a guest and creates a role.</summary>
    public void EnterWorld()
    {
        Click<LoginPanel>("LoginInBtn");
        Click<LoginPanel>("GuideLoginBtn");
        Click<CreateRolePanel>("BtnCreateRole");
        WaitForRole(previous: null);
    }

    /// <summary>Waits for the role that follows the previous one: each scene has its own.</summary>
    public void WaitForRole(CRoleObject? previous) =>
        WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } role && role != previous, "the role");

    public void ClickInLauncher(string button)
    {
        WaitUntil(() => Instance.Get<GuideUI>() is { } screen && screen != null, "the launcher's screen");
        Click(s_world.FindByTag("UICamera")!, button);
    }

    /// <summary>Drags the mouse along points of the screen.</summary>
    public void Drag(IEnumerable<Vector2> points)
    {
        bool isHeld = false;
        Vector2 lastPoint = default;
        foreach (var point in points)
        {
            s_world.Input.Add(new(InputKind.MouseMove) { Position = lastPoint = point });
            if (!isHeld)
                s_world.Input.Add(new(InputKind.ButtonDown) { Position = point, Clicks = 1 });
            isHeld = true;
            Step(1 / 60.0);
        }

        s_world.Input.Add(new(InputKind.ButtonUp) { Position = lastPoint, Clicks = 1 });
        Step(1 / 60.0);
    }

    public void TakeScreenshot(string name)
    {
        _painter.IsPaused = false;
        // Soft shadows and gloss take the processor long.
        Screen.IsScenePlain = true;
        Step(1 / 60.0);
        var picture = Pictures.CaptureScreen();
        _saves.Add(Task.Run(() => File.WriteAllBytes(Path.Combine(_folder, name + ".png"), picture.EncodePng())));
        _painter.IsPaused = true;
    }

    public static MemoryUse Memory => MemoryUse.Of(s_window);

    public void Dispose()
    {
        Task.WaitAll(_saves);
        Stage.Close(s_world);
        _painter.Dispose();
        Directory.Delete(_userData, recursive: true);
    }

    private static void Step(double seconds)
    {
        Services.AdvanceTime(seconds);
        s_world.Step(seconds);
    }

    private void Click(Node window, string name)
    {
        Button? button = null;
        WaitUntil(
            () => (button = window.FindChild(name)?.GetComponent<Button>()) is { IsLive: true, Usable: true }, $"a button named {name}");
        button!.Clicked.Raise(button.Node);
    }

    private static string DescribeWindows() => string.Join(", ", UIManager.panelMap.Values.Where(panel => panel != null && panel.IsShow())
        .Select(panel => panel is SystemPrompt ? $"'{panel.Node.FindChild("content")!.GetComponent<Text>()!.Content}'" : panel.panelName));
}
