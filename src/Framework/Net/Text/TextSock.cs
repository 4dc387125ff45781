using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Text;

/// <summary>Exchanges lines of text with a server. The format of the responses is that of <see cref="TextProtocal"/>.</summary>
public class TextSock(TextSock.OnConnected onConnected, TextSock.OnConnectFailed onConnectFailed, TextSock.OnRecieveData onRecieveData)
    : QuerySock
{
    private const int MaxLineLength = 65_536;

    public delegate void OnConnected(TextSock textSock);

    public delegate void OnConnectFailed(TextSock textSock);

    /// <summary>Receives a line. The values are only valid during the call.</summary>
    public delegate void OnRecieveData(TextSock textSock, ref ValueList args);

    /// <summary>Sends a line, in plain ASCII.</summary>
    public bool Send(string strSendInfo) => SendBytes(Encoding.ASCII.GetBytes(strSendInfo + "\r\n"));

    protected override void HandleConnected() => onConnected(this);

    protected override void HandleConnectFailed() => onConnectFailed(this);

    protected override async Task ReadAsync(NetworkStream stream, CancellationToken stop)
    {
        byte[] line = new byte[MaxLineLength];
        int count = 0;
        while (count < line.Length)
        {
            int received = await stream.ReadAsync(line.AsMemory(count), stop).ConfigureAwait(false);
            if (received == 0)
                return;

            count += received;
            int end = line.AsSpan(0, count).IndexOf("\r\n"u8);
            if (end < 0)
                continue;

            // Bytes behind the line are dropped.
            string text = Encoding.ASCII.GetString(line, 0, end);
            Report(stop, () => HandleLine(text));
            count = 0;
        }
    }

    private void HandleLine(string text)
    {
        ValueList args = ValueList.Get();
        if (TextProtocal.DeocdeMessage(text, ref args))
            onRecieveData(this, ref args);
        args.Release();
    }
}
