using System.IO;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;
using Orrin.Framework.Net.Transport;

namespace Orrin.LocalServer.Net;

/// <summary>One client's connection. It reads and writes beside the server's thread and tells it of each whole message.</summary>
internal sealed class Connection(Socket client)
{
    private const int LongestMessage = 64 * 1024;
    private const int MostUnsent = 100_000;
    private const int MostUnsentBytes = 8 << 20;
    private static readonly TimeSpan Farewell = TimeSpan.FromSeconds(5);

    private readonly Channel<byte[]> unsent = Channel.CreateBounded<byte[]>(
        new BoundedChannelOptions(MostUnsent) { SingleReader = true, FullMode = BoundedChannelFullMode.Wait });

    private readonly CancellationTokenSource end = new();
    private int unsentBytes;

    /// <summary>Runs until either side ends the connection or the client sends what can't be a message.</summary>
    /// <param name="answered">Waits for the server, before more is read: what a client sends faster than that stays with him.</param>
    public async Task Run(Action<byte[]> onMessage, Func<Task> answered)
    {
        client.NoDelay = true;
        using (client)
        {
            Task writing = Write();
            try
            {
                await Read(onMessage, answered).ConfigureAwait(false);
            }
            catch (Exception error) when (error is SocketException or ObjectDisposedException or OperationCanceledException)
            {
                // The client has gone; nobody is left to tell.
            }
            unsent.Writer.TryComplete();
            await writing.ConfigureAwait(false);
        }
    }

    /// <summary>Sends a message, unless the client is gone. One that no longer reads is cut off.</summary>
    public void Send(byte[] message)
    {
        if (Interlocked.Add(ref unsentBytes, message.Length) > MostUnsentBytes || !unsent.Writer.TryWrite(message))
            Cut();
    }

    /// <summary>Ends the connection once everything is sent.</summary>
    public void Close() => unsent.Writer.TryComplete();

    /// <summary>Breaks the connection off at once.</summary>
    public void Cut()
    {
        unsent.Writer.TryComplete();
        client.Close();
    }

    private async Task Read(Action<byte[]> onMessage, Func<Task> answered)
    {
        var frames = new FrameReader(1024, LongestMessage);
        var chunk = new byte[8192];
        int count;
        while ((count = await client.ReceiveAsync(chunk, end.Token).ConfigureAwait(false)) > 0)
        {
            Deliver(frames, chunk.AsSpan(0, count), onMessage);
            if (frames.IsOverflown)
            {
                Cut();
                return;
            }
            await answered().ConfigureAwait(false);
        }
    }

    private static void Deliver(FrameReader frames, ReadOnlySpan<byte> bytes, Action<byte[]> onMessage)
    {
        while (frames.Read(ref bytes))
        {
            if (frames.Length > 0)
                onMessage(frames.Buffer.AsSpan(0, frames.Length).ToArray());
        }
    }

    private async Task Write()
    {
        try
        {
            using var stream = new NetworkStream(client);
            using var block = new MemoryStream();
            while (await unsent.Reader.WaitToReadAsync().ConfigureAwait(false))
            {
                block.SetLength(0);
                while (block.Length < LongestMessage && unsent.Reader.TryRead(out byte[]? message))
                {
                    Interlocked.Add(ref unsentBytes, -message.Length);
                    Frame(message, block);
                }
                await stream.WriteAsync(block.GetBuffer().AsMemory(0, (int)block.Length)).ConfigureAwait(false);
            }
            client.Shutdown(SocketShutdown.Send);
            end.CancelAfter(Farewell);
        }
        catch (Exception error) when (error is IOException or SocketException or ObjectDisposedException)
        {
            // The reading side sees the same end and reports it.
        }
    }

    private static void Frame(byte[] message, MemoryStream block)
    {
        int start = (int)block.Length;
        int length = Framing.FramedLength(message);
        block.SetLength(start + length);
        Framing.Write(message, block.GetBuffer().AsSpan(start, length));
    }
}
