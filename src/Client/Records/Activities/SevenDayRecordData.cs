namespace Orrin.Client.Records;

/// <summary>The aims of the first seven days, by day and type.</summary>
public sealed class SevenDayRecordData()
    : RowRecordData<string, SevenDayRecordItem>("seven_day_obj_award", cols: 4, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct SevenDayRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int IndexDay => Values.Int(0);
    public readonly int type => Values.Int(1);
    public readonly int curValue => Values.Int(2);

    /// <summary>1 waits, 2 taken.</summary>
    public readonly int state => Values.Int(3);
}
