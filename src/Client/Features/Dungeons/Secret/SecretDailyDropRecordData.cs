using Orrin.Client.Records;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What the present run of a daily dungeon has brought so far, by item.</summary>
public sealed class SecretDailyDropRecordData()
    : RowRecordData<string, SecretDailyDropRecordItem>(DataViewRecordNameDefine.SecretDailyDropRecordData,
        cols: 2, static row => row.GetString(0));

public struct SecretDailyDropRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string itemID => Values.Text(0);
    public readonly int count => Values.Int(1);
}
