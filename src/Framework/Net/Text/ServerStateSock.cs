/*
 * Reads one framed response per connection, unpacks it if necessary and passes its texts to a
 * callback on the main thread. The owner sends its request once onConnected is called, while
 * ReadAsync already waits for the answer in the background. The connection closes after that
 * answer, so a further request needs a new Connect.
 */
using System.Buffers.Binary;
using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Net.Text;

/// <summary>Requests the states of servers. The response is a list of texts.</summary>
public class ServerStateSock(
    Action<ServerStateSock> onConnected, Action<ServerStateSock> onConnectFailed, Action<ServerStateSock, List<string>> onRecieveData)
    : QuerySock
{
    private const int HeaderSize = 8;
    private const int TextsOffset = 20;
    private const int MaxResponseSize = 1 << 20;

    public bool Send(byte[] data, int dataLength) => SendBytes(data.AsSpan(0, dataLength));

    protected override void HandleConnected() => onConnected(this);

    protected override void HandleConnectFailed() => onConnectFailed(this);

    protected override async Task ReadAsync(NetworkStream stream, CancellationToken stop)
    {
        byte[] header = new byte[HeaderSize];
        await stream.ReadExactlyAsync(header, stop).ConfigureAwait(false);
        // The length field includes the header: 108 means a body of 100 bytes. A value below 8
        // turns negative and is rejected below.
        int length = BinaryPrimitives.ReadInt32LittleEndian(header) - HeaderSize;
        bool isCompressed = BinaryPrimitives.ReadInt32LittleEndian(header.AsSpan(4)) > 0;
        if (length is < 0 or > MaxResponseSize)
            throw new InvalidDataException($"an answer of {length} bytes");

        byte[] body = new byte[length];
        await stream.ReadExactlyAsync(body, stop).ConfigureAwait(false);
        List<string> texts = ReadTexts(isCompressed ? Decompress(body) : body);
        Report(stop, () => onRecieveData(this, texts));
    }

    private static byte[] Decompress(byte[] block)
    {
        // The size comes from the block itself, so it is checked before that much memory is
        // allocated.
        uint size = BlockLZ.sizeDecompressed(block);
        if (size > MaxResponseSize)
            throw new InvalidDataException($"an answer of {size} bytes");
        byte[] body = new byte[size];
        BlockLZ.decompress(block, body);
        return body;
    }

    /// <summary>Reads the zero-terminated texts behind their count.</summary>
    private static List<string> ReadTexts(byte[] body)
    {
        // The count occupies bytes 16 to 19, right before the texts. A body shorter than 20 bytes
        // throws, which the base class reports as a closed connection.
        int count = BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(TextsOffset - sizeof(int)));
        // Take precedes Where because empty texts are included in the count: with count 3, the
        // texts "a", "" and "b" give "a" and "b".
        return [.. Encoding.UTF8.GetString(body.AsSpan(TextsOffset)).Split('\0').Take(count).Where(text => text.Length > 0)];
    }
}
