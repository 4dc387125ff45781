/*
 * Builds a stream of framed property messages and feeds it in pieces through a NetDataProcesser
 * into a GameCore, counting how many are decoded in a second. Run swaps in a small property table,
 * lets Measure do the work and then puts the old table back. Measure has to feed the scene first,
 * because the property changes address objects which those messages create. PerSecond times the
 * decoding and the plain copy with the same loop, so that the two rates can be compared.
 */
using System.Diagnostics;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>
/// Measures how fast one core decodes property messages, from the received bytes to the object model, compared with a plain copy of the
/// same bytes. Not for use during a game: it replaces the property table while it runs.
/// </summary>
public static class DecodeBenchmark
{
    /// <summary>The scene and the objects in it.</summary>
    private const int ObjectCount = 200;

    /// <summary>
    /// PerSecond adds this number after each pass, so its rates only hold for a stream of exactly
    /// this many messages.
    /// </summary>
    private const int MessageCount = 5_000;

    /// <summary>The number of bytes that are decoded at a time.</summary>
    private const int ChunkSize = 4096;

    /// <summary>
    /// The position of a name is its index in the messages: 0 is HP, 3 is Level. Run registers them
    /// all with the same integer type, which is why WritePropertyChange can write each value with
    /// WriteInt32.
    /// </summary>
    private static readonly string[] s_properties = ["HP", "MaxHP", "MP", "Level"];

    /// <param name="Decoded">Decoded messages per second.</param>
    /// <param name="Copied">Messages per second if their bytes are only copied.</param>
    /// <param name="AllocatedBytes">Allocated bytes per decoded message.</param>
    public readonly record struct Result(double Decoded, double Copied, double AllocatedBytes)
    {
        public override string ToString() =>
            $"property messages a second: {Decoded / 1e6:0.0} million, plain copies {Copied / 1e6:0} million; {AllocatedBytes:0.##} bytes allocated for each";
    }

    public static Result Run(TimeSpan duration)
    {
        string digest = PropertyTables.Instance.GetMd5() ?? "";
        List<PropData> properties = PropertyTables.Instance.GetPropTables() ?? [];
        PropertyTables.Instance.Initilize("",
            [.. Array.ConvertAll(s_properties, name => new PropData(name, OuterDataType.OUTER_TYPE_DWORD, 0))]);
        try
        {
            return Measure(duration);
        }
        finally
        {
            // Also runs when Measure throws. Otherwise later messages would be read with the names
            // and types of the benchmark.
            PropertyTables.Instance.Initilize(digest, properties);
        }
    }

    /// <summary>
    /// Takes at least two and a half times the duration: half for warming up, then a full one each
    /// for decoding and copying.
    /// </summary>
    private static Result Measure(TimeSpan duration)
    {
        var core = new GameCore();
        var processer = new NetDataProcesser(ChunkSize, new ServerMsgFactory()) { Dispatcher = core };
        byte[] scene = CreateStream(WriteSceneEntry, ObjectCount);
        processer.OnReciveData(scene, 0, scene.Length);

        byte[] stream = CreateStream(WritePropertyChange, MessageCount);
        byte[] copy = new byte[ChunkSize];
        void Decode(int offset, int length) => processer.OnReciveData(stream, offset, length);
        void Copy(int offset, int length) => stream.AsSpan(offset, length).CopyTo(copy);

        // Lets the JIT compiler optimize the hot paths first.
        PerSecond(Decode, stream.Length, duration / 2);
        // Message 0 sets HP on object 1, so the property must exist after the warm-up. Without
        // this check, messages that are dropped on the way would pass for very fast decoding.
        if (core.GetSceneObject(IdentityOf(1).ToString())?.QueryPropInt(s_properties[0], out _) != true)
            throw new InvalidOperationException("the messages don't reach the objects");

        // Counts this thread alone, which is the one that calls OnReciveData. Reading it after the
        // warm-up leaves out what that allocated.
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        (double decoded, long count) = PerSecond(Decode, stream.Length, duration);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        return new Result(decoded, PerSecond(Copy, stream.Length, duration).Rate, (double)allocated / count);
    }

    /// <summary>
    /// The clock is read only after a whole pass, so the count is exact and even a duration of zero
    /// gives one pass. The rate uses the time that really elapsed, not the requested one.
    /// </summary>
    private static (double Rate, long Count) PerSecond(Action<int, int> handle, int length, TimeSpan duration)
    {
        long count = 0;
        long start = Stopwatch.GetTimestamp();
        TimeSpan elapsed;
        do
        {
            // A stream of 10,000 bytes is handled as 4096, 4096 and 1808. The cuts can fall inside
            // a message, but a pass ends with a complete one, so the next pass can start at the
            // beginning again.
            for (int offset = 0; offset < length; offset += ChunkSize)
                handle(offset, Math.Min(ChunkSize, length - offset));
            count += MessageCount;
            elapsed = Stopwatch.GetElapsedTime(start);
        }
        while (elapsed < duration);
        return (count / elapsed.TotalSeconds, count);
    }

    private static byte[] CreateStream(Action<StoreArchive, int> write, int count)
    {
        var stream = new List<byte>();
        var message = new StoreArchive(256);
        for (int i = 0; i < count; i++)
        {
            // The archive is reused: rewinding makes its offset, after the write, the length of
            // this message alone.
            message.Seek(0);
            write(message, i);
            ReadOnlySpan<byte> bytes = message.GetData().AsSpan(0, message.GetOffset());
            byte[] frame = new byte[Framing.FramedLength(bytes)];
            Framing.Write(bytes, frame);
            stream.AddRange(frame);
        }
        return [.. stream];
    }

    /// <summary>
    /// Index 0 enters the scene and has to come first; the other indexes each add one object to it.
    /// </summary>
    private static void WriteSceneEntry(StoreArchive ar, int index)
    {
        if (index == 0)
        {
            ar.WriteUInt8((uint)GlobalServerMsg.SERVER_ENTRY_SCENE);
            ar.WriteInt32(0);
            ar.WriteObject(IdentityOf(0));
            ar.WriteInt16(0);
            return;
        }
        ar.WriteUInt8((uint)GlobalServerMsg.SERVER_ADD_OBJECT);
        ar.WriteObject(IdentityOf(index));
        for (int i = 0; i < 13; i++)
            ar.WriteInt32(0);
        ar.WriteInt16(0);
    }

    /// <summary>A message with new values for two properties of an object.</summary>
    private static void WritePropertyChange(StoreArchive ar, int index)
    {
        ar.WriteUInt8((uint)GlobalServerMsg.SERVER_OBJECT_PROPERTY);
        ar.WriteUInt8(EmObjectFlag.EM_FLAG_OBJECT);
        // Cycles through objects 1 to 199 and skips 0, the one that entered the scene: index 198
        // addresses object 199, index 199 object 1 again.
        ar.WriteObject(IdentityOf(1 + index % (ObjectCount - 1)));
        ar.WriteInt16(2);
        for (int i = 0; i < 2; i++)
        {
            // Picks two neighbouring properties and wraps around: index 3 changes Level and HP.
            ar.WriteInt16((index + i) % s_properties.Length);
            ar.WriteInt32(index * 7919);
        }
    }

    /// <summary>
    /// The scene, the property changes and the check in Measure must all get their identities here,
    /// or the changes would miss their objects.
    /// </summary>
    private static ObjectID IdentityOf(int index)
    {
        ObjectID id = default;
        id.Set(7, (uint)(1000 + index));
        return id;
    }
}
