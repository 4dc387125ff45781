using Orrin.Client.Records;

namespace Orrin.Client.Features.RedPacket;

/// <summary>The red packets that the player has taken, by their ids.</summary>
public sealed class TakeRedPacketRecord()
    : RowRecordData<string, TakeRedPacketRecordItem>(DataViewRecordNameDefine.TakeRedPacketRec, cols: 1, static row => row.GetString(0))
{
    public bool CheckTakeRP(string uid) => HasKey(uid);
}

public struct TakeRedPacketRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string uid => Values.Text(0);
}
