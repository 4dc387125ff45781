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

    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(50);

    private readonly TcpListener listener;
    private readonly CancellationTokenSource end = new();
    private readonly List<Guest> strangers = [];
    private readonly Func<Guest, Task> serve;
    private readonly Action<string> log;

    /// <param name="port">The port, or 0 for a free one.</param>
    public Doorkeeper(int port, Func<Guest, Task> serve, Action<string> log)
    {
        this.serve = serve;
        this.log = log;
        listener = new TcpListener(IPAddress.Loopback, port);
        listener.Start();
        _ = Accept();
    }

    public IPEndPoint Address => (IPEndPoint)listener.LocalEndpoint;

    /// <summary>Lets somebody stay for as long as he likes.</summary>
    public void Trust(Guest guest)
    {
        lock (strangers)
            strangers.Remove(guest);
    }

    public void Dispose()
    {
        end.Cancel();
        listener.Dispose();
    }

    private async Task Accept()
    {
        while (!end.IsCancellationRequested)
        {
            try
            {
                _ = Serve(new Guest(await listener.AcceptSocketAsync(end.Token).ConfigureAwait(false), this));
            }
            catch (SocketException)
            {
                // A client gave up while it waited, or the machine has no connection to spare at the moment.
                await Task.Delay(Pause).ConfigureAwait(false);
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
        lock (strangers)
        {
            strangers.Add(guest);
            if (strangers.Count > MostStrangers)
                first = strangers[0];
        }
        first?.SendAway();
        try
        {
            await serve(guest).ConfigureAwait(false);
        }
        catch (Exception error)
        {
            log($"A connection failed: {error}");
        }
        finally
        {
            Trust(guest);
            guest.Socket.Dispose();
        }
    }
}
