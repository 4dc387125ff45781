namespace Orrin.Client.Records;

/// <summary>The awards for passing floors of the tower.</summary>
public sealed class TowerPassRecordData()
    : RowRecordData<int, TowerPassRecordItem>("tower_pass_rec", cols: 2, static row => row.GetInt32(0));

public struct TowerPassRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int floor => Values.Int(0);

    /// <summary>0 not earned, 1 waits, 2 taken.</summary>
    public readonly int state => Values.Int(1);
}
