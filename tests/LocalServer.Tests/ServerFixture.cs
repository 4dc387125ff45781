using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>For tests of the server's features: a real server, and a client that plays the role "Wei" and can send any request.</summary>
public abstract class ServerFixture : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _client = new();

    protected ServerFixture()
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

    protected void WaitUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? description = null) =>
        _client.WaitUntil(condition, description);

    /// <inheritdoc cref="GameClient.WaitForServer"/>
    protected void WaitForServer() => _client.WaitForServer();

    /// <inheritdoc cref="GameClient.Wait"/>
    protected void Wait(double seconds) => _client.Wait(seconds);

    /// <summary>Runs an action with the system clock moved ahead, as after a standby, in which the server's timers stand still.</summary>
    protected static void WithClockAhead(TimeSpan time, Action action)
    {
        TimeProvider source = SteadyClock.Source;
        SteadyClock.Source = new ShiftedClock(time);
        try
        {
            action();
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

    /// <summary>
    /// Reports the scene in which the role is now as loaded. Only then does the server send what else is in the scene. This doesn't wait
    /// for a transfer that is still to come.
    /// </summary>
    protected void EnterScene()
    {
        _client.WaitUntil(() => _client.Player?.GetIdent() == Read(player => player.Id).ToString());
        _client.Requester.OnReady();
    }

    /// <summary>Collects the last value of each message with this id that arrives from now on.</summary>
    protected List<string> ReceiveLastValues(int message)
    {
        var lastValues = new List<string>();
        OnMessage(message, values => lastValues.Add(values[^1]));
        return lastValues;
    }

    /// <summary>Collects the messages with this id that arrive from now on.</summary>
    protected ServerMessages Receive(int message) => new(_client, message);

    /// <inheritdoc cref="GameClient.ReceiveNotices"/>
    protected List<string> ReceiveNotices() => _client.ReceiveNotices();

    /// <inheritdoc cref="GameClient.OnMessage"/>
    protected void OnMessage(int message, Action<string[]> handler) => _client.OnMessage(message, handler);

    /// <summary>Reads from the player on the server, after the server has handled all requests sent so far.</summary>
    protected T Read<T>(Func<Player, T> read)
    {
        _client.WaitForServer();
        return _server.Read(world => read(world.Players.Single()));
    }

    protected void Change(Action<Player> change) => Read(player =>
    {
        change(player);
        return true;
    });

    private sealed class ShiftedClock(TimeSpan time) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + time;
    }
}
