namespace Orrin.Client.Records;

/// <summary>The boxes for activity points, by the points that they need.</summary>
public sealed class ActivityDegreeRecordData()
    : RowRecordData<int, ActivityDegreeRecordItem>("activity_award_rec", cols: 2, static row => row.GetInt32(0));

public struct ActivityDegreeRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int value => Values.Int(0);

    /// <summary>1 can be opened.</summary>
    public readonly int state => Values.Int(1);
}
