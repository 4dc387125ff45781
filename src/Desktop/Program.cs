using System.Diagnostics;
using System.IO;
using Orrin.Engine;
using Orrin.Engine.Benchmarks;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Desktop;

internal static class Program
{
    private const double TestFrame = 1 / 60.0;

    private static int Main(string[] arguments)
    {
        if (LaunchOptions.Read(arguments) is not { } options)
        {
            Console.Error.WriteLine(LaunchOptions.Usage);
            return 2;
        }

        if (options.ListsStages)
        {
            foreach (var stage in StageList.All)
                Console.WriteLine(stage.Name);
            return 0;
        }

        if (options.Measures)
        {
            foreach (string line in DrawingBenchmark.Run())
                Console.WriteLine(line);
            return 0;
        }

        if (options.Stage != null && StageList.Named(options.Stage) == null)
        {
            Console.Error.WriteLine($"orrin: there is no stage \"{options.Stage}\"; --stages lists them");
            return 2;
        }

        Faults.Reported += Console.Error.WriteLine;
        try
        {
            using var window = new GameWindow(new("Orrin") { IsOffscreen = options.IsOffscreen });
            Run(window, options);
            return 0;
        }
        catch (WindowException error)
        {
            Console.Error.WriteLine($"orrin: {error.Message}");
            return 1;
        }
    }

    private static void Run(GameWindow window, LaunchOptions options)
    {
        var world = new World { Bundles = { WaitsForWorkers = options.IsOffscreen } };
        world.Input.Device = window;
        using var speakers = options.IsOffscreen ? null : new Speakers(world.Sound);
        using var painter = new Painter(window, world);
        if (options.Stage != null)
            StageList.Named(options.Stage)!.Build();

        var clock = Stopwatch.StartNew();
        for (int frame = 1; !window.IsClosing; frame++)
        {
            window.ReadEvents();
            double passed = clock.Elapsed.TotalSeconds;
            clock.Restart();
            bool isLast = frame == options.Frames;
            painter.IsPaused = options.IsOffscreen && !isLast;
            // Pictures for looking at must not depend on how fast the machine is.
            world.Step(options.IsOffscreen ? TestFrame : passed);
            if (isLast && options.Shot != null)
                File.WriteAllBytes(options.Shot, painter.Capture().EncodePng());
            window.Present();
            if (isLast)
                return;
        }
    }
}
