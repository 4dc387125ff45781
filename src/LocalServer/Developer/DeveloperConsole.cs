using System.Globalization;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Threading;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Developer;

/// <summary>
/// Lines of text that make the server do something while clients play: above all, send any message by its name. They come from a
/// keyboard, a file or a test.
/// </summary>
public sealed class DeveloperConsole(GameServer server)
{
    private const string CustomPrefix = "SERVER_CUSTOMMSG_";

    private const string Help = $"""
        SERVER_CUSTOMMSG_EFFECT me "Level_Up"   sends that custom message; the prefix may be left out
        SERVER_QUEUE 0 250 0                    sends that message of the protocol, with the values as they stand
        set Level 30      sets a property of the player
        go 1002           sends the player to a scene
        crowd 50          lets people walk about around the player
        who               lists the players; "to NAME" turns to another one
        close             ends all connections, as a server does that restarts
        run FILE          executes the lines of a file; "wait 0.5" pauses it
        {Literals.Help}
        """;

    private static readonly Dictionary<string, int> customMessages = typeof(CallbackDefine)
        .GetFields(BindingFlags.Public | BindingFlags.Static)
        .ToDictionary(field => field.Name, field => (int)field.GetRawConstantValue()!, StringComparer.OrdinalIgnoreCase);

    private string? chosenPlayer;

    /// <summary>Executes lines and writes what each has done, until they end or one says "quit".</summary>
    public void Run(TextReader lines, TextWriter answers)
    {
        while (lines.ReadLine()?.Trim() is { } line && line != "quit")
        {
            if (line.Length > 0 && line[0] != '#')
                answers.WriteLine(Execute(line));
        }
    }

    /// <summary>Does what the line says, and tells what came of it.</summary>
    public string Execute(string line)
    {
        try
        {
            return Execute(Literals.Words(line));
        }
        catch (Exception error) when (error is FormatException or ArgumentException or OverflowException or IOException)
        {
            return $"{error.Message} See help.";
        }
    }

    private string Execute(string[] words) => words switch
    {
        ["help"] => Help,
        ["who"] => server.Ask(Who),
        ["to", var name] => Choose(name),
        ["set", var property, var value] => With(player => Set(player, property, value)),
        ["go", var scene] => With(player => Go(player, int.Parse(scene, CultureInfo.InvariantCulture))),
        ["crowd", var count] => With(player => Crowd(player, int.Parse(count, CultureInfo.InvariantCulture))),
        ["close"] => Close(),
        ["wait", var seconds] => Wait(double.Parse(seconds, CultureInfo.InvariantCulture)),
        ["run", var file] => RunFile(file),
        [var message, .. var values] => With(player => Send(player, message, values)),
        _ => Help,
    };

    private static string Who(GameWorld world)
        => string.Join('\n', world.Players.Select(player => $"{player.Name} in scene {player.Scene!.Number} at {player.Place}").DefaultIfEmpty("Nobody."));

    private string Choose(string name)
    {
        chosenPlayer = name;
        return With(player => $"Now with {player.Name}.");
    }

    private string With(Func<Player, string> action) => server.Ask(world =>
    {
        Player? player = world.Players.LastOrDefault(player => chosenPlayer is null || player.Name == chosenPlayer);
        if (player is not null)
            return action(player);
        return chosenPlayer is null ? "Nobody is in the world." : $"{chosenPlayer} is not in the world.";
    });

    private static string Set(Player player, string property, string value)
    {
        player.Set(property, Literals.Value(value, player));
        return $"{player.Name}: {property} is {player.Get<object>(property, "")}.";
    }

    private static string Go(Player player, int number)
    {
        if (player.World.Scene(number) is not { } scene)
            return $"There is no scene {number}.";
        player.GoTo(scene);
        return $"{player.Name} goes to scene {number}.";
    }

    private static string Crowd(Player player, int count)
    {
        for (int i = 0; i < count; i++)
        {
            Body stroller = player.World.CreateBody(BodyKind.Player);
            stroller.Set(ObjPropDefine.PropName, $"Stroller {i + 1}");
            stroller.Set(ObjPropDefine.PropResource, player.Get(ObjPropDefine.PropResource, ""));
            Walker.Settle(player.World, player.Scene!, stroller, [.. Enumerable.Range(0, 4).Select(_ => Near(player.Place))]);
        }
        return $"{count} people walk about.";

        static Place Near(Place place) => place with { X = place.X + Random.Shared.Next(-20, 20), Z = place.Z + Random.Shared.Next(-20, 20) };
    }

    private string Close()
    {
        server.CloseConnections();
        return "All connections are closed.";
    }

    private static string Wait(double seconds)
    {
        Thread.Sleep(TimeSpan.FromSeconds(seconds));
        return $"{seconds} seconds later:";
    }

    private string RunFile(string file)
    {
        using StreamReader lines = File.OpenText(file);
        using var answers = new StringWriter();
        Run(lines, answers);
        return answers.ToString().TrimEnd();
    }

    private static string Send(Player player, string name, string[] words)
    {
        object[] values = Array.ConvertAll(words, word => Literals.Value(word, player));
        if (customMessages.TryGetValue(name, out int custom) || customMessages.TryGetValue(CustomPrefix + name, out custom))
            player.Send(custom, values);
        else if (Enum.TryParse(name, ignoreCase: true, out GlobalServerMsg message) && !char.IsAsciiDigit(name[0]))
            player.TellSelf(ServerMessages.Write(message, archive => Array.ForEach(values, value => WriteRaw(archive, value))));
        else
            return $"There is no message or command {name}. See help.";
        return $"Sent to {player.Name}.";
    }

    private static void WriteRaw(StoreArchive archive, object value) => _ = value switch
    {
        byte number => archive.WriteUInt8(number),
        short number => archive.WriteInt16(number),
        WideStr text => archive.WriteWideStr(text.Content),
        ClosedText text => archive.WriteWideStrNoLen(text.Content),
        _ => WireValue.Write(archive, WireValue.TypeOf(value), value),
    };
}
