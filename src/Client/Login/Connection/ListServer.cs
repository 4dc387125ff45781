/*
 * Sends a text request to a list server and turns the reply into a ListAnswer. Request creates a
 * ListServerSocket and keeps it under its id; the socket sends its text once connected, reads the
 * reply and ends in Finish, which calls OnListCompleted. That method either connects the same
 * socket again or removes the entry and calls Complected. The entry in _requestQueue decides
 * whether a result still counts, and Complected must be set before Request.
 */
using Orrin.Framework.Net.Text;
using Orrin.Framework.Values;

namespace Orrin.Client.Login;

public enum EmListServerResult
{
    EM_RESULT_SUCCESS = 0,
    EM_RESULT_CONNECT_FAILED = 1,
    EM_RESULT_DATA_ERROR = 2,
    EM_RESULT_VERSION_ERROR = 3,
    EM_RESULT_SEND_ERROR = 4,
}

/// <summary>The answer of a list server: its game server. Empty if the request has failed.</summary>
public sealed record ListAnswer(string MemberName, string MemberAddr, int MemberPort, int Load)
{
    public static ListAnswer None { get; } = new("", "", 0, 0);
}

/// <summary>Asks list servers for their game servers. Each request is answered at most once.</summary>
public sealed class ListServer
{
    private readonly Dictionary<int, ListServerSocket> _requestQueue = [];

    public delegate void FnListServerCompleted(int nReqId, EmListServerResult eResult, string strListIP, int nListPort, ListAnswer answer);

    /// <summary>Called on the main thread when a request has succeeded or failed. Null drops all requests.</summary>
    public FnListServerCompleted? Complected
    {
        private get;
        set
        {
            field = value;
            if (value == null)
                _requestQueue.Clear();
        }
    }

    /// <summary>Starts a request; false if it can't.</summary>
    /// <param name="nRetry">How often it connects again when the connection fails.</param>
    public bool Request(int nReqId, string strListIP, int nPort, string strRequest, int nRetry)
    {
        if (Complected == null)
            return false;
        var socket = new ListServerSocket(strRequest, OnListCompleted) { ReqId = nReqId, MaxRetries = nRetry };
        if (!socket.Connect(strListIP, nPort))
            return false;
        _requestQueue[nReqId] = socket;
        return true;
    }

    public void Cancel(int nReqId)
    {
        // Removed before the socket is closed, so a result that the closing sets off finds no
        // entry and isn't reported.
        if (_requestQueue.Remove(nReqId, out var socket))
            socket.Disconnect();
    }

    private void OnListCompleted(EmListServerResult result, ListServerSocket socket, ListAnswer answer)
    {
        // Compares the socket and not just the id, so a cancelled request, or one whose id was
        // taken over by another, is ignored.
        if (_requestQueue.GetValueOrDefault(socket.ReqId) != socket)
            return;
        // Only a failed connection is repeated. With MaxRetries 3, Retries goes from 0 to 3 and
        // the fourth failure is reported; so is a retry that can't start.
        if (result == EmListServerResult.EM_RESULT_CONNECT_FAILED && socket.Retries < socket.MaxRetries)
        {
            socket.Retries++;
            if (socket.Connect(socket.GetDestAddr(), socket.GetDestPort()))
                return;
        }

        // Removed before the call, so the handler may start a new request at once, even with the
        // same id.
        _requestQueue.Remove(socket.ReqId);
        Complected?.Invoke(socket.ReqId, result, socket.GetDestAddr(), socket.GetDestPort(), answer);
    }
}

/// <summary>One request to a list server, sent as a line of text.</summary>
public sealed class ListServerSocket(string strRequest, ListServerSocket.FnCompleted completed)
    : TextSock(OnSockConnected, OnSockConnectFailed, OnSockReceiveData)
{
    public delegate void FnCompleted(EmListServerResult result, ListServerSocket socket, ListAnswer answer);

    /// <summary>A server that closes the connection without an answer may answer the next time.</summary>
    protected override void HandleClosed() => Finish(EmListServerResult.EM_RESULT_CONNECT_FAILED);

    public int ReqId { get; init; }

    public int MaxRetries { get; init; }

    public int Retries { get; set; }

    /// <summary>
    /// Lets the static callbacks reach the constructor parameter, which isn't a member. They are
    /// static because an instance method can't be passed to the base constructor.
    /// </summary>
    private string Request => strRequest;

    private static void OnSockConnected(TextSock socket)
    {
        var self = (ListServerSocket)socket;
        if (!self.Send(self.Request))
            self.Finish(EmListServerResult.EM_RESULT_SEND_ERROR);
    }

    private static void OnSockConnectFailed(TextSock socket) =>
        ((ListServerSocket)socket).Finish(EmListServerResult.EM_RESULT_CONNECT_FAILED);

    private static void OnSockReceiveData(TextSock socket, ref ValueList args)
    {
        var self = (ListServerSocket)socket;
        switch (TextAt(args, 0))
        {
            // The first value is missing or isn't text.
            case null:
                self.Finish(EmListServerResult.EM_RESULT_DATA_ERROR);
                break;
            case "svrlist":
                // Missing or mistyped values become "" or 0. Only an empty name makes the answer a
                // data error; a port of 0 still counts as success here.
                var answer = new ListAnswer(TextAt(args, 1) ?? "", TextAt(args, 2) ?? "", NumberAt(args, 3), NumberAt(args, 4));
                self.Finish(
                    answer.MemberName.Length > 0 ? EmListServerResult.EM_RESULT_SUCCESS : EmListServerResult.EM_RESULT_DATA_ERROR, answer);
                break;
            case "version_error":
                self.Finish(EmListServerResult.EM_RESULT_VERSION_ERROR);
                break;
            default:
                self.Disconnect();
                break;
        }
    }

    private static string? TextAt(ValueList values, int index) =>
        index < values.GetCount() && values.GetValue(index) is { ValueType: VarType.VT_STRING } text ? text.GetString() : null;

    private static int NumberAt(ValueList values, int index) =>
        index < values.GetCount() && values.GetValue(index) is { ValueType: VarType.VT_INT32 } number ? number.GetInt32() : 0;

    /// <summary>
    /// The socket is closed before the callback, because OnListCompleted may connect this same
    /// socket again, and closing it afterwards would end that retry. The log comes first, while the
    /// socket still has its addresses.
    /// </summary>
    private void Finish(EmListServerResult result, ListAnswer? answer = null)
    {
        if (result != EmListServerResult.EM_RESULT_SUCCESS)
            LogSystem.LogWarning($"list server {GetDestAddr()}:{GetDestPort()}: {result}, {GetSockError()}", GetRemotePort() == 0 ? ""
                : $"; {GetRemoteAddr()}:{GetRemotePort()} was asked from {GetLocalAddr()}:{GetLocalPort()}");
        Disconnect();
        completed(result, this, answer ?? ListAnswer.None);
    }
}
