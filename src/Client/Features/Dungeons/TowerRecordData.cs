using Orrin.Client.Records;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The floors of the tower that the player has reached.</summary>
public sealed class TowerRecordData()
    : RowRecordData<int, TplTowerRecordItem>(DataViewRecordNameDefine.TowerRecord, cols: 6, static row => row.GetInt32(0))
{
    /// <summary>The first floor that the player hasn't won. Floors are counted from 1, without gaps.</summary>
    public int GetCurFloor() =>
        HasKey(datas.Count) && GetValue(datas.Count).state != TplTowerRecordItem.Passed ? datas.Count : datas.Count + 1;
}

public struct TplTowerRecordItem : IRecordItem
{
    public const int Passed = 3;

    public RecordItem Values { get; set; }

    public readonly int floor => Values.Int(0);
    public readonly int progress => Values.Int(1);

    /// <summary><see cref="Passed"/> once the player has won the floor.</summary>
    public readonly int state => Values.Int(2);

    public readonly long startTime => Values.Long(3);
    public readonly long endTime => Values.Long(4);
    public readonly int isFirstPass => Values.Int(5);
}
