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
/// Runs the game in the window, or a stage if one is given. On a stage, Page Up and Page Down open the previous and the next one.
/// </summary>
/// <param name="preparation">Null for stages.</param>
internal sealed class GameLoop(GameWindow window, LaunchOptions options, LaunchPreparation? preparation)
{
    private const double OffscreenFrameSeconds = 1 / 60.0;

    /// <summary>
    /// The interval at which frames are drawn while the game loads. The others aren't drawn, since that would delay loading.
    /// </summary>
    public static readonly TimeSpan LoadingPictureInterval = TimeSpan.FromSeconds(0.05);

    private readonly Stopwatch _sinceFrame = Stopwatch.StartNew();
    private readonly SceneResolution? _sceneResolution = Screen.IsSoftwareRendered && !options.IsOffscreen ? new() : null;
    private readonly Stopwatch _sincePicture = Stopwatch.StartNew();
    private int _frame;
    private bool _isHurried;
    private bool _compilesWorld;
    private volatile bool _hasQuit;

    private bool IsDone => window.IsClosing || _hasQuit || (options.Frames > 0 && _frame >= options.Frames);

    public void Run()
    {
        Stage? stage = options.EntersWorld ? new WorldStage { Window = options.Window, ConsoleLines = options.ConsoleLines,
            ClickedNodes = options.ClickedNodes }
            : options.Stage == null ? null
            : StageList.Find(options.Stage);
        LogSystem.mDebugLevel = EnumLogLevel.Warning;
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Quit);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Quit);
        using var left = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Quit);
        while (!IsDone)
        {
            stage = RunStage(stage);
            if (!IsDone)
                Bundles.CollectGarbage();
        }
    }

    /// <summary>The system asks the game to end, and it closes properly. A second signal ends it at once.</summary>
    private void Quit(PosixSignalContext signal)
    {
        signal.Cancel = !_hasQuit;
        _hasQuit = true;
    }

    /// <summary>Runs a stage, or the game if it is null. Returns the stage that the player opens next.</summary>
    private Stage? RunStage(Stage? stage)
    {
        var world = preparation?.World ?? new World();
        world.Bundles.WaitsForWorkers = options.IsOffscreen;
        world.Input.Device = window;
        using var recording = options.Sound != null ? new SoundFile(world, options.Sound) : null;
        using var speakers = options.Sound != null || options.IsOffscreen ? null : new Speakers(world.Sound);
        using var painter = new Painter(window, world);
        var quitListener = new Node("Exit") { KeepsAcrossScenes = true }.AddComponent<QuitListener>();
        quitListener.Quitting = () => _hasQuit = true;
        using var services = preparation == null ? null : LaunchGame(preparation);
        GameWindow.LostDisplay = () => services?.Dispose();
        if (stage != null)
            window.Title = $"Orrin: {stage.Name} (Page Up and Page Down for other stages)";
        stage?.Build();
        bool awaitsCommands = options.ReadsCommands;
        while (!IsDone)
        {
            // A WorldStage has to arrive first. Commands and frames only count from then on.
            if (awaitsCommands && stage is null or WorldStage { HasArrived: true })
            {
                new Node(nameof(CommandInput)) { KeepsAcrossScenes = true }.AddComponent<CommandInput>();
                awaitsCommands = false;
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
            stage = StageList.GetNeighbour(stage, step);
            break;
        }

        quitListener.Quitting = null;
        Stage.Close(world);
        return stage;
    }

    /// <summary>
    /// Compiles the code of the world while the player is at the login. It has its own profile, since that of the launch is full before the
    /// world is entered.
    /// </summary>
    private void CompileWorldAhead()
    {
        if (_compilesWorld || Instance.Get<LoginStageLoader>().OrNull() is not { IsLoaded: true })
            return;
        _compilesWorld = true;
        Task.Run(static () => Program.CompileAhead("world"));
    }

    /// <summary>Creates the first scene. Returns the local services, or null if the game uses others.</summary>
    private LocalServices? LaunchGame(LaunchPreparation preparation)
    {
        World.Current.Bundles.RequireBuiltIn();
        var services = preparation.Services;
        FirstScene.Build(services?.Profile);
        return services;
    }

    private void RunFrame(World world, Painter painter)
    {
        window.ReadEvents();

        bool isSkipped = _isHurried && !options.IsOffscreen && _sincePicture.Elapsed < LoadingPictureInterval;
        painter.IsPaused = isSkipped || window.IsMinimized || (options.IsOffscreen && !IsDone);
        double passed = _sinceFrame.Elapsed.TotalSeconds;
        _sinceFrame.Restart();

        // Screenshots must not depend on the machine's speed. With --commands the game runs in real time, since it can play with others.
        world.Step(options is { IsOffscreen: true, ReadsCommands: false } ? OffscreenFrameSeconds : passed);
        if (options is { IsOffscreen: true, ReadsCommands: true })
            Thread.Sleep(TimeSpan.FromSeconds(OffscreenFrameSeconds));
        if (options.Shot != null && IsDone)
        {
            // The game has ended during a frame that wasn't drawn.
            if (painter.IsPaused)
            {
                painter.IsPaused = false;
                world.Step(OffscreenFrameSeconds);
            }
            File.WriteAllBytes(options.Shot, Pictures.CaptureScreen().EncodePng());
        }
        _isHurried = Screen.IsHurried;
        if (isSkipped)
        {
            Screen.CancelHurry();
            return;
        }
        window.Present();
        _sincePicture.Restart();
        _sceneResolution?.CountFrame(_isHurried);
    }
}
