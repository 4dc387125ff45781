using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Tests of what the server answers to requests of a client that plays a role.</summary>
public abstract class PlayedRole : IDisposable
{
    private readonly GameServer server = new(new ServerOptions { Log = Console.WriteLine });
    private readonly GameClient client = new();

    protected PlayedRole()
    {
        client.Connect(server.ListAddress);
        client.Play("Wei");
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Send(CustomHeader message, params object[] values) => client.Requester.OnCustom((int)message, values);

    /// <summary>Keeps the last value of each message of a kind that the server sends from now on.</summary>
    protected List<string> Listen(int message)
    {
        var heard = new List<string>();
        client.Core.SetMainCustomListener(message, (_, values, _) => heard.Add(values.GetValue(values.GetCount() - 1)!.GetAndToString()));
        return heard;
    }

    /// <summary>Asks the server once it has heard all that the client has said.</summary>
    protected T Ask<T>(Func<Player, T> question)
    {
        int answers = 0;
        client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME, (_, _, _) => answers++);
        client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
        client.Until(() => answers > 0);
        return server.Ask(world => question(world.Players.Single()));
    }

    protected void Change(Action<Player> change) => Ask(player =>
    {
        change(player);
        return true;
    });
}
