/*
 * Reads text commands line by line and answers each with text. Run feeds Execute, which handles
 * the commands for the whole server itself and hands any other line to PlayerCommands for one
 * player. Access to the world goes through server.Read, while closing connections is asked of the
 * server directly. The chosen player's name is the only state kept between lines, and a script
 * started with "run" shares it, because RunFile calls Run on the same console.
 */
using System.Globalization;
using System.IO;
using System.Linq;
using System.Threading;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Developer;

/// <summary>Executes commands on the running server.</summary>
public sealed class DeveloperConsole(GameServer server)
{
    private const string Help = $"""
        {PlayerCommands.Help}
        who               lists the players; "to NAME" selects the player for the next commands
        close             closes all connections, as a restart of the server does
        run FILE          executes the lines of a file; "wait 0.5" pauses it
        quit              ends the console
        """;

    /// <summary>
    /// Null until "to" is used; commands then go to the last player in the world's list.
    /// </summary>
    private string? _chosenPlayer;

    /// <summary>Executes lines and writes their results, until the input ends or a line says "quit".</summary>
    public void Run(TextReader lines, TextWriter answers)
    {
        // The end of the input gives null, which fails the pattern and ends the loop. In a script,
        // "quit" ends only that script, as each has its own Run.
        while (lines.ReadLine()?.Trim() is { } line && line != "quit")
        {
            // Blank lines and lines that begin with # get no answer, so scripts can hold comments.
            if (line.Length > 0 && line[0] != '#')
                answers.WriteLine(Execute(line));
        }
    }

    public string Execute(string line)
    {
        try
        {
            // At most two parts are made, so names and paths may contain spaces: "to Anna Lee"
            // chooses "Anna Lee". A line that fits no pattern, such as "who now", goes to the
            // player's commands undivided.
            return line.Split(' ', 2) switch
            {
                ["help"] => server.Read(static world => $"{Help}\n{world.Features.Help}"),
                ["who"] => server.Read(Who),
                ["to", var name] => Choose(name),
                ["close"] => Close(),
                ["run", var file] => RunFile(file),
                ["wait", var seconds] => Wait(double.Parse(seconds, CultureInfo.InvariantCulture)),
                _ => WithPlayer(player => PlayerCommands.Execute(player, line)),
            };
        }
        catch (Exception error) when (error is FormatException or ArgumentException or OverflowException or IOException
            or UnauthorizedAccessException)
        {
            // Bad input and file errors become the answer, so one wrong line doesn't end the
            // console. Other exceptions still reach the caller.
            return error.Message;
        }
    }

    private static string Who(GameWorld world)
        => string.Join('\n', world.Players.Select(Describe).DefaultIfEmpty("No players."));

    private static string Describe(Player player)
        => string.Create(CultureInfo.InvariantCulture,
            $"{player.Name} in scene {player.Scene!.Number} at {player.Position.X:0}, {player.Position.Z:0}");

    private string Choose(string name)
    {
        // The name is kept even if nobody bears it now, so it takes effect once such a player
        // enters.
        _chosenPlayer = name;
        return WithPlayer(player => $"The next commands are for {player.Name}.");
    }

    private string Close()
    {
        server.CloseConnections();
        return "All connections are closed.";
    }

    private string RunFile(string file)
    {
        using StreamReader lines = File.OpenText(file);
        // Answers are collected and returned together, so those of a script appear only when it
        // has ended, even if it contains waits.
        using var answers = new StringWriter();
        Run(lines, answers);
        return answers.ToString().TrimEnd();
    }

    private static string Wait(double seconds)
    {
        // Sleeps on the console's own thread and outside server.Read, so the pause isn't spent
        // inside a call that reads the world.
        Thread.Sleep(TimeSpan.FromSeconds(seconds));
        return $"{seconds} seconds later:";
    }

    private string WithPlayer(Func<Player, string> action) => server.Read(world =>
    {
        // The player is looked up anew for each command, so no reference to one who has left is
        // kept. Names must match in case too.
        Player? player = world.Players.LastOrDefault(player => _chosenPlayer is null || player.Name == _chosenPlayer);
        if (player is not null)
            return action(player);
        return _chosenPlayer is null ? "No player is in the world." : $"{_chosenPlayer} is not in the world.";
    });
}
