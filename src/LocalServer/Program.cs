using System.Globalization;
using System.IO;
using System.Runtime.InteropServices;
using Orrin.LocalServer;
using Orrin.LocalServer.Developer;

// The server by itself, for a game started with --server. Its console reads the keyboard, or whatever is piped in.
// The game server takes the port after that of the list server, so that players find it again after a restart.
int port = 7000;
if (args.Length > 1 || (args.Length == 1 && !int.TryParse(args[0], CultureInfo.InvariantCulture, out port)))
{
    Console.Error.WriteLine("Usage: dotnet run --project src/LocalServer [PORT]");
    return 2;
}

string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
using var server = new GameServer(new ServerOptions
{
    Port = port,
    GamePort = port == 0 ? 0 : port + 1,
    Saves = port == 0 ? null : Path.Combine(home, "Orrin", $"server-{port}"),
    ObeysPlayers = false,
    Log = Console.Error.WriteLine,
});

// Whoever ends the process from outside ends the server in order, too.
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, _ => server.Dispose());
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, _ => server.Dispose());
using var left = PosixSignalRegistration.Create(PosixSignal.SIGHUP, _ => server.Dispose());

Console.WriteLine($"The list server answers at {server.ListAddress}. Type help or quit.");
new DeveloperConsole(server).Run(Console.In, Console.Out);
return 0;
