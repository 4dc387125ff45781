/*
 * Turns the byte stream of one connection into messages. OnReciveData feeds the bytes to the outer
 * frame reader and passes complete frames to OnFrame, which translates the id in the first byte
 * and unpacks the frame if that id is marked as compressed. The result is either a batch, whose
 * parts go through OnFrame again one level deeper, or a single message, which Deliver creates,
 * loads and dispatches before the next one is read. Levels have buffers of their own, because a
 * batch is still being read while its parts are handled.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Transport;

/// <summary>
/// Parses the bytes of one connection into messages and passes them to the dispatcher, in the order in which they arrived. A damaged
/// message is logged and skipped. Only one that is too long before it is decompressed ends the connection.
/// </summary>
/// <param name="nDataSize">The expected size of a message. The buffer grows when needed.</param>
public sealed class NetDataProcesser(int nDataSize, IMessageFactory msgFactory) : INetDataProcesser
{
    private const int MaxFrameSize = 2_621_440;

    /// <summary>The decompressed size of a message must be smaller.</summary>
    private const int UnpackedLimit = 65_535;

    /// <summary>Batches may contain batches, but each level multiplies the size to which a few bytes can expand.</summary>
    private const int MaxBatchDepth = 3;

    /// <summary>The maximum decompressed size of a frame, including all nested batches.</summary>
    private const int MaxUnpackedPerFrame = 4 << 20;

    private readonly FrameReader _frames = new(2 * nDataSize, MaxFrameSize);
    /// <summary>
    /// One slot for each depth from 0 to MaxBatchDepth. The last depth can't open a batch, but its
    /// messages may still be compressed and need a buffer.
    /// </summary>
    private readonly LevelBuffers[] _levels = new LevelBuffers[MaxBatchDepth + 1];
    private readonly CompactProtocol _compact = new();
    private bool _bSimpleProtocol;
    /// <summary>
    /// Stops both read loops once set, even in the middle of a batch. Only CleanUp resets it.
    /// </summary>
    private bool _isLeft;
    /// <summary>
    /// The sum of the decompressed sizes within the current outer frame, across all nesting levels.
    /// </summary>
    private int _unpackedBytes;

    /// <summary>
    /// Maps compressed ids to the plain ones, so that listeners need to know only one id for a
    /// message. The batch id maps to itself and is listed just to mark it as compressed.
    /// </summary>
    private readonly Dictionary<int, TranslateProtocolInfo> _dictTranslates = new()
    {
        [(int)GlobalServerMsg.SERVER_MSG_BATCH_COMPRESS] = Compressed(GlobalServerMsg.SERVER_MSG_BATCH_COMPRESS),
        [(int)GlobalServerMsg.SERVER_CP_LOGIN_SUCCEED] = Compressed(GlobalServerMsg.SERVER_LOGIN_SUCCEED),
        [(int)GlobalServerMsg.SERVER_CP_PROPERTY_TABLE] = Compressed(GlobalServerMsg.SERVER_PROPERTY_TABLE),
        [(int)GlobalServerMsg.SERVER_CP_RECORD_TABLE] = Compressed(GlobalServerMsg.SERVER_RECORD_TABLE),
        [(int)GlobalServerMsg.SERVER_CP_CUSTOM] = Compressed(GlobalServerMsg.SERVER_CUSTOM),
        [(int)GlobalServerMsg.SERVER_CP_ADD_OBJECT] = Compressed(GlobalServerMsg.SERVER_ADD_OBJECT),
        [(int)GlobalServerMsg.SERVER_CP_RECORD_ADDROW] = Compressed(GlobalServerMsg.SERVER_RECORD_ADDROW),
        [(int)GlobalServerMsg.SERVER_CP_VIEW_ADD] = Compressed(GlobalServerMsg.SERVER_VIEW_ADD),
        [(int)GlobalServerMsg.SERVER_CP_ALL_DEST] = Compressed(GlobalServerMsg.SERVER_ALL_DEST),
        [(int)GlobalServerMsg.SERVER_CP_ALL_DEST_EX] = Compressed(GlobalServerMsg.SERVER_ALL_DEST_EX),
        [(int)GlobalServerMsg.SERVER_CP_ALL_PROP] = Compressed(GlobalServerMsg.SERVER_ALL_PROP),
        [(int)GlobalServerMsg.SERVER_CP_ADD_MORE_OBJECT] = Compressed(GlobalServerMsg.SERVER_ADD_MORE_OBJECT),
        [(int)GlobalServerMsg.SERVER_CP_LOCATION_GRID] = Compressed(GlobalServerMsg.SERVER_LOCATION_GRID),
        [(int)GlobalServerMsg.SERVER_CP_MOVING_GRID] = Compressed(GlobalServerMsg.SERVER_MOVING_GRID),
        [(int)GlobalServerMsg.SERVER_CP_ALL_DEST_GRID] = Compressed(GlobalServerMsg.SERVER_ALL_DEST_GRID),
    };

    private readonly record struct TranslateProtocolInfo(int RealID, bool Compressed);

    /// <summary>The buffers of one nesting level.</summary>
    private sealed class LevelBuffers
    {
        /// <summary>
        /// Holds the id byte and at most 65,534 decompressed bytes, which fill it exactly.
        /// </summary>
        public readonly byte[] Unpacked = new byte[UnpackedLimit];
        public readonly FrameReader Parts = new(1024, UnpackedLimit);
    }

    public INetMessageDispatcher? Dispatcher { get; set; }

    /// <summary>The connection's number, passed on with every message.</summary>
    public int NetID { get; set; }

    public void SetSimpleProtocol(bool bUseSampleProtocol) => _bSimpleProtocol = bUseSampleProtocol;

    public bool IsUseSimpleProtocol() => _bSimpleProtocol;

    /// <summary>Maps an id in the stream to the id of a message.</summary>
    public void AddTraslateMessage(int nMsgId, int nRealId, bool bCompressed) => _dictTranslates[nMsgId] = new(nRealId, bCompressed);

    /// <summary>
    /// An id without an entry is returned unchanged and counts as uncompressed, because the failed
    /// lookup leaves the info at its default.
    /// </summary>
    public int TranslateMessage(int nMsgId, out bool bCompressed)
    {
        bool known = _dictTranslates.TryGetValue(nMsgId, out TranslateProtocolInfo info);
        bCompressed = info.Compressed;
        return known ? info.RealID : nMsgId;
    }

    /// <summary>
    /// Readies the object for a new stream. The id translations and the choice of protocol are
    /// kept.
    /// </summary>
    public void CleanUp()
    {
        _frames.Clear();
        _isLeft = false;
    }

    /// <summary>
    /// May be called by a listener while a message is handled: no further message is then read, and
    /// the unread bytes of the current call are dropped.
    /// </summary>
    public void Leave() => _isLeft = true;

    /// <summary>
    /// Returns false only if a frame exceeds MaxFrameSize, after which the reader can't find the
    /// start of the next one. Other damage is confined to its own frame and leaves the result true.
    /// </summary>
    public bool OnReciveData(byte[] data, int offset, int nLen)
    {
        ReadOnlySpan<byte> rest = data.AsSpan(offset, nLen);
        int capacity = _frames.Buffer.Length;
        while (!_isLeft && _frames.Read(ref rest))
        {
            // The limit applies to one outer frame with all its parts, so counting starts again
            // here and not in OnBatch.
            _unpackedBytes = 0;
            if (_frames.Length > 0)
                OnFrame(_frames.Buffer, _frames.Length, depth: 0);
            else
                FireLogEvent(EmLogType.EM_LOG_WARNING, "recv empty message");
        }
        if (_frames.Buffer.Length > capacity)
            FireLogEvent(EmLogType.EM_LOG_DEBUG, $"socket inc buffer(size:{_frames.Buffer.Length}).");
        if (!_frames.IsOverflown)
            return true;

        OnBadFrame($"message longer than {MaxFrameSize} bytes");
        return false;
    }

    /// <summary>
    /// Needs a size of at least 1, since the first byte is the id. Both callers skip empty frames.
    /// </summary>
    private void OnFrame(byte[] frame, int size, int depth)
    {
        int wireId = frame[0];
        int id = TranslateMessage(wireId, out bool compressed);
        if (id == (int)GlobalServerMsg.SERVER_IDLE)
            return;
        // Unpack replaces the local frame and size, so the code below sees the same layout whether
        // or not the message was compressed.
        if (compressed && !Unpack(ref frame, ref size, id, depth))
            return;

        // A batch isn't expanded itself in the simple protocol. Its parts are, when they come
        // through here.
        if (id == (int)GlobalServerMsg.SERVER_MSG_BATCH_COMPRESS)
            OnBatch(frame.AsSpan(1, size - 1), depth);
        else if (!_bSimpleProtocol || _compact.Expand(ref frame, ref size))
            Deliver(id, frame, size);
        else
            LogUnparsed(id);
    }

    /// <summary>
    /// Decompresses the content behind the id byte into the buffer of this depth and points frame
    /// and size to it. On false both are unchanged and the message is to be skipped.
    /// </summary>
    private bool Unpack(ref byte[] frame, ref int size, int id, int depth)
    {
        try
        {
            ReadOnlySpan<byte> block = frame.AsSpan(1, size - 1);
            uint unpackedSize = BlockLZ.sizeDecompressed(block);
            // The size is checked before anything is written. 65,535 is already refused, because
            // the id byte needs one place in the buffer.
            if (unpackedSize >= UnpackedLimit)
            {
                OnBadFrame($"decompress size error{id}_{(GlobalServerMsg)frame[0]}");
                return false;
            }
            // Blocks that are refused count too. With blocks of 65,534 bytes, 64 add up to
            // 4,194,176 and pass, while the 65th exceeds 4,194,304 and also ends the loops in
            // OnBatch.
            if ((_unpackedBytes += (int)unpackedSize) > MaxUnpackedPerFrame)
            {
                // Reported once, not for each remaining part.
                if (_unpackedBytes - unpackedSize <= MaxUnpackedPerFrame)
                    OnBadFrame($"message unpacks to more than {MaxUnpackedPerFrame} bytes");
                return false;
            }

            // The source lies in the outer reader or in the parts of the level above, so it isn't
            // overwritten while it is read.
            byte[] unpacked = BuffersAt(depth).Unpacked;
            unpacked[0] = (byte)id;
            BlockLZ.decompress(block, unpacked.AsSpan(1, (int)unpackedSize));
            frame = unpacked;
            size = (int)unpackedSize + 1;
            return true;
        }
        catch (Exception e)
        {
            OnBadFrame($"decompress exception(protocolid:{id}):{e.Message}");
            return false;
        }
    }

    private void OnBatch(ReadOnlySpan<byte> batch, int depth)
    {
        // Batches at depths 0, 1 and 2 are opened. Parts at depth 3 are still delivered, unless
        // they are batches themselves.
        if (depth == MaxBatchDepth)
        {
            OnBadFrame("batch nested too deep");
            return;
        }

        FrameReader parts = BuffersAt(depth).Parts;
        // Removes what an earlier batch at this depth may have left behind, such as an incomplete
        // last part.
        parts.Clear();
        while (!_isLeft && _unpackedBytes <= MaxUnpackedPerFrame && parts.Read(ref batch))
        {
            if (parts.Length > 0)
                OnFrame(parts.Buffer, parts.Length, depth + 1);
        }
    }

    /// <summary>
    /// Exceptions are caught here, including those thrown by listeners, so one failing message
    /// doesn't keep the following ones from being handled.
    /// </summary>
    private void Deliver(int id, byte[] frame, int size)
    {
        try
        {
            IMessage? msg = msgFactory.CreateMessage(id);
            LoadArchive ar = LoadArchive.Load(frame, 1, size);
            if (msg == null)
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING, $"create message failed(id:{id})");
                if (PacketLog.IsOn)
                    PacketLog.ReceivedUnknown(id, ar);
                return;
            }

            if (msg.Load(ar))
            {
                if (PacketLog.IsOn)
                    PacketLog.Received(msg, ar);
                // Listeners run within this call, and the message goes back to the factory right
                // after it.
                Dispatcher?.OnMessage(NetID, id, msg);
            }
            else
            {
                LogUnparsed(id);
            }
            msgFactory.DestoryMessage(msg);
        }
        catch (Exception e)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"handle net message error. exception:{e}");
        }
    }

    /// <summary>
    /// Created on first use, so a connection without compressed messages needs none of these
    /// buffers.
    /// </summary>
    private LevelBuffers BuffersAt(int depth) => _levels[depth] ??= new LevelBuffers();

    private static TranslateProtocolInfo Compressed(GlobalServerMsg realId) => new((int)realId, true);

    private static void LogUnparsed(int id) => SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"parse message failed(id:{id})");

    private static void FireLogEvent(EmLogType type, string text)
    {
        SysEventLog evt = TEventsPool<SysEventLog>.Instance().Create();
        evt.LogType = (int)type;
        evt.LogString = text;
        TEventsPool<SysEventLog>.Instance().Fire(evt);
    }

    /// <summary>
    /// Only reports the damage. Whether the connection ends depends on the result of OnReciveData.
    /// </summary>
    private static void OnBadFrame(string reason)
    {
        SysEventNetErrMessage evt = TEventsPool<SysEventNetErrMessage>.Instance().Create();
        evt.Msg = $"[NetDataProcesser.OnMessage]{reason}";
        TEventsPool<SysEventNetErrMessage>.Instance().Fire(evt);
    }
}
