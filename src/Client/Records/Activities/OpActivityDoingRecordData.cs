namespace Orrin.Client.Records;

/// <summary>How far the player has come in the operator's activities, by activity and part.</summary>
public sealed class OpActivityDoingRecordData()
    : RowRecordData<string, OpActivityDoingRecordItem>("", cols: 4, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct OpActivityDoingRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int id => Values.Int(0);
}
