using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The goals that the player has reached in operator events, by event and goal. Each event has its own table.</summary>
public sealed class OpActivityCompleteRecordData()
    : RowRecordData<string, OpActivityCompleteRecordItem>("*_completed", cols: 1, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct OpActivityCompleteRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>-1 not reached, 0 award can be taken, 1 award taken.</summary>
    public readonly int GetState() => Values.Int(2, -1);
}
