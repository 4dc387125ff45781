using System.Buffers.Binary;
using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Net.Text;

/// <summary>Asks a server for its state and hears a list of texts.</summary>
public class ServerStateSock(
    Action<ServerStateSock> onConnected, Action<ServerStateSock> onConnectFailed, Action<ServerStateSock, List<string>> onRecieveData)
    : QuerySock
{
    private const int HeadSize = 8;
    private const int TextsOffset = 20;
    private const int LongestAnswer = 1 << 20;

    public bool Send(byte[] data, int dataLength) => SendBytes(data.AsSpan(0, dataLength));

    protected override void HearConnected() => onConnected(this);

    protected override void HearConnectFailed() => onConnectFailed(this);

    protected override async Task ReadAsync(NetworkStream stream, CancellationToken stop)
    {
        byte[] head = new byte[HeadSize];
        await stream.ReadExactlyAsync(head, stop).ConfigureAwait(false);
        int length = BinaryPrimitives.ReadInt32LittleEndian(head) - HeadSize;
        bool isPacked = BinaryPrimitives.ReadInt32LittleEndian(head.AsSpan(4)) > 0;
        if (length is < 0 or > LongestAnswer)
            throw new InvalidDataException($"an answer of {length} bytes");

        byte[] body = new byte[length];
        await stream.ReadExactlyAsync(body, stop).ConfigureAwait(false);
        List<string> texts = TextsIn(isPacked ? Unpack(body) : body);
        Report(stop, () => onRecieveData(this, texts));
    }

    private static byte[] Unpack(byte[] block)
    {
        uint size = BlockLZ.sizeDecompressed(block);
        if (size > LongestAnswer)
            throw new InvalidDataException($"an answer of {size} bytes");
        byte[] body = new byte[size];
        BlockLZ.decompress(block, body);
        return body;
    }

    /// <summary>The texts stand behind their number, each closed by a zero.</summary>
    private static List<string> TextsIn(byte[] body)
    {
        int count = BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(TextsOffset - sizeof(int)));
        return [.. Encoding.UTF8.GetString(body.AsSpan(TextsOffset)).Split('\0').Take(count).Where(text => text.Length > 0)];
    }
}
