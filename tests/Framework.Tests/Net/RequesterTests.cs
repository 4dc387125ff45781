/*
 * Checks the bytes that Requester sends for the game's calls, and what PacketLog shows of them.
 * The constructor connects a Loopback and makes its network the main one of a GameCore, whose
 * requester then sends to the test's socket. Receive reads one message at a time, so each call is
 * followed by its own check. The serial runs on through the messages of a test, so the order of
 * the calls matters.
 */
using System.Net.Sockets;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Net;

public sealed class RequesterTests : IDisposable
{
    private readonly Loopback _loopback = new();
    private readonly GameCore _core = new();
    private readonly FrameReader _reader = new(100, 100_000);
    private readonly Socket _server;

    public RequesterTests()
    {
        _server = _loopback.Connect();
        _core.SetMainNet(_loopback.Net);
    }

    public void Dispose() => _loopback.Dispose();

    [Fact]
    public void CustomMessagesCarryTaggedValuesAndARunningSerial()
    {
        Requester requester = _core.GetMainRequester();
        ValueList list = ValueList.Get();
        list.AddBool(true);
        list.AddInt32(2);
        string proof = new('0', 32);

        Assert.True(requester.OnCustom(500));
        // After the id, 16 proof bytes, the serial and the number of values comes each value
        // behind a type tag: 02 and F4010000 are the Int32 500.
        Assert.Equal($"0A {proof} 00000000 0100 02F4010000", Receive(1, 16, 4, 2));

        // The list is flattened into its two values, so 9 arguments give 10 values (0A00). Inside
        // the list true keeps its bool tag 01, but as a direct argument it is sent as the Int32 1,
        // and the enum as the Int32 3.
        Assert.True(requester.OnCustom(1, 3L, 1f, "a", new WideStr("b"), new ObjectID(1, 2), list, VarType.VT_INT64, true));
        Assert.Equal($"0A {proof} 01000000 0A00 0201000000030300000000000000040000803F06020000006100"
            + "070400000062000000080100000002000000" + "01010000000202000000" + "02030000000201000000", Receive(1, 16, 4, 2));

        // The text is a 64-bit number, 4294967298 = 1 * 2^32 + 2, and is sent as its upper half 1
        // and lower half 2. The serial is shared with the custom messages.
        Assert.True(requester.OnSelectTarget("4294967298", 6));
        Assert.Equal($"07 {proof} 02000000 010000000200000006000000", Receive(1, 16, 4));

        string big = new('x', 50_000);
        Assert.True(requester.OnCustom(1, big));
        // The header takes 23 bytes, the Int32 with its tag 5, the tag and length of the text 5,
        // and the text 50,000 with a terminator, 50,034 in all.
        Assert.Equal(1 + 16 + 4 + 2 + 5 + 5 + big.Length + 1, Receive(1).Length / 2);

        list.AddUserData([1]);
        // Values that can't be sent throw before a serial is used: the long text had 3, so the
        // next good message has 4.
        Assert.Throws<InvalidCastException>(() => requester.OnCustom(1, list));
        Assert.Throws<ArgumentException>(() => requester.OnCustom(1, (short)9));
        Assert.True(requester.OnCustom(1));
        Assert.StartsWith($"0A {proof} 04000000", Receive(1, 16, 4));
    }

    [Fact]
    public void TheLogContainsNoSecrets()
    {
        var lines = new List<string>();
        PacketLog.Output = lines.Add;
        PacketLog.IsOn = true;
        try
        {
            Requester requester = _core.GetMainRequester();
            Assert.True(requester.OnLogin("Lin", "hunter2", "token-77", "device-5", 3));
            // The argument repeats the login token, so a log that printed the values of unknown
            // custom messages would reveal it.
            Assert.True(requester.OnCustom(11, "token-77"));
            Assert.True(requester.OnReady());
        }
        finally
        {
            // The log is static, so it is switched off even if a check fails.
            PacketLog.IsOn = false;
        }
        Assert.Equal(
            [
                "-> CLIENT_LOGIN Version=768 Verify=*** Account=\"Lin\" Password=*** LoginString=*** LoginType=1 Local=0 Device=*** "
                    + "PropMD5=*** TableMd5=*** RoleName=\"\" SceneInfo=\"\" Platform=3",
                "-> custom message (11) ***",
                "-> CLIENT_READY",
            ], lines);
    }

    /// <summary>The next message at the server as hexadecimal digits, with a space after each field of the given size in bytes.</summary>
    private string Receive(params int[] fieldSizes)
    {
        // Reading single bytes stops exactly at the end of a frame, so the next message stays in
        // the socket for the next call.
        byte[] chunk = new byte[1];
        ReadOnlySpan<byte> rest;
        do
        {
            Assert.Equal(1, _server.Receive(chunk));
            rest = chunk;
        }
        while (!_reader.Read(ref rest));

        string text = Convert.ToHexString(_reader.Buffer, 0, _reader.Length);
        int position = 0;
        foreach (int size in fieldSizes)
        {
            // A byte is two digits, and the increment steps over the inserted space. Sizes 1 and 4
            // put spaces at 2 and 11.
            position += 2 * size;
            text = text.Insert(position++, " ");
        }
        return text;
    }
}
