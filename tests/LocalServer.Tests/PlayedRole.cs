using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Tests of what the server answers to requests of a client that plays a role.</summary>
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

    /// <summary>The machine sleeps, and its calendar goes on meanwhile.</summary>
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

    /// <summary>Types a line into the server's console.</summary>
    protected string Execute(string line) => new DeveloperConsole(_server).Execute(line);

    protected void Send(CustomHeader message, params object[] values) => _client.Requester.OnCustom((int)message, values);

    /// <summary>The client says that its role walks.</summary>
    protected void Move(float fromX, float fromZ, float x, float z) => _client.Requester.OnRequestMove(1, fromX, fromZ, x, z, 0, 5, 0);

    /// <summary>The client has loaded the scene in which its role is now.</summary>
    protected void Arrive()
    {
        _client.Until(() => _client.Player?.GetIdent() == Ask(player => player.Id).ToString());
        _client.Requester.OnReady();
    }

    /// <summary>Keeps the last value of each message of a kind that the server sends from now on.</summary>
    protected List<string> Listen(int message)
    {
        var heard = new List<string>();
        Hear(message, values => heard.Add(values[^1]));
        return heard;
    }

    /// <summary>The same with all values.</summary>
    protected void Hear(int message, Action<string[]> hear) => _client.Core.SetMainCustomListener(
        message, (_, values, _) => hear([.. Enumerable.Range(0, values.GetCount()).Select(i => values.GetValue(i)!.GetAndToString())]));

    /// <summary>Asks the server once it has heard all that the client has said.</summary>
    protected T Ask<T>(Func<Player, T> question)
    {
        _client.AwaitServer();
        return _server.Ask(world => question(world.Players.Single()));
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
