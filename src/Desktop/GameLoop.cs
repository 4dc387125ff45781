using System.Diagnostics;
using System.IO;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Desktop.Journeys;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Sound;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Desktop;

/// <summary>
/// Runs a world in the window, frame after frame: the game or, where one is asked for, a stage. On a stage, Page Up and Page
/// Down lead to its neighbours.
/// </summary>
/// <param name="early">For the game itself, not for stages.</param>
internal sealed class GameLoop(GameWindow window, LaunchOptions options, HeadStart? early)
{
    private const double TestFrame = 1 / 60.0;

    /// <summary>
    /// Loading goes on a little in each frame. Who waits for it needs only some of them as pictures, and each takes time from it.
    /// </summary>
    public static readonly TimeSpan BetweenHurriedPictures = TimeSpan.FromSeconds(0.05);

    private readonly Stopwatch _sinceFrame = Stopwatch.StartNew();
    private readonly ScenePace? _pace = Screen.IsSoftwareRendered && !options.IsOffscreen ? new() : null;
    private readonly Stopwatch _sincePicture = Stopwatch.StartNew();
    private int _frame;
    private bool _isHurried;
    private bool _compilesWorld;
    private volatile bool _hasQuit;

    private bool IsDone => window.IsClosing || _hasQuit || (options.Frames > 0 && _frame >= options.Frames);

    public void Run()
    {
        Stage? stage = options.EntersWorld ? new WorldStage { Window = options.Window, Lines = options.Said, Presses = options.Pressed }
            : options.Stage == null ? null
            : StageList.Named(options.Stage);
        LogSystem.mDebugLevel = EnumLogLevel.Warning;
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Quit);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Quit);
        using var left = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Quit);
        while (!IsDone)
        {
            stage = Show(stage);
            if (!IsDone)
                Bundles.CollectGarbage();
        }
    }

    /// <summary>The system wants the game to end. It does so in order, unless somebody asks twice.</summary>
    private void Quit(PosixSignalContext signal)
    {
        signal.Cancel = !_hasQuit;
        _hasQuit = true;
    }

    /// <summary>Returns the stage that the player wants to see next.</summary>
    private Stage? Show(Stage? stage)
    {
        var world = early?.World ?? new World();
        world.Bundles.WaitsForWorkers = options.IsOffscreen;
        world.Input.Device = window;
        using var recording = options.Sound != null ? new SoundFile(world, options.Sound) : null;
        using var speakers = options.Sound != null || options.IsOffscreen ? null : new Speakers(world.Sound);
        using var painter = new Painter(window, world);
        var exit = new Node("Exit") { KeepsAcrossScenes = true }.AddComponent<ExitSign>();
        exit.Asked = () => _hasQuit = true;
        using var services = early == null ? null : LaunchGame(early);
        GameWindow.LostDisplay = () => services?.Dispose();
        if (stage != null)
            window.Title = $"Orrin: {stage.Name} (Page Up and Page Down for other stages)";
        stage?.Build();
        bool awaitsOrders = options.Obeys;
        while (!IsDone)
        {
            // Where the way into the world is taken by itself, they count from then on.
            if (awaitsOrders && stage is null or WorldStage { HasArrived: true })
            {
                new Node(nameof(Obedience)) { KeepsAcrossScenes = true }.AddComponent<Obedience>();
                awaitsOrders = false;
            }
            if (stage is not WorldStage { HasArrived: false })
                _frame++;
            RunFrame(world, painter);
            speakers?.Step();
            services?.Step();
            CompileWorldAhead();
            int step = (world.Input.WasPressed(Key.PageDown) ? 1 : 0) - (world.Input.WasPressed(Key.PageUp) ? 1 : 0);
            if (stage == null || step == 0)
                continue;
            stage = StageList.Beside(stage, step);
            break;
        }

        exit.Asked = null;
        Stage.Leave(world);
        return stage;
    }

    /// <summary>While the player is at the login: what is recorded of a start is full long before the world.</summary>
    private void CompileWorldAhead()
    {
        if (_compilesWorld || Instance.Get<LoginStageLoader>().OrNull() is not { IsLoaded: true })
            return;
        _compilesWorld = true;
        Task.Run(static () => Program.CompileAhead("world"));
    }

    /// <summary>Answers the services that the game needs from here; null when it has its own.</summary>
    private LocalServices? LaunchGame(HeadStart early)
    {
        World.Current.Bundles.RequireBuiltIn();
        var services = early.Services;
        FirstScene.Build(services?.Profile);
        return services;
    }

    private void RunFrame(World world, Painter painter)
    {
        window.ReadEvents();

        // Nobody sees these pictures.
        bool isLeftOut = _isHurried && !options.IsOffscreen && _sincePicture.Elapsed < BetweenHurriedPictures;
        painter.IsPaused = isLeftOut || window.IsMinimized || (options.IsOffscreen && !IsDone);
        double passed = _sinceFrame.Elapsed.TotalSeconds;
        _sinceFrame.Restart();

        // Pictures for looking at must not depend on how fast the machine is. Who plays with others goes by the real time.
        world.Step(options is { IsOffscreen: true, Obeys: false } ? TestFrame : passed);
        if (options is { IsOffscreen: true, Obeys: true })
            Thread.Sleep(TimeSpan.FromSeconds(TestFrame));
        if (options.Shot != null && IsDone)
            File.WriteAllBytes(options.Shot, Pictures.CaptureScreen().EncodePng());
        _isHurried = Screen.IsHurried;
        if (isLeftOut)
        {
            Screen.Rest();
            return;
        }
        window.Present();
        _sincePicture.Restart();
        _pace?.CountFrame(_isHurried);
    }
}
