using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Net;

/// <summary>Accepts connections at one port, only from this computer. Also has limits for clients.</summary>
internal sealed class ConnectionListener : IDisposable
{
    /// <summary>After this many wrong passwords the client has to connect again.</summary>
    public const int MaxWrongPasswords = 5;

    /// <summary>The maximum length of a new account's name, in letters.</summary>
    public const int MaxNameLength = 200;

    /// <summary>The maximum size of a client's message, in bytes. The next two are for the head and the body of a web request.</summary>
    public const int MaxMessageBytes = 64 * 1024;
    public const int MaxHeadBytes = 16 * 1024;
    public const int MaxBodyBytes = 1 << 20;

    /// <summary>When more bytes than this wait for a client that doesn't read them, its connection is ended.</summary>
    public const int MaxUnsentBytes = 8 << 20;

    /// <summary>While more bytes than this wait for a client, its further requests have to wait.</summary>
    public const int MaxUnsentBytesForRequests = 1 << 18;

    /// <summary>How long the end of a connection may take.</summary>
    public static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(5);

    /// <summary>How long the client of a player may be silent.</summary>
    public static readonly TimeSpan IdleTimeout = TimeSpan.FromMinutes(1);

    /// <summary>How long a player may take to choose a role while others wait in the queue.</summary>
    public static readonly TimeSpan RoleChoiceTimeout = TimeSpan.FromMinutes(3);

    /// <summary>How many connections may be open without a sign-in or a complete web request. Each further one ends the oldest.</summary>
    private const int MaxUntrusted = 100;

    private static readonly TimeSpan s_retryDelay = TimeSpan.FromMilliseconds(50);

    private readonly TcpListener _listener;
    private readonly CancellationTokenSource _end = new();
    private readonly List<IncomingConnection> _untrusted = [];
    private readonly Func<IncomingConnection, Task> _serve;
    private readonly Action<string> _log;

    /// <param name="port">0 chooses a free port.</param>
    public ConnectionListener(int port, Func<IncomingConnection, Task> serve, Action<string> log)
    {
        _serve = serve;
        _log = log;
        _listener = new TcpListener(IPAddress.Loopback, port);
        _listener.Start();
        _ = Accept();
    }

    public IPEndPoint Address => (IPEndPoint)_listener.LocalEndpoint;

    /// <summary>The connection is no longer ended to make room for others.</summary>
    public void Trust(IncomingConnection incoming)
    {
        lock (_untrusted)
            _untrusted.Remove(incoming);
    }

    public void Dispose()
    {
        _end.Cancel();
        _listener.Dispose();
    }

    private async Task Accept()
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                _ = Serve(new IncomingConnection(await _listener.AcceptSocketAsync(_end.Token).ConfigureAwait(false), this));
            }
            catch (SocketException)
            {
                // A client gave up before it was accepted, or the system has no free connections at the moment.
                await Task.Delay(s_retryDelay).ConfigureAwait(false);
            }
            catch (Exception error) when (error is OperationCanceledException or ObjectDisposedException)
            {
                return;
            }
        }
    }

    private async Task Serve(IncomingConnection incoming)
    {
        IncomingConnection? oldest = null;
        lock (_untrusted)
        {
            _untrusted.Add(incoming);
            if (_untrusted.Count > MaxUntrusted)
                oldest = _untrusted[0];
        }
        oldest?.Evict();
        try
        {
            await _serve(incoming).ConfigureAwait(false);
        }
        catch (Exception error)
        {
            _log($"A connection failed: {error}");
        }
        finally
        {
            Trust(incoming);
            incoming.Socket.Dispose();
        }
    }
}
