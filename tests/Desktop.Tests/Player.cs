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

/// <summary>Somebody who starts the game, waits for what he wants to see, and presses it. What he saw lies in artifacts/pictures.</summary>
internal sealed class Player : IDisposable
{
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(3);
    // On a busy machine three minutes are few pictures, and little happens in them.
    private const int PatiencePictures = 10_000;

    // What a game keeps for the whole run belongs to its world and window, and a process has one of each.
    private static readonly GameWindow s_window =
        new(new("launch") { IsOffscreen = true, PrefersSpeed = true, Width = 1280, Height = 720 });
    private static readonly World s_world = new() { Bundles = { WaitsForWorkers = true }, Input = { Device = s_window } };

    private readonly Painter _painter = new(s_window, s_world) { IsPaused = true };
    private readonly string _userData = Directory.CreateTempSubdirectory("orrin").FullName;
    private readonly string _album;
    private readonly List<Task> _pictures = [];

    /// <param name="album">Where his pictures go.</param>
    public Player(Platform profile, string album)
    {
        Folders.UserData = _userData;
        Texture.DecodesLazily = Bundles.SkipsGarbageCollection = true;
        // Half as fine takes the processor a quarter of the time.
        Screen.AffordableSceneScale = 0.5f;
        _album = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "../pictures", album)).FullName;
        // The processor draws, but all happens that a graphics card would show.
        Preferences.Set(nameof(SystemSetting.ImageQuality), (int)GameQuality.HIGH);
        FirstScene.Build(profile);
    }

    /// <summary>How long he looks at each picture. Slow machines draw few.</summary>
    public double FrameTime { get; set; } = 1 / 30.0;

    public void WaitUntil(Func<bool> isThere, string what)
    {
        var since = Stopwatch.StartNew();
        for (int pictures = 0; !isThere(); pictures++)
        {
            Assert.True(since.Elapsed < s_patience || pictures < PatiencePictures, $"the player waits for {what}, and sees {Describe()}");
            Step(FrameTime);
            Thread.Sleep(1);
        }
    }

    /// <summary>Looks on for a while.</summary>
    public void Watch(double seconds)
    {
        double end = s_world.Clock.Time + seconds;
        WaitUntil(() => s_world.Clock.Time >= end, "nothing");
    }

    /// <summary>Waits until a window shows and can be used.</summary>
    public void WaitFor<T>() where T : PanelLogic =>
        WaitUntil(() => UIManager.GetPanelScript<T>() is { } panel && panel.IsShow() && panel.Node.Active, typeof(T).Name);

    /// <summary>Presses a button of a window, as soon as it can be pressed.</summary>
    public void Press<T>(string button) where T : PanelLogic
    {
        WaitFor<T>();
        Press(UIManager.GetPanelScript<T>()!.Node, button);
    }

    /// <summary>Signs in as a guest and makes a role.</summary>
    public void EnterWorld()
    {
        Press<LoginPanel>("LoginInBtn");
        Press<LoginPanel>("GuideLoginBtn");
        Press<CreateRolePanel>("BtnCreateRole");
        WaitForRole(last: null);
    }

    /// <summary>Waits for the role that follows another one: each scene has its own.</summary>
    public void WaitForRole(CRoleObject? last) =>
        WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } role && role != last, "his role");

    /// <summary>Presses a button of the launcher's screen.</summary>
    public void PressLauncher(string button)
    {
        WaitUntil(() => Instance.Get<GuideUI>() is { } screen && screen != null, "the launcher's screen");
        Press(s_world.FindByTag("UICamera")!, button);
    }

    /// <summary>Leads the mouse over points of the screen, with its button held.</summary>
    public void Draw(IEnumerable<Vector2> points)
    {
        bool isHeld = false;
        Vector2 last = default;
        foreach (var point in points)
        {
            s_world.Input.Add(new(InputKind.MouseMove) { Position = last = point });
            if (!isHeld)
                s_world.Input.Add(new(InputKind.ButtonDown) { Position = point, Clicks = 1 });
            isHeld = true;
            Step(1 / 60.0);
        }

        s_world.Input.Add(new(InputKind.ButtonUp) { Position = last, Clicks = 1 });
        Step(1 / 60.0);
    }

    /// <summary>Keeps what the player sees now.</summary>
    public void Photograph(string name)
    {
        _painter.IsPaused = false;
        // From the first picture on, soft shadows and gloss are left out: they take the processor long.
        Screen.IsScenePlain = true;
        Step(1 / 60.0);
        var picture = Pictures.CaptureScreen();
        _pictures.Add(Task.Run(() => File.WriteAllBytes(Path.Combine(_album, name + ".png"), picture.EncodePng())));
        _painter.IsPaused = true;
    }

    /// <summary>What the game holds now.</summary>
    public static MemoryUse Memory => MemoryUse.Of(s_window);

    public void Dispose()
    {
        Task.WaitAll(_pictures);
        Stage.Close(s_world);
        _painter.Dispose();
        Directory.Delete(_userData, recursive: true);
    }

    private static void Step(double seconds)
    {
        Services.Pass(seconds);
        s_world.Step(seconds);
    }

    private void Press(Node window, string name)
    {
        Button? button = null;
        WaitUntil(
            () => (button = window.FindChild(name)?.GetComponent<Button>()) is { IsLive: true, Usable: true }, $"a button named {name}");
        button!.Clicked.Raise(button.Node);
    }

    private static string Describe() => string.Join(", ", UIManager.panelMap.Values.Where(panel => panel != null && panel.IsShow())
        .Select(panel => panel is SystemPrompt ? $"'{panel.Node.FindChild("content")!.GetComponent<Text>()!.Content}'" : panel.panelName));
}
