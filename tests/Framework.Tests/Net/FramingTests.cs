/*
 * Checks the framing of messages: 0xEE 0xEE ends a frame, and a 0xEE inside a message is followed
 * by 0. Frame writes with Framing, and ReadAll passes chunks through one FrameReader, which keeps
 * an unfinished message between calls.
 */
using System.Linq;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Tests.Net;

public class FramingTests
{
    /// <summary>
    /// The delimiter and the escape byte 0 stand first, last and side by side here, where an escape
    /// is easiest to mistake for an end.
    /// </summary>
    private static readonly byte[][] s_messages =
        [[1, 0xEE, 2], [0xEE], [0xEE, 0xEE], [0], [0xEE, 0], [6, 0, 0xEE, 0xEE, 0, 0xEE], new byte[100]];

    [Fact]
    public void EscapesDelimitersInFrames()
    {
        Assert.Equal([1, 0xEE, 0, 2, 0xEE, 0xEE], Frame([1, 0xEE, 2]));
        Assert.Equal([0xEE, 0, 0xEE, 0, 0xEE, 0xEE], Frame([0xEE, 0xEE]));
    }

    [Fact]
    public void ReadsFramesThatAreSplitAnywhere()
    {
        byte[] stream = s_messages.SelectMany(Frame).ToArray();
        // Both ends are included, so one of the two chunks is empty at the first and last cut.
        for (int cut = 0; cut <= stream.Length; cut++)
            Assert.Equal(s_messages, ReadAll(stream[..cut], stream[cut..]));
        Assert.Equal(s_messages, ReadAll(stream.Chunk(1).ToArray()));
    }

    [Fact]
    public void StopsAtTheLimitAndReadsAgainAfterClear()
    {
        var reader = new FrameReader(4, limit: 50);
        ReadOnlySpan<byte> endless = new byte[200];
        Assert.False(reader.Read(ref endless));
        Assert.True(reader.IsOverflown);
        Assert.True(reader.Buffer.Length <= 51);

        // The same reader must then accept a message of exactly the limit, 50 bytes.
        reader.Clear();
        ReadOnlySpan<byte> good = Frame(new byte[50]);
        Assert.True(reader.Read(ref good));
        Assert.Equal(50, reader.Length);
    }

    private static byte[] Frame(byte[] message)
    {
        byte[] frame = new byte[Framing.FramedLength(message)];
        Assert.Equal(frame.Length, Framing.Write(message, frame));
        return frame;
    }

    private static byte[][] ReadAll(params byte[][] chunks)
    {
        var reader = new FrameReader(4, limit: 1000);
        var messages = new List<byte[]>();
        foreach (byte[] chunk in chunks)
        {
            ReadOnlySpan<byte> rest = chunk;
            // A chunk can hold several messages. Read moves rest forward and returns true once per
            // message, and Buffer can be longer than the message, hence the slice.
            while (reader.Read(ref rest))
                messages.Add(reader.Buffer[..reader.Length]);
        }
        return messages.ToArray();
    }
}
