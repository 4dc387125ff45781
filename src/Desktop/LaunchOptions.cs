using System.Globalization;

namespace Orrin.Desktop;

/// <summary>What the player asked for on the command line.</summary>
internal sealed record LaunchOptions
{
    public const string Usage = """
        play [--server HOST:PORT] [--window NAME] [--say LINE] [--press NODE] [--stage NAME] [--stages] [--frames N] [--shot FILE] [--sound FILE] [--size WxH] [--offscreen] [--obey] [--bench]
          --server ADDR  plays on the game server that the list server at HOST:PORT names
          --window NAME  enters the world with a new role and opens a window there, for example MapPanel
          --say LINE     tells the console of the world's own server something before, for example "set Level 30"; "help" tells more
          --press NODE   clicks on something in that window, for example on a tab; --say and --press may come several times
          --stage NAME   opens one stage
          --stages       lists them
          --frames N     stops after N frames
          --shot FILE    saves the last picture as PNG
          --sound FILE   saves what is heard as WAV, and beside it when each sound began
          --size WxH     opens the window in another size, for example 1024x600
          --offscreen    needs no display
          --obey         plays the game as the standard input says, line by line; "help" tells more
          --bench        measures speed, beside what the bare work would take
        """;

    /// <summary>In pixels. Drivers crash on pictures that are much larger.</summary>
    private const int LongestSide = 8192;

    public string? Stage { get; private set; }

    /// <summary>The class of the window to open in the world.</summary>
    public string? Window { get; private set; }

    /// <summary>Whether the way there is taken by itself.</summary>
    public bool EntersWorld => Window != null || Said.Count > 0 || Pressed.Count > 0;

    /// <summary>Lines for the server's console.</summary>
    public List<string> Said { get; } = [];

    /// <summary>Nodes to click on in the window.</summary>
    public List<string> Pressed { get; } = [];

    /// <summary>The list server to ask; null when none is named.</summary>
    public (string Host, int Port)? Server { get; private set; }

    public bool ListsStages { get; private set; }

    public int Frames { get; private set; }

    public string? Shot { get; private set; }

    /// <summary>The file for what is heard; null when it is for the loudspeakers.</summary>
    public string? Sound { get; private set; }

    public (int Width, int Height) Size { get; private set; } = (1280, 720);

    public bool IsOffscreen { get; private set; }

    /// <summary>Lines of the standard input lead the player's hand.</summary>
    public bool Obeys { get; private set; }

    public bool Measures { get; private set; }

    /// <summary>Null when an argument is wrong.</summary>
    public static LaunchOptions? Read(string[] arguments)
    {
        var options = new LaunchOptions();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out string? argument))
            if (!options.Take(argument, rest))
                return null;
        return options.Shot != null && options.Frames == 0 ? options with { Frames = 60 } : options;
    }

    private bool Take(string argument, Queue<string> rest)
    {
        switch (argument)
        {
            case "--stages":
                return ListsStages = true;
            case "--offscreen":
                return IsOffscreen = true;
            case "--obey":
                return Obeys = true;
            case "--bench":
                return Measures = true;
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
                Said.Add(line);
                return true;
            case "--press" when rest.TryDequeue(out string? node):
                Pressed.Add(node);
                return true;
            case "--shot" when rest.TryDequeue(out string? file):
                Shot = file;
                return true;
            case "--sound" when rest.TryDequeue(out string? file):
                Sound = file;
                return true;
            case "--frames" when rest.TryDequeue(out string? count):
                Frames = int.TryParse(count, NumberStyles.None, CultureInfo.InvariantCulture, out int frames) ? frames : 0;
                return Frames > 0;
            case "--size" when rest.TryDequeue(out string? size):
                Size = ReadSize(size);
                return Size is ( > 0 and <= LongestSide, > 0 and <= LongestSide);
            default:
                return false;
        }
    }

    private static (int, int) ReadSize(string size) =>
        size.Split('x') is [var width, var height]
        && ushort.TryParse(width, NumberStyles.None, CultureInfo.InvariantCulture, out ushort x)
        && ushort.TryParse(height, NumberStyles.None, CultureInfo.InvariantCulture, out ushort y)
            ? (x, y)
            : (0, 0);

    private static (string, int)? ReadAddress(string address)
    {
        int colon = address.LastIndexOf(':');
        return colon > 0
            && ushort.TryParse(address.AsSpan(colon + 1), NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) && port > 0
            ? (address[..colon].Trim('[', ']'), port)
            : null;
    }
}
