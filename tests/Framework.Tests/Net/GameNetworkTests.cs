/*
 * Tests GameNetwork over real local sockets, with the test acting as the server through Loopback.
 * The client's events and messages reach Events and Values only while PumpUntil calls Process, so
 * each test first sends or closes, then pumps, then compares the lists. Values keeps growing over
 * several connections of one test, while Events has to be empty before each Connect.
 */
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Tests.Net;

public sealed class GameNetworkTests : IDisposable
{
    private readonly Loopback _loopback = new();

    public void Dispose() => _loopback.Dispose();

    [Theory]
    [InlineData("64:ff9b::c000:aa", "64:ff9b::c000:221")]
    [InlineData("2001:db8:122:344:c0:0:ab00:0", "2001:db8:122:344:c0:2:2100:0")]
    [InlineData("2001:db8:1c0:0:aa::", "2001:db8:1c0:2:21::")]
    [InlineData("2001:db8::1", null)]
    public void DerivesTheIPv6AddressOfAnIPv4Host(string sample, string? expected)
    {
        IPAddress? found = IPHelper.GetIPv6(IPAddress.Parse("192.0.2.33"), IPAddress.Parse(sample));
        Assert.Equal(expected == null ? null : IPAddress.Parse(expected), found);
    }

    [Fact]
    public async Task ReceivesFramesBatchesAndBlocksInOrderHoweverTheyAreSplit()
    {
        // Each message carries the next number, so a lost, repeated or swapped one shows up in
        // Values. The id 0xEE equals the delimiter byte and so has to be escaped.
        int next = 0;
        byte[] Next() => Wire.Custom(0xEE, next++);
        byte[] NextPacked(int level) => Wire.Compress(GlobalServerMsg.SERVER_CP_CUSTOM, Next(), level);

        var stream = new List<byte>();
        for (int i = 0; i < 60; i++)
        {
            stream.AddRange(Wire.Frame(Next()));
            stream.AddRange(Wire.Frame(NextPacked(1)));
            stream.AddRange(Wire.Frame(Wire.Message(GlobalServerMsg.SERVER_IDLE)));
            // Arguments are evaluated from left to right, so the numbers follow the order in the
            // stream even inside the nested batch. A round adds 9 numbers, 2 alone and 7 here,
            // which makes 540 after 60 rounds.
            stream.AddRange(Wire.Frame(Wire.Batch(Next(), NextPacked(3), Next(), Wire.Batch(Next(), NextPacked(3), Next()), Next())));
        }

        Socket server = _loopback.Connect();
        // Sending runs on another thread because this one has to pump. Otherwise full socket
        // buffers could block both sides.
        Task sending = Task.Run(() =>
        {
            // The stream goes out twice, first byte by byte and then in one piece, so 1080 values
            // are expected.
            foreach (byte b in stream)
                server.Send([b]);
            server.Send(stream.ToArray());
        });
        _loopback.PumpUntil(() => _loopback.Values.Count >= 2 * next);

        await sending;
        Assert.Equal(Enumerable.Range(0, next).Concat(Enumerable.Range(0, next)), _loopback.Values);
    }

    [Fact]
    public void SendsAllMessagesInOrderBeforeClosing()
    {
        Socket server = _loopback.Connect();
        // In UTF-16 the two special characters are the bytes EE 00 and EE EE, which look like an
        // escape and an end mark unless the frame escapes them.
        for (int i = 0; i < 1000; i++)
            Assert.True(_loopback.Net.Send(new MessageClientSpeech { Content = $"{i} \u00EE\uEEEE" }));
        // Closing this way refuses new messages at once but still delivers the 1000 queued ones.
        _loopback.Net.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, false);
        Assert.False(_loopback.Net.Send(new MessageClientReady()));

        var reader = new FrameReader(100, 100);
        var received = new List<string>();
        byte[] chunk = new byte[777];
        // Receive returns 0 once the client has closed its side and all data has been read, which
        // ends the loop.
        for (int count; (count = server.Receive(chunk)) > 0;)
        {
            ReadOnlySpan<byte> rest = chunk.AsSpan(0, count);
            while (reader.Read(ref rest))
                received.Add(System.Text.Encoding.Unicode.GetString(reader.Buffer, 1, reader.Length - 3));
        }
        Assert.Equal(Enumerable.Range(0, 1000).Select(i => $"{i} \u00EE\uEEEE"), received);

        _loopback.PumpUntil(() => _loopback.Events.Count == 2);
        Assert.Equal(["socket closed or disconnected.", "closed EM_SOCKET_CLOSE_SELF 0"], _loopback.Events);
    }

    [Fact]
    public void HandlesMessagesThatArrivedBeforeThePeerClosed()
    {
        Socket server = _loopback.Connect();
        // The three extra bytes start a message that never ends. The complete one before them must
        // still be handled before the close is reported.
        server.Send([.. Wire.Frame(Wire.Custom(1, 5)), 30, 2, 0]);
        server.Close();
        _loopback.PumpUntil(() => _loopback.Events.Count > 0);
        Assert.Equal([5], _loopback.Values);
        Assert.Equal(["closed EM_SOCKET_CLOSE_PEER 0"], _loopback.Events);

        // The incomplete message must not affect the next connection.
        _loopback.Events.Clear();
        _loopback.Connect().Send(Wire.Frame(Wire.Custom(1, 6)));
        _loopback.PumpUntil(() => _loopback.Values.Count == 2);
        Assert.Equal([5, 6], _loopback.Values);
    }

    /// <summary>Even the rest of a batch is dropped when one of its messages closes the connection.</summary>
    [Fact]
    public void AClosedConnectionDeliversNoMoreMessages()
    {
        Socket server = _loopback.Connect();
        // The hook closes the connection while the first message of the batch is being handled, so
        // neither 6 from the same batch nor 7 from the next frame may arrive.
        _loopback.MessageReceived = () => _loopback.Net.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, false);
        server.Send([.. Wire.Frame(Wire.Batch(Wire.Custom(1, 5), Wire.Custom(1, 6))), .. Wire.Frame(Wire.Custom(1, 7))]);
        _loopback.PumpUntil(() => _loopback.Events.Count > 0);
        Assert.Equal([5], _loopback.Values);

        _loopback.Events.Clear();
        _loopback.Connect().Send(Wire.Frame(Wire.Custom(1, 8)));
        // The hook is still set and closes this connection too, but only after 8 has been
        // recorded.
        _loopback.PumpUntil(() => _loopback.Values.Count == 2);
        Assert.Equal([5, 8], _loopback.Values);
    }

    /// <summary>Compressed messages can contain compressed ones, so a small frame can become huge.</summary>
    [Fact]
    public void AFrameThatExpandsWithoutLimitIsDropped()
    {
        byte[] long60 = [.. Wire.Custom(1, 1), .. new byte[60_000]];
        byte[] packed = Wire.Compress(GlobalServerMsg.SERVER_CP_CUSTOM, long60);
        byte[][] many = [.. Enumerable.Repeat(packed, 60_000 / (packed.Length + 4))];
        // Fully unpacked, this would be 20 times the size of many, with over 60,000 bytes for each
        // entry.
        byte[] bomb = Wire.Batch([.. Enumerable.Repeat(Wire.Batch(many), 20)]);
        _loopback.Connect().Send([.. Wire.Frame(bomb), .. Wire.Frame(Wire.Custom(1, 2))]);
        _loopback.PumpUntil(() => _loopback.Values.Contains(2));
        // At least one message of the large frame is delivered before the rest is dropped, and the
        // 2 shows that the connection survives. Far more than 100 values would mean that no limit
        // applied.
        Assert.InRange(_loopback.Values.Count, 2, 100);
    }

    [Fact]
    public void ReportsFailedConnections()
    {
        int port = _loopback.Port;
        // The port is read first. Stopping the listener then makes the system refuse connections
        // to it.
        _loopback.Dispose();
        Assert.True(_loopback.Net.Connect("127.0.0.1", port, 0));
        _loopback.PumpUntil(() => _loopback.Events.Count == 1);
        // Connect also returns true for a name that can't be resolved. The failure arrives later
        // as an event, with code 0 because there is no socket error.
        Assert.True(_loopback.Net.Connect("not a host", port, 0));
        _loopback.PumpUntil(() => _loopback.Events.Count == 2);
        Assert.Equal([$"failed {(int)SocketError.ConnectionRefused}", "failed 0"], _loopback.Events);
    }

    [Fact]
    public void ClosesWhenAMessageIsTooLong()
    {
        Socket server = _loopback.Connect();
        // The zeros contain no delimiter, so the message never ends and must pass the reader's
        // limit. The task is discarded because its Send fails once the client closes.
        _ = Task.Run(() =>
        {
            byte[] nothing = new byte[100_000];
            while (server.Send(nothing) > 0)
            {
            }
        });
        _loopback.PumpUntil(() => _loopback.Events.Count > 0);
        Assert.Equal(["closed EM_SOCKET_CLOSE_ERROR 0"], _loopback.Events);
    }

    [Fact]
    public void ClosesWhenThePeerDoesNotRead()
    {
        _loopback.Connect();
        byte[] message = new byte[60_000];
        int sent = 0;
        // The server's end never reads, so the socket buffers and then the client's own queue fill
        // up until Send returns false. The cap of 10,000 messages, 600 MB, stops the test if the
        // queue has no limit.
        while (_loopback.Net.Send(message, 0, message.Length))
            Assert.True(++sent < 10_000, "unsent messages pile up");
        // Whatever was reported during Send is discarded, so the close has to be reported by
        // Process.
        _loopback.Events.Clear();
        _loopback.PumpUntil(() => _loopback.Events.Count > 0);
        Assert.Equal(["closed EM_SOCKET_CLOSE_ERROR 0"], _loopback.Events);
    }
}
