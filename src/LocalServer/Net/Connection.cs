using System.IO;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;
using Orrin.Framework.Net.Transport;

namespace Orrin.LocalServer.Net;

/// <summary>The connection to a client. It reads and writes outside the server's thread.</summary>
internal sealed class Connection(IncomingConnection incoming)
{
    /// <summary>The bytes that are counted for each message in addition to its own.</summary>
    private const int OverheadBytes = 64;

    private static readonly TimeSpan s_unsentCheckInterval = TimeSpan.FromMilliseconds(10);

    private readonly Socket _client = incoming.Socket;
    private readonly Channel<byte[]> _unsent = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private readonly CancellationTokenSource _end = CancellationTokenSource.CreateLinkedTokenSource(incoming.Evicted);
    private int _unsentBytes;

    /// <summary>Cancelled when the connection ends, or a few seconds later.</summary>
    public CancellationToken Ended => _end.Token;

    /// <summary>Runs until one side ends the connection, or the client sends a message that is too long.</summary>
    /// <param name="handle">
    /// Handles a message. The next one is only handled when this is done, so that a client can't flood the server.
    /// </param>
    public async Task Run(Func<byte[], Task> handle)
    {
        Task writing = Write();
        try
        {
            _client.NoDelay = true;

            // With a small buffer of the system, unread messages soon wait in this object, where they are counted.
            _client.SendBufferSize = ConnectionListener.MaxMessageBytes;
            await Read(handle).ConfigureAwait(false);
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException or OperationCanceledException)
        {
            // The connection has ended.
        }
        Close();
        await writing.ConfigureAwait(false);
    }

    /// <summary>Sends a message. If too much is still unsent, the connection is ended.</summary>
    public void Send(byte[] message)
    {
        if (Interlocked.Add(ref _unsentBytes, message.Length + OverheadBytes) > ConnectionListener.MaxUnsentBytes
            || !_unsent.Writer.TryWrite(message))
            Abort();
    }

    /// <summary>Ends the connection after everything has been sent, or after a few seconds.</summary>
    public void Close()
    {
        _unsent.Writer.TryComplete();
        _end.CancelAfter(ConnectionListener.CloseTimeout);
    }

    /// <summary>Ends the connection at once.</summary>
    public void Abort()
    {
        _unsent.Writer.TryComplete();
        _end.Cancel();
    }

    public void Trust() => incoming.Trust();

    private async Task Read(Func<byte[], Task> handle)
    {
        var frames = new FrameReader(1024, ConnectionListener.MaxMessageBytes);
        var chunk = new byte[8192];
        int count;
        while ((count = await _client.ReceiveAsync(chunk, _end.Token).ConfigureAwait(false)) > 0)
        {
            foreach (byte[] message in ReadMessages(frames, chunk.AsSpan(0, count)))
            {
                while (Volatile.Read(ref _unsentBytes) > ConnectionListener.MaxUnsentBytesForRequests)
                    await Task.Delay(s_unsentCheckInterval, _end.Token).ConfigureAwait(false);
                await handle(message).WaitAsync(_end.Token).ConfigureAwait(false);
            }
            if (frames.IsOverflown)
            {
                Abort();
                return;
            }
        }
    }

    private static List<byte[]> ReadMessages(FrameReader frames, ReadOnlySpan<byte> bytes)
    {
        var messages = new List<byte[]>();
        while (frames.Read(ref bytes))
        {
            if (frames.Length > 0)
                messages.Add(frames.Buffer.AsSpan(0, frames.Length).ToArray());
        }
        return messages;
    }

    private async Task Write()
    {
        try
        {
            using var stream = new NetworkStream(_client);
            using var block = new MemoryStream();
            while (await _unsent.Reader.WaitToReadAsync().ConfigureAwait(false))
            {
                block.SetLength(0);
                while (block.Length < ConnectionListener.MaxMessageBytes && _unsent.Reader.TryRead(out byte[]? message))
                {
                    Interlocked.Add(ref _unsentBytes, -message.Length - OverheadBytes);
                    WriteFrame(message, block);
                }
                await stream.WriteAsync(block.GetBuffer().AsMemory(0, (int)block.Length), _end.Token).ConfigureAwait(false);
            }
            _client.Shutdown(SocketShutdown.Send);
        }
        catch (Exception error) when (error is IOException or SocketException or ObjectDisposedException or OperationCanceledException)
        {
            // The connection has ended. The reading side may be waiting until less is unsent.
            Abort();
        }
    }

    private static void WriteFrame(byte[] message, MemoryStream block)
    {
        int start = (int)block.Length;
        int length = Framing.FramedLength(message);
        block.SetLength(start + length);
        Framing.Write(message, block.GetBuffer().AsSpan(start, length));
    }
}
