/*
 * Turns the command line into one record that the rest of the program can read but not set. Read
 * puts the arguments in a queue and calls Take for one option after another; Take removes the
 * option's value from the same queue and stores it in a property. The first argument that Take
 * refuses ends the reading, and the caller gets null instead of a half-filled record. Names and
 * files are stored unchecked, while numbers, sizes and addresses have to parse.
 */
using System.Globalization;

namespace Orrin.Desktop;

/// <summary>The options from the command line.</summary>
internal sealed record LaunchOptions
{
    /// <summary>
    /// Take has a case for each option listed here and refuses all others, so a new option needs a
    /// change in both places.
    /// </summary>
    public const string Usage = """
        play [--server HOST:PORT] [--window NAME] [--say LINE] [--click NODE] [--stage NAME] [--stages] [--frames N] [--shot FILE] [--sound FILE] [--size WxH] [--offscreen] [--commands] [--bench]
          --server ADDR  plays on a game server of the list server at HOST:PORT
          --window NAME  enters the world with a new role and opens a window there, for example MapPanel
          --say LINE     runs a command on the console of the local server first, for example "set Level 30"; "help" lists them
          --click NODE   then clicks on a node of that window, for example a tab; --say and --click can be repeated
          --stage NAME   opens one stage
          --stages       lists the stages
          --frames N     ends after N frames
          --shot FILE    saves the last frame as PNG
          --sound FILE   records the sound as WAV, with a label file that says when each clip started
          --size WxH     the size of the window, for example 1024x600
          --offscreen    runs without a display
          --commands     plays by commands from the standard input, one on each line; "help" lists them
          --bench        runs the benchmarks
        """;

    /// <summary>In pixels. Drivers crash with windows that are much larger.</summary>
    private const int MaxSide = 8192;

    /// <summary>
    /// Null when no stage is named. The name isn't compared with the existing stages here.
    /// </summary>
    public string? Stage { get; private set; }

    /// <summary>The class of the window to open in the world.</summary>
    public string? Window { get; private set; }

    /// <summary>Whether the game enters the world by itself.</summary>
    public bool EntersWorld => Window != null || ConsoleLines.Count > 0 || ClickedNodes.Count > 0;

    /// <summary>Commands for the server's console.</summary>
    public List<string> ConsoleLines { get; } = [];

    /// <summary>
    /// In the order of the command line, because Take appends one for each --click.
    /// </summary>
    public List<string> ClickedNodes { get; } = [];

    /// <summary>The list server to ask; null when none is named.</summary>
    public (string Host, int Port)? Server { get; private set; }

    public bool ListsStages { get; private set; }

    /// <summary>
    /// 0 means that no number was given, since Take refuses an explicit 0.
    /// </summary>
    public int Frames { get; private set; }

    public string? Shot { get; private set; }

    /// <summary>The file that records the sound, in place of the loudspeakers.</summary>
    public string? Sound { get; private set; }

    public (int Width, int Height) Size { get; private set; } = (1280, 720);

    public bool IsOffscreen { get; private set; }

    /// <summary>Whether commands are read from the standard input.</summary>
    public bool ReadsCommands { get; private set; }

    public bool RunsBenchmarks { get; private set; }

    /// <summary>Null when an argument is wrong.</summary>
    public static LaunchOptions? Read(string[] arguments)
    {
        var options = new LaunchOptions();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out string? argument))
            if (!options.Take(argument, rest))
                return null;
        // A picture needs a last frame, so --shot without --frames ends after 60. This waits until
        // all arguments are read, because --frames may come after --shot.
        return options.Shot != null && options.Frames == 0 ? options with { Frames = 60 } : options;
    }

    /// <summary>
    /// False for an unknown option, a missing value or a bad one. A single-value option given twice
    /// keeps the later value.
    /// </summary>
    private bool Take(string argument, Queue<string> rest)
    {
        switch (argument)
        {
            case "--stages":
                return ListsStages = true;
            case "--offscreen":
                return IsOffscreen = true;
            case "--commands":
                return ReadsCommands = true;
            case "--bench":
                return RunsBenchmarks = true;
            // The guard runs only when the name matches, so no other case takes a value from the
            // queue. With nothing left in it the guard fails, and the argument falls through to
            // the default.
            case "--server" when rest.TryDequeue(out string? address):
                Server = ReadAddress(address);
                return Server != null;
            case "--stage" when rest.TryDequeue(out string? name):
                Stage = name;
                return true;
            case "--window" when rest.TryDequeue(out string? name):
                Window = name;
                return true;
            case "--say" when rest.TryDequeue(out string? line):
                ConsoleLines.Add(line);
                return true;
            case "--click" when rest.TryDequeue(out string? node):
                ClickedNodes.Add(node);
                return true;
            case "--shot" when rest.TryDequeue(out string? file):
                Shot = file;
                return true;
            case "--sound" when rest.TryDequeue(out string? file):
                Sound = file;
                return true;
            case "--frames" when rest.TryDequeue(out string? count):
                // NumberStyles.None allows digits alone: "-5", "+5" and " 5" all become 0 and are
                // refused.
                Frames = int.TryParse(count, NumberStyles.None, CultureInfo.InvariantCulture, out int frames) ? frames : 0;
                return Frames > 0;
            case "--size" when rest.TryDequeue(out string? size):
                Size = ReadSize(size);
                // Also refuses the (0, 0) that ReadSize returns for malformed text.
                return Size is ( > 0 and <= MaxSide, > 0 and <= MaxSide);
            default:
                return false;
        }
    }

    /// <summary>
    /// "1024x600" gives (1024, 600). "1024", "1024x600x2" and sides above 65535 give (0, 0).
    /// </summary>
    private static (int, int) ReadSize(string size) =>
        size.Split('x') is [var width, var height]
        && ushort.TryParse(width, NumberStyles.None, CultureInfo.InvariantCulture, out ushort x)
        && ushort.TryParse(height, NumberStyles.None, CultureInfo.InvariantCulture, out ushort y)
            ? (x, y)
            : (0, 0);

    private static (string, int)? ReadAddress(string address)
    {
        // The last colon separates the port, since an IPv6 host has colons itself: "[::1]:8080"
        // gives "::1" and 8080. An empty host, as in ":8080", puts the colon at 0 and is refused.
        int colon = address.LastIndexOf(':');
        return colon > 0
            && ushort.TryParse(address.AsSpan(colon + 1), NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) && port > 0
            ? (address[..colon].Trim('[', ']'), port)
            : null;
    }
}
