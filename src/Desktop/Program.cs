using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Desktop;

internal static class Program
{
    /// <summary>The process may be older: it was the script that built the game.</summary>
    public static long Begun { get; private set; }

    private static int Main(string[] arguments)
    {
        Begun = Stopwatch.GetTimestamp();
        ShareHeaps();
        AppDomain.CurrentDomain.UnhandledException += static (_, end) => LastWords.Say((Exception)end.ExceptionObject);
        if (LaunchOptions.Read(arguments) is not { } options)
        {
            Console.Error.WriteLine(LaunchOptions.Usage);
            return 2;
        }

        LastWords.HasReader = options is { IsOffscreen: false, ListsStages: false, Measures: false };
        if (options.ListsStages)
        {
            foreach (var stage in StageList.All)
                Console.WriteLine(stage.Name);
            return 0;
        }

        CompileAhead(options.Measures ? "bench" : options.Stage == null ? "game" : "stage");
        if (options.Measures)
        {
            foreach (string line in Benchmarks.Run())
                Console.WriteLine(line);
            return 0;
        }

        if (options.Stage != null && StageList.Named(options.Stage) == null)
        {
            Console.Error.WriteLine($"orrin: there is no stage \"{options.Stage}\"; --stages lists them");
            return 2;
        }

        if (options.Window != null && ComponentTypes.Find(options.Window)?.IsSubclassOf(typeof(PanelLogic)) != true)
        {
            Console.Error.WriteLine($"orrin: there is no window \"{options.Window}\"; they are the classes below PanelLogic");
            return 2;
        }

        if (options.Stage == null)
            KeepTerminalQuiet();
        var early = options is { Stage: null, EntersWorld: false } ? new HeadStart(options.Server) : null;
        using var window = new GameWindow(
            new("Orrin") { Width = options.Size.Width, Height = options.Size.Height, IsOffscreen = options.IsOffscreen });
        new GameLoop(window, options, early).Run();
        return Environment.ExitCode;
    }

    /// <summary>
    /// Linux gives each thread a heap of its own, and these keep what others could use. ./play says the same before
    /// the first thread begins.
    /// </summary>
    private static void ShareHeaps()
    {
        const int mostHeaps = -8;
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = SetAllocator(mostHeaps, 2);
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            // Not every Linux has this call.
        }
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    private static extern int SetAllocator(int option, int value);

    /// <summary>
    /// Players see what went wrong, and the packet log if somebody turned it on. Warnings are in the log's file; stages show them, too.
    /// </summary>
    private static void KeepTerminalQuiet()
    {
        var console = LogSystem.Output;
        LogSystem.Output = (level, line) =>
        {
            if (level != EnumLogLevel.Warning)
                console(level, line);
        };
    }

    /// <summary>Another core compiles what this part of the game needed the last time, before this one gets there.</summary>
    public static void CompileAhead(string part)
    {
        ProfileOptimization.SetProfileRoot(Folders.UserData);
        ProfileOptimization.StartProfile($"{part}.profile");
    }
}
