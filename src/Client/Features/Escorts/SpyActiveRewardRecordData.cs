/*
 * Holds a two-column record whose rows are keyed by the integer in column 0, the same value that
 * an item returns as activeValue.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features;

/// <summary>The awards for spying, by the points that they need.</summary>
public sealed class SpyActiveRewardRecordData()
    : RowRecordData<int, SpyActiveRewardRecordItem>(DataViewRecordNameDefine.SpyActiveRewardID, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>
    /// A new list at each read, so changing it leaves the record's rows alone.
    /// </summary>
    public List<SpyActiveRewardRecordItem> Data => [.. datas.Values];
}

public struct SpyActiveRewardRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int activeValue => Values.Int(0);
    public readonly int rewardState => Values.Int(1);
}
