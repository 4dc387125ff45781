/*
 * Checks the text protocol, first as plain encoding and decoding and then over real loopback
 * connections, and the binary answer that ServerStateSock reads. In the socket tests a local
 * TcpListener plays the server. Callbacks arrive only while EventAsyncHelper.OnUpdate runs, so the
 * tests pump it until the expected number of events is there. Decode turns a line into readable
 * text for the comparisons.
 */
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Net;

public class TextLineTests
{
    [Fact]
    public void EncodesAndDecodesValues()
    {
        ValueList values = ValueList.Get();
        values.AddInt32(5);
        values.AddString("a b%\\é");
        values.AddInt64(-1);
        values.AddDouble(0.5);
        values.AddDouble(1e20);
        values.AddWideStr("é林");
        values.AddUserData([0, 1, 2, 255]);

        Assert.True(TextProtocal.EncodeMessage(values, out string line));
        // Byte strings start with $ and escape UTF-8 bytes, wide strings start with # and escape
        // characters, and user data is * with Base64.
        Assert.Equal(@"5 $a\x20b\x25\\\xC3\xA9 -1 0.5 1E+20 #\xE9\u6797 *AAEC/w==", line);
        // The type may change on the way: -1 went in as a 64-bit number but returns without the L,
        // as a 32-bit one.
        Assert.Equal("5|a b%\\é|-1|0.5|1E+20|é林|000102FF", Decode(line));

        // A bool has no text form, so encoding the whole list fails.
        values.AddBool(true);
        Assert.False(TextProtocal.EncodeMessage(values, out _));
    }

    /// <summary>
    /// The length including the sign decides between 32 and 64 bits: nine characters give an int,
    /// ten give a long, even though 1234567890 would fit an int. The null cases cover bare text
    /// starting with a digit, unescaped signs, cut-off escapes and broken Base64.
    /// </summary>
    [Theory]
    [InlineData("svrlist $Local $127.0.0.1 7001 0", "svrlist|Local|127.0.0.1|7001|0")]
    [InlineData("  a   b ", "a|b")]
    [InlineData("123456789 1234567890 -12345678 -123456789", "123456789|1234567890L|-12345678|-123456789L")]
    [InlineData("1 127.0.0.1 2", null)]
    [InlineData("$50%", null)]
    [InlineData(@"$a\", null)]
    [InlineData(@"$a\x4", null)]
    [InlineData(@"$\u0041", null)]
    [InlineData(@"#\u004", null)]
    [InlineData(@"#a\x41", "aA")]
    [InlineData("*A", null)]
    public void ReadsLines(string line, string? values) => Assert.Equal(values, Decode(line));

    [Fact]
    public void ReceivesTheServersAnswerOnTheMainThread()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        // Port 0 lets the system choose a free port, so the real one has to be asked for.
        int port = ((IPEndPoint)listener.LocalEndpoint).Port;
        int mainThread = Environment.CurrentManagedThreadId;
        var events = new List<string>();
        // A callback on another thread records a different text, which makes the final comparison
        // fail.
        void Add(string text) => events.Add(Environment.CurrentManagedThreadId == mainThread ? text : "wrong thread");
        var sock = new TextSock(_ => Add("connected"), _ => Add("failed"), (TextSock _, ref ValueList args) => Add(args.GetString(1)));

        Assert.False(sock.Send("too early"));
        Assert.True(sock.Connect("127.0.0.1", port));
        // One attempt is already running, so a second is refused.
        Assert.False(sock.Connect("127.0.0.1", port));
        Loopback.PumpUntil(EventAsyncHelper.OnUpdate, () => events.Count == 1);
        Assert.True(sock.Send("svrlist 4"));

        using Socket server = listener.AcceptSocket();
        Assert.Equal($"127.0.0.1:{port} {server.RemoteEndPoint}",
            $"{sock.GetRemoteAddr()}:{sock.GetRemotePort()} {sock.GetLocalAddr()}:{sock.GetLocalPort()}");
        byte[] request = new byte[100];
        Assert.Equal("svrlist 4\r\n", Encoding.ASCII.GetString(request, 0, server.Receive(request)));
        // Sends the bytes without collecting them, so the line probably arrives in pieces and has
        // to be put together.
        server.NoDelay = true;
        foreach (byte b in "svrlist $Local 1\r\n"u8.ToArray())
            server.Send([b]);
        Loopback.PumpUntil(EventAsyncHelper.OnUpdate, () => events.Count == 2);
        sock.Disconnect();
        Assert.Equal((SockState.SOCKET_IDLE, "", 0), (sock.GetSockState(), sock.GetRemoteAddr(), sock.GetLocalPort()));

        listener.Stop();
        // Nobody listens any more. Connect still returns true, because the refusal is reported
        // later through the failure callback.
        Assert.True(sock.Connect("", 0));
        Loopback.PumpUntil(EventAsyncHelper.OnUpdate, () => events.Count == 3);
        Assert.Equal(["connected", "Local", "failed"], events);
        Assert.Equal(SocketError.ConnectionRefused, sock.GetSockError());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ReceivesTheStateOfAServer(bool isPacked)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var events = new List<string>();
        var sock = new ServerStateSock(_ => events.Add("connected"), _ => events.Add("failed"), (_, texts) => events.AddRange(texts));
        Assert.True(sock.Connect("127.0.0.1", ((IPEndPoint)listener.LocalEndpoint).Port));
        using Socket server = listener.AcceptSocket();

        // 16 bytes, the number of texts as a little-endian integer, then the texts in UTF-8, each
        // ended by a zero byte.
        byte[] body = [.. new byte[16], 2, 0, 0, 0, .. "full\0林\0"u8];
        byte[] sent = isPacked ? BlockCompressor.Pack(body, 1) : body;
        // The length in the header counts its own 8 bytes: the plain body of 29 gives 37. The
        // fifth byte tells whether the body is packed.
        server.Send([(byte)(8 + sent.Length), 0, 0, 0, (byte)(isPacked ? 1 : 0), 0, 0, 0, .. sent]);
        Loopback.PumpUntil(EventAsyncHelper.OnUpdate, () => events.Count == 3);
        Assert.Equal(["connected", "full", "林"], events);
    }

    private static string? Decode(string line)
    {
        ValueList values = ValueList.Get();
        if (!TextProtocal.DeocdeMessage(line, ref values))
            return null;
        // The L tells long from int. Wide strings come back as VT_STRING, so the last case is left
        // for user data, shown as hex.
        return string.Join('|', Enumerable.Range(0, values.GetCount()).Select(i => values.GetType(i) switch
        {
            VarType.VT_STRING => values.GetString(i),
            VarType.VT_INT32 => $"{values.GetInt32(i)}",
            VarType.VT_INT64 => $"{values.GetInt64(i)}L",
            VarType.VT_F64 => $"{values.GetDouble(i)}",
            _ => Convert.ToHexString(values.GetUserData(i)!),
        }));
    }
}
