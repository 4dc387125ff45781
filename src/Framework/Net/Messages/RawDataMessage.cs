using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>The bytes of a message that has no class of its own.</summary>
public sealed class RawDataMessage : IMessage
{
    public byte[] RawData = [];
    public int Size;

    public bool Load(LoadArchive loadAr)
    {
        Size = loadAr.GetLength() - loadAr.GetOffset();
        return loadAr.ReadUserDataNoLen(out RawData, Size);
    }

    public bool Store(StoreArchive storeAr) => storeAr.WriteUserDataNoLen(RawData);

    public int MsgId() => 0;
}
