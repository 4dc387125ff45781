using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Text;

/// <summary>
/// Asks a server in lines of text: connects, sends a line, hears lines. All of it belongs to the main thread, which also runs the
/// callbacks; only the waiting happens elsewhere.
/// </summary>
public class TextSock(TextSock.OnConnected onConnected, TextSock.OnConnectFailed onConnectFailed, TextSock.OnRecieveData onRecieveData)
{
    private const int LongestLine = 65_536;

    private SockState m_State = SockState.SOCKET_IDLE;
    private string m_sAddr = "";
    private int m_nPort;
    private Socket? m_Socket;
    private CancellationTokenSource m_stop = new();

    public delegate void OnConnected(TextSock textSock);

    public delegate void OnConnectFailed(TextSock textSock);

    /// <summary>Hears a line. The values are only lent for the call.</summary>
    public delegate void OnRecieveData(TextSock textSock, ref ValueList args);

    public string GetDestAddr() => m_sAddr;

    public int GetDestPort() => m_nPort;

    public SockState GetSockState() => m_State;

    /// <summary>Starts to connect; false while another attempt or connection stands. Without an address it takes the last one.</summary>
    public bool Connect(string addr, int port)
    {
        if (m_State is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;
        if (addr.Length > 0)
            (m_sAddr, m_nPort) = (addr, port);

        m_State = SockState.SOCKET_CONNECTING;
        m_stop = new CancellationTokenSource();
        _ = Task.Run(() => TalkAsync(m_sAddr, m_nPort, m_stop.Token));
        return true;
    }

    /// <summary>Sends a line, in plain ASCII.</summary>
    public bool Send(string strSendInfo)
    {
        if (m_State != SockState.SOCKET_CONNECTED || m_Socket == null)
            return false;
        try
        {
            m_Socket.Send(Encoding.ASCII.GetBytes(strSendInfo + "\r\n"));
            return true;
        }
        catch (SocketException)
        {
            m_State = SockState.SOCKET_FAILED;
            return false;
        }
    }

    /// <summary>Closes the connection or gives up the attempt. No callback comes after it.</summary>
    public void Disconnect()
    {
        m_State = SockState.SOCKET_IDLE;
        m_Socket = null;
        m_stop.Cancel();
    }

    private async Task TalkAsync(string addr, int port, CancellationToken stop)
    {
        bool connected = false;
        try
        {
            IPAddress address = await IPHelper.GetIpAddress(addr, stop).ConfigureAwait(false)
                ?? throw new SocketException((int)SocketError.HostNotFound);
            using var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(address, port, stop).ConfigureAwait(false);
            connected = true;
            Report(stop, () => BecomeConnected(socket));
            await ReceiveAsync(socket, stop).ConfigureAwait(false);
        }
        catch (Exception) when (connected)
        {
            // The peer is gone. What it had to say was heard, and the owner watches the time.
        }
        catch (Exception)
        {
            Report(stop, Fail);
        }
    }

    private async Task ReceiveAsync(Socket socket, CancellationToken stop)
    {
        byte[] line = new byte[LongestLine];
        int count = 0;
        while (count < line.Length)
        {
            int received = await socket.ReceiveAsync(line.AsMemory(count), stop).ConfigureAwait(false);
            if (received == 0)
                return;

            count += received;
            int end = line.AsSpan(0, count).IndexOf("\r\n"u8);
            if (end < 0)
                continue;

            // What came along behind the line is nobody's answer.
            string text = Encoding.ASCII.GetString(line, 0, end);
            Report(stop, () => Hear(text));
            count = 0;
        }
    }

    /// <summary>Carries news to the main thread, unless the connection is given up before they get there.</summary>
    private static void Report(CancellationToken stop, Action news) => EventAsyncHelper.Push(() =>
    {
        if (!stop.IsCancellationRequested)
            news();
    });

    private void BecomeConnected(Socket socket)
    {
        m_Socket = socket;
        m_State = SockState.SOCKET_CONNECTED;
        onConnected(this);
    }

    private void Fail()
    {
        m_State = SockState.SOCKET_FAILED;
        onConnectFailed(this);
    }

    private void Hear(string text)
    {
        ValueList args = ValueList.Get();
        if (TextProtocal.DeocdeMessage(text, ref args))
            onRecieveData(this, ref args);
        args.Release();
    }
}
