/*
 * Speaks the client's side of the protocol over a plain TCP socket. The sending methods fill an
 * archive with an id and fields, which Send frames and writes at once. Receive and WaitForClose
 * pull messages through ReadMessage, which feeds chunks from the socket to a FrameReader until a
 * frame is whole. Reading keeps its position in fields between calls, so only one read may run at
 * a time.
 */
using System.IO;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Tests;

/// <summary>A connection that can send any bytes, even invalid ones, and reads the server's messages.</summary>
internal sealed class RawClient : IDisposable
{
    private readonly TcpClient _client = new();
    private readonly FrameReader _frames = new(1024, 1 << 20);
    private readonly byte[] _chunk = new byte[4096];
    /// <summary>
    /// The bytes from _chunkStart up to, but not including, _chunkEnd have been received but not
    /// yet given to the frame reader.
    /// </summary>
    private int _chunkStart;
    private int _chunkEnd;

    public RawClient(IPEndPoint address) => _client.Connect(address);

    public void Dispose() => _client.Dispose();

    public void SendBytes(params byte[] bytes) => _client.GetStream().Write(bytes);

    public void Send(GlobalClineMsgId id, Action<StoreArchive>? content = null)
    {
        var archive = new StoreArchive(128);
        archive.WriteInt8((int)id);
        content?.Invoke(archive);
        // Takes just the part of the buffer that was written; the offset after the last write is
        // the length of the message.
        ReadOnlySpan<byte> message = archive.GetData().AsSpan(0, archive.GetOffset());
        var frame = new byte[Framing.FramedLength(message)];
        Framing.Write(message, frame);
        SendBytes(frame);
    }

    /// <summary>
    /// The fields carry no names, so their order and widths are the format. Without a role the
    /// number before the device fields is 1, with a role it is 100.
    /// </summary>
    public void SignIn(string account, string password, string role = "") => Send(GlobalClineMsgId.CLIENT_LOGIN, archive =>
    {
        archive.WriteInt32(768);
        archive.WriteUserDataNoLen(new byte[16]);
        archive.WriteString(account);
        archive.WriteString(password);
        archive.WriteString("0");
        archive.WriteInt32(role.Length > 0 ? 100 : 1);
        archive.WriteInt8(0);
        archive.WriteString("device");
        archive.WriteString("");
        archive.WriteString("");
        archive.WriteWideStr(role);
        archive.WriteString("");
        archive.WriteInt32(0);
    });

    public void CreateRole(int slot, string name, int career = 1, int sex = 1) => Send(GlobalClineMsgId.CLIENT_CREATE_ROLE, archive =>
    {
        archive.WriteInt32(slot);
        archive.WriteUnicodeLen(name, 66);
        // This is the number of values that follow, each with its type in front. It must change
        // together with the list in the loop.
        archive.WriteInt16(2);
        foreach (int value in (ReadOnlySpan<int>)[career, sex])
        {
            archive.WriteInt8((int)VarType.VT_INT32);
            archive.WriteInt32(value);
        }
    });

    /// <summary>Sends a message that contains only the name of a role.</summary>
    public void SendRoleName(GlobalClineMsgId id, string name) => Send(id, archive => archive.WriteUnicodeLen(name, 66));

    public void ChooseRole(string name) => Send(GlobalClineMsgId.CLIENT_CHOOSE_ROLE, archive =>
    {
        archive.WriteUnicodeLen(name, 66);
        archive.WriteUserDataNoLen(new byte[17]);
    });

    /// <summary>Reads messages until one of this kind arrives. Returns its content without the id.</summary>
    public async Task<LoadArchive> Receive(GlobalServerMsg id)
    {
        // Messages of other kinds are dropped, so a test must wait for messages in the order in
        // which the server sends them. A later call can't find one that was skipped here.
        while (true)
        {
            byte[] message = await ReadMessage() ?? throw new InvalidOperationException($"The server ended the connection before {id}.");
            if (message[0] == (byte)id)
                return new LoadArchive(message, 1, message.Length - 1);
        }
    }

    public async Task<int> ReceiveError()
    {
        Assert.True((await Receive(GlobalServerMsg.SERVER_ERROR_CODE)).ReadInt32(out int code));
        return code;
    }

    /// <summary>Reads until the server closes or resets the connection.</summary>
    public async Task WaitForClose()
    {
        // A reset connection surfaces as an IOException and counts as closed. A timeout isn't
        // caught, so 20 seconds of silence still fail the caller.
        try
        {
            while (await ReadMessage() is not null)
            {
            }
        }
        catch (IOException)
        {
        }
    }

    private async Task<byte[]?> ReadMessage()
    {
        // Tries the rest of the last chunk first, because one chunk may hold several messages. The
        // socket is read only when no whole frame is left, and this overwrites the chunk, so the
        // frame reader must have taken all its bytes by then.
        while (!TryReadFrame())
        {
            _chunkStart = 0;
            _chunkEnd = await _client.GetStream().ReadAsync(_chunk).AsTask().WaitAsync(TimeSpan.FromSeconds(20));
            // Zero bytes mean that the server has closed its side; null passes this on to the
            // callers.
            if (_chunkEnd == 0)
                return null;
        }
        // A range of an array is a copy, so the message stays intact when the next frame fills the
        // buffer.
        return _frames.Buffer[.._frames.Length];
    }

    private bool TryReadFrame()
    {
        ReadOnlySpan<byte> rest = _chunk.AsSpan(_chunkStart, _chunkEnd - _chunkStart);
        bool isWhole = _frames.Read(ref rest);
        // Read shortens the span by what it consumed. With _chunkEnd at 100 and 30 bytes left
        // over, the next frame starts at 70.
        _chunkStart = _chunkEnd - rest.Length;
        return isWhole;
    }
}
