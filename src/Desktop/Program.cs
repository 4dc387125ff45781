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
    /// <summary>When the program started. The process can be older, since the script that builds the game becomes the game.</summary>
    public static long StartTimestamp { get; private set; }

    private static int Main(string[] arguments)
    {
        StartTimestamp = Stopwatch.GetTimestamp();
        ShareHeaps();
        AppDomain.CurrentDomain.UnhandledException += static (_, end) => CrashReporter.Report((Exception)end.ExceptionObject);
        if (LaunchOptions.Read(arguments) is not { } options)
        {
            Console.Error.WriteLine(LaunchOptions.Usage);
            return 2;
        }

        CrashReporter.ShowsMessageBox = options is { IsOffscreen: false, ListsStages: false, RunsBenchmarks: false };
        if (options.ListsStages)
        {
            foreach (var stage in StageList.All)
                Console.WriteLine(stage.Name);
            return 0;
        }

        CompileAhead(options.RunsBenchmarks ? "bench" : options.Stage == null ? "game" : "stage");
        if (options.RunsBenchmarks)
        {
            foreach (string line in Benchmarks.Run())
                Console.WriteLine(line);
            return 0;
        }

        if (options.Stage != null && StageList.Find(options.Stage) == null)
        {
            Console.Error.WriteLine($"orrin: there is no stage \"{options.Stage}\"; --stages lists them");
            return 2;
        }

        if (options.Window != null && ComponentTypes.Find(options.Window)?.IsSubclassOf(typeof(PanelLogic)) != true)
        {
            Console.Error.WriteLine($"orrin: there is no window \"{options.Window}\"; windows are the classes that derive from PanelLogic");
            return 2;
        }

        if (options is { Server: not null, EntersWorld: true })
        {
            Console.Error.WriteLine("orrin: --window, --say and --click use the local server, so --server can't be given with them");
            return 2;
        }

        if (options.Stage == null)
            HideWarnings();
        var preparation = options is { Stage: null, EntersWorld: false } ? new LaunchPreparation(options.Server) : null;
        using var window = new GameWindow(
            new("Orrin") { Width = options.Size.Width, Height = options.Size.Height, IsOffscreen = options.IsOffscreen });
        new GameLoop(window, options, preparation).Run();
        return Environment.ExitCode;
    }

    /// <summary>
    /// Limits the number of heaps on Linux. Otherwise many threads have their own, which keep memory that others could use. ./play sets the
    /// same limit before the first thread starts.
    /// </summary>
    private static void ShareHeaps()
    {
        const int heapLimitOption = -8;
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = SetAllocator(heapLimitOption, 2);
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            // Not every Linux has this call.
        }
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    private static extern int SetAllocator(int option, int value);

    /// <summary>
    /// Players see errors on the terminal, and the packet log if it is on. Warnings are only in the log file; stages show them, too.
    /// </summary>
    private static void HideWarnings()
    {
        var console = LogSystem.Output;
        LogSystem.Output = (level, line) =>
        {
            if (level != EnumLogLevel.Warning)
                console(level, line);
        };
    }

    /// <summary>Compiles the code that this part of the game used last time, on another thread and before it is needed.</summary>
    public static void CompileAhead(string part)
    {
        ProfileOptimization.SetProfileRoot(Folders.UserData);
        ProfileOptimization.StartProfile($"{part}.profile");
    }
}
