using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's record as a master. There is at most one row.</summary>
public sealed class TopTeacherRecordData()
    : RowRecordData<int, TopTeacher>(DataViewRecordNameDefine.TopTeacherLV, cols: 3, static row => row.GetInt32(0));

public struct TopTeacher : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int apprenticeCount => Values.Int(0);
    public readonly int asMasterCount => Values.Int(1);
    public readonly int fightPower => Values.Int(2);
}
