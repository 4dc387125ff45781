namespace Orrin.Client.Records;

/// <summary>The floors of the tower that the player has reached.</summary>
public sealed class TowerRecordData()
    : RowRecordData<int, TplTowerRecordItem>("world_tower_rec", cols: 6, static row => row.GetInt32(0));

public struct TplTowerRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int floor => Values.Int(0);
    public readonly int progress => Values.Int(1);

    /// <summary>3 is passed.</summary>
    public readonly int state => Values.Int(2);

    public readonly long startTime => Values.Long(3);
    public readonly long endTime => Values.Long(4);
    public readonly int isFirstPass => Values.Int(5);
}
