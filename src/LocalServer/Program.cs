using System.Globalization;
using System.IO;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Orrin.LocalServer;
using Orrin.LocalServer.Developer;

// The server by itself, for a game started with --server. Its console reads the keyboard, or whatever is piped in.
// The game server takes the port after that of the list server, so that players find it again after a restart.
int port = 7000;
if (args.Length > 1 || (args.Length == 1 && !int.TryParse(args[0], CultureInfo.InvariantCulture, out port))
    || port is < 0 or >= ushort.MaxValue)
{
    Console.Error.WriteLine("Usage: dotnet run --project src/LocalServer [PORT]");
    return 2;
}

if (Start() is not { } started)
    return 1;
using GameServer server = started;

// A signal from outside ends the server in order, too.
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, _ => server.Dispose());
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, _ => server.Dispose());
using var left = PosixSignalRegistration.Create(PosixSignal.SIGHUP, _ => server.Dispose());

Console.WriteLine($"The list server answers at {server.ListAddress}. Type help or quit.");
new DeveloperConsole(server).Run(Console.In, Console.Out);
return 0;

GameServer? Start()
{
    string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
    string? saves = port == 0 ? null : Path.Combine(home, "Orrin", $"server-{port}");
    try
    {
        if (saves is null || GameServer.Find(saves) is not { } other)
            return new(new() { Port = port, GamePort = port == 0 ? 0 : port + 1, SaveFolder = saves,
                AllowsChatCommands = false, Log = Console.Error.WriteLine });
        Console.Error.WriteLine($"A server answers at {other.List} already.");
    }
    catch (IOException error)
    {
        Console.Error.WriteLine(error.Message);
    }
    catch (SocketException)
    {
        Console.Error.WriteLine($"Another program has port {port} or {port + 1}. Name a free one, such as {port + 10}.");
    }
    return null;
}
