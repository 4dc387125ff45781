/*
 * Answers a single HTTP request on an accepted connection. Serve has Read parse the head and body,
 * passes the request to the handler that the caller supplies, and has Write send the result.
 * Nothing is kept between calls, so what is shared between connections is up to the handler.
 */
using System.Globalization;
using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.Web;

/// <summary>A minimal HTTP server. It handles one request per connection.</summary>
internal static class HttpService
{
    public static async Task Serve(IncomingConnection incoming, Func<HttpRequest, HttpResponse> handle)
    {
        // NetworkStream wraps socket errors in an IOException, so the filter below looks at the
        // inner exception first. Exceptions of other types go on to the caller, those of the
        // handler included.
        try
        {
            await using var stream = new NetworkStream(incoming.Socket);
            if (await Read(stream, incoming.Evicted).ConfigureAwait(false) is not { } request)
                return;

            // Prevents DNS rebinding: a web page could let its own host name point here, and would read the responses.
            if (request.Headers.GetValueOrDefault("Host") != $"{incoming.Socket.LocalEndPoint}")
                handle = static _ => HttpResponse.NotFound;
            // Also reached with a wrong Host, since that only swaps the handler: such a client
            // still gets a complete 404.
            incoming.Trust();
            await Write(stream, handle(request)).ConfigureAwait(false);
            incoming.Socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception error)
            when ((error.InnerException ?? error) is SocketException or EndOfStreamException or OperationCanceledException)
        {
            // The client has left, or hasn't sent a request.
        }
    }

    /// <summary>
    /// Returns null, which ends the connection without a response, if the client closes early, the
    /// request line has fewer than two parts, or the head or body is too large.
    /// </summary>
    private static async Task<HttpRequest?> Read(NetworkStream stream, CancellationToken cancellation)
    {
        var bytes = new byte[ConnectionListener.MaxHeadBytes];
        int count = 0, end;
        do
        {
            // Once the buffer is full, the slice is empty and the read yields 0, which ends an
            // overlong head.
            int read = await stream.ReadAsync(bytes.AsMemory(count), cancellation).ConfigureAwait(false);
            if (read == 0)
                return null;
            count += read;
            // Searches from the start each time, because the blank line may be split between two
            // reads.
            end = bytes.AsSpan(0, count).IndexOf("\r\n\r\n"u8);
        }
        while (end < 0);

        string[] lines = Encoding.Latin1.GetString(bytes, 0, end).Split("\r\n");
        if (lines[0].Split(' ') is not [var method, var target, ..])
            return null;
        // The first of repeated headers counts; without DistinctBy, ToDictionary would throw.
        // Splitting at the first colon only keeps the port in "Host: name:80".
        var headers = lines.Skip(1).Select(line => line.Split(':', 2)).Where(field => field.Length == 2)
            .DistinctBy(field => field[0], StringComparer.OrdinalIgnoreCase)
            .ToDictionary(field => field[0], field => field[1].Trim(), StringComparer.OrdinalIgnoreCase);

        // NumberStyles.None rejects signs, so the length can't be negative.
        int length = int.TryParse(headers.GetValueOrDefault("Content-Length"), NumberStyles.None,
            CultureInfo.InvariantCulture, out int given)
            ? given
            : 0;
        if (length > ConnectionListener.MaxBodyBytes)
            return null;
        var body = new byte[length];
        // The reads above may have fetched part of the body. With count 150, end 100 and length
        // 80, 46 bytes are here and 34 are still to come.
        int received = Math.Min(count - end - 4, length);
        bytes.AsSpan(end + 4, received).CopyTo(body);
        await stream.ReadExactlyAsync(body.AsMemory(received), cancellation).ConfigureAwait(false);
        // Unescaped only after the query is cut off, so an escaped question mark stays in the
        // path.
        return new(method, Uri.UnescapeDataString(target.Split('?')[0]), headers, body);
    }

    private static async Task Write(NetworkStream stream, HttpResponse response)
    {
        await using Stream body = response.Body;
        // With a range, length is the total: start 200 of 1000 gives Content-Length 800 and "bytes
        // 200-999/1000".
        long start = response.Range?.Start ?? 0, length = response.Range?.Length ?? (body.CanSeek ? body.Length : 0);
        var head = new StringBuilder()
            .Append(CultureInfo.InvariantCulture, $"HTTP/1.1 {response.Status} -\r\nConnection: close\r\nContent-Type: {response.Type}\r\n")
            .Append(CultureInfo.InvariantCulture, $"Content-Length: {length - start}\r\n");
        if (response.Range != null)
            head.Append(CultureInfo.InvariantCulture, $"Content-Range: bytes {start}-{length - 1}/{length}\r\n");
        await stream.WriteAsync(Encoding.Latin1.GetBytes(head.Append("\r\n").ToString())).ConfigureAwait(false);
        if (start > 0)
            body.Seek(start, SeekOrigin.Begin);
        await body.CopyToAsync(stream).ConfigureAwait(false);
    }
}
