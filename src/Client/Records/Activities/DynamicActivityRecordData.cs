namespace Orrin.Client.Records;

/// <summary>The awards of the activities that the server runs, by activity and award.</summary>
public sealed class DynamicActivityRecordData()
    : RowRecordData<string, DynamicActivityRecordItem>("dynamic_act_award_record", cols: 4, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct DynamicActivityRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int ID => Values.Int(0);
    public readonly int awardID => Values.Int(1);

    /// <summary>1 not earned, 2 taken, 3 waits.</summary>
    public readonly int state => Values.Int(2);

    public readonly long ticks => Values.Long(3);
}
