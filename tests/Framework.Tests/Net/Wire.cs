/*
 * Builds server messages from the inside out: Message writes id and body, Compress and Batch pack
 * finished messages, and Frame comes last to make the bytes that a connection receives.
 */
using System.Linq;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Net;

/// <summary>Writes messages of the server.</summary>
internal static class Wire
{
    public static byte[] Message(GlobalServerMsg id, Action<StoreArchive>? write = null)
    {
        var ar = new StoreArchive(64);
        ar.WriteUInt8((uint)id);
        write?.Invoke(ar);
        // The archive's buffer can be larger than its content, so only the written part is
        // returned.
        return ar.GetData()[..ar.GetOffset()];
    }

    public static byte[] Custom(int id, int value) => Message(GlobalServerMsg.SERVER_CUSTOM, ar =>
    {
        ar.WriteInt16(2);
        ar.WriteUInt8((uint)VarType.VT_INT32);
        ar.WriteInt32(id);
        ar.WriteUInt8((uint)VarType.VT_INT32);
        ar.WriteInt32(value);
    });

    public static byte[] Compress(GlobalServerMsg wireId, byte[] message, int level = 3)
        => [(byte)wireId, .. BlockCompressor.Pack(message[1..], level)];

    /// <summary>
    /// The leading 0 fills the place of the id byte, which Compress cuts off.
    /// </summary>
    public static byte[] Batch(params byte[][] messages)
        => Compress(GlobalServerMsg.SERVER_MSG_BATCH_COMPRESS, [0, .. messages.SelectMany(Frame)]);

    public static byte[] Frame(byte[] message)
    {
        byte[] frame = new byte[Framing.FramedLength(message)];
        Framing.Write(message, frame);
        return frame;
    }
}
