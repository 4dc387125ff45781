using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>
/// For tests of the server's features. A client is connected to a real server and plays the role "Wei", so that a test can send any
/// request.
/// </summary>
public abstract class PlayedRole : IDisposable
{
    private readonly GameServer _server = new(Morning.Options);
    private readonly GameClient _client = new();

    protected PlayedRole()
    {
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? what = null) =>
        _client.Until(condition, what);

    /// <inheritdoc cref="GameClient.Wait"/>
    protected void Wait(double seconds) => _client.Wait(seconds);

    /// <summary>
    /// Runs an action as if the computer had slept before it: the calendar has gone on by this time, but no time has passed for the server.
    /// </summary>
    protected static void Sleep(TimeSpan time, Action afterwards)
    {
        TimeProvider source = SteadyClock.Source;
        SteadyClock.Source = new Later(time);
        try
        {
            afterwards();
        }
        finally
        {
            SteadyClock.Source = source;
        }
    }

    /// <summary>Runs a command of the server's console.</summary>
    protected string Execute(string line) => new DeveloperConsole(_server).Execute(line);

    protected void Send(CustomHeader message, params object[] values) => _client.Requester.OnCustom((int)message, values);

    /// <summary>Reports a movement of the role, as a client does.</summary>
    protected void Move(float fromX, float fromZ, float x, float z) => _client.Requester.OnRequestMove(1, fromX, fromZ, x, z, 0, 5, 0);

    /// <summary>Tells the server that the client has loaded the scene. Call this after the role has changed its scene.</summary>
    protected void Arrive()
    {
        _client.Until(() => _client.Player?.GetIdent() == Ask(player => player.Id).ToString());
        _client.Requester.OnReady();
    }

    /// <summary>Collects the last value of each message with this id that arrives from now on.</summary>
    protected List<string> Listen(int message)
    {
        var heard = new List<string>();
        Hear(message, values => heard.Add(values[^1]));
        return heard;
    }

    /// <summary>Collects the messages with this id that arrive from now on.</summary>
    protected ServerMessages Receive(int message)
    {
        var messages = new ServerMessages();
        Hear(message, messages.Add);
        return messages;
    }

    /// <summary>Calls an action with all values of each message with this id.</summary>
    protected void Hear(int message, Action<string[]> hear) => _client.Core.SetMainCustomListener(
        message, (_, values, _) => hear([.. Enumerable.Range(0, values.GetCount()).Select(i => values.GetValue(i)!.GetAndToString())]));

    /// <summary>Reads something from the player's role, after the server has handled all requests that were sent before.</summary>
    protected T Ask<T>(Func<Player, T> question)
    {
        _client.AwaitServer();
        return _server.Read(world => question(world.Players.Single()));
    }

    protected void Change(Action<Player> change) => Ask(player =>
    {
        change(player);
        return true;
    });

    private sealed class Later(TimeSpan time) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + time;
    }
}
