using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// What the player has finished of the activities that the operator sets up, by activity and part. Each activity has its own table.
/// </summary>
public sealed class OpActivityCompleteRecordData()
    : RowRecordData<string, OpActivityCompleteRecordItem>("*_completed", cols: 1, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct OpActivityCompleteRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>0 while the award waits, 1 once it is taken, -1 for what isn't finished.</summary>
    public readonly int GetState() => Values.Int(2, -1);
}
