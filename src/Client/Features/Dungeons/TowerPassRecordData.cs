using Orrin.Client.Records;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The awards for being among the first players to pass certain floors of the tower.</summary>
public sealed class TowerPassRecordData()
    : RowRecordData<int, TowerPassRecordItem>(DataViewRecordNameDefine.TowerPassRecord, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Raised with the floor whose award has changed.</summary>
    public Listeners<int> awardStateCallBack { get; } = new();

    public int GetFloorState(int floor) => GetValue(floor).state;

    public bool HasAward() => datas.Values.Any(award => award.state == 1);

    protected override void OnItemChanged(int key, TowerPassRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        awardStateCallBack.Raise(key);
    }
}

public struct TowerPassRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int floor => Values.Int(0);

    /// <summary>0 not earned, 1 can be taken, 2 taken.</summary>
    public readonly int state => Values.Int(1);
}
