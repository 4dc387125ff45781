namespace Orrin.Client.Records;

/// <summary>What the player has finished of the operator's activities, by activity and part.</summary>
public sealed class OpActivityCompleteRecordData()
    : RowRecordData<string, OpActivityCompleteRecordItem>("", cols: 3, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct OpActivityCompleteRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int id => Values.Int(0);
}
