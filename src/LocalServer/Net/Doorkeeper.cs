using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Net;

/// <summary>Takes connections from this machine at one port and has each of them served.</summary>
internal sealed class Doorkeeper : IDisposable
{
    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(50);

    private readonly TcpListener listener;
    private readonly CancellationTokenSource end = new();
    private readonly Func<Socket, Task> serve;
    private readonly Action<string> log;
    private readonly int most;
    private int guests;

    /// <param name="port">The port, or 0 for a free one.</param>
    /// <param name="most">How many may be in at a time. Whoever comes then is sent away: a process has only so many connections, and needs some for its files.</param>
    public Doorkeeper(int port, Func<Socket, Task> serve, Action<string> log, int most = 1000)
    {
        this.serve = serve;
        this.log = log;
        this.most = most;
        listener = new TcpListener(IPAddress.Loopback, port);
        listener.Start();
        _ = Accept();
    }

    public IPEndPoint Address => (IPEndPoint)listener.LocalEndpoint;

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
                _ = Serve(await listener.AcceptSocketAsync(end.Token).ConfigureAwait(false));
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

    private async Task Serve(Socket client)
    {
        try
        {
            if (Interlocked.Increment(ref guests) > most)
                client.Dispose();
            else
                await serve(client).ConfigureAwait(false);
        }
        catch (Exception error)
        {
            log($"A connection failed: {error}");
        }
        finally
        {
            Interlocked.Decrement(ref guests);
        }
    }
}
