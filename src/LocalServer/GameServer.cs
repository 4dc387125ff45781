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
/// A list server and a game server for one machine. Only this machine can connect. The players' data can be saved in a folder.
/// </summary>
public sealed class GameServer : IDisposable
{
    private static readonly TimeSpan s_idleCheckInterval = TimeSpan.FromSeconds(5);

    private readonly ServerOptions _options;
    private readonly ServerLoop _loop;
    private readonly FolderLock? _folderLock;
    private readonly SaveFile _saves;
    private readonly ConnectionListener _gameListener;
    private readonly ConnectionListener _fightListener;
    private readonly ConnectionListener _listListener;
    private readonly ConnectionListener _pageListener;
    private readonly TaskCompletionSource<GameWorld> _world = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly HashSet<Session> _sessions = [];
    private FeatureTable _features = null!;
    private Lobby _lobby = null!;
    private AccountStore? _accounts;
    private bool _isWorldCreated;
    private bool _hasEnded;

    /// <summary>Starts both servers. Clients can connect at once, and wait until the world has been created.</summary>
    /// <exception cref="IOException">The saved data can't be read now.</exception>
    /// <exception cref="SocketException">A port can't be used.</exception>
    public GameServer(ServerOptions? options = null)
    {
        _options = options ??= new ServerOptions();
        _folderLock = options.SaveFolder is null ? null : FolderLock.TryTake(options.SaveFolder);
        _saves = new SaveFile(options.SaveFolder, "saves", options.Log, mayWrite: _folderLock is not null);
        if (_saves.LosesChanges)
            options.Log($"Changes are not saved: another server uses {options.SaveFolder}, or the folder can't be written.");
        _loop = new ServerLoop(options.Log);
        try
        {
            _saves.Load("account-*", "world");

            // The world sends the addresses of these two to players, so they are started before players can connect.
            _fightListener = new ConnectionListener(0, ServeClient, options.Log);
            _pageListener = new ConnectionListener(0,
                incoming => HttpService.Serve(incoming, request => Read(world => _features.AnswerPage(world, request))), options.Log);
            _gameListener = new ConnectionListener(options.GamePort, ServeClient, options.Log);
            _listListener = new ConnectionListener(options.Port, incoming => ListService.Serve(incoming, _gameListener.Address),
                options.Log);
        }
        catch (Exception error) when (error is IOException or SocketException)
        {
            foreach (IDisposable? part in (IDisposable?[])[_fightListener, _pageListener, _gameListener, _loop, _saves, _folderLock])
                part?.Dispose();
            throw;
        }
        _folderLock?.WriteAddresses(ListAddress, GameAddress);
        _ = options.StartAfter.ContinueWith(_ => EnsureWorld(), TaskScheduler.Default);
    }

    /// <summary>The address at which clients ask for the game server.</summary>
    public IPEndPoint ListAddress => _listListener.Address;

    public IPEndPoint GameAddress => _gameListener.Address;

    /// <summary>The addresses of the server that saves in this folder; null if there is none.</summary>
    public static (IPEndPoint List, IPEndPoint Game)? Find(string saves) => FolderLock.Find(saves);

    /// <summary>Reads from the world on the server's thread, between two messages of clients.</summary>
    public T Read<T>(Func<GameWorld, T> read)
    {
        EnsureWorld();
        return _loop.Invoke(() => read(_world.Task.GetAwaiter().GetResult()));
    }

    /// <summary>Changes the world on the server's thread, between two messages of clients, and returns when that is done.</summary>
    public void Change(Action<GameWorld> change) => Read(world =>
    {
        change(world);
        return true;
    });

    /// <summary>Closes all connections, as a restart of the server does. Clients can connect again at once.</summary>
    public void CloseConnections() => ForAll(session => session.Close());

    /// <summary>Stops both servers, and returns when everything is saved.</summary>
    public void Dispose()
    {
        lock (_sessions)
        {
            if (!_hasEnded)
                End();
            _hasEnded = true;
        }
    }

    /// <summary>Creates the world, unless that has happened. Actions that are posted after this call run when the world exists.</summary>
    private void EnsureWorld()
    {
        if (!_world.Task.IsCompleted)
            _loop.Post(CreateWorld);
    }

    private void CreateWorld()
    {
        if (_isWorldCreated)
            return;
        _isWorldCreated = true;
        try
        {
            var world = new GameWorld(_loop, _options.ContentFolder)
            {
                ShowsCutscenes = _options.ShowsCutscenes,
                StartsInFirstBattle = _options.StartsInFirstBattle,
                AllowsChatCommands = _options.AllowsChatCommands,
                FightAddress = $"{_fightListener.Address}",
                WebAddress = $"http://{_pageListener.Address}",
                Features = _features = new FeatureTable(_options.Log),
            };
            if (_options.StartTime is var (day, hour))
                world.AdvanceTo(ActivityHours.NextDayOfWeek(world.NextTimeAt(hour), day));
            _accounts = new AccountStore(world, _saves, _options.Log);
            _features.Start(world);

            // Only now travellers have everything that adds to their attributes, such as their guild and their titles.
            foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
                Attributes.Recalculate(traveller);
            _lobby = new Lobby(world, _accounts, _options.Capacity, _options.MaxQueueLength);
            if (_options.Heartbeat)
                world.Every(s_idleCheckInterval, EndIdleSessions);
            _world.SetResult(world);
        }
        catch (Exception error)
        {
            _world.SetException(error);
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
        _listListener.Dispose();
        _pageListener.Dispose();
        _gameListener.Dispose();
        _fightListener.Dispose();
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

        // Some may have connected in the meantime.
        foreach (Session session in _sessions)
            session.Abort();
        _saves.Dispose();
        _folderLock?.Dispose();
    }

    private void ForAll(Action<Session> action) => _loop.Invoke(() =>
    {
        foreach (Session session in _sessions)
            action(session);
        return true;
    });

    private async Task ServeClient(IncomingConnection incoming)
    {
        if (_options.AllowsChatCommands && incoming.IsOtherUser)
            return;
        EnsureWorld();
        GameWorld world = await _world.Task.ConfigureAwait(false);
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
