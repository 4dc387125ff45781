using System.IO;
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer;

/// <summary>
/// A list server and a game server for one machine. Only this machine reaches them, and what players have there stays in a folder.
/// </summary>
public sealed class GameServer : IDisposable
{
    private static readonly TimeSpan Look = TimeSpan.FromSeconds(5);

    private readonly ServerOptions options;
    private readonly ServerLoop loop;
    private readonly FolderOwner? owner;
    private readonly SaveFile saves;
    private readonly Doorkeeper games;
    private readonly Doorkeeper fights;
    private readonly Doorkeeper lists;
    private readonly Doorkeeper pages;
    private readonly TaskCompletionSource<GameWorld> begun = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly HashSet<Session> sessions = [];
    private FeatureTable features = null!;
    private Lobby lobby = null!;
    private AccountBook? accounts;
    private bool isMade;
    private bool hasEnded;

    /// <summary>Starts both; clients can connect at once. Whoever wants something of the world waits until it stands.</summary>
    /// <exception cref="IOException">Another program holds what was saved.</exception>
    /// <exception cref="SocketException">Another program has the port.</exception>
    public GameServer(ServerOptions? options = null)
    {
        this.options = options ??= new ServerOptions();
        owner = options.Saves is null ? null : FolderOwner.Take(options.Saves);
        saves = new SaveFile(options.Saves, "saves", options.Log, mayWrite: owner is not null);
        if (saves.Forgets)
            options.Log($"What happens here is not saved: another server has {options.Saves}, or nobody may write there.");
        loop = new ServerLoop(options.Log);
        try
        {
            saves.Load("account-*", "world");

            // The world tells players of these two, so they are there before anybody can want it.
            fights = new Doorkeeper(0, Serve, options.Log);
            pages = new Doorkeeper(0,
                guest => HttpService.Serve(guest, request => Ask(world => features.Show(world, request))), options.Log);
            games = new Doorkeeper(options.GamePort, Serve, options.Log);
            lists = new Doorkeeper(options.Port, guest => ListService.Serve(guest, games.Address), options.Log);
        }
        catch (Exception error) when (error is IOException or SocketException)
        {
            foreach (IDisposable? one in (IDisposable?[])[fights, pages, games, loop, saves, owner])
                one?.Dispose();
            throw;
        }
        owner?.Tell(ListAddress, GameAddress);
        _ = options.Calm.ContinueWith(_ => Begin(), TaskScheduler.Default);
    }

    /// <summary>Where clients ask for the game server.</summary>
    public IPEndPoint ListAddress => lists.Address;

    /// <summary>Where the game itself runs.</summary>
    public IPEndPoint GameAddress => games.Address;

    /// <summary>Where clients find the server that saves in that folder; null when none does.</summary>
    public static (IPEndPoint List, IPEndPoint Game)? Find(string saves) => FolderOwner.Find(saves);

    /// <summary>Looks into the world, between two messages of its clients.</summary>
    public T Ask<T>(Func<GameWorld, T> question)
    {
        Begin();
        return loop.Ask(() => question(begun.Task.GetAwaiter().GetResult()));
    }

    /// <summary>Changes the world, between two messages of its clients, and returns when that is done.</summary>
    public void Change(Action<GameWorld> change) => Ask(world =>
    {
        change(world);
        return true;
    });

    /// <summary>Ends every connection, as a server does that restarts. Clients may come back at once.</summary>
    public void CloseConnections() => ForAll(session => session.Close());

    /// <summary>Ends both, and returns when all is saved.</summary>
    public void Dispose()
    {
        lock (sessions)
        {
            if (!hasEnded)
                End();
            hasEnded = true;
        }
    }

    /// <summary>
    /// Everybody who wants the world calls it, so that whatever he asks next comes after the world is made, whoever
    /// else is about to begin it.
    /// </summary>
    private void Begin()
    {
        if (!begun.Task.IsCompleted)
            loop.Post(MakeWorld);
    }

    private void MakeWorld()
    {
        if (isMade)
            return;
        isMade = true;
        try
        {
            var world = new GameWorld(loop, options.Content)
            {
                ShowsFilms = options.ShowsFilms,
                BeginsInBattle = options.BeginsInBattle,
                ObeysPlayers = options.ObeysPlayers,
                FightAddress = $"{fights.Address}",
                Web = $"http://{pages.Address}",
                Features = features = new FeatureTable(options.Log),
            };
            if (options.Begins is var (day, hour))
                world.MoveOn(Hours.Next(world.Next(hour), day));
            accounts = new AccountBook(world, saves, options.Log);
            features.Start(world);

            // Only now travellers have all that they are, such as their guild and their titles.
            foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
                Attributes.Count(traveller);
            lobby = new Lobby(world, accounts, options.Capacity, options.LongestQueue);
            if (options.Heartbeat)
                world.Every(Look, EndIdleSessions);
            begun.SetResult(world);
        }
        catch (Exception error)
        {
            begun.SetException(error);
            throw;
        }
    }

    private bool EndIdleSessions()
    {
        foreach (Session session in sessions)
            session.CloseIfIdle();
        return true;
    }

    private void End()
    {
        lists.Dispose();
        pages.Dispose();
        games.Dispose();
        fights.Dispose();
        ForAll(session =>
        {
            session.End();
            session.Cut();
        });
        loop.Ask(() =>
        {
            accounts?.Save();
            return true;
        });
        loop.Dispose();

        // They have come in the meantime.
        foreach (Session session in sessions)
            session.Cut();
        saves.Dispose();
        owner?.Dispose();
    }

    private void ForAll(Action<Session> action) => loop.Ask(() =>
    {
        foreach (Session session in sessions)
            action(session);
        return true;
    });

    private async Task Serve(Guest guest)
    {
        if (options.ObeysPlayers && guest.IsOtherUser)
            return;
        Begin();
        GameWorld world = await begun.Task.ConfigureAwait(false);
        var connection = new Connection(guest);
        var session = new Session(connection, lobby, features, world, options.Log);
        connection.Send(ServerMessages.Version(options.Heartbeat));
        if (!loop.Post(() => sessions.Add(session)))
            return;
        try
        {
            await connection.Run(message => loop.Do(() => session.Receive(message))).ConfigureAwait(false);
        }
        finally
        {
            loop.Post(() =>
            {
                sessions.Remove(session);
                session.End();
            });
        }
    }
}
