namespace Orrin.Client.Records;

/// <summary>The bonus of a running event. There is at most one.</summary>
public sealed class EventBuffRecordData()
    : RowRecordData<string, EventBuffRecordItem>("event_timer_rec", cols: 2, static row => row.GetString(0));

public struct EventBuffRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);

    /// <summary>Server time in seconds.</summary>
    public readonly long endTime => Values.Long(1);
}
