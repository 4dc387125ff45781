using System.Diagnostics;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>
/// Measures how fast one core takes in property changes, from the bytes of the wire to the object model, beside a plain copy of
/// the same bytes. Not for use during a game: it describes properties of its own while it runs.
/// </summary>
public static class DecodeBenchmark
{
    private const int Objects = 200;
    private const int Messages = 5_000;

    /// <summary>As much as a connection reads at a time.</summary>
    private const int ChunkSize = 4096;

    private static readonly string[] s_properties = ["HP", "MaxHP", "MP", "Level"];

    /// <param name="Decoded">Messages decoded a second.</param>
    /// <param name="Copied">Messages a second whose bytes were only copied.</param>
    /// <param name="AllocatedBytes">Bytes allocated for each decoded message.</param>
    public readonly record struct Result(double Decoded, double Copied, double AllocatedBytes)
    {
        public override string ToString() =>
            $"property messages a second: {Decoded / 1e6:0.0} million, plain copies {Copied / 1e6:0} million; {AllocatedBytes:0.##} bytes allocated for each";
    }

    public static Result Run(TimeSpan time)
    {
        string digest = PropertyTables.Instance.GetMd5() ?? "";
        List<PropData> properties = PropertyTables.Instance.GetPropTables() ?? [];
        PropertyTables.Instance.Initilize("",
            [.. Array.ConvertAll(s_properties, name => new PropData(name, OuterDataType.OUTER_TYPE_DWORD, 0))]);
        try
        {
            return Measure(time);
        }
        finally
        {
            PropertyTables.Instance.Initilize(digest, properties);
        }
    }

    private static Result Measure(TimeSpan time)
    {
        var core = new GameCore();
        var processer = new NetDataProcesser(ChunkSize, new ServerMsgFactory()) { Dispatcher = core };
        byte[] scene = Stream(EnterScene, Objects);
        processer.OnReciveData(scene, 0, scene.Length);

        byte[] stream = Stream(ChangeProperties, Messages);
        byte[] copy = new byte[ChunkSize];
        void Decode(int offset, int length) => processer.OnReciveData(stream, offset, length);
        void Copy(int offset, int length) => stream.AsSpan(offset, length).CopyTo(copy);

        // Long enough for the compiler to see what is hot.
        PerSecond(Decode, stream.Length, time / 2);
        if (core.GetSceneObject(IdentityOf(1).ToString())?.QueryPropInt(s_properties[0], out _) != true)
            throw new InvalidOperationException("the messages don't reach the objects");

        long allocated = GC.GetAllocatedBytesForCurrentThread();
        (double decoded, long count) = PerSecond(Decode, stream.Length, time);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        return new Result(decoded, PerSecond(Copy, stream.Length, time).Rate, (double)allocated / count);
    }

    private static (double Rate, long Count) PerSecond(Action<int, int> handle, int length, TimeSpan time)
    {
        long count = 0;
        long start = Stopwatch.GetTimestamp();
        TimeSpan elapsed;
        do
        {
            for (int offset = 0; offset < length; offset += ChunkSize)
                handle(offset, Math.Min(ChunkSize, length - offset));
            count += Messages;
            elapsed = Stopwatch.GetElapsedTime(start);
        }
        while (elapsed < time);
        return (count / elapsed.TotalSeconds, count);
    }

    private static byte[] Stream(Action<StoreArchive, int> write, int count)
    {
        var stream = new List<byte>();
        var message = new StoreArchive(256);
        for (int i = 0; i < count; i++)
        {
            message.Seek(0);
            write(message, i);
            ReadOnlySpan<byte> bytes = message.GetData().AsSpan(0, message.GetOffset());
            byte[] frame = new byte[Framing.FramedLength(bytes)];
            Framing.Write(bytes, frame);
            stream.AddRange(frame);
        }
        return [.. stream];
    }

    private static void EnterScene(StoreArchive ar, int index)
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

    /// <summary>What a fight sends all the time: two numbers of one object.</summary>
    private static void ChangeProperties(StoreArchive ar, int index)
    {
        ar.WriteUInt8((uint)GlobalServerMsg.SERVER_OBJECT_PROPERTY);
        ar.WriteUInt8(EmObjectFlag.EM_FLAG_OBJECT);
        ar.WriteObject(IdentityOf(1 + index % (Objects - 1)));
        ar.WriteInt16(2);
        for (int i = 0; i < 2; i++)
        {
            ar.WriteInt16((index + i) % s_properties.Length);
            ar.WriteInt32(index * 7919);
        }
    }

    private static ObjectID IdentityOf(int index)
    {
        ObjectID id = default;
        id.Set(7, (uint)(1000 + index));
        return id;
    }
}
