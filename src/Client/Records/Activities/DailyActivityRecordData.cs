/*
 * Rows of daily_activity_rec are keyed by their first column, which the item returns as id; its
 * properties read columns 0 to 5 by position, out of the seven declared in cols.
 */
namespace Orrin.Client.Records;

/// <summary>What the player did today, by activity.</summary>
public sealed class DailyActivityRecordData()
    : RowRecordData<int, DailyActivityRecordItem>("daily_activity_rec", cols: 7, static row => row.GetInt32(0));

public struct DailyActivityRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int id => Values.Int(0);
    public readonly int times => Values.Int(1);
    public readonly int maxTimes => Values.Int(2);
    public readonly int state => Values.Int(3);
    public readonly int value => Values.Int(4);
    public readonly int limitLv => Values.Int(5);
}
