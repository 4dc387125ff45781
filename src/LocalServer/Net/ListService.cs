using System.IO;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Net;

/// <summary>The list server: tells a client in one line of text where the game server is.</summary>
internal static class ListService
{
    private const string Query = "svrlist 4";
    private const string EndOfLine = "\r\n";

    public static async Task Serve(IncomingConnection incoming, IPEndPoint gameServer)
    {
        try
        {
            using var stream = new NetworkStream(incoming.Socket);
            string query = await ReadLine(stream, incoming.Evicted).ConfigureAwait(false);

            // The $ in front marks a text. Without it, clients would read the address as a number.
            string answer = query == Query ? $"svrlist $Local ${gameServer.Address} {gameServer.Port} 0" : "version_error";
            await stream.WriteAsync(Encoding.ASCII.GetBytes(answer + EndOfLine), incoming.Evicted).ConfigureAwait(false);
            await ReadLine(stream, incoming.Evicted).ConfigureAwait(false);
        }
        catch (Exception error) when (error is IOException or OperationCanceledException)
        {
            // The client has left, or hasn't asked anything.
        }
    }

    private static async Task<string> ReadLine(NetworkStream stream, CancellationToken cancellation)
    {
        var bytes = new byte[64];
        int count = 0;
        while (count < bytes.Length)
        {
            int read = await stream.ReadAsync(bytes.AsMemory(count), cancellation).ConfigureAwait(false);
            count += read;
            string text = Encoding.ASCII.GetString(bytes, 0, count);
            if (read == 0 || text.EndsWith(EndOfLine, StringComparison.Ordinal))
                return text.TrimEnd();
        }
        return "";
    }
}
