using Orrin.Client.Records;

namespace Orrin.Client.Features.Wanted;

/// <summary>The bounties that the player hunts, by their ids.</summary>
public sealed class WantedTrackRecordData()
    : RowRecordData<string, WantedTrackRecordItem>(DataViewRecordNameDefine.WantedTrackRecordId, cols: 1, static row => row.GetString(0));

public struct WantedTrackRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string taskUID => Values.Text(0);
}
