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
    private static readonly TimeSpan s_look = TimeSpan.FromSeconds(5);

    private readonly ServerOptions _options;
    private readonly ServerLoop _loop;
    private readonly FolderLock? _owner;
    private readonly SaveFile _saves;
    private readonly ConnectionListener _games;
    private readonly ConnectionListener _fights;
    private readonly ConnectionListener _lists;
    private readonly ConnectionListener _pages;
    private readonly TaskCompletionSource<GameWorld> _begun = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly HashSet<Session> _sessions = [];
    private FeatureTable _features = null!;
    private Lobby _lobby = null!;
    private AccountStore? _accounts;
    private bool _isMade;
    private bool _hasEnded;

    /// <summary>Starts both; clients can connect at once. Whoever wants something of the world waits until it stands.</summary>
    /// <exception cref="IOException">Another program holds what was saved.</exception>
    /// <exception cref="SocketException">Another program has the port.</exception>
    public GameServer(ServerOptions? options = null)
    {
        _options = options ??= new ServerOptions();
        _owner = options.SaveFolder is null ? null : FolderLock.TryTake(options.SaveFolder);
        _saves = new SaveFile(options.SaveFolder, "saves", options.Log, mayWrite: _owner is not null);
        if (_saves.LosesChanges)
            options.Log($"What happens here is not saved: another server has {options.SaveFolder}, or nobody may write there.");
        _loop = new ServerLoop(options.Log);
        try
        {
            _saves.Load("account-*", "world");

            // The world tells players of these two, so they are there before anybody can want it.
            _fights = new ConnectionListener(0, Serve, options.Log);
            _pages = new ConnectionListener(0,
                incoming => HttpService.Serve(incoming, request => Read(world => _features.AnswerPage(world, request))), options.Log);
            _games = new ConnectionListener(options.GamePort, Serve, options.Log);
            _lists = new ConnectionListener(options.Port, incoming => ListService.Serve(incoming, _games.Address), options.Log);
        }
        catch (Exception error) when (error is IOException or SocketException)
        {
            foreach (IDisposable? one in (IDisposable?[])[_fights, _pages, _games, _loop, _saves, _owner])
                one?.Dispose();
            throw;
        }
        _owner?.WriteAddresses(ListAddress, GameAddress);
        _ = options.StartAfter.ContinueWith(_ => Begin(), TaskScheduler.Default);
    }

    /// <summary>Where clients ask for the game server.</summary>
    public IPEndPoint ListAddress => _lists.Address;

    /// <summary>Where the game itself runs.</summary>
    public IPEndPoint GameAddress => _games.Address;

    /// <summary>Where clients find the server that saves in that folder; null when none does.</summary>
    public static (IPEndPoint List, IPEndPoint Game)? Find(string saves) => FolderLock.Find(saves);

    /// <summary>Looks into the world, between two messages of its clients.</summary>
    public T Read<T>(Func<GameWorld, T> read)
    {
        Begin();
        return _loop.Invoke(() => read(_begun.Task.GetAwaiter().GetResult()));
    }

    /// <summary>Changes the world, between two messages of its clients, and returns when that is done.</summary>
    public void Change(Action<GameWorld> change) => Read(world =>
    {
        change(world);
        return true;
    });

    /// <summary>Ends every connection, as a server does that restarts. Clients may come back at once.</summary>
    public void CloseConnections() => ForAll(session => session.Close());

    /// <summary>Ends both, and returns when all is saved.</summary>
    public void Dispose()
    {
        lock (_sessions)
        {
            if (!_hasEnded)
                End();
            _hasEnded = true;
        }
    }

    /// <summary>
    /// Everybody who wants the world calls it, so that whatever he asks next comes after the world is made, whoever
    /// else is about to begin it.
    /// </summary>
    private void Begin()
    {
        if (!_begun.Task.IsCompleted)
            _loop.Post(MakeWorld);
    }

    private void MakeWorld()
    {
        if (_isMade)
            return;
        _isMade = true;
        try
        {
            var world = new GameWorld(_loop, _options.ContentFolder)
            {
                ShowsCutscenes = _options.ShowsCutscenes,
                StartsInFirstBattle = _options.StartsInFirstBattle,
                AllowsChatCommands = _options.AllowsChatCommands,
                FightAddress = $"{_fights.Address}",
                WebAddress = $"http://{_pages.Address}",
                Features = _features = new FeatureTable(_options.Log),
            };
            if (_options.StartTime is var (day, hour))
                world.AdvanceTo(ActivityHours.NextDayOfWeek(world.NextTimeAt(hour), day));
            _accounts = new AccountStore(world, _saves, _options.Log);
            _features.Start(world);

            // Only now travellers have all that they are, such as their guild and their titles.
            foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
                Attributes.Recalculate(traveller);
            _lobby = new Lobby(world, _accounts, _options.Capacity, _options.MaxQueueLength);
            if (_options.Heartbeat)
                world.Every(s_look, EndIdleSessions);
            _begun.SetResult(world);
        }
        catch (Exception error)
        {
            _begun.SetException(error);
            throw;
        }
    }

    private bool EndIdleSessions()
    {
        foreach (Session session in _sessions)
            session.CloseIfIdle();
        return true;
    }

    private void End()
    {
        _lists.Dispose();
        _pages.Dispose();
        _games.Dispose();
        _fights.Dispose();
        ForAll(session =>
        {
            session.End();
            session.Abort();
        });
        _loop.Invoke(() =>
        {
            _accounts?.Save();
            return true;
        });
        _loop.Dispose();

        // They have come in the meantime.
        foreach (Session session in _sessions)
            session.Abort();
        _saves.Dispose();
        _owner?.Dispose();
    }

    private void ForAll(Action<Session> action) => _loop.Invoke(() =>
    {
        foreach (Session session in _sessions)
            action(session);
        return true;
    });

    private async Task Serve(IncomingConnection incoming)
    {
        if (_options.AllowsChatCommands && incoming.IsOtherUser)
            return;
        Begin();
        GameWorld world = await _begun.Task.ConfigureAwait(false);
        var connection = new Connection(incoming);
        var session = new Session(connection, _lobby, _features, world, _options.Log);
        connection.Send(ServerMessages.Version(_options.Heartbeat));
        if (!_loop.Post(() => _sessions.Add(session)))
            return;
        try
        {
            await connection.Run(message => _loop.InvokeAsync(() => session.Receive(message))).ConfigureAwait(false);
        }
        finally
        {
            _loop.Post(() =>
            {
                _sessions.Remove(session);
                session.End();
            });
        }
    }
}
