using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Net;

/// <summary>
/// Takes connections from this machine at one port and has each of them served. How often and how much somebody may ask stands here,
/// too, for all who serve him.
/// </summary>
internal sealed class Doorkeeper : IDisposable
{
    /// <summary>Whoever has tried so many passwords in vain has to connect anew.</summary>
    public const int MostGuesses = 5;

    /// <summary>In letters, for a new account.</summary>
    public const int LongestName = 200;

    /// <summary>
    /// In bytes, as all that follows: what somebody may send as one message, and as the head and the body of a web request.
    /// </summary>
    public const int LongestMessage = 64 * 1024;
    public const int LongestHead = 16 * 1024;
    public const int LongestBody = 1 << 20;

    /// <summary>How much waits for somebody who doesn't read, and how much of that before he gets no more answers.</summary>
    public const int MostUnread = 8 << 20;
    public const int MostUnreadAnswers = 1 << 18;

    /// <summary>How long a connection that ends waits for the other side.</summary>
    public static readonly TimeSpan Farewell = TimeSpan.FromSeconds(5);

    /// <summary>After so long without a word a player is gone.</summary>
    public static readonly TimeSpan LongestSilence = TimeSpan.FromMinutes(1);

    /// <summary>How long somebody may choose a role while others wait for his place.</summary>
    public static readonly TimeSpan LongestChoice = TimeSpan.FromMinutes(3);

    /// <summary>How many are in who haven't shown that they belong here. One more, and the first of them has to go.</summary>
    private const int MostStrangers = 100;

    private static readonly TimeSpan s_pause = TimeSpan.FromMilliseconds(50);

    private readonly TcpListener _listener;
    private readonly CancellationTokenSource _end = new();
    private readonly List<Guest> _strangers = [];
    private readonly Func<Guest, Task> _serve;
    private readonly Action<string> _log;

    /// <param name="port">The port, or 0 for a free one.</param>
    public Doorkeeper(int port, Func<Guest, Task> serve, Action<string> log)
    {
        _serve = serve;
        _log = log;
        _listener = new TcpListener(IPAddress.Loopback, port);
        _listener.Start();
        _ = Accept();
    }

    public IPEndPoint Address => (IPEndPoint)_listener.LocalEndpoint;

    /// <summary>Lets somebody stay for as long as he likes.</summary>
    public void Trust(Guest guest)
    {
        lock (_strangers)
            _strangers.Remove(guest);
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
                _ = Serve(new Guest(await _listener.AcceptSocketAsync(_end.Token).ConfigureAwait(false), this));
            }
            catch (SocketException)
            {
                // A client gave up while it waited, or the machine has no connection to spare at the moment.
                await Task.Delay(s_pause).ConfigureAwait(false);
            }
            catch (Exception error) when (error is OperationCanceledException or ObjectDisposedException)
            {
                return;
            }
        }
    }

    private async Task Serve(Guest guest)
    {
        Guest? first = null;
        lock (_strangers)
        {
            _strangers.Add(guest);
            if (_strangers.Count > MostStrangers)
                first = _strangers[0];
        }
        first?.SendAway();
        try
        {
            await _serve(guest).ConfigureAwait(false);
        }
        catch (Exception error)
        {
            _log($"A connection failed: {error}");
        }
        finally
        {
            Trust(guest);
            guest.Socket.Dispose();
        }
    }
}
