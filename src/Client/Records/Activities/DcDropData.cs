namespace Orrin.Client.Records;

/// <summary>What dropped for the player in the night city, by the kind of limit.</summary>
public sealed class DcDropData()
    : RowRecordData<int, DcDropItem>("dc_drop_data_rec", cols: 5, static row => row.GetInt32(0));

public struct DcDropItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);
}
