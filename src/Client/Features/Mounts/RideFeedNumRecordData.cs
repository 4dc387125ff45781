using Orrin.Client.Records;

namespace Orrin.Client.Features;

/// <summary>How much food of each quality the player has given to mounts today.</summary>
public sealed class RideFeedNumRecordData()
    : RowRecordData<int, RideFeedNumItem>(DataViewRecordNameDefine.RideFeedRecordData, cols: 2, static row => row.GetInt32(0))
{
    public int GetFeedNumByColor(int color) => GetValue(color).num;
}

public struct RideFeedNumItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int quality => Values.Int(0);
    public readonly int num => Values.Int(1);
}
